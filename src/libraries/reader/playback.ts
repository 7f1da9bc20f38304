import type { createAudioContext } from '@/platform/audio'

export type ReaderAudio = Pick<ReturnType<typeof createAudioContext>, 'src' | 'playbackRate' | 'play' | 'stop' | 'destroy' | 'on' | 'onError'>

interface Listeners { ended(): void, failed(error: unknown): void }

/** One player for all clips of a book, made when the first one is heard. */
export function createClipPlayer(create: () => ReaderAudio, speed: () => string, { ended, failed }: Listeners) {
  let audio: ReaderAudio | undefined

  function open(): ReaderAudio {
    const opened = create()
    opened.playbackRate = Number(speed())
    opened.on('ended', ended)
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
