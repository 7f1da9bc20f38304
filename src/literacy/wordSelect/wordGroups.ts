/*
 * Turns the new-word tables of a lesson into up to three groups of selectable items. Characters
 * and words end up in the same token form, so whoever shows them needs no distinction.
 */
import type { CatalogEntry, NewWordTables } from '@/study/lessons/catalog'

export interface WordSelectItem {
  id: number
  /** One for each character. */
  tokens: { pinyin: string, value: string }[]
}

export interface WordSelectGroup {
  key: 'one' | 'two' | 'three'
  level: 1 | 2 | 3
  title: string
  requirement: string
  items: WordSelectItem[]
}

/**
 * A lesson may lack a level, which then counts as an empty table.
 */
const characters = (table: NewWordTables['level_one'] = []) =>
  table.map(({ id, py, value }) => ({ id, tokens: [{ pinyin: py, value }] }))

/**
 * The id belongs to the whole word, however many tokens it has.
 */
const words = (table: NewWordTables['level_three'] = []) =>
  table.map(({ id, words }) => ({ id, tokens: words.map(({ pinyin, content }) => ({ pinyin, value: content })) }))

/** What a lesson teaches, table by table. Only single characters are read aloud. */
export function wordGroups(entries: readonly CatalogEntry[], studyType: string): WordSelectGroup[] {
  // Entries of other types or without data add nothing; several tables are joined in their order.
  const tables = entries.flatMap(entry => entry.type === 'new_words' ? entry.data ?? [] : [])
  const groups: WordSelectGroup[] = [
    { key: 'one', level: 1, title: '写字表', requirement: '学习要求：会认、会读、会写、会组词、会造句', items: tables.flatMap(table => characters(table.level_one)) },
    { key: 'two', level: 2, title: '识字表', requirement: '学习要求：会认、会读', items: tables.flatMap(table => characters(table.level_two)) },
    { key: 'three', level: 3, title: '词语表', requirement: '学习要求：掌握词语的构成、含义及用法', items: studyType === 'read' ? [] : tables.flatMap(table => words(table.level_three)) },
  ]
  // Empty groups are dropped, so reading never gets the third one.
  return groups.filter(({ items }) => items.length)
}
