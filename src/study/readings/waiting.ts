import type { RequestBody } from '@/core/api/sign'
import { currentUser } from '@/core/session/currentUser'
import { database } from '@/platform/database'
import { onNetworkBack } from '@/platform/device'
import { fetchQuietly } from '@/platform/fetchedLater'
import { Draft, placeOfReadings } from '../drafts/draft'
import { HAND_IN_HOMEWORK } from '../outbox/paths'
import type { Paper, Part } from './paper'

/** What was left unfinished before the app was closed goes on, whatever page is open. Only who has left something needs the code for that. */
export async function wakeReadings(): Promise<void> {
  const userid = currentUser()?.userid
  const kept = userid ? await database.keys(placeOfReadings(userid)).catch(() => []) : []
  if (kept.length) await fetchQuietly(() => import('.')).then(({ readings }) => readings.wakeAll())
}

// The window that had something in hand may be closed by now.
onNetworkBack(() => void wakeReadings())

/** What this pupil has read that has no score yet, or isn't stored. A half-read text waits for nobody. */
async function unsentParts(): Promise<Part[]> {
  const userid = currentUser()?.userid
  const papers = userid ? await new Draft<Paper>(placeOfReadings(userid)).pieces() : []
  return papers.flatMap(({ latest }) => latest?.recording || latest?.result ? latest : [])
}

export const isReadingUnsent = async (): Promise<boolean> => (await unsentParts()).length > 0

/** What a class gets by itself as soon as its text has a score. Only the last part names who waits for the whole. */
export const unscoredHomework = async (): Promise<RequestBody[]> =>
  (await unsentParts()).flatMap(({ isCutOff, recipients }) => isCutOff ? [] : recipients.filter(({ path }) => path === HAND_IN_HOMEWORK).map(({ body }) => body))
