import { allRows, type Book, books, textsOf } from './books.ts'
import { readJson } from './json.ts'
import { type Text, textNamed } from './texts.ts'

export const isPoem = ({ kind }: Text) => kind === 'poem' || kind === 'ci'

/** The poems of all books that are wanted, each once. */
export const poemsIn = (isWanted: (book: Book) => boolean) =>
  [...new Set(books.filter(isWanted).flatMap(({ chapters }) => allRows(chapters)).flatMap(textsOf))].filter(isPoem)

const THREE_HUNDRED = 88
const PRIMARY = 93

/** What is recited beside the textbook. Like a textbook, each has an id, a name and its poems. */
export const poemCollections = [
  { book_id: PRIMARY, book_name: '小学必背古诗文', desc: '小学里最常背的七十五首古诗' },
  { book_id: THREE_HUNDRED, book_name: '古诗三百首', desc: '从先秦到近代，最值得记在心里的诗词' },
].map(collection => ({ ...collection, poems: poemsIn(({ book_id }) => book_id === collection.book_id) }))

/** The poems that are listed where no book, poet or theme is chosen. */
export const poemLibrary = poemCollections.find(({ book_id }) => book_id === THREE_HUNDRED)!.poems

/** What can be found by poet and theme: the library, and what only textbooks have. */
export const allPoems = [...new Set([...poemLibrary, ...poemsIn(() => true)])]

const mustRecite = readJson('must-recite.json') as { books: number[], poems: string[] }[]

/** What a textbook wants to be known by heart: the poems of its lessons, and those that stand at the end of its units. */
export function poemsOfBook(id: number): Text[] {
  const collection = poemCollections.find(({ book_id }) => book_id === id)
  if (collection) return collection.poems
  const further = mustRecite.find(({ books }) => books.includes(id))?.poems ?? []
  return [...new Set([...poemsIn(({ book_id }) => book_id === id), ...further.map(textNamed)])]
}

export interface Poet { id: number, name: string, first_letter: string, age: string, intro: string }
export const poets = readJson('poets.json') as Poet[]

export const poemThemes = (readJson('poem-themes.json') as { id: number, title: string, picture: string, intro: string, poems: string[] }[])
  .map(theme => ({ ...theme, poems: theme.poems.map(textNamed) }))
