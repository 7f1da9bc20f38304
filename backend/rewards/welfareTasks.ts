import type { WelfareTask } from '../../src/components/rewards/answers.ts'
import type { Whole } from '../family.ts'

/** Pictures are named as in assets/welfare, and pages of this server without their host. */
export const welfareTasks: Whole<WelfareTask>[] = [
  { _id: 'reading-card', title: '读得好，领阅读卡', desc: '把朗读报告分享给大家', action_text: '去领取', image: 'reading-card', target_url_yw: '/inside-page/article/reading-card' },
  { _id: 'follow', title: '关注公众号', desc: '看孩子的学情分析报告', action_text: '去关注', image: 'follow', target_url_yw: '/web/official-account.html' },
  { _id: 'daily-text', title: '每天读一篇课文', desc: '读完就能领 mirel', action_text: '去朗读', image: 'daily-text', target_url_yw: '/pkgReading/pages/list/index?textbook_study_type=read' },
]
