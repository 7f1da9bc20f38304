import { type Call, defineFamily, type Params, Refusal } from '../family.ts'
import type { World } from '../world.ts'
import { lightStar } from './wordStars.ts'

/** A practice of words as the app handed it in, with whose it is and when it was made. */
export interface WordRecord extends Params { id: number, userid: number, at: number, words: Params[] }

const MOST_WORDS = 1000
const STAR_FROM = 80

export const wordReadings = ({ store }: World) => store.collection<WordRecord>('word-readings')
export const dictations = ({ store }: World) => store.collection<WordRecord>('dictations')

const amount = (value: unknown, most = Infinity) => Math.min(most, Math.max(0, Number(value) || 0))

function keep(records: ReturnType<typeof dictations>, { params, user }: Call, told: Params) {
  const { words } = params
  if (!Array.isArray(words) || !words.length || words.length > MOST_WORDS) throw new Refusal(400, '练习内容不完整，请重新提交')
  const id = records.list().length + 1
  records.put(id, {
    title: String(params.title ?? ''),
    catalog_id: amount(params.catalog_id),
    word_group_id: params.word_group_id ? String(params.word_group_id) : '',
    duration: amount(params.duration),
    words,
    ...told,
    id,
    userid: user.userid,
    at: Date.now(),
  })
  return { record_id: id }
}

/** Shared cards open records, so any signed-in pupil may read one. */
function found(records: ReturnType<typeof dictations>, id: unknown) {
  const record = records.get(String(id))
  if (!record) throw new Refusal(404, '记录不存在或已失效')
  return record
}

function storeDictation(call: Call) {
  const { params, user, world } = call
  const answer = keep(dictations(world), call, { type: Number(params.type) === 2 ? 2 : 1, error_count: amount(params.error_count) })
  lightStar(world, user.userid, params.catalog_id, 'write')
  return answer
}

function storeReading(call: Call) {
  const { params, user, world } = call
  const score = amount(params.score, 100)
  const answer = keep(wordReadings(world), call, {
    article_id: params.article_id ? String(params.article_id) : '',
    score,
    tone_score: amount(params.tone_score, 100),
    phn_score: amount(params.phn_score, 100),
  })
  if (score >= STAR_FROM) lightStar(world, user.userid, params.catalog_id, 'read')
  return answer
}

/** The app hands in the sounds without the address of their server. */
export const heardWord = ({ origin }: World, word: Params): Params => ({
  ...word,
  score: amount(word.overall, 100),
  audio: word.audio ? `${origin}/${word.audio}` : '',
  read_audio: word.read_audio ? `${origin}/cos/${word.read_audio}` : '',
})

function reading({ params, world }: Call) {
  const record = found(wordReadings(world), params.record_id)
  return { ...record, words: record.words.map(word => heardWord(world, word)) }
}

/** Dictations and readings of words. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/word/write/record/store': storeDictation,
    '/api/product/yw/word/write/record/detail': ({ params, world }) => found(dictations(world), params.record_id),
    '/api/product/yw/word/read/record/store': storeReading,
    '/api/product/yw/word/read/record/detail': reading,
  },
})
