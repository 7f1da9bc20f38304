import { createBackgroundPlayer } from '@/platform/audio'
import { BackgroundAudioOwner } from './owner'

export { BackgroundAudioOwner, type OwnerKey, type PlaybackSnapshot, type PlayerEvent } from './owner'
export { pollUntil } from './poll'

/** The player that every page shares which plays on while the screen is locked. */
export const backgroundAudio = new BackgroundAudioOwner(createBackgroundPlayer)
