import type { createAudioContext } from '@/platform/audio'

export type ReaderAudio = Pick<ReturnType<typeof createAudioContext>, 'src' | 'paused' | 'playbackRate' | 'play' | 'stop' | 'destroy' | 'on' | 'onError'>

interface Listeners {
  ended(): void
  /** The sound stands still, whoever has stopped it. */
  paused(): void
  failed(error: unknown): void
}

/** One player for all clips of a book, made when the first one is heard. */
export function createClipPlayer(create: () => ReaderAudio, speed: () => string, { ended, paused, failed }: Listeners) {
  let audio: ReaderAudio | undefined

  function open(): ReaderAudio {
    const opened = create()
    opened.playbackRate = Number(speed())
    opened.on('ended', ended)
    // Browsers tell of it late: the next clip may sound by then.
    opened.on('pause', () => {
      if (opened.paused) paused()
    })
    opened.onError(failed)
    return opened
  }

  return {
    play(address: string) {
      audio ??= open()
      audio.src = address
      audio.play()
    },
    stop: () => audio?.stop(),
    followSpeed() {
      if (audio) audio.playbackRate = Number(speed())
    },
    destroy() {
      audio?.destroy()
      audio = undefined
    },
  }
}
