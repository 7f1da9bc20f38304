type Id = number | string

/** One word of a report. Its sounds have full addresses; either may be missing. */
export interface ReadWord {
  id: Id
  refText: string
  py?: string
  score: number
  audio: string
  read_audio: string
}

export interface WordReadReportRecord {
  userid: Id
  catalog_id: Id
  article_id?: Id
  title: string
  score: number
  word_group_id?: Id
  words: ReadWord[]
}
