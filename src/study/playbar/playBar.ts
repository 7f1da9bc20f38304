/*
 * Keeps one player at a time for a page and mirrors it in a reactive state. getAudioUrl() replaces
 * the player and listens to the new one, whose events then set most of the state. An order for
 * silence stays in force until the next address or tap, so that a sound that starts late is paused
 * again. An address that comes before mount() waits for it, and unmount() gives the player up. The
 * bars share one hook, by which a bar that starts pauses the one before.
 */
import { reactive } from 'vue'
import { createAudioContext } from '@/platform/audio'
import type { AudioPlayer } from '@/platform/audio/player'
import { showToast } from '@/platform/dialogs'
import { pollUntil } from '../audio/poll'
import { formatClock } from '../text/timing'

export interface PlayBarOptions {
  /** A hidden bar plays, too, but says nothing. */
  show: boolean
  auto_play: boolean
  timeCallback: boolean
}

/**
 * In seconds. Both are 0 once the sound has ended or was stopped.
 */
export interface PlaybackTime { currentTime: number, duration: number }

interface PlayBarDeps {
  options: Readonly<PlayBarOptions>
  timeUpdated(time: PlaybackTime): void
  createPlayer?: () => AudioPlayer
  toast?: typeof showToast
}

const HOUR = 3600
/**
 * Whole hours are cut off: 3725 seconds are shown as 125 would be.
 */
const clock = (seconds: number) => formatClock(seconds % HOUR)
/**
 * The length is left out, so that a sound that has ended can still be dragged.
 */
const atStart = { playing: false, percent: 0, elapsed: clock(0) }

/** Silences the bar that sounds: nobody understands two at once. */
let silenceOther: (() => void) | undefined

/** Plays one sound for the page around it, with a new player for every address. */
export function createPlayBar({ options, timeUpdated, createPlayer = createAudioContext, toast = showToast }: PlayBarDeps) {
  const state = reactive({ ...atStart, duration: 0, total: clock(0), loading: false })
  let player: AudioPlayer | undefined
  let isMounted = false
  /** The page wants silence, whatever the player does. */
  let isPauseRequested = false
  let hasFailed = false
  let pendingUrl = ''
  let stopPoll = () => {}

  const say = (title: string) => options.show && toast({ title })
  const tellTime = (currentTime: number, duration: number) => options.timeCallback && timeUpdated({ currentTime, duration })

  function rewind(): void {
    Object.assign(state, atStart)
  }

  function readDuration(): boolean {
    const duration = player?.duration ?? 0
    if (!duration) return false
    Object.assign(state, { duration, total: clock(duration), loading: false })
    return true
  }

  function pollDuration(): void {
    stopPoll()
    // The poll also ends when the player is gone. If the length stays unknown, the loading mark
    // goes all the same.
    stopPoll = pollUntil(() => !player || readDuration(), 100, 50, () => { state.loading = false })
  }

  // The player stays, because the next tap takes the address from it to load the sound anew.
  function fail(error: unknown): void {
    console.error('[playbar]', error)
    stopPoll()
    Object.assign(state, { loading: false, playing: false })
    hasFailed = true
    if (!isPauseRequested) say('音频加载失败，点击重试')
  }

  function silence(): void {
    isPauseRequested = true
    pendingUrl = ''
    stopPoll()
    state.loading = false
  }

  function listen(own: AudioPlayer): void {
    const on = (event: Parameters<AudioPlayer['on']>[0], react: () => void) => own.on(event, () => {
      // A player that was replaced may still tell something, which must not touch the state of its
      // successor.
      if (isMounted && own === player) react()
    })
    on('canplay', () => {
      state.loading = false
      if (!readDuration() && !isPauseRequested) pollDuration()
    })
    on('play', () => {
      if (isPauseRequested) return own.pause()
      // Its own audioPause() would ask for silence and stop the sound that has just begun.
      if (silenceOther !== audioPause) silenceOther?.()
      silenceOther = audioPause
      hasFailed = false
      Object.assign(state, { loading: false, playing: true })
      pollDuration()
    })
    on('seeked', () => {
      if (!isPauseRequested && state.playing) own.play()
    })
    on('stop', rewind)
    on('pause', () => { state.playing = false })
    on('ended', () => {
      rewind()
      tellTime(0, 0)
    })
    on('timeUpdate', () => {
      // This comes first, for the percentage below is a share of the length in the state.
      readDuration()
      tellTime(own.currentTime, own.duration)
      state.elapsed = clock(own.currentTime)
      state.percent = state.duration ? own.currentTime / state.duration * 100 : 0
    })
    // isMounted needn't be asked here: unmount() leaves no player that could match.
    own.onError(error => own === player && fail(error))
  }

  function getAudioUrl(url: string): void {
    if (!url) return audioPause()
    if (!isMounted) {
      pendingUrl = url
      return
    }
    pendingUrl = ''
    isPauseRequested = hasFailed = false
    stopPoll()
    rewind()
    // rewind() leaves the length alone, and drag() would go on reckoning with that of the old
    // sound.
    Object.assign(state, { duration: 0, total: clock(0), loading: true })
    player?.destroy()
    player = createPlayer()
    player.autoplay = options.auto_play
    // After the assignment, because the handlers compare with `player`, and before the address, so
    // that no early event is missed.
    listen(player)
    player.src = url
    pollDuration()
  }

  function togglePlay(): void {
    if (!player?.src) {
      say('暂无可播放录音')
      return
    }
    // Otherwise the 'play' handler would pause the sound at once.
    isPauseRequested = false
    if (hasFailed) {
      getAudioUrl(player.src)
      // By now this is the new player. With auto_play it is left to start by itself.
      if (!options.auto_play) player.play()
    }
    else if (state.playing) player.pause()
    else player.play()
  }

  function audioPause(): void {
    silence()
    player?.pause()
  }

  /** Another page lies over this one, perhaps for long. */
  function rest(): void {
    audioPause()
    player?.rest()
    // The player has no time left to tell.
    state.playing = false
  }

  function audioStop(): void {
    silence()
    if (!player) return
    player.stop()
    rewind()
    tellTime(0, 0)
  }

  /** To a place from 0 to 100. A bar that is paused starts playing there. */
  function drag(percent: number): void {
    if (!state.duration) return
    // Rounded to hundredths of a second: 33.33 percent of 10 seconds gives 333.3, then 333, then
    // 3.33.
    const currentTime = Math.round(percent * state.duration) / 100
    Object.assign(state, { percent, elapsed: clock(currentTime) })
    player?.seek(currentTime)
    if (!state.playing) togglePlay()
    tellTime(currentTime, state.duration)
  }

  return {
    state,
    getAudioUrl,
    togglePlay,
    audioPause,
    rest,
    audioStop,
    isPlaying: () => !!player && !player.paused,
    drag,
    mount(): void {
      // Set first, or getAudioUrl() would only put the address back to wait.
      isMounted = true
      if (pendingUrl) getAudioUrl(pendingUrl)
    },
    unmount(): void {
      isMounted = false
      silence()
      // If another bar has started since, the hook is that bar's and has to stay.
      if (silenceOther === audioPause) silenceOther = undefined
      player?.destroy()
      player = undefined
    },
  }
}
