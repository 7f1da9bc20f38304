/*
 * Gives each known task action its picture and lists, for winter and summer plans, what a pupil
 * has to do for a task to count. The rules take their pictures from the icon table while the
 * module loads, so the table has to be defined before them. Final plans have an empty list.
 */
import { homePicture } from '@/artwork/homePicture'
import { urlBases } from '@/core/config/settings'
import { planPicture, type PlanKind, sharedPicture } from './planKinds'

/**
 * An action without an entry gives undefined, as 'must-recite' does, so whoever reads the table
 * has to allow for that.
 */
export const PlanTaskIcons: Readonly<Partial<Record<string, string>>> = {
  'textbook-listen': homePicture('tkw'),
  'textbook-read': homePicture('ldcp'),
  'textbook-recite': homePicture('bscp'),
  'word-learn': homePicture('xsz'),
  'sync-read': homePicture('sync-read'),
  'word-write': sharedPicture('sztx.png'),
  'word-read': sharedPicture('szgd.png'),
  'morn-read': sharedPicture('337cd.png'),
  'extra-read': sharedPicture('kwld.png'),
  'word-xxl': sharedPicture('xxl.png'),
  'tongue_twister-read': sharedPicture('rkl.png'),
  'poem-read': sharedPicture('gsc-v2.png'),
  'idiom-pk': planPicture('menu_pk.png'),
  'daily-challenge': `${urlBases.static}/assets/orvl/images/icon_duel.png`,
}

interface CompletionRule { title: string, desc: string, image: string }

/**
 * The `!` silences the compiler: an action missing from the table would yield a rule without a
 * picture and no error. A rule whose picture isn't in the table is written out as an object
 * instead.
 */
const rule = (title: string, desc: string, action: string): CompletionRule => ({ title, desc, image: PlanTaskIcons[action]! })

/** When a task counts as done. */
export const PlanCompletionRules: Readonly<Record<PlanKind, CompletionRule[]>> = {
  winter: [
    rule('听课文', '完整听完课文', 'textbook-listen'),
    rule('课文跟读', 'AI评测大于等于80分', 'textbook-read'),
    rule('生字跟读', 'AI评测大于等于80分', 'word-read'),
    rule('每日晨读', '晨读过一次', 'morn-read'),
    rule('古诗词', '完成一次古诗词跟读', 'poem-read'),
    rule('汉字消消乐', '完成一次消除', 'word-xxl'),
    rule('同步阅读', '完成一次同步阅读', 'sync-read'),
    { title: '朗读挑战赛', desc: '参加当日比赛', image: sharedPicture('tzs.png') },
  ],
  summer: [
    rule('听课文', '完整听完课文', 'textbook-listen'),
    rule('生字学习', '入过本课文生字学习页', 'word-learn'),
    rule('课文跟读', 'AI评测大于等于80分', 'textbook-read'),
    rule('课文背诵', '完成一次课文背诵', 'textbook-recite'),
    rule('生字听写', '完成一次生词听写', 'word-write'),
    rule('每日晨读', '晨读过一次', 'morn-read'),
    rule('课外朗读', '跟读过一次', 'extra-read'),
    rule('汉字消消乐', '完成一次消除', 'word-xxl'),
    rule('成语PK', '完成一次成语PK', 'idiom-pk'),
    rule('每日挑战赛', '完成一次挑战赛', 'daily-challenge'),
  ],
  final: [],
}
