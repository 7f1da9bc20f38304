import { currentUser } from '@/core/session/currentUser'
import { database } from '@/platform/database'
import { fetchQuietly } from '@/platform/fetchedLater'
import { placeOfReadings } from '../drafts/draft'

/** What was left unfinished before the app was closed goes on, whatever page is open. Only who has left something needs the code for that. */
export async function wakeReadings(): Promise<void> {
  const userid = currentUser()?.userid
  const kept = userid ? await database.keys(placeOfReadings(userid)).catch(() => []) : []
  if (kept.length) await fetchQuietly(() => import('.')).then(({ readings }) => readings.wakeAll())
}
