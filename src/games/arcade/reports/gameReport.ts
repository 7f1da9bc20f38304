type Id = number | string

export type GameType = 'whack_a_mole' | 'ninja' | 'balloon' | 'chaizi' | 'polyphonic_match' | 'defense'

export interface GameReportEntry {
  /** 0 for words that have no number. */
  id: number
  error_count: number
  /** How often the word was asked. */
  total_count?: number
  /** Seconds. */
  duration?: number
}

/** A finished game as it is stored. */
export interface GameReport {
  game_type: GameType
  book_id?: Id
  /** The lesson whose words were practised. */
  article_id?: Id
  /** The level that was played. */
  entity_id?: Id
  /** Whole seconds of play. */
  duration: number
  stars?: number
  list: GameReportEntry[]
}

export interface StoredGameReport { id: Id, duration?: number, stars?: number }

export interface GameReportDetail {
  game_type?: GameType
  duration?: number | string
  stars?: number
  product_user_id?: Id
  user_avatar?: string
  user_name?: string
  book_id?: Id
  book?: { book_id?: Id, name?: string, version_name?: string }
  error_item_count?: number
  result_detail?: { list?: GameReportDetailEntry[] }
}

export interface GameReportDetailEntry {
  id: Id
  word?: string
  english?: string
  value?: string
  chinese?: string
  py?: string
  error_count?: number
  total_count?: number
}

/** The games whose reports are shown on a card, by the kind of their report. */
export const gameTable = {
  defense: { name: '生字防守战', landing: 'wordTowerDefenseLanding', report: 'wordTowerDefenseReport', game: 'wordTowerDefense', gameType: 'defense', awardKey: 'defense', exerciseType: '生字拼音练习', sharePicture: 'share_fsz_yw' },
  ninja: { name: '斩词忍者', landing: 'ninjaLanding', report: 'ninjaReport', game: 'wordNinja', gameType: 'ninja', awardKey: 'ninja', exerciseType: '词语练习', sharePicture: 'zcrz' },
  mole: { name: '打地鼠', landing: 'whackMoleLanding', report: 'whackMoleReport', game: 'whackMole', gameType: 'whack_a_mole', awardKey: 'whack_mole', exerciseType: '词语练习', sharePicture: 'dds' },
  balloon: { name: '气球大作战', landing: 'balloonLanding', report: 'balloonReport', game: 'balloonBattle', gameType: 'balloon', awardKey: 'balloon', exerciseType: '生字练习', sharePicture: 'qqdzz' },
} as const

export type GameReportKind = keyof typeof gameTable

/** The games that are played with the words of a lesson. */
export type LessonGameKey = typeof gameTable[GameReportKind]['game']

export const gameByKey = (key: string) => Object.values(gameTable).find(({ game }) => game === key)

export const gamePage = (name: string): string => `/pkgGame/pages/${name}/index`
