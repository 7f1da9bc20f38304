import type { TextbookArticle } from '@/study/lessons/article'
import type { CatalogEntry } from '@/study/lessons/catalogCache'

/** What the lesson teaches to write and to recognise, and its words. A lesson may lack any of them. */
export interface NewWordTables {
  level_one?: NewCharacter[]
  level_two?: NewCharacter[]
  level_three?: NewWord[]
}

interface NewCharacter { id: number, py: string, value: string }
export interface NewWord { id: number, value: string, words: { pinyin: string, content: string }[] }

const LAST_GRADE_WITH_PINYIN = 3

export const articleOf = (entries: readonly CatalogEntry[] = []): TextbookArticle | undefined =>
  entries.find(({ type }) => type === 'articles')?.data as TextbookArticle | undefined

/** Older pupils read without pinyin. */
export function needsPinyin({ text_py, grade_id }: TextbookArticle): boolean {
  const grade = Number(grade_id)
  return !!text_py?.length && grade >= 1 && grade <= LAST_GRADE_WITH_PINYIN
}
