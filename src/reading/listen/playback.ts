import { createComeback } from '@/study/audio/comeback'
import type { PlayerEvent } from '@/study/audio/owner'
import { pollUntil } from '@/study/audio/poll'
import { timingAt } from '@/study/text/timing'
import { loopModes } from './choices'
import type { ListeningContext } from './context'
import { atStart } from './state'

/**
 * The reading of the current text on the shared player. It sounds on while the page is hidden;
 * only what the page shows of it waits until it is seen again.
 */
export function createPlayback(context: ListeningContext, ended: (length: number, heard: number) => void) {
  const { options, state, text, isAlive } = context
  const { player } = options
  const key = Symbol('listening-page')
  /** Whole seconds that have sounded. What is heard twice counts once. */
  const heard = new Set<number>()
  /** A new text waits for the page to be seen. */
  let isWaiting = false
  /** Silence was asked for. It also holds for a text that is still on its way. */
  let isSilenced = false
  let stopPoll = () => {}
  const isOurs = () => isAlive() && !!player.snapshot(key)
  const comeback = createComeback(() => isOurs() && state.loop !== loopModes.off)

  function showTime(time: number): void {
    Object.assign(state, { time }, timingAt(text.timings, time))
  }

  function learnDuration(duration: number): boolean {
    if (!duration) return false
    stopPoll()
    if (state.visible) state.duration = duration
    return true
  }

  function pollDuration(): void {
    stopPoll()
    stopPoll = pollUntil(() => {
      const snapshot = player.snapshot(key)
      return !snapshot || learnDuration(snapshot.duration)
    }, 300, 20)
  }

  function receive({ type, time, duration, error }: PlayerEvent): void {
    if (!isAlive()) return
    const isKnown = learnDuration(duration)
    switch (type) {
      case 'time':
        // The end leads back to the start, and the browser tells of that late.
        if (isPlaying()) comeback.succeeded()
        if (isKnown) heard.add(Math.floor(time))
        if (state.visible) showTime(time)
        return
      case 'canplay':
        if (!isKnown) pollDuration()
        return
      case 'play':
        if (state.visible) state.playing = true
        return
      case 'pause':
        if (state.visible) Object.assign(state, { playing: false, starting: false })
        return
      case 'silence':
        return fallSilent()
      case 'stop':
        if (state.visible) reset()
        return
      case 'error':
        Object.assign(state, { playing: false, starting: false, failed: true })
        if (text.article) options.report(error, text.article)
        if (state.loop !== loopModes.off && !isSilenced) comeback.failed(() => claim(true))
        return
      case 'ended': {
        const seconds = heard.size
        heard.clear()
        Object.assign(state, { playing: false, time: 0 })
        player.seek(key, 0)
        ended(duration || state.duration, seconds)
      }
    }
  }

  /** It keeps its place, but whatever is on its way or waits for a better moment makes no sound either. */
  function fallSilent(): void {
    isSilenced = true
    comeback.drop()
    // The player still holds the text before.
    if (isWaiting) player.release(key)
    isWaiting = false
  }

  function reset(): void {
    heard.clear()
    Object.assign(state, atStart)
  }

  /** Goes on with the reading, or starts it anew. */
  function claim(fromStart = false): void {
    const { article, current } = text
    if (!isAlive() || !article || !current?.audio) return
    comeback.drop()
    isWaiting = isSilenced = false
    Object.assign(state, { starting: true, failed: false })
    player.claim(key, current.audio, article.title, Number(state.speed), receive, fromStart)
    options.pauseVideo()
  }

  const isPlaying = () => !!player.snapshot(key)?.playing

  function pause(): void {
    fallSilent()
    player.pause(key)
  }

  return {
    claim,
    reset,
    comeback,
    isPlaying,
    pause,

    /** The playlist goes on as soon as it can. */
    tryLater(attempt: () => void): void {
      if (!isSilenced) comeback.failed(attempt)
    },

    /** Falls silent until another text has come. Tells whether anything was to be heard. */
    makeWay(): boolean {
      comeback.drop()
      const wasPlaying = isPlaying()
      player.pause(key)
      isSilenced = false
      return wasPlaying
    },

    /** Reads the text that has just arrived. In the background only the playlist goes on by itself. */
    begin(isContinuation: boolean): void {
      stopPoll()
      reset()
      // The player still holds the text before, or another page has taken it meanwhile.
      if (isSilenced || isContinuation && !isOurs()) return player.release(key)
      isWaiting = !state.visible && !isContinuation
      if (!isWaiting) claim(true)
    },

    /** Reads what has come before the page was seen. */
    beginLate(): void {
      if (isWaiting) claim(true)
    },

    /** The page is seen again: it shows how far the reading has come, or that another page has taken the player. */
    restore(): void {
      if (isWaiting) return
      const snapshot = player.snapshot(key)
      if (!snapshot) return reset()
      Object.assign(state, { playing: snapshot.playing, duration: snapshot.duration })
      showTime(snapshot.time)
    },

    toggle(): void {
      if (isPlaying()) pause()
      else claim()
    },

    /** Only if nobody has asked for silence or taken the player meanwhile. */
    resume(): void {
      if (!isSilenced && player.snapshot(key)) claim()
    },

    /** To a place from 0 to 100. */
    seek(percent: number): void {
      if (!state.duration) return
      const time = Math.min(100, Math.max(0, percent)) / 100 * state.duration
      claim()
      player.seek(key, time)
      showTime(time)
    },

    speed: () => player.speed(key, Number(state.speed)),

    release(): void {
      stopPoll()
      comeback.drop()
      player.release(key)
      heard.clear()
    },
  }
}

export type Playback = ReturnType<typeof createPlayback>
