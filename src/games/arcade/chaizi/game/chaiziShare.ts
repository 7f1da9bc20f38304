/*
 * Turns a level into the card that a friend receives and the label under which statistics count
 * the share. The tapped element decides the scene, and the scene then picks the title, the page to
 * open and its parameters. Help and showoff lead straight to the level, while other scenes lead to
 * the game hall.
 */
import { sharedPictures } from '@/core/config/settings'
import type { PageShareSpec } from '@/core/share/builder'
import type { ShareEvent } from '@/core/share/usePageShare'
import type { StarAward } from '../../../shared/award/awardPicture'
import { GAME_HALL, hallBook } from '../../../shared/hall'
import { gamePage } from '../../pages'
import type { ChaiziQuery } from './chaiziQuery'

interface SharedLevel {
  query: ChaiziQuery
  char: string
  slots: readonly { found: boolean }[]
  /** Seconds. */
  duration: number
  award: StarAward | null
  /** The character as it stands, and the diploma. */
  shareImage: string
  awardImage: string
}

const KINDS: Record<string, string> = { award: '奖状分享', help: '求助好友', showoff: '考一考好友', default: '通用分享' }

const titles: Record<string, (level: SharedLevel) => string | undefined> = {
  award: ({ award }) => award?.shareText,
  help: ({ char, slots }) => `差一点就过关！${char}字我拆了${slots.filter(({ found }) => found).length}个字，你帮我看看吧！`,
  showoff: ({ char, slots, duration }) => `${char}字全拆了！${slots.length}个汉字，${duration}秒搞定，你能更快吗？`,
  default: () => '你肯定不知道，汉字还能这么学！来试试能过几关？',
}

/** The level for a friend, who helps with it or tries to be quicker. */
function levelParams({ level, levelId, wordId, nextLevel, nextLevelId, nextWordId, tutorial }: ChaiziQuery) {
  // One missing number, 0 here, leaves out all three: the spread of 0 below adds nothing to the
  // parameters.
  const hasNext = nextLevel && nextLevelId && nextWordId
  return {
    level,
    level_id: levelId,
    word_id: wordId,
    ...hasNext && { next_level: nextLevel, next_level_id: nextLevelId, next_word_id: nextWordId },
    ...tutorial && { tutorial: 1 },
  }
}

/** The card of a shared level, and what the button that was tapped is called in statistics. */
export function shareLevel(shared: SharedLevel, event?: ShareEvent): { card: PageShareSpec, kind: string } {
  // Without a share text the award button doesn't count as an award, and its own dataset decides,
  // or else 'default'.
  const isAward = event?.target?.id === 'awardShareBtn' && !!shared.award?.shareText
  const scene = isAward ? 'award' : event?.target?.dataset.shareScene ?? 'default'
  const isLevel = scene === 'help' || scene === 'showoff'
  // An unknown scene keeps its name in share_scene but takes the default title and kind. The
  // diploma is used just for an award whose shareImage is empty.
  return {
    kind: KINDS[scene] ?? KINDS.default!,
    card: {
      title: (titles[scene] ?? titles.default!)(shared) ?? '',
      path: isLevel ? gamePage('chaiziGame') : GAME_HALL,
      params: {
        game: 'chaizi',
        share_scene: scene,
        ...isLevel ? levelParams(shared.query) : hallBook(),
        ...scene === 'help' && { help: 1 },
        ...scene === 'showoff' && { challenge: 1 },
      },
      imageUrl: shared.shareImage || isAward && shared.awardImage || `${sharedPictures}game/czyx_share_bg.png`,
    },
  }
}
