import { BackgroundPlayer } from './backgroundPlayer'
import { AudioPlayer } from './player'

/** A player of its own, which belongs to the caller until `destroy`. */
export const createAudioContext = (): AudioPlayer => new AudioPlayer()

/** The device's player for long listening. There is to be only one: claim it through its owner. */
export const createBackgroundPlayer = (): BackgroundPlayer => new BackgroundPlayer()
