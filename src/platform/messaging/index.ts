import { browserMessagingApp } from './browser'
import type { MessagingApp } from './types'

/** On a phone the package's native plugins fill this interface; in a browser a stand-in plays the other app. */
export const messagingApp: MessagingApp = browserMessagingApp
