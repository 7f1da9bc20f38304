import { findText } from '../content/articles.ts'
import { books } from '../content/books.ts'
import { articlesOf } from '../content/chapters.ts'
import { readable } from '../content/readable.ts'
import { countListening, LEAST_HEARD } from '../core/statistics.ts'
import { defineFamily, Refusal } from '../family.ts'
import { madeAt } from '../workDates.ts'
import { between, defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import { newRecordId, notePractice, practiceLog } from './practice-log.ts'

export type StarKind = 'listen' | 'read' | 'recite'

/** What a pupil has done with a text: the lit stars, and when the text was studied last. */
interface Study { stars: StarKind[], at: number }
type Studies = Record<string, Study>

const allStudies = defineCollection<Studies>('stars', [], { mayMissRows: true })
const studiesOf = (world: World, userid: number) => allStudies(world).get(userid) ?? {}
const keep = (world: World, userid: number, studies: Studies) => allStudies(world).put(userid, studies)

/** Studies are kept under the text's own id. Callers may know that of its lesson. */
const ownId = (id: number) => findText(id)?.text.id ?? id

/** Notes that a text was listened to, read or recited at that time, and lights its star if that was earned. */
export function noteStudy(world: World, userid: number, articleId: number, kind: StarKind, at: number, isEarned = true): void {
  const id = ownId(articleId)
  const studies = studiesOf(world, userid)
  const stars = new Set(studies[id]?.stars)
  if (isEarned) stars.add(kind)
  keep(world, userid, { ...studies, [id]: { stars: [...stars], at: Math.max(at, studies[id]?.at ?? 0) } })
}

/** Answers under the ids that were asked for. */
function progress(world: World, userid: number, ids: number[]) {
  const all = studiesOf(world, userid)
  const studied = ids.flatMap((id) => {
    const study = all[ownId(id)]
    return study ? [{ id, ...study }] : []
  })
  const [latest] = [...studied].sort((one, other) => other.at - one.at)
  return {
    light_ups: Object.fromEntries(studied.filter(({ stars }) => stars.length).map(({ id, stars }) => [id, stars])),
    latest: latest ? { article_id: latest.id } : null,
  }
}

const HOUR = 60 * 60 * 1000
const counted = new WeakMap<World, { until: number, learners: Map<number, number> }>()

/** How many pupils have studied a text of this book; nothing for none. Devices keep the answer for an hour, so it is as old here. */
export function learnersOf(world: World, bookId: number): number | undefined {
  let count = counted.get(world)
  if (!count || Date.now() > count.until) counted.set(world, count = { until: Date.now() + HOUR, learners: countLearners(world) })
  return count.learners.get(bookId)
}

function countLearners(world: World): Map<number, number> {
  const booksWith = new Map<string, number[]>()
  for (const { book_id } of books) for (const article of articlesOf(book_id)) booksWith.set(String(article), [...booksWith.get(String(article)) ?? [], book_id])
  const learners = new Map<number, number>()
  for (const studies of allStudies(world).each()) {
    for (const id of new Set(Object.keys(studies).flatMap(article => booksWith.get(article) ?? []))) learners.set(id, (learners.get(id) ?? 0) + 1)
  }
  return learners
}

/** The stars of the signed-in pupil. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/learning/query/v3': ({ user, params, world }) => progress(world, user.userid, articlesOf(Number(params.book_id))),
    '/api/product/yw/learning/query/v4': ({ user, params, world }) => progress(world, user.userid, [params.article_ids ?? []].flat().map(Number)),
    '/api/product/yw/learning/reset': ({ user, params, world }) => {
      const studies = studiesOf(world, user.userid)
      for (const id of articlesOf(Number(params.book_id))) if (studies[id]) studies[id].stars = []
      keep(world, user.userid, studies)
    },
    // Reading and reciting are told by their own records, which carry a score.
    '/api/product/yw/learning/store': ({ user, params, world }) => {
      if (params.action !== 'listen' || !(Number(params.article_id) > 0)) throw new Refusal(400, '学习记录无效')
      const at = madeAt(params)
      noteStudy(world, user.userid, Number(params.article_id), 'listen', at)
      const others = practiceLog(world).where({ userid: user.userid, action: 'listen', complete: true, at: between(at - LEAST_HEARD, at + LEAST_HEARD) })
      countListening(world, user.userid, at, others.map(heard => heard.at))
      notePractice(world, {
        id: newRecordId(world),
        userid: user.userid,
        action: 'listen',
        from: 'textbook',
        title: readable(Number(params.article_id))?.title ?? '课文',
        at,
        complete: true,
        chapter_id: Number(params.article_id),
        ...Number(params.book_id) > 0 && { book_id: Number(params.book_id) },
        group: 'primary-textbook',
      })
    },
  },
})
