import type { GameType } from './reports/gameReport'
import type { ReportCard } from './reports/reportCard'

export interface LessonGame {
  name: string
  /** The name of its page, by which other pages open it. */
  game: string
  gameType: GameType
  /** The pages of a stored game: the one that follows it, and the one behind its shared card. */
  report: string
  landing: string
  /** Each game gives one diploma a day. */
  awardKey: string
  /** What the diploma says was practised. */
  exerciseType: string
  shareTitle: string
  sharePicture: string
  /** What a pupil says who shares the report of a game. */
  boast(played: ReportCard): string
  /** So many words of several characters a lesson needs. 0: the game asks single characters. */
  leastPhrases: number
  /** The fields in which its words may stand: as the server lists them, and as another page of the device hands them over. */
  listed: readonly ('value' | 'word')[]
  handedOver: readonly ('value' | 'word')[]
  /** It counts how often each word was asked: its report shows only those, and how surely they were known. */
  countsQuestions?: true
  /** From its report the pupil goes on to the lessons, not to the hall. */
  leadsToLessons?: true
  /** Only its player gets a diploma, which speaks for itself and not for the report around it. */
  diploma?: { texts: string, reportPicture: string }
}

function battleBoast({ rows, duration }: ReportCard): string {
  const known = rows.flatMap(({ accuracy }) => accuracy ?? [])
  if (!known.length) return '考验生字熟练度与反应力，你能顺利过关吗？'
  return `我在${duration}秒内拼写出${rows.length}个生字，正确率高达${Math.max(...known)}%，你行吗？`
}

/** The games that are played with the words of a lesson, by the kind of their report. */
export const gameTable = {
  defense: {
    name: '生字防守战',
    game: 'wordTowerDefense',
    gameType: 'defense',
    report: 'wordTowerDefenseReport',
    landing: 'wordTowerDefenseLanding',
    awardKey: 'defense',
    exerciseType: '生字拼音练习',
    shareTitle: '拼对拼音建高塔，守住我们的学校！你也来试试？',
    sharePicture: 'share_fsz_yw',
    boast: battleBoast,
    leastPhrases: 0,
    listed: ['value', 'word'],
    handedOver: ['word'],
    countsQuestions: true,
    leadsToLessons: true,
    diploma: { texts: 'assets/vxbl/json/game_copywriting_defense_yw.json', reportPicture: 'assets/orvl/images/game/share_fsz_yw.png' },
  },
  ninja: {
    name: '斩词忍者',
    game: 'wordNinja',
    gameType: 'ninja',
    report: 'ninjaReport',
    landing: 'ninjaLanding',
    awardKey: 'ninja',
    exerciseType: '词语练习',
    shareTitle: '切水果学语文，词语配对考眼力，快来一起练！',
    sharePicture: 'zcrz',
    boast: ({ rows }) => `精准斩杀${rows.length}个词语，我语文又进步了🔥，你敢来挑战吗？`,
    leastPhrases: 1,
    listed: ['value', 'word'],
    handedOver: ['word', 'value'],
  },
  mole: {
    name: '打地鼠',
    game: 'whackMole',
    gameType: 'whack_a_mole',
    report: 'whackMoleReport',
    landing: 'whackMoleLanding',
    awardKey: 'whack_mole',
    exerciseType: '词语练习',
    shareTitle: '打爆地鼠，拼音、词语双巩固，边玩边学🔥你能敲几只！',
    sharePicture: 'dds',
    boast: ({ rows }) => `敲晕${rows.length}只地鼠，我是拼音+词语克星！你来又能敲几只？`,
    leastPhrases: 2,
    listed: ['value'],
    handedOver: ['word'],
  },
  balloon: {
    name: '气球大作战',
    game: 'balloonBattle',
    gameType: 'balloon',
    report: 'balloonReport',
    landing: 'balloonLanding',
    awardKey: 'balloon',
    exerciseType: '生字练习',
    shareTitle: '打气球学生字，好玩停不下来，你快来试试？',
    sharePicture: 'qqdzz',
    boast: ({ rows }) => `打爆${rows.length}个汉字气球，一打一个准！你要来比比吗？🔥`,
    leastPhrases: 0,
    listed: ['value', 'word'],
    handedOver: ['value', 'word'],
  },
} as const satisfies Record<string, LessonGame>

export type LessonGameKey = typeof gameTable[keyof typeof gameTable]['game']

const games: readonly (LessonGame & { game: LessonGameKey })[] = Object.values(gameTable)

export const gameByKey = (key: string) => games.find(({ game }) => game === key)

export const gameByType = (type?: GameType) => games.find(({ gameType }) => gameType === type)

/** Whose results a page shows. */
export const gameOfReport = (page: string) => games.find(({ report, landing }) => page === report || page === landing)!
