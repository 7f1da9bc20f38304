type Id = number | string

/** What a pupil may do with a textbook, and where its pages come from. */
export interface EbookAccess {
  status?: string
  /** One of `SOURCE`. */
  third_party?: number
  method?: string
  buy_link?: string
  rid?: Id
  res_id?: Id
  book_id?: Id
  title?: string
  version?: string
  stage_id?: Id
  host?: string
  token?: string
  outUserId?: string
}

export interface EbookChapter {
  catalogName: string
  /** First and last page, as a number or its digits. Some groups leave them to what belongs to them. */
  pns?: Id
  pne?: Id
  children?: EbookChapter[]
  expanded?: boolean
}

export interface EbookClip { zurl?: string, zc?: string }

interface Corners { x1: number, x2: number, y1: number, y2: number }

export interface EbookPageAnswer {
  pageImgUrl: string
  pageWidth: number
  pageHeight: number
  pc?: EbookClip[]
  rs?: (Corners & { pcno: Id })[]
  /** The key of the regions' coordinates. */
  rs_num: number
}
