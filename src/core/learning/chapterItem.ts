/** An entry of a textbook's chapters: a text, or a heading over others. */
export interface ChapterItem {
  id: number
  name?: string
  /** That of the text, where the chapter has another name. */
  title?: string
  desc?: string
  abstract?: string
  tag?: string
  /** The article that its stars belong to. */
  aid?: number
  /** "disable" for what can't be listened to. */
  state?: string
  /** "unit" is a unit's further reading, "sync_unit" a unit of the reading book beside the textbook. */
  catalog?: string
  unit_index?: number
  /** "read" is a lesson that is only listened to and read. */
  has?: string
  children?: ChapterItem[]
}

export interface BookChapters {
  chapter: ChapterItem[]
  book_id?: number
  book_name?: string
  stage_id?: number
  grade_id?: number
  /** 0 for what isn't a textbook. */
  term?: number
  /** How many texts can be listened to. */
  audio_num?: number
  version_name?: string
  learn_num?: number
  pv_book_id?: number
}
