import { BackgroundPlayer } from './backgroundPlayer'
import { Music } from './music'
import { AudioPlayer } from './player'

/** A player of its own, which belongs to the caller until `destroy`. */
export const createAudioContext = (): AudioPlayer => new AudioPlayer()

export const createMusic = (address: string, volume?: number): Music => new Music(address, volume)

/** The device's player for long listening. There is to be only one: claim it through its owner. */
export const createBackgroundPlayer = (): BackgroundPlayer => new BackgroundPlayer()
