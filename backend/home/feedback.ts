/*
 * Takes error reports from signed-in pupils and keeps them in one store collection. A call's
 * params pass through a check that either throws a refusal with status 400 or returns just the
 * known fields. The result is stored under a fresh UUID together with the caller's id and the
 * time. The controls entry lists the same collection.
 */
import { randomUUID } from 'node:crypto'
import { LONGEST, MOST_IMAGES } from '../../src/home/feedback/rules.ts'
import { defineFamily, type Params, Refusal } from '../family.ts'
import { defineCollection } from '../store.ts'

/** An error that a pupil found in a text. */
interface Feedback {
  id: string
  userid: number
  at: number
  book_name: string
  article_title: string
  type: number
  image_urls: string[]
  description: string
}

const TYPES = 5

export const feedback = defineCollection<Feedback>('feedback')

function checked({ book_name, article_title, type, image_urls, description }: Params) {
  // Left-out images count as none, so the array check below gets `[]`.
  const images: unknown = image_urls ?? []
  if (typeof description !== 'string' || !description.trim()) throw new Refusal(400, '请填写描述')
  if (description.length > LONGEST) throw new Refusal(400, `描述不能超过${LONGEST}字`)
  if (!Number.isInteger(type) || type < 1 || type > TYPES) throw new Refusal(400, '请选择错误类型')
  if (!Array.isArray(images) || images.length > MOST_IMAGES || !images.every(image => typeof image === 'string')) throw new Refusal(400, '截图无效')
  return { book_name: String(book_name ?? ''), article_title: String(article_title ?? ''), type, image_urls: images, description }
}

/** Errors in texts, words and recordings, as pupils report them. */
export const family = defineFamily({
  signedIn: {
    '/api/product/feedback'({ params, user, world }) {
      const id = randomUUID()
      // `checked` runs while the arguments are built, so a refusal leaves nothing stored.
      feedback(world).put(id, { id, userid: user.userid, at: Date.now(), ...checked(params) })
      return null
    },
  },
  controls: {
    feedback: (_, world) => feedback(world).list(),
  },
})
