import { showToast } from './dialogs'
import { isTooOldFor, TOO_OLD } from './oldBrowser'

/** What the pupil reads when a part of the program can't be fetched, or run. */
export const tellNotFetched = (cause?: unknown): void => showToast({ title: isTooOldFor(cause) ? TOO_OLD : '网络不太好，请稍后再试' })
