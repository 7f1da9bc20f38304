/** A book as the catalog file lists it; its ids may be texts, and further fields pass through. */
export interface CatalogBook {
  book_id: number | string
  book?: string
  book_name?: string
  grade_id?: number | string
  term?: number | string
  pvw_grade_id?: number
  cover?: string
  stage?: string
  [field: string]: unknown
}

export interface TextbookStage { stage_id: number | string, stage: string, books: CatalogBook[] }
