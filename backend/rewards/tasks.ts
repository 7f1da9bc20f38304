export interface PointsTask {
  slug: string
  name: string
  reward: number
  freq: 'daily' | 'once'
  nav_type: 'switchTab' | 'navigate' | 'share'
  /** Where the task centre leads: a page of the app, or a web page of this server. The home tab stands for the study page that belongs to the slug. */
  nav_url: string
  nav_name: string
  /** 1: done as soon as its page was opened. */
  is_immediate_complete: 0 | 1
}

const study = (slug: string, name: string, reward: number): PointsTask =>
  ({ slug, name, reward, freq: 'daily', nav_type: 'switchTab', nav_url: '/pages/index/index', nav_name: '去完成', is_immediate_complete: 0 })

/** Whoever has no child in a class isn't asked for it. */
const homework = (slug: `teach_${string}`, name: string, reward: number): PointsTask =>
  ({ ...study(slug, name, reward), nav_type: 'navigate', nav_url: '/pkgHomework/pages/classHomework/index' })

const visit = (slug: string, name: string, reward: number, nav_url: string): PointsTask =>
  ({ slug, name, reward, freq: 'once', nav_type: 'navigate', nav_url, nav_name: '去看看', is_immediate_complete: 1 })

export const tasks: PointsTask[] = [
  study('yw_listen_book', '听完一篇课文', 50),
  study('yw_ai_reading_test', '朗读一篇课文', 100),
  study('yw_ai_recitation_test', '背诵一篇课文', 150),
  study('yw_poetry_reading', '朗读一首古诗', 100),
  study('yw_poetry_recitation', '背诵一首古诗', 150),
  study('yw_morning_reading', '完成一次晨读', 100),
  study('yw_sync_read', '完成一次同步阅读', 100),
  homework('teach_yw_read', '完成朗读作业', 100),
  homework('teach_yw_recite', '完成背诵作业', 150),
  homework('teach_yw_custom_read', '完成老师布置的朗读', 100),
  homework('teach_yw_custom_recite', '完成老师布置的背诵', 150),
  { ...study('yw_share_study', '把学习打卡分享给朋友', 50), nav_type: 'share', nav_name: '去分享' },
  { ...visit('yw_visit_maths', '练一练口算', 40, '/web/sums.html'), freq: 'daily', nav_name: '去练习' },
  // An earlier version's task, which the app no longer shows.
  study('yw_publish_sticker_post', '发布一张贴纸', 50),
  visit('yw_first_game_hall', '逛一逛游戏大厅', 60, '/pkgLiteracy/pages/gameHall/index'),
  visit('yw_first_poetry', '翻开古诗集', 60, '/pkgStudy/pages/poetry/index'),
]
