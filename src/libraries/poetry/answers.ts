/** A poem as the lists show it. */
export interface PoemItem {
  /** The article's id, for poems of the library. */
  id?: number
  /** The lesson's id, for those that stand in a textbook only. */
  pv_chapter_id?: number
  title: string
  author?: string
  /** The poet's dynasty. */
  author_age?: string
  abstract?: string
  cover?: string
}

export interface PoetItem {
  id: number
  name: string
  image_url?: string
  /** The letter under which the poet stands in the list. */
  first_letter?: string
  /** The dynasty, under one name or the other. */
  age?: string
  author_age?: string
  poem_total?: number
}

export interface PoemTheme { id: number, title: string, image_url?: string, intro?: string, poem_total?: number }

/** How far a pupil has come in a textbook's poems or in a collection. */
export interface PoemProgress { book_id: number, book_name?: string, recite_count?: number, total_count?: number }

export interface PoemSummary {
  book?: PoemProgress
  recommend?: PoemProgress[]
  summary?: {
    total_count?: number
    /** Recited with `limit_score` or more. */
    over_count?: number
    limit_score?: number
  }
}

export interface PoemShelves { authors?: PoetItem[], themes?: PoemTheme[] }

export interface PoetList { list?: PoetItem[], recommend?: PoetItem[] }

export interface PoetsPoems { list?: PoemItem[], author?: { name?: string, intro?: string } }

export interface PoemList { list?: PoemItem[] }

export interface PoemBook extends Partial<PoemProgress> { list?: PoemItem[], desc?: string }
