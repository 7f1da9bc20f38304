/*
 * Builds the catalogue of study documents for all textbooks when the module loads: for each text,
 * for each unit, and for the midterm and final reviews of each term. Only the entries are built
 * then; pages, slides and sounds are made when somebody asks for previews or files. The maps
 * depend on their order, since the review lists take the documents of their texts from the map by
 * text, which must be filled before. Lookups by chapter, zone or id then hand out the same
 * objects, so drawings made once serve everywhere.
 */
import type { DocumentChapter, DocumentChapterGroup } from '../../../src/libraries/documents/answers.ts'
import type { BlobStore } from '../../blobs.ts'
import { allRows, type Book, books, printedName, type Row, type Term, textbooks, textsOf } from '../../content/books.ts'
import { isRead, readingsOf } from '../../content/readings.ts'
import { reviewDocument, type ReviewKind } from '../../content/reviewDocuments.ts'
import type { Text } from '../../content/texts.ts'
import type { Whole } from '../../family.ts'
import type { MadeObject } from '../../storage/objects.ts'
import { readText, recallText, spellWords, testPaper, traceWords, trickyPaper, wordList } from './exercises.ts'
import { lessonSlides } from './lessonSlides.ts'
import { loop, reading } from './sounds.ts'
import { pdf } from './pdf.ts'
import { presentation } from './slides.ts'
import { zip } from './zip.ts'

interface Preview {
  title: string
  file_type: string
  /** The drawings of its pages. */
  pages: string[]
}

/**
 * Listing a file costs nothing yet, as its bytes are only made by the call.
 */
export interface DocumentFile {
  filename: string
  make(): Buffer | Promise<Buffer>
}

/** Too large to be kept: it is made while it is sent. */
export interface EndlessFile {
  filename: string
  size: number
  /** What it needs for that lies there. */
  madeIn(blobs: BlobStore): MadeObject
}

export interface StudyDocument {
  id: number
  title: string
  file_type: 'pdf' | 'pptx' | 'mp3' | 'zip'
  tag: Tag
  /** Above 1 it is recommended. */
  rank: number
  /**
   * Both are functions so that the whole catalogue can be listed without drawing a page.
   */
  previews(): Preview[]
  files(): (DocumentFile | EndlessFile)[]
}

/**
 * The position of a tag decides its id, so a new one belongs at the end, or the ids of the others
 * change.
 */
const tags = ['试卷清单', '生字词', '课文', '课件', '音频', '打包下载'] as const
type Tag = typeof tags[number]

/**
 * Counting begins at 1, because 0 is taken for all tags.
 */
const tagId = (tag: Tag) => tags.indexOf(tag) + 1

export const tagsOf = (documents: StudyDocument[]) =>
  tags.filter(tag => documents.some(document => document.tag === tag)).map(tag => ({ tag_id: tagId(tag), name: tag }))

/** 0 stands for all. */
export const hasTag = ({ tag }: StudyDocument, id: number) => !id || tagId(tag) === id

/** What a document holds is only made when somebody looks at it, and then once. */
function once<T>(make: () => T): () => T {
  // The value is wrapped so that even an undefined result counts as made. If making it throws,
  // nothing is kept and the next call tries again.
  let made: { value: T } | undefined
  return () => (made ??= { value: make() }).value
}

const sheet = (id: number, tag: Tag, title: string, pages: () => string[], rank = 1): StudyDocument => {
  // Preview and PDF share these drawings, so what is downloaded is what was shown.
  const drawings = once(pages)
  return {
    id, title, file_type: 'pdf', tag, rank,
    previews: () => [{ title, file_type: 'pdf', pages: drawings() }],
    files: () => [{ filename: `${title}.pdf`, make: () => pdf(drawings()) }],
  }
}

/** What teachers and parents find for one text. */
function documentsOf(text: Text, book: Term): StudyDocument[] {
  // Each text has ten ids to itself. For text 123 the sheets are 1230 to 1233, the slides 1234,
  // the audio 1235 and the package 1236. Reordering the sheets would give their ids to other
  // documents, and the one ending in 0 is also what counts as popular when files are prepared.
  const first = text.id * 10
  const name = `《${text.title[0]}》`
  const about = text.author ? `${text.era ? `${text.era[0]}\u3000` : ''}${text.author[0]}` : '语文课文练习'
  const sheets = ([
    ['生字描红', '生字词', traceWords], ['看拼音写词语', '生字词', spellWords], ['课文填空', '课文', recallText], ['课文朗读卡', '课文', readText],
  ] as const).map(([kind, tag, draw], index) => sheet(first + index, tag, name + kind, () => draw(text, name + kind, about, book)))

  const slides = once(() => lessonSlides(text, 'Voxbell 语文', book))
  const lesson: StudyDocument = {
    id: first + 4, title: `${name}教学课件`, file_type: 'pptx', tag: '课件', rank: 2,
    previews: () => [{ title: '课件', file_type: 'pptx', pages: slides() }],
    files: () => [{ filename: `${name}教学课件.pptx`, make: () => presentation(slides()) }],
  }
  const sounds = () => readingsOf(text).map(({ name: reader, file }): DocumentFile => ({ filename: `${name}范读（${reader}）.mp3`, make: () => reading(file) }))
  // Without a reading there is no audio document, and its id stays unused.
  const audio: StudyDocument[] = isRead(text)
    ? [{ id: first + 5, title: `${name}范读音频`, file_type: 'mp3', tag: '音频', rank: 1, previews: () => [], files: sounds }]
    : []

  // The reading card, the fourth sheet, is left out of the package.
  const packed = sheets.slice(0, 3)
  // The cast holds because sheets and readings only have files that are made whole. An endless
  // file couldn't be packed here.
  const inside = () => [...packed.flatMap(document => document.files()), ...sounds()] as DocumentFile[]
  const pack: StudyDocument = {
    id: first + 6, title: `${name}全套练习`, file_type: 'zip', tag: '打包下载', rank: 2,
    // The package already bears the name of the text, so its previews show only the kind of sheet.
    previews: () => packed.flatMap(document => document.previews().map(preview => ({ ...preview, title: preview.title.replace(name, '') }))),
    // The archive comes first, then each file in it on its own. Opening the archive makes all of
    // them.
    files: () => [
      { filename: `${name}全套练习.zip`, make: async () => zip(await Promise.all(inside().map(async ({ filename, make }) => ({ name: filename, bytes: await make() })))) },
      ...inside(),
    ],
  }
  return [...sheets, lesson, ...audio, pack]
}

const hasExercises = ({ words, kind }: Text) => !!words && kind !== 'pinyin'
/**
 * A text that stands in several rows is taken once, at its first place.
 */
const learned = (rows: Row[]) => [...new Set(allRows(rows).flatMap(textsOf))].filter(hasExercises)

/** Later books have some texts again. Their sheets are for the pupils of the first one. */
const byText = new Map<number, StudyDocument[]>()
// The first textbook in the list that has a text wins, and its term also decides about the pinyin.
for (const book of textbooks) for (const text of learned(book.chapters)) if (!byText.has(text.id)) byText.set(text.id, documentsOf(text, book))

/** The same texts are asked about three times a term, each time in another way. A unit has so few that its first edition may leave hardly a word to write. */
const EDITIONS = { unit: [0, 3, 4, 5], midterm: [1], final: [2] }

/**
 * The part before the first space, or the whole name if there is none.
 */
const unitName = ({ name = '' }: Row) => name.split(' ')[0]!

/**
 * Uses the unit's id times ten, and one more for the word list. These ids share one map with those
 * of the texts, so they must not meet. A unit without texts for exercises has no tests.
 */
function unitTests(unit: Row, book: Book): StudyDocument[] {
  const texts = learned([unit])
  if (!texts.length) return []
  const about = printedName(book)
  const [paper, list] = [`${unitName(unit)}检测卷`, `${unitName(unit)}知识清单`]
  return [
    sheet(unit.id! * 10, '试卷清单', paper, () => testPaper(texts, paper, about, book, EDITIONS.unit), 2),
    sheet(unit.id! * 10 + 1, '试卷清单', list, () => wordList(texts, list, `${about}\u3000${unit.name}`)),
  ]
}

/** Lessons outside all units are one of their own. */
function unitsOf({ book_id, chapters }: Book): Row[] {
  const loose = chapters.filter(row => !row.children)
  // This additional unit borrows the id of the book, and exists only if one of its lessons has
  // something to practise.
  return [...chapters.filter(row => row.children), ...learned(loose).length ? [{ id: book_id, name: '更多课文', children: loose }] : []]
}

const units = textbooks.flatMap(unitsOf)
/**
 * The units are built anew here, so they are matched by id and not by identity.
 */
const byUnit = new Map(textbooks.flatMap(book => unitsOf(book).map(unit => [unit.id!, unitTests(unit, book)] as const)))

/** One lesson's documents, or the tests of one unit. */
export function chapter(id: number): { name: string, documents: StudyDocument[] } | undefined {
  // A lesson without an id of its own goes by that of its first text. Units are found in the same
  // search, so their ids must differ from those of lessons.
  const row = allRows(units).find(row => (row.id ?? (row.text ? textsOf(row)[0]!.id : 0)) === id)
  if (!row) return
  // A unit shows only its own tests, not the documents of its lessons.
  const texts = row.children ? [] : learned([row])
  return {
    name: row.children ? `${unitName(row)}检测` : row.name ?? textsOf(row)[0]?.title[0] ?? '',
    documents: byUnit.get(id) ?? texts.flatMap(text => byText.get(text.id)!),
  }
}

/** The lessons of a unit for which there are documents, and last its test. */
function entriesOf(unit: Row): (DocumentChapter & Whole<Pick<DocumentChapter, 'state'>>)[] {
  // Has to follow the same rule for ids as the search in chapter, whose result is taken for
  // granted below.
  const lessons = unit.children!.map(row => row.id ?? textsOf(row)[0]!.id)
  const entries: Pick<DocumentChapter, 'id' | 'catalog'>[] = [...lessons.map(id => ({ id })), { id: unit.id!, catalog: 'unit' }]
  return entries.flatMap((entry) => {
    const { name, documents } = chapter(entry.id)!
    // Lessons without documents are dropped, and so is a unit's test if there is none.
    return documents.length ? [{ ...entry, name, state: 'enable' }] : []
  })
}

/** The chapters of a book for which there are documents. */
export const chaptersOf = (book: Book) =>
  unitsOf(book).map((unit): Whole<DocumentChapterGroup> => ({ id: unit.id!, name: unit.name!, children: entriesOf(unit) })).filter(({ children }) => children.length)

const isSameTerm = (one: Term, other: Term) => one.grade_id === other.grade_id && one.term === other.term

const MIDTERM = 8
export const FINAL = 9
export const zoneNames: Record<number, string> = { [MIDTERM]: '期中复习', [FINAL]: '期末复习' }

/**
 * Runs for each term while the module loads, so it may only describe the sheets and leaves drawing
 * to their callbacks.
 */
function papers(zone: number, term: Term): StudyDocument[] {
  const all = learned(textbooks.filter(book => isSameTerm(book, term)).flatMap(({ chapters }) => chapters))
  // Half of the texts, rounded up: of 7 the first 4.
  const texts = zone === MIDTERM ? all.slice(0, Math.ceil(all.length / 2)) : all
  const about = printedName(textbooks.find(book => isSameTerm(book, term))!)
  // All three are called alike, though the second has no use for the texts. The order of the keys
  // is the order in which the reviews are listed.
  const draw: Record<ReviewKind, typeof wordList> = {
    'basic': wordList,
    'strengthen': (_, title, about) => trickyPaper(title, about, term),
    'mock-exam': (texts, title, about) => testPaper(texts, title, about, term, EDITIONS.final),
  }
  if (zone === FINAL) {
    const reviews = (Object.keys(draw) as ReviewKind[]).map((kind) => {
      const { id, title } = reviewDocument(kind, term)
      return sheet(id, '试卷清单', title, () => draw[kind](texts, title, about), 2)
    })
    // These are the very objects of the map by text. A text that an earlier book had first brings
    // along the sheets made for that book.
    return [...reviews, bedtime(texts, term, about), ...texts.flatMap(text => byText.get(text.id)!)]
  }
  // Grade 3, term 1 begins at 400,310. The midterm sheets add 5 and 6 to this, and the audio of
  // the final review adds 9.
  const first = 400_000 + term.grade_id * 100 + term.term * 10
  return [
    sheet(first + 5, '试卷清单', '期中知识清单', () => wordList(texts, '期中知识清单', about)),
    sheet(first + 6, '试卷清单', '期中模拟卷', () => testPaper(texts, '期中模拟卷', about, term, EDITIONS.midterm), 2),
    ...texts.flatMap(text => byText.get(text.id)!),
  ]
}

/** All texts of a term again and again, for evenings and long drives. */
function bedtime(texts: Text[], { grade_id, term }: Term, about: string): StudyDocument {
  const files = once(() => {
    // Only the first reading of each text is used, and texts without one are skipped.
    const sounds = texts.flatMap(text => readingsOf(text).slice(0, 1).map(({ file }) => ({ text, file })))
    return [
      ...sounds.map(({ text, file }) => ({ filename: `${text.title[0]}.mp3`, make: () => reading(file) })),
      loop('全部课文循环听（无损音质）.wav', sounds.map(({ file }) => file)),
    ]
  })
  // The list of files is remembered, but each sound is still fetched anew when it is made.
  return { id: 400_000 + grade_id * 100 + term * 10 + 9, title: `${about}课文循环听`, file_type: 'mp3', tag: '音频', rank: 1, previews: () => [], files }
}

/**
 * The key holds zone, grade and term, such as 8 3 1, and the zone is read back from it. Two books
 * of the same term share a key and lead to equal lists.
 */
const byZone = new Map(textbooks.flatMap(book => [MIDTERM, FINAL].map(zone => [`${zone} ${book.grade_id} ${book.term}`, book] as const))
  .map(([key, book]) => [key, papers(Number(key.split(' ')[0]), book)]))

/**
 * An unknown zone or term gives an empty list.
 */
export const zone = (id: number, gradeId: number, term: number): StudyDocument[] => byZone.get(`${id} ${gradeId} ${term}`) ?? []

/**
 * Documents of a text come in again through the zones, but as the same object under the same id.
 * Two different documents with one id would leave only the later one to be found.
 */
const all = new Map([...byText.values(), ...byUnit.values(), ...byZone.values()].flat().map(document => [document.id, document]))

export const findDocument = (id: number) => all.get(id)

/** Books for further reading lead to the textbook of their term. */
export function findTextbook(id: number): Book | undefined {
  const book = books.find(other => other.book_id === id)
  // Undefined if the id is unknown or no textbook has the same grade and term.
  return book && (textbooks.includes(book) ? book : textbooks.find(other => isSameTerm(other, book)))
}
