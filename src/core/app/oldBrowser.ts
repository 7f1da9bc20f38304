import { isOldBrowser, TOO_OLD } from '@/platform/oldBrowser'
import { messageOf } from '../messageOf'

/** Says if the app doesn't start because the browser is too old. Server and network say so in words of their own; anything else is mostly what an old browser lacks, at each try. */
export const explainStart = (error: unknown): Error | undefined =>
  isOldBrowser() && messageOf(error, TOO_OLD) === TOO_OLD ? new Error(TOO_OLD, { cause: error }) : undefined
