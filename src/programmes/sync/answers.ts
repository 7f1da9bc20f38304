/** A book as the file lists it. Its fields have several names. */
export interface ListedBook {
  book_id?: number | string
  id?: number | string
  book?: string
  name?: string
  book_name?: string
  term?: number | string
  term_id?: number | string
  grade_id?: number
  show_book?: string
}

export interface ListedStage { stage_id: number | string, stage: string, books?: ListedBook[] }
