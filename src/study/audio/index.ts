import { createBackgroundPlayer } from '@/platform/audio'
import { BackgroundAudioOwner } from './owner'

/** The player that every page shares which plays on while the screen is locked. */
export const backgroundAudio = new BackgroundAudioOwner(createBackgroundPlayer)
