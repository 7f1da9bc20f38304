import { wordLesson } from '../content/articles.ts'
import { wordChapters } from '../content/wordChapters.ts'
import { type Call, defineFamily, Refusal } from '../family.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

export type WordStar = 'study' | 'read' | 'write'
/** The lit stars of each lesson. */
type Stars = Record<number, WordStar[]>

const collection = defineCollection<Stars>('word-stars')
const starsOf = (world: World, userid: number) => collection(world).get(userid) ?? {}

export function lightStar(world: World, userid: number, catalogId: unknown, star: WordStar): void {
  const lesson = wordLesson(Number(catalogId))
  if (!lesson) return
  const stars = starsOf(world, userid)
  collection(world).put(userid, { ...stars, [lesson.id]: [...new Set([...stars[lesson.id] ?? [], star])] })
}

/** The app tells only of studying; reading and writing are told by their records. */
function study({ params, user, world }: Call) {
  if (params.action !== 'study' || !wordLesson(Number(params.catalog_id))) throw new Refusal(400, '学习记录无效')
  lightStar(world, user.userid, params.catalog_id, 'study')
}

function starsInBook({ params, user, world }: Call) {
  const stars = starsOf(world, user.userid)
  const lessons = (wordChapters(Number(params.book_id)) ?? []).flatMap(unit => unit.children)
  return Object.fromEntries(lessons.filter(({ id }) => stars[id]).map(({ id }) => [id, stars[id]]))
}

/** What a pupil has done with the words of each lesson. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/word/learning/store': study,
    '/api/product/yw/word/learning/query': starsInBook,
  },
})
