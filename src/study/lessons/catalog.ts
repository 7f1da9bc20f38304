import type { TextbookArticle } from './article'

interface NewCharacter { id: number, py: string, value: string }
interface NewWord { id: number, value: string, words: { pinyin: string, content: string }[] }

/** What a lesson teaches to write and to recognise, and its words. A lesson may lack any of them. */
export interface NewWordTables {
  level_one?: NewCharacter[]
  level_two?: NewCharacter[]
  level_three?: NewWord[]
}

interface Entry<Type, Data> { type: Type, data: Data, name?: string, id?: number }

/** A text, or tables of new words. The texts of a unit's further reading are called "artcle". */
export type CatalogEntry = Entry<'articles', TextbookArticle> | Entry<'artcle', TextbookArticle> | Entry<'new_words', NewWordTables>

/** Everything that belongs to a lesson. */
export interface ChapterCatalog { catalogs: CatalogEntry[], chapter_id?: number, catalog_id?: number, book_id?: number }

/** A unit's further reading, or the word tables of a lesson. */
export interface Catalog { catalogs_arr: CatalogEntry[], id?: number, title?: string, book_id?: number }

export const articleOf = (entries: readonly CatalogEntry[] = []) => entries.find(entry => entry.type === 'articles')?.data
