import type { Account } from '../accounts.ts'
import { findText } from '../content/articles.ts'
import { books } from '../content/books.ts'
import { isPoem, poemsIn } from '../content/poems.ts'
import { type Text, texts } from '../content/texts.ts'
import { type Call, defineFamily } from '../family.ts'
import { totals } from '../reading/record.ts'
import { allReadings } from '../reading/store.ts'

/** From this score on a recitation counts as a good one. */
const GOOD = 90
const PRIMARY = 1

/** What is recited beside the textbook. Like a textbook, each has an id and a name. */
const collections = [
  { book_id: 93, book_name: '小学必背古诗文', poems: poemsIn(({ stage_id }) => stage_id === PRIMARY) },
  { book_id: 88, book_name: '古诗三百首', poems: texts.filter(isPoem) },
]

/** The pupil's best score for each recited poem. */
function recitedPoems({ user, world }: Pick<Call<Account | null>, 'user' | 'world'>) {
  const scores = new Map<number, number>()
  for (const record of allReadings(world)) {
    if (record.kind !== 'recite' || !record.complete || record.userid !== user?.userid) continue
    const text = findText(record.articleId)?.text
    if (text && isPoem(text)) scores.set(text.id, Math.max(scores.get(text.id) ?? 0, totals(record).score))
  }
  return scores
}

function summary(call: Call<Account | null>) {
  const scores = recitedPoems(call)
  const progress = ({ poems, ...book }: { book_id: number, book_name: string, poems: Text[] }) =>
    ({ ...book, recite_count: poems.filter(({ id }) => scores.has(id)).length, total_count: poems.length })

  const book_id = Number(call.params.book_id)
  const book_name = books.find(book => book.book_id === book_id)?.book_name ?? ''
  return {
    book: progress({ book_id, book_name, poems: poemsIn(book => book.book_id === book_id) }),
    recommend: collections.map(progress),
    summary: { total_count: scores.size, over_count: [...scores.values()].filter(score => score >= GOOD).length, limit_score: GOOD },
  }
}

/** The library of poems: what the pupil knows by heart. */
export const family = defineFamily({
  anyone: { '/api/product/yw/poem/summary': summary },
})
