export type Id = number | string

/** What an option is called when it is chosen. */
export type OptionValue = number | string

export interface IdiomPkOption { option: OptionValue, is_correct?: number | boolean, word?: string, idiom?: string }

export interface IdiomPkQuestion {
  id: Id
  idiom: string
  question: string
  /** 2 for a few characters that are shown large. */
  type: number
  options: IdiomPkOption[]
}

/** How a player answered a question. */
export interface IdiomPkAnswer {
  /** -1 for none. */
  option: OptionValue
  is_correct: number | boolean
  /** Milliseconds since the question appeared. */
  duration: number
}

export interface IdiomPkMatchData {
  questions: IdiomPkQuestion[]
  /** The contest of another pupil, who is the rival. */
  share_record: { id: Id, score: number, duration: number, rb_record?: Partial<IdiomPkAnswer>[] }
  share_avatar?: string
  share_nickname?: string
  user_avatar?: string
  user_nickname?: string
}

interface IdiomPkDetail {
  id: Id
  idiom: string
  question: string
  options: IdiomPkOption[]
  question_type: number
  is_correct: number | boolean
  duration: number
  select_option: OptionValue
  share_is_correct: number | boolean
  share_duration: number
  share_select_option: OptionValue
}

/** A contest as it is handed in. */
export interface IdiomPkRecord {
  grade_id: number
  total: number
  score: number
  /** Milliseconds. */
  duration: number
  share_avatar?: string
  share_nickname: string
  share_record_id: Id
  share_score: number
  share_duration: number
  pk_detail: IdiomPkDetail[]
}

/** A contest as it is reported. */
export interface IdiomPkReport extends Omit<IdiomPkRecord, 'pk_detail' | 'share_record_id'> {
  id?: Id
  /** 1 when its owner won, 2 when the rival did, 3 for a draw. */
  pk_result?: number
  user_avatar?: string
  user_nickname?: string
  pk_detail: Pick<IdiomPkDetail, 'id' | 'idiom' | 'is_correct' | 'share_is_correct'>[]
}

export interface IdiomAnalysis { id?: Id, idiom: string, desc: string }
