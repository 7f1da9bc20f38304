import { currentUser } from '@/core/session/currentUser'
import { database } from '@/platform/database'
import { onNetworkChange } from '@/platform/device'
import { fetchQuietly } from '@/platform/fetchedLater'
import { Draft, placeOfReadings } from '../drafts/draft'
import type { Paper } from './paper'

/** What was left unfinished before the app was closed goes on, whatever page is open. Only who has left something needs the code for that. */
export async function wakeReadings(): Promise<void> {
  const userid = currentUser()?.userid
  const kept = userid ? await database.keys(placeOfReadings(userid)).catch(() => []) : []
  if (kept.length) await fetchQuietly(() => import('.')).then(({ readings }) => readings.wakeAll())
}

// The window that had something in hand may be closed by now.
onNetworkChange(({ isConnected }) => isConnected && void wakeReadings())

/** Whether this pupil has read something that has no score yet, or isn't stored. A half-read text waits for nobody. */
export async function isReadingUnsent(): Promise<boolean> {
  const userid = currentUser()?.userid
  const papers = userid ? await new Draft<Paper>(placeOfReadings(userid)).pieces() : []
  return papers.some(({ latest }) => latest?.recording || latest?.result)
}
