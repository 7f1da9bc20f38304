export interface WelfareTask {
  _id: string
  title: string
  desc: string
  action_text: string
  /** Name of a picture in assets/welfare. */
  image: string
  /** A page of the app, or a page of this server. */
  target_url_yw: string
}

export const welfareTasks: WelfareTask[] = [
  { _id: 'reading-card', title: '读得好，领阅读卡', desc: '把朗读报告分享给大家', action_text: '去领取', image: 'reading-card', target_url_yw: '/inside-page/article/reading-card' },
  { _id: 'follow', title: '关注公众号', desc: '学习报告每周送到家', action_text: '去关注', image: 'follow', target_url_yw: '/web/official-account.html' },
  { _id: 'daily-text', title: '每天读一篇课文', desc: '读完就能领 mirel', action_text: '去朗读', image: 'daily-text', target_url_yw: '/pages/index/index' },
]
