import { createHash } from 'node:crypto'
import { countPractice } from '../core/statistics.ts'
import type { Call } from '../family.ts'
import { keepReading, wordsForClass } from '../literacy/wordRecords.ts'
import { wordsWithIds } from '../literacy/wordSets.ts'
import { amount, ids, listOf } from '../params.ts'
import { madeAt } from '../workDates.ts'
import { ownRecording } from '../speech/keptRecordings.ts'
import { defineCollection } from '../store.ts'
import { belongsTo } from './classes.ts'
import { ofWords } from './kinds.ts'
import { findHomework } from './tasks.ts'

/** When a practice was kept, by its recordings: what the class refuses is handed in by one tap after the other. */
const kept = defineCollection<number>('kept-homework-practices')

function isNew({ user, world }: Call, recordings: unknown[]): boolean {
  const key = createHash('sha256').update(JSON.stringify([user.userid, recordings])).digest('hex')
  if (kept(world).has(key)) return false
  kept(world).put(key, Date.now())
  return true
}

function keepWords(call: Call, wordIds: number[]): void {
  const { params, user, world } = call
  const words = wordsForClass(call, wordIds)
  const isRead = words.length > 0 && words.every(({ overall }) => overall > 0)
  if (!isRead || !isNew(call, listOf(params.wordscore).map(({ audioUrl }) => audioUrl))) return
  const homework = findHomework(params.homework_id)
  const title = homework && belongsTo(world, user, homework.classId) ? homework.title : undefined
  const { catalog_id } = wordsWithIds(wordIds)
  keepReading({ ...call, params: { ...params, catalog_id, score: ofWords(words, 0).score } }, words, title)
}

/**
 * Words, and texts that a teacher wrote, have no record but their hand-in. Whoever practised them did so also if the class doesn't take them any more,
 * as it does when the task was taken back or the child has left.
 */
export function keepPractice(call: Call): void {
  const { params, user, world } = call
  const wordIds = ids(listOf(params.wordscore).map(({ id }) => id))
  if (wordIds.length) return keepWords(call, wordIds)
  const recordings = listOf(params.sections).map(({ audio_url }) => ownRecording(world, user.userid, audio_url))
  if (recordings.length && recordings.every(Boolean) && isNew(call, recordings)) countPractice(world, user.userid, amount(params.duration), madeAt(params))
}
