import { computed, effectScope, reactive, watch } from 'vue'
import { urlBases } from '@/core/config/settings'
import { storage as sharedStorage } from '@/core/services'
import { isPreparingShare } from '@/core/share/runtime'
import type { StorageService } from '@/core/storage/service'
import { createAudioContext, createMusic } from '@/platform/audio'
import { SoundEffect } from '@/platform/audio/effect'
import type { AudioPlayer } from '@/platform/audio/player'
import { showToast } from '@/platform/dialogs'
import { type TapStrength, vibrateShort } from '@/platform/vibration'
import { GameClock } from '../../shared/clock/gameClock'
import { type GameChannel, gameSettingItems, readGameSettings, settingsKey } from './gameSettings'

export interface GameRuntimeParts {
  storage: Pick<StorageService, 'getRaw' | 'setRaw'>
  createPlayer(): AudioPlayer
  createMusic(address: string, volume: number): AudioPlayer
  createEffect(address: string, failed: () => void): SoundEffect
  vibrate(strength: TapStrength): void
}

const deviceParts: GameRuntimeParts = {
  storage: sharedStorage,
  createPlayer: createAudioContext,
  createMusic,
  createEffect: (address, failed) => new SoundEffect(address, failed),
  vibrate: vibrateShort,
}

/** A voice that hasn't ended by then is cut off, or the music would never come back. */
const LONGEST_VOICE = 12_000

function soundAddress(path: string): string {
  if (/^https?:/.test(path)) return path
  return /^\/y[yw]-static/.test(path) ? urlBases.cos + path : urlBases.static + path
}

/** What a game can be heard and felt by. */
export interface GameSenses {
  channels: readonly GameChannel[]
  /** For the settings, where the usual words don't tell enough. */
  descriptions?: Partial<Record<GameChannel, string>>
  musicVolume?: number
  effectVolume?: number
}

/**
 * Decides whether a game may run, sound and be felt. Games have no timers and players of their own: they ask here.
 * A pause takes hold at once: when a write to the state returns, the clock stands and the music is silent.
 */
export function createGameRuntime(game: string, { channels, descriptions = {}, musicVolume = 0.2, effectVolume = 1 }: GameSenses, parts = deviceParts) {
  const clock = new GameClock()
  const settings = reactive(readGameSettings(parts.storage.getRaw(settingsKey(game))))
  const state = reactive({
    /** The page is in view. */
    visible: false,
    settingsOpen: false,
    /** The game asks something. */
    dialog: false,
    /** The game shows the answer. */
    hint: false,
    /** The pupil is asked whether to leave. */
    exit: false,
    /** The game is about to be passed on, and takes no taps. */
    sharing: isPreparingShare,
  })
  const paused = computed(() => !state.visible || state.settingsOpen || state.dialog || state.hint || state.exit || state.sharing)
  const items = computed(() => gameSettingItems
    .filter(({ key }) => channels.includes(key))
    .map(item => ({ ...item, description: descriptions[item.key] ?? item.description, enabled: settings[item.key] })))

  let alive = true
  let musicPlayer: AudioPlayer | undefined
  let musicPath = ''
  let musicWanted = false
  let voice: AudioPlayer | undefined
  let voiceEnd: ReturnType<typeof setTimeout> | undefined
  const effects = new Map<string, SoundEffect>()
  const waiting = new Set<(mayGoOn: boolean) => void>()

  const isOn = (key: GameChannel) => channels.includes(key) && settings[key]
  /** Dialogs and hints don't forbid sounds: a hint reads its word aloud. */
  const isPermitted = (key: GameChannel) => alive && state.visible && !state.settingsOpen && !state.exit && isOn(key)
  const isMusicOn = () => musicWanted && !paused.value && settings.music && !voice
  const complain = (key: GameChannel) => void (isPermitted(key) && showToast({ title: '播放失败，请重试' }))

  function createMusicPlayer(address: string): AudioPlayer {
    const player = parts.createMusic(address, musicVolume)
    // The device may begin late, when the music is no longer wanted.
    player.on('play', () => void ((player !== musicPlayer || !isMusicOn()) && player.pause()))
    player.onError(() => complain('music'))
    return player
  }

  function updateMusic(): void {
    if (!isMusicOn()) return musicPlayer?.pause()
    if (!musicPath) return
    const address = soundAddress(musicPath)
    musicPlayer ??= createMusicPlayer(address)
    if (musicPlayer.src !== address) musicPlayer.src = address
    musicPlayer.play()
  }

  function dropVoice(): void {
    const player = voice
    voice = undefined
    clearTimeout(voiceEnd)
    player?.destroy()
  }

  function say(path: string): void {
    dropVoice()
    const player = voice = parts.createPlayer()
    musicPlayer?.pause()
    const finish = () => {
      if (player !== voice) return
      dropVoice()
      updateMusic()
    }
    player.on('ended', finish)
    // So a player tells, too, that the browser lets nothing sound yet.
    player.on('stop', finish)
    player.onError(() => {
      if (player !== voice) return
      finish()
      complain('voice')
    })
    voiceEnd = setTimeout(finish, LONGEST_VOICE)
    player.src = soundAddress(path)
    player.play()
  }

  function effectFor(path: string): SoundEffect {
    const address = soundAddress(path)
    const known = effects.get(address)
    if (known) return known
    const effect = parts.createEffect(address, () => complain('sound'))
    effect.volume = effectVolume
    effects.set(address, effect)
    return effect
  }

  function stopEffects(): void {
    effects.forEach(effect => effect.stop())
    dropVoice()
  }

  function settle(mayGoOn: boolean): void {
    const all = [...waiting]
    waiting.clear()
    all.forEach(resolve => resolve(mayGoOn))
  }

  const watching = effectScope(true)
  watching.run(() => {
    watch(paused, (isPaused) => {
      clock.hold(isPaused)
      updateMusic()
      if (!isPaused) settle(true)
    }, { flush: 'sync', immediate: true })
    // A dialog comes with the sound of what it tells about, which may end. What hides the game silences it.
    watch(() => !state.visible || state.settingsOpen || state.exit, isSilent => isSilent && stopEffects(), { flush: 'sync' })
  })

  function reset(): void {
    // Whoever waits belongs to the game that ends here, also when the lines below end the pause.
    settle(false)
    clock.clearAll()
    musicWanted = false
    Object.assign(state, { settingsOpen: false, dialog: false, hint: false, exit: false })
    musicPlayer?.pause()
    stopEffects()
  }

  return {
    state,
    settings,
    paused,
    items,
    clock,
    stopEffects,
    reset,

    /** Without a path the last one goes on. */
    music(path = '', wanted = true): void {
      if (path) musicPath = path
      musicWanted = wanted
      updateMusic()
    },

    /** `rate` counts for short sounds. */
    play(path: string, key: GameChannel = 'sound', rate = 1): void {
      if (!path || !isPermitted(key)) return
      if (key === 'voice') say(path)
      else effectFor(path).play(rate)
    },

    /** A word that belongs to what happens in the game: it sounds over the music, which a voice would stop. */
    speak(path?: string): void {
      if (path && isPermitted('voice')) effectFor(path).play()
    },

    /** Fetches sounds that will be wanted at the moment of a tap. */
    prepare(...paths: (string | undefined)[]): void {
      if (!alive || !isOn('sound') && !isOn('voice')) return
      for (const path of paths) if (path) effectFor(path).prepare()
    },

    /** The settings' switches. */
    change(key: GameChannel, enabled: boolean): void {
      if (!state.visible || !state.settingsOpen || !channels.includes(key)) return
      settings[key] = enabled
      parts.storage.setRaw(settingsKey(game), { ...settings })
      // From here it begins anew when the game goes on.
      if (key === 'music' && !enabled) musicPlayer?.stop()
    },

    /** For steps that take their time: whether they may go on, told once nothing pauses the game. */
    awaitVisible(): Promise<boolean> {
      if (!alive) return Promise.resolve(false)
      if (!paused.value) return Promise.resolve(true)
      return new Promise(resolve => waiting.add(resolve))
    },

    vibrate(strength: TapStrength = 'medium'): void {
      if (isPermitted('vibration')) parts.vibrate(strength)
    },

    open(): void {
      if (alive && state.visible) state.settingsOpen = true
    },
    close(): void {
      state.settingsOpen = false
    },
    show(): void {
      if (alive) state.visible = true
    },
    hide(): void {
      state.visible = false
    },

    dispose(): void {
      if (!alive) return
      alive = false
      state.visible = false
      reset()
      watching.stop()
      clock.dispose()
      musicPlayer?.destroy()
      musicPlayer = undefined
      effects.forEach(effect => effect.destroy())
      effects.clear()
    },
  }
}

export type GameRuntime = ReturnType<typeof createGameRuntime>
