import type { GameType } from './reports/gameReport'

interface LessonGame {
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
  /** So many words of several characters a lesson needs. 0: the game asks single characters. */
  leastPhrases: number
  /** The fields in which its words may stand: as the server lists them, and as another page of the device hands them over. */
  listed: readonly ('value' | 'word')[]
  handedOver: readonly ('value' | 'word')[]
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
    leastPhrases: 0,
    listed: ['value', 'word'],
    handedOver: ['word'],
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
    leastPhrases: 0,
    listed: ['value', 'word'],
    handedOver: ['value', 'word'],
  },
} as const satisfies Record<string, LessonGame>

export type GameReportKind = keyof typeof gameTable

export type LessonGameKey = typeof gameTable[GameReportKind]['game']

/** Whose results a page shows. */
export const kindOfReport = (page: string): GameReportKind =>
  (Object.keys(gameTable) as GameReportKind[]).find(kind => page === gameTable[kind].report || page === gameTable[kind].landing)!

export const gameByKey = (key: string) => Object.values(gameTable).find(({ game }) => game === key)
