import { type PinyinRow, rowText, zipPinyin } from '../text/cells'
import type { PinyinExercise, TextbookArticle } from './article'
import { uniquePositiveIds } from './ids'

/** What a pupil can choose to read. */
export interface PracticeParagraph {
  /** From 1. */
  order: number
  text: string
  tokens: PinyinRow
  /** Only of an exercise: its lines. */
  rows?: PinyinRow[]
  exercise?: PinyinExercise
  /** Must be known by heart. */
  fullBack: boolean
}

export const oneSpaced = (text: string): string => text.replace(/\s+/g, ' ')

/** The paragraphs, character by character with their pinyin. */
export const tokenizeArticle = (article: Pick<TextbookArticle, 'full_text' | 'text_py'>): PinyinRow[] =>
  zipPinyin(article.full_text, article.text_py ?? [])

/** A short text has none: it is read whole. */
export function practiceParagraphs(article: TextbookArticle): PracticeParagraph[] {
  const byHeart = new Set(uniquePositiveIds(article.recite_section))
  const rows = tokenizeArticle(article)
  if (article.pinyin_text?.length) {
    return article.pinyin_text.map((exercise, index) => ({
      order: index + 1,
      text: oneSpaced(exercise.text.join(' ')),
      tokens: [],
      rows: rows.splice(0, exercise.text.length),
      exercise,
      fullBack: byHeart.has(index + 1),
    }))
  }
  if (article.is_short_article) return []
  return rows.filter(row => row.length)
    .map((row, index) => ({ order: index + 1, text: rowText(row), tokens: row, fullBack: byHeart.has(index + 1) }))
}
