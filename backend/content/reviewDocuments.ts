import { books } from './books.ts'

// The papers with which pupils prepare for the final exam. The document library has them, and the review plans lead there.

export type ReviewKind = 'basic' | 'strengthen' | 'mock-exam'

const titles: Record<ReviewKind, string> = { 'basic': '基础知识清单', 'strengthen': '易错题强化练习', 'mock-exam': '期末模拟卷' }
const kinds = Object.keys(titles) as ReviewKind[]

export interface ReviewDocument { id: number, kind: ReviewKind, title: string, grade_id: number, term: number }

/** Both editions of a textbook share their papers. */
export const reviewDocument = (kind: ReviewKind, { grade_id, term }: { grade_id: number, term: number }): ReviewDocument => ({
  id: 400_000 + grade_id * 100 + term * 10 + kinds.indexOf(kind),
  kind,
  title: titles[kind],
  grade_id,
  term,
})

export const reviewDocuments: ReviewDocument[] = [...new Map(books
  .filter(({ term }) => term)
  .flatMap(book => kinds.map(kind => reviewDocument(kind, book)))
  .map(document => [document.id, document])).values()]
