import type { TimedText } from '../text/timing'

/** A text of a textbook, as the server sends it. */
export interface TextbookArticle {
  id: number
  title: string
  /** One syllable for each Chinese character of the title; author and era have theirs, too. */
  title_py?: string[]
  author?: string
  author_py?: string[]
  /** The author's era. */
  author_age?: string
  author_age_py?: string[]
  category?: string
  /** "center" sets the text like a poem. */
  style?: string
  /** The paragraphs. */
  full_text: string[]
  /** One entry for each character of all paragraphs, empty for marks. */
  text_py?: string[]
  /** Not empty in a pinyin lesson, which is read exercise by exercise. */
  pinyin_text?: PinyinExercise[]
  is_pinyin?: number
  /** A short text is read whole, without a choice of paragraphs. */
  is_short_article?: number | boolean
  /** 1 when the whole text must be known by heart. */
  need_recite?: number
  /** Orders of the paragraphs that must be known by heart. */
  recite_section?: number[] | string
  reading_level?: ReadingLevel[]
  /** "read" marks a lesson that is never recited. */
  has?: string
  has_video?: number
  /** The default reading and its timing, paragraph by paragraph. */
  audio?: string
  krc?: TimedText[][]
  readers?: ReaderEntry[]
  /** Stands in when there are no readers. */
  reader?: ReaderEntry
  catalogs?: ArticleCatalogEntry[]
  catalog_id?: number
  book_id?: number
  pv_book_id?: number
  book_name?: string
  stage_id?: number
  grade_id?: number
}

/** A text that stands in no textbook. */
export interface MaterialArticle extends TextbookArticle {
  /** "MorningReading" or "TongueTwister". */
  from?: string
  audio_full_url?: string
}

export interface PinyinExercise {
  text: string[]
  /** Words separated by spaces. */
  refText: string
  mode?: number
  /** The speech service's mode. */
  zy_mode?: string
}

export interface ReadingLevel { level: number, title: string, desc: string, content: string }

export interface ReaderEntry {
  name: string
  avatar?: string
  audio: string
  krc?: TimedText[][]
  is_vip?: number
  desc?: string
}

/** A further tab of the text; which fields it has depends on its type. */
export interface ArticleCatalogEntry {
  name: string
  type: string
  text?: string[]
  translation?: string[]
  intro?: string
}

export type NormalizedArticle = TextbookArticle & { text_py: string[] }

/** As the practice takes it. Several exercises can't be read as one short text. */
export function normalizeArticle(article: TextbookArticle): NormalizedArticle {
  const isReadWhole = (article.pinyin_text?.length ?? 0) <= 1
  return { ...article, text_py: article.text_py ?? [], need_recite: Number(article.need_recite) || 0, is_short_article: isReadWhole && article.is_short_article }
}
