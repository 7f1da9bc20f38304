/** A pupil's best reading of a text. */
export interface ReadingRankRow {
  userid: number
  nickname: string
  avatar: string
  avatar_frame_img?: string
  honor_title_img?: string
  /** Flowers that the pupil received. */
  user_flower?: number
  point_num?: number
  record_id?: number | string
  chapter_id?: number
  chapter_name?: string
  /** Difficulty of the reading, 1 to 3. */
  level?: number
  /** 0 or missing when the pupil's own reading isn't good enough for a place. */
  rank?: number
  /** Paragraphs that were read; none for the whole text. */
  read_sections?: number[]
  score: number
  audio_url: string
}

/** The best readings of a text at one level, and the viewer's own. */
export interface ReadingRank { list?: ReadingRankRow[], oneself_record?: ReadingRankRow | null, chapter_name?: string }
