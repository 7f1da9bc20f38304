import { onScopeDispose } from 'vue'
import { urlBases } from '@/core/config/settings'
import { createAudioContext, createMusic } from '@/platform/audio'
import type { Music } from '@/platform/audio/music'
import type { AudioPlayer } from '@/platform/audio/player'
import { showToast } from '@/platform/dialogs'
import { useOwnPage } from '@/platform/usePage'
import { createClipPlayer } from '@/study/audio/clipPlayer'

const FOLDER = `${urlBases.cos}/yw-static/mp3/games/`

/**
 * What is heard in a game: music, voices, and its short sounds, which are fetched at once, because one that comes late
 * belongs to nothing. For use while the view is being set up.
 */
export function useGameSounds<Name extends string>(names: readonly Name[]) {
  const page = useOwnPage()
  const failed = () => void (page.shown && showToast({ title: '播放失败，请重试' }))
  const voice = createClipPlayer(failed)
  let music: Music | undefined
  let current: AudioPlayer | undefined

  const sounds = new Map(names.map((name) => {
    const player = createAudioContext()
    player.src = `${FOLDER}${name}.mp3`
    player.onError(() => player === current && failed())
    return [name, player]
  }))

  function startMusic(): void {
    if (!music) {
      music = createMusic(`${FOLDER}music.mp3`)
      music.onError(failed)
    }
    music.play()
  }

  function stop(): void {
    voice.stop()
    current?.stop()
    current = undefined
  }

  onScopeDispose(() => {
    voice.destroy()
    music?.destroy()
    sounds.forEach(player => player.destroy())
  })

  return {
    music: (on: boolean): void => on ? startMusic() : music?.pause(),
    play(name: Name): void {
      stop()
      current = sounds.get(name)
      current?.play()
    },
    say(address: string): void {
      stop()
      voice.play(address)
    },
    stop,
  }
}
