import { readJson } from './json.ts'
import { type Text, textNamed } from './texts.ts'

/**
 * What each book taught, and wanted to be recited, while most books had only two or three lessons.
 * Plans that pupils began then are about these texts, and so are their levels, however many lessons the books have now. Nothing is ever added here.
 */
const earlier = readJson('earlier-books.json') as Record<string, { learned: string[], recited: string[] }>

export const learnedEarlier = (bookId: number): Text[] => (earlier[bookId]?.learned ?? []).map(textNamed)
export const recitedEarlier = (bookId: number): Text[] => (earlier[bookId]?.recited ?? []).map(textNamed)

const taughtEarlier = new Set(Object.values(earlier).flatMap(({ learned }) => learned))
/** Those that taught words then come first, both among themselves in their order. */
export const earlierFirst = (texts: Text[]): Text[] => [true, false].flatMap(wanted => texts.filter(({ name }) => taughtEarlier.has(name) === wanted))
