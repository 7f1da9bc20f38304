import type { PinyinExercise, TextbookArticle } from '../../src/study/lessons/article.ts'
import type { Catalog, CatalogEntry, ChapterCatalog } from '../../src/study/lessons/catalog.ts'
import type { Whole } from '../family.ts'
import { allRows, books, textsOf, type Book, type Row } from './books.ts'
import { furtherTabs } from './explanations.ts'
import { readJson } from './json.ts'
import { toneDigits } from './pinyin.ts'
import { readingsOf } from './readings.ts'
import { cells, isHanzi, texts, type Line, type Text } from './texts.ts'
import { wordTables } from './words.ts'

// Pages take the id of a chapter and that of an article for each other, so every kind has a range of its own:
// articles 5xxxxx, word tables 6xxxxx, chapters 7xxxxx, headings 8xxxxx, unit readings 9xxxxx.
const WORDS_AFTER_ARTICLE = 100_000

const levels = readJson('reading-levels.json')
const categories = { poem: '古诗', ci: '古词', rhyme: '儿歌', prose: '课文', pinyin: '拼音' }

const syllables = (line?: Line) => line ? cells(line).filter(cell => isHanzi(cell.text)).map(cell => cell.py) : []

/** The first book that has a text is its home. */
const homes = new Map<string, Book>()
for (const book of books) {
  for (const text of allRows(book.chapters).flatMap(textsOf)) if (!homes.has(text.name)) homes.set(text.name, book)
}

const exercise = (rows: string[]): Whole<PinyinExercise> => ({
  text: rows,
  refText: rows.join(' ').split(' ').map(toneDigits).join(' '),
  mode: 8,
  zy_mode: 'phoneme',
})

/** A pinyin lesson is for listening and reading, never for reciting. */
export const lessonKind = (text: Text) => text.kind === 'pinyin' ? 'read' : 'speak'

/** The words of a text in one of its wordings, and how each character is read. */
export const wording = ({ plain, kind }: Pick<Text, 'plain' | 'kind'>, paragraphs: Line[]) => ({
  full_text: paragraphs.map(([words]) => words),
  text_py: plain || kind === 'pinyin' ? [] : paragraphs.flatMap(cells).map(cell => cell.py),
})

/** A text as the reading pages take it. */
export function article(text: Text, book = homes.get(text.name)!): Whole<Omit<TextbookArticle, 'reader'>> {
  const readings = readingsOf(text).map(({ name, avatar, audio, is_vip, krc }) => ({ name, avatar, audio, is_vip, krc }))
  const isVerse = text.kind !== 'prose' && text.kind !== 'pinyin'
  return {
    id: text.id,
    title: text.title[0],
    title_py: syllables(text.title),
    author: text.author?.[0] ?? '',
    author_py: syllables(text.author),
    author_age: text.era?.[0] ?? '',
    author_age_py: syllables(text.era),
    category: categories[text.kind],
    style: isVerse ? 'center' : '',
    has: lessonKind(text),
    is_pinyin: text.kind === 'pinyin' ? 1 : 0,
    is_short_article: isVerse ? 1 : 0,
    need_recite: text.recite === true ? 1 : 0,
    recite_section: Array.isArray(text.recite) ? text.recite : [],
    ...wording(text, text.paragraphs),
    pinyin_text: text.exercises?.map(exercise) ?? [],
    reading_level: levels,
    audio: readings[0]?.audio ?? '',
    krc: readings[0]?.krc ?? [],
    readers: readings,
    has_video: text.video ? 1 : 0,
    catalogs: furtherTabs(text),
    catalog_id: text.id + WORDS_AFTER_ARTICLE,
    book_id: book.book_id,
    pv_book_id: book.book_id,
    book_name: book.book_name,
    stage_id: book.stage_id,
    grade_id: book.grade_id,
  }
}

const byId = new Map(texts.map(text => [text.id, text]))

const places = new Map<number, { book: Book, row: Row }>()
for (const book of books) for (const row of allRows(book.chapters)) if (row.id) places.set(row.id, { book, row })

/** The text behind a chapter's or an article's id, and the book in which it stands there. */
export function findText(id: number) {
  const place = places.get(id)
  if (place?.row.text) return { text: textsOf(place.row)[0], book: place.book }
  const text = byId.get(id)
  return text && { text, book: homes.get(text.name)! }
}

const words = (of: Text[]): CatalogEntry[] => of.some(text => text.words) ? [{ name: '生字词', type: 'new_words', data: wordTables(of) }] : []

/** What a lesson consists of. */
export function lesson(id: number): ChapterCatalog | undefined {
  const found = findText(id)
  if (!found) return
  const { text, book } = found
  return {
    chapter_id: id,
    book_id: book.book_id,
    catalog_id: text.id + WORDS_AFTER_ARTICLE,
    catalogs: [{ name: '课文', type: 'articles', data: article(text, book) }, ...words([text])],
  }
}

/** A unit's further reading: several texts and their new words. */
export function unitReading(id: number): Catalog | undefined {
  const place = places.get(id)
  if (!place?.row.texts) return
  const { book, row } = place
  const entries = textsOf(row).map((text): CatalogEntry => ({ id: text.id, name: text.title[0], type: 'artcle', data: article(text, book) }))
  return { id, title: row.name, book_id: book.book_id, catalogs_arr: [...entries, ...words(textsOf(row)).map(table => ({ id, ...table }))] }
}

const wordLessonOf = (id: number, title: string, book: Book, of: Text[]) => ({ id, title, book_id: book.book_id, tables: wordTables(of) })
export type WordLesson = ReturnType<typeof wordLessonOf>

/** What a lesson, or a unit's further reading, teaches in new words. Its word table, its chapter and its article all lead here. */
export function wordLesson(id: number): WordLesson | undefined {
  const place = places.get(id)
  if (place?.row.texts) return wordLessonOf(id, place.row.name ?? '', place.book, textsOf(place.row))
  const found = findText(id) ?? findText(id - WORDS_AFTER_ARTICLE)
  return found && wordLessonOf(found.text.id + WORDS_AFTER_ARTICLE, found.text.title[0], found.book, [found.text])
}

/** The word tables of one lesson under an id of their own. */
export function wordCatalog(id: number): Catalog | undefined {
  const found = findText(id - WORDS_AFTER_ARTICLE)
  return found && { id, title: found.text.title[0], book_id: found.book.book_id, catalogs_arr: words([found.text]).map(table => ({ id, ...table })) }
}
