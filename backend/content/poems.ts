import { allRows, type Book, books, textsOf } from './books.ts'
import type { Text } from './texts.ts'

export const isPoem = ({ kind }: Text) => kind === 'poem' || kind === 'ci'

/** The poems of all books that are wanted, each once. */
export const poemsIn = (isWanted: (book: Book) => boolean) =>
  [...new Set(books.filter(isWanted).flatMap(({ chapters }) => allRows(chapters)).flatMap(textsOf))].filter(isPoem)
