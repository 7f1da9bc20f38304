type PlayerEvent = 'canplay' | 'play' | 'pause' | 'stop' | 'seeked' | 'ended' | 'timeUpdate'

/** A player of its own, which belongs to the caller until `destroy`. Whatever fails, also later, arrives as an error event. */
export function createAudioContext() {
  const audio = new Audio()
  const listeners: Partial<Record<PlayerEvent, () => void>> = {}
  let failed: (error: { errMsg: string }) => void = () => {}
  let destroyed = false

  const tell = (event: PlayerEvent) => listeners[event]?.()
  // An offline pupil can do something about it; what else the browser says of a broken file helps nobody.
  const fail = () => {
    if (!destroyed) failed({ errMsg: navigator.onLine ? '' : '网络不可用，请检查网络后重试' })
  }
  audio.preload = 'auto'
  audio.onerror = fail
  audio.oncanplay = () => tell('canplay')
  audio.onplay = () => tell('play')
  audio.onpause = () => {
    // The browser also pauses at the end.
    if (!audio.ended) tell('pause')
  }
  audio.onseeked = () => tell('seeked')
  audio.onended = () => tell('ended')
  audio.ontimeupdate = () => tell('timeUpdate')

  return {
    get src() { return audio.src },
    set src(address: string) { audio.src = address },
    get autoplay() { return audio.autoplay },
    set autoplay(value: boolean) { audio.autoplay = value },
    get playbackRate() { return audio.playbackRate },
    set playbackRate(rate: number) { audio.playbackRate = audio.defaultPlaybackRate = rate },
    get currentTime() { return audio.currentTime },
    get duration() { return audio.duration || 0 },

    play(): void {
      audio.play().catch((error: DOMException) => {
        // An aborted start was meant so; a broken file has told of itself already.
        if (error.name === 'NotAllowedError') fail()
      })
    },
    pause: () => audio.pause(),
    stop(): void {
      audio.pause()
      audio.currentTime = 0
      tell('stop')
    },
    seek: (seconds: number) => { audio.currentTime = seconds },
    destroy(): void {
      destroyed = true
      for (const event of Object.keys(listeners) as PlayerEvent[]) delete listeners[event]
      audio.pause()
      audio.removeAttribute('src')
      audio.load()
    },

    /** One listener for each event. */
    on(event: PlayerEvent, listener: () => void): void { listeners[event] = listener },
    onError(listener: typeof failed): void { failed = listener },
  }
}

export type AudioContextPlayer = ReturnType<typeof createAudioContext>
