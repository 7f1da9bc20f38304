import { fileURLToPath } from 'node:url'
import type { PkResult, PkScores, PkSide, PkTarget } from '../../src/programmes/challenge/answers.ts'
import { PUPIL } from '../accounts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { cardAccess, invite } from '../homework/privacy.ts'
import { homeworkReading } from '../reading/classmates.ts'
import { canCompete, type ReadingRecord, totals } from '../reading/record.ts'
import { address, publicCard, textOf } from '../reading/report.ts'
import { findReading, finishedReading, lookUpReading, sealReading } from '../reading/store.ts'
import { defineSeededCollection } from '../store.ts'
import { newRecordId } from '../study/practice-log.ts'
import type { World } from '../world.ts'

interface Challenge { id: number, type: string, challengerRecordId: number, sharerRecordId: number, at: number }

/** What is submitted under one name is told under another. */
const types: Record<string, string> = { 'article-read': 'read', 'article-recite': 'recite', 'material-read': 'material' }

/** The rival's app goes by this, too, so nothing else is taken from a call. */
const typeOf = (asked: unknown, { kind }: ReadingRecord) => Object.keys(types).find(type => type === asked) ?? `article-${kind}`

const POEM = 500_101
const [XIAOMAN, AHE, DUODUO] = [200_001, 200_002, 200_003]

/** Won, lost and drawn. */
const finished = [[PUPIL, AHE], [DUODUO, PUPIL], [PUPIL, XIAOMAN]].map((pair, i): [string, Challenge] => {
  const [challengerRecordId, sharerRecordId] = pair.map(userid => homeworkReading('read', POEM, userid)!.id) as [number, number]
  return [`${challengerRecordId}-${sharerRecordId}`, { id: 901 + i, type: 'article-read', challengerRecordId, sharerRecordId, at: Date.UTC(2026, 8, 10 + i) }]
})

const challenges = defineSeededCollection<Challenge>('challenges', finished, ['id', 'challengerRecordId'])

/** The newest challenge that the record's reader took up with it. */
export const challengeOf = (world: World, recordId: number) => challenges(world).where('challengerRecordId', recordId).at(-1)

/** Sets the pupil's own record against the one that was shared; handing in the same pair again gives the same challenge. */
function submit(call: Call) {
  const { params, world } = call
  const own = finishedReading(call, params.challenger_record_id)
  const shared = findReading(world, params.sharer_record_id)
  if (own.kind !== shared.kind || own.articleId !== shared.articleId) throw new Refusal(400, '两次朗读的不是同一篇课文')

  if (!canCompete(own)) throw new Refusal(400, '这次朗读不能参加挑战，请重新朗读')
  if (!canCompete(shared)) throw new Refusal(400, '对方的朗读不能参加挑战，请换一条吧')
  if (!cardAccess(call, shared.id, [shared]).isOpen) throw new Refusal(403, '该同学开启了练习隐私，请让对方把挑战分享给你')

  for (const { id } of [own, shared]) sealReading(world, id)
  const key = `${own.id}-${shared.id}`
  const { id } = challenges(world).get(key)
    ?? challenges(world).put(key, { id: newRecordId(world), type: typeOf(params.record_type, own), challengerRecordId: own.id, sharerRecordId: shared.id, at: Date.now() })
  return { pk_id: id }
}

function scoresOf(record: ReadingRecord): PkScores {
  const { score, accuracy, fluency, completion } = totals(record)
  return { score, accuracy, fluency, completion }
}

/** The reading that calls others to do better. Without one there is no data, which the app tells in its own words. */
function target(call: Call): Whole<PkTarget, 'share_key'> | null {
  const { params, world } = call
  const record = lookUpReading(world, params.sharer_record_id)
  const isRecited = String(params.record_type).includes('recite')
  if (!record || !canCompete(record) || (record.kind === 'recite') !== isRecited) return null
  const { isOpen, share_key } = cardAccess(call, record.id, [record])
  if (!isOpen) return null
  const { title, author, author_age, full_text, text_py } = textOf(record, world)
  return {
    share_key,
    ...scoresOf(record),
    audio_url: address(record.sound, world),
    chapter_id: record.articleId,
    sharer: publicCard(record.userid, world),
    article_info: { title, author, author_age, full_text, text_py, read_sections: record.paragraphs },
  }
}

const [WON, LOST, DRAWN] = [1, 2, 3]

function result(call: Call): Whole<Omit<PkResult, 'article_name'>, 'share_key'> | null {
  const { params, world } = call
  const challenge = challenges(world).where('id', Number(params.pk_id))[0]
  if (!challenge) return null
  const readings = [challenge.challengerRecordId, challenge.sharerRecordId].map(id => findReading(world, id))
  const { isOpen, share_key } = cardAccess(call, challenge.id, readings)
  if (!isOpen) return null
  // From here the pupil may take up the reading that called for the challenge.
  if (share_key) invite(call, challenge.sharerRecordId)
  const [challenger, sharer] = readings.map((record): Whole<Omit<PkSide, 'user_id'>> => ({ ...publicCard(record.userid, world), ...scoresOf(record), record_id: record.id }))
  return {
    share_key,
    record_type: types[challenge.type] ?? challenge.type,
    status: challenger.score === sharer.score ? DRAWN : challenger.score > sharer.score ? WON : LOST,
    chapter_name: readings[0]!.title,
    challenger,
    sharer,
  }
}

/** Pupils, or a pupil and a parent, read the same text and compare. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/record/pk/submit': submit,
    '/api/product/yw/record/pk/target': target,
    '/api/product/yw/record/pk/result': result,
  },
  folders: { '/assets/vxbl/pk/': fileURLToPath(new URL('../assets/pk', import.meta.url)) },
})
