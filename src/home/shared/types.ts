/** What a pupil has read in the morning programme. */
export interface MorningStatistic { done_day?: number, read_count?: number, today_read_count?: number }

/** Today's reading contest. */
export interface PoemChallenge {
  title?: string
  content?: string
  /** How many take part. */
  total?: number
  users?: { avatar?: string }[]
}

/** The newest homework of the pupil's class. A pupil may belong to a class that has none. */
export interface LatestHomework {
  is_student?: boolean
  homework?: { class_id?: number | string, notice?: string, title?: string, /** Of the account's children that still have to do it, with "、" between them. */ nickname?: string } | null
}

export interface ReferenceBookCard { book_cover?: string, book_title?: string, book_desc?: string }

/** Someone who came by a pupil's invitation carries this in the address. */
export interface HomeEntryQuery { invite_user?: string, pv_uid?: string }

/** One of the learning apps that the server offers to a channel. */
export interface OfferedTool { name: string }
