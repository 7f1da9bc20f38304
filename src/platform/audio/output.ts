// An iPhone lets nothing sound but what a tap has started, and asks for that tap once for every single player.
// So each tap readies players for what has to sound by itself later.

import { onTap } from '../taps'

const READY = 2
const players: HTMLAudioElement[] = []
let effects: AudioContext | undefined

export function readySoundWithTaps(): void {
  onTap(() => {
    while (players.length < READY) players.push(readyPlayer())
    wakeEffects()
  })
}

/** Loading counts as a start, even of nothing. */
function readyPlayer(): HTMLAudioElement {
  const player = new Audio()
  player.load()
  return player
}

export const takePlayer = (): HTMLAudioElement => players.pop() ?? new Audio()

/** All effects share one way out. It opens with a tap, and closes when the app rests or the phone rings. */
export function openEffects(): AudioContext {
  effects ??= new AudioContext({ latencyHint: 'interactive' })
  wakeEffects()
  return effects
}

/** To be called before the player gets its sound. */
export function turnDown(player: HTMLAudioElement, volume: number): void {
  player.volume = volume
  if (player.volume === volume) return
  // iPhones leave the volume to their buttons. Among the effects it can be changed, if the sound's host permits it.
  player.crossOrigin = 'anonymous'
  const context = openEffects()
  new MediaElementAudioSourceNode(context, { mediaElement: player }).connect(new GainNode(context, { gain: volume })).connect(context.destination)
}

function wakeEffects(): void {
  if (effects && effects.state !== 'running') effects.resume().catch(() => {})
}
