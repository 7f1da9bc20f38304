import { auth } from '@/core/services'
import { expectedUser } from '@/core/session/currentUser'
import { outbox } from '../outbox'
import { COPY_RECORDING } from '../outbox/paths'
import { copyRecording, RecordingLost } from './copyRecording'

/**
 * The speech service keeps a recording for a short time only: this copies it to where our own files are.
 * Gives its lasting address, or an empty text once nobody wants it any more. A copy that fails is left to the outbox: the work
 * that names it is stored without waiting for it.
 */
export async function persistRecording(url: string, key: string, isCurrent: () => boolean): Promise<string> {
  // The session may end meanwhile, and somebody else sign in.
  const userid = expectedUser()?.userid ?? auth.lastUserid
  try {
    return await copyRecording(url, key, userid, isCurrent)
  }
  catch (error) {
    const isSettled = error instanceof RecordingLost || outbox.isExpected(COPY_RECORDING, copy => copy.key === key)
    if (!isSettled) outbox.leave(COPY_RECORDING, { url, key }, { userid }).catch(() => {})
    throw error
  }
}
