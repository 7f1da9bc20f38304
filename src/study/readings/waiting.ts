import { currentUser } from '@/core/session/currentUser'
import { onApp } from '@/platform/appEvents'
import { database } from '@/platform/database'
import { onNetworkChange } from '@/platform/device'
import { fetchQuietly } from '@/platform/fetchedLater'
import { placeOfReadings } from '../drafts/draft'

/** What was left unfinished goes on, whatever page is open. Only who has left something needs the code for that. */
export async function wakeReadings(): Promise<void> {
  const userid = currentUser()?.userid
  const kept = userid ? await database.keys(placeOfReadings(userid)).catch(() => []) : []
  if (kept.length) await fetchQuietly(() => import('.')).then(({ readings }) => readings.wake())
}

onApp('show', () => void wakeReadings())
onNetworkChange(({ isConnected }) => isConnected && void wakeReadings())
