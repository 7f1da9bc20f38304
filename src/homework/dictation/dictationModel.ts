import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { urlBases } from '@/core/config/settings'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { createSeconds } from '@/literacy/dictation/seconds'
import type { AudioPlayer } from '@/platform/audio/player'
import { showToast } from '@/platform/dialogs'
import { Draft, homeworkPlace } from '@/study/drafts/draft'
import { noteDate } from '@/study/drafts/homeworkDates'
import type { HomeworkHandIn } from '@/study/outbox/homeworkHandIn'
import { photoDraft } from '../upload/photoDraft'
import type { DictatedWord } from './dictationWords'

type Sound = Pick<AudioPlayer, 'src' | 'paused' | 'play' | 'stop' | 'destroy' | 'on' | 'onError'>

interface Parts {
  words(homeworkId: string, memberId: string): Promise<DictatedWord[]>
  user?: () => Pick<UserRecord, 'userid'> | null
  /** A new player. */
  audio(): Sound
  standing: HomeworkHandIn['standing']
}

const READY_SOUND = `${urlBases.cos}/yw-static/mp3/ready_offline.mp3`
const TIMES_READ = 3
const BETWEEN_READINGS = 1500
const BEFORE_FIRST_WORD = 300
const LONGEST_SOUND = 60_000
/** Seconds. */
const TIME_TO_WRITE = 15
const READING_TIME = 1500

/** All words stand on it: the photo may follow much later. */
interface WrittenSheet {
  /** Seconds that it took. */
  duration: number
}

const emptyDictation = () => ({
  words: [] as DictatedWord[],
  /** The tips before the start are open. */
  start: false,
  started: false,
  /** Of the current word, from 0. */
  index: 0,
  ended: false,
  paused: false,
  /** The word was read; the seconds for writing it run. */
  waiting: false,
  countdown: TIME_TO_WRITE,
  /** How often the current word was read. */
  repeat: 0,
  /** Seconds, without pauses. */
  duration: 0,
  /** What was written on an earlier visit. */
  sheet: undefined as WrittenSheet | undefined,
})

/** The words of a homework are read aloud, while the pupil writes them on paper. */
export function createDictationModel({ words, audio, standing, user = currentUser }: Parts) {
  const state = shallowReactive({ loading: false, failure: '', isDeadEnd: false, homeworkId: '', memberId: '', ...emptyDictation() })
  // What is under way goes on without its pupil, until `forget`.
  const session = new PageSession(() => null)
  const duration = createSeconds(() => state.duration++)
  const countdown = createSeconds(() => {
    state.countdown--
    if (state.countdown <= 0) model.next()
  })

  let player: Sound | undefined
  /** Never sounds: it fetches the next word while the pupil writes. */
  let fetcher: Sound | undefined
  /** Whatever sounds or waits ends with it. */
  let playback = new AbortController()
  let leaving: ReturnType<typeof setTimeout> | undefined
  /** Whose homework it is, also while nobody is signed in. */
  let owner: UserRecord['userid'] = ''

  const place = () => homeworkPlace(owner, state.homeworkId, state.memberId)
  const sheetDraft = () => new Draft<WrittenSheet>(`${place()}sheet/`)
  const isRunning = () => session.visible && state.started && !state.ended
  const endOf = (signal: AbortSignal, end: () => void) => signal.addEventListener('abort', end, { once: true })

  function stopPlayback(): void {
    playback.abort()
    playback = new AbortController()
    countdown.stop()
    player?.stop()
  }

  /** From now on the homework counts, and the words needn't be written again. */
  function keepSheet(): void {
    noteDate(place())
    void sheetDraft().keep('1', { duration: state.duration })
  }

  /** The dictation waits until the pupil goes on. */
  function rest(): void {
    if (isRunning()) state.paused = true
    stopPlayback()
    duration.stop()
  }

  /** Until the sound has ended, failed, or was stopped. */
  function play(address: string): Promise<void> {
    const { signal } = playback
    return new Promise((resolve) => {
      let isAwaited = true
      const end = () => {
        isAwaited = false
        clearTimeout(limit)
        resolve()
      }
      const fail = () => {
        if (!signal.aborted) showToast({ title: '音频播放失败，请重试' })
        end()
      }
      const limit = setTimeout(() => {
        fail()
        player?.stop()
      }, LONGEST_SOUND)
      endOf(signal, end)
      player ??= audio()
      player.on('ended', end)
      // So a browser says that nothing may sound yet.
      player.on('stop', end)
      // A call, or another app, has taken the sound. Browsers tell of our own pauses, too, and so late that the next word may sound by then.
      player.on('pause', () => {
        if (isAwaited && player?.paused) rest()
      })
      player.onError(fail)
      // The same word again is there already.
      if (player.src !== address) player.src = address
      player.play()
    })
  }

  function wait(milliseconds: number): Promise<void> {
    const { signal } = playback
    return new Promise((resolve) => {
      const timer = setTimeout(resolve, milliseconds)
      endOf(signal, () => {
        clearTimeout(timer)
        resolve()
      })
    })
  }

  async function dictate(): Promise<void> {
    stopPlayback()
    if (!isRunning() || state.paused) return
    const { signal } = playback
    const { audio: address } = state.words[state.index]!
    Object.assign(state, { repeat: 0, waiting: false, countdown: TIME_TO_WRITE })
    while (state.repeat < TIMES_READ) {
      if (address) await play(address)
      if (signal.aborted) return
      state.repeat++
      if (state.repeat < TIMES_READ) await wait(BETWEEN_READINGS)
      if (signal.aborted) return
    }
    letWrite()
  }

  function letWrite(): void {
    state.waiting = true
    countdown.start()
    const following = state.words[state.index + 1]
    // Whoever writes the last word and puts the phone away may come back only for the photo.
    if (!following) return keepSheet()
    if (!following.audio) return
    fetcher ??= audio()
    fetcher.src = following.audio
  }

  function reset(): void {
    session.reset()
    stopPlayback()
    duration.stop()
    player?.destroy()
    fetcher?.destroy()
    player = fetcher = undefined
    Object.assign(state, { failure: '', ...emptyDictation() })
  }

  async function fetch(): Promise<void> {
    if (!session.visible || state.loading) return
    session.cancel(leaving)
    await loadPage(state, session, async (isWanted) => {
      // Photos are only handed in for a child with a name.
      if (!state.homeworkId || !state.memberId) throw new DeadEnd('参数缺失')
      const photo = await photoDraft(place()).first()
      if (!isWanted()) return
      // Whoever has a photo of the sheet, or has handed it in, needn't write it again.
      if (photo || model.standing.value !== 'open') return showEnd(photo?.duration)
      const [list, sheet] = await Promise.all([words(state.homeworkId, state.memberId), sheetDraft().first()])
      if (!isWanted()) return
      Object.assign(state, { words: list, sheet, start: true, index: 0 })
      void play(READY_SOUND)
    }, '请求数据失败')
    if (state.failure && state.isDeadEnd) leaving = session.later(() => void goBack(), READING_TIME)
  }

  function showEnd(duration = 0): void {
    Object.assign(state, { start: false, started: true, ended: true, duration })
  }

  const model = {
    state,
    standing: computed(() => standing(state.homeworkId, state.memberId)),

    load({ homework_id = '', memberid = '' }: Record<string, string>): void {
      reset()
      Object.assign(state, { homeworkId: homework_id, memberId: memberid })
    },

    show(): Promise<void> | void {
      session.show()
      owner = user()?.userid ?? owner
      if (!state.words.length && !state.ended) return fetch()
    },

    hide(): void {
      rest()
      session.hide()
    },

    dispose(): void {
      model.hide()
      reset()
      session.dispose()
    },

    get outlivesSession() { return (state.started && !state.ended) || 'restorable' },
    forget: reset,

    async start(): Promise<void> {
      if (!session.visible || !state.start) return
      stopPlayback()
      Object.assign(state, { start: false, started: true, paused: false })
      duration.start()
      const { signal } = playback
      await wait(BEFORE_FIRST_WORD)
      if (!signal.aborted) await dictate()
    },

    /** The sheet of an earlier visit only lacks its photo. */
    skipWords(): void {
      if (!session.visible || !state.start) return
      stopPlayback()
      showEnd(state.sheet?.duration)
    },

    /** Whoever closes the tips doesn't want to begin. */
    dismissStart(): void {
      if (session.visible && state.start) void goBack()
    },

    /** Pauses, or goes on: with the seconds that are left for writing, else by reading the word anew. */
    pause(): void {
      if (!isRunning()) return
      state.paused = !state.paused
      if (state.paused) {
        stopPlayback()
        return duration.stop()
      }
      duration.start()
      if (!state.waiting) return void dictate()
      // A word that the pupil asked for may still sound.
      stopPlayback()
      letWrite()
    },

    next(): void {
      if (!isRunning()) return
      if (state.index < state.words.length - 1) return model.skip(state.index + 1)
      state.ended = true
      stopPlayback()
      duration.stop()
      keepSheet()
    },

    skip(index: number): void {
      if (!isRunning() || !state.words[index]) return
      Object.assign(state, { index, waiting: false, countdown: TIME_TO_WRITE })
      void dictate()
    },

    /** Reads the word once more. Everything else waits for the pupil. */
    hint(): void {
      if (!session.visible || state.ended || !state.words.length) return
      if (state.started) state.paused = true
      duration.stop()
      stopPlayback()
      const address = state.words[state.index]!.audio
      if (address) void play(address)
    },

    upload(): void {
      if (!session.visible || !state.ended) return
      const { homeworkId: homework_id, memberId: memberid, duration } = state
      void navigate('navigateTo', { url: '/pkgHomework/pages/dictationUpload/index', params: { homework_id, memberid, duration } })
    },
  } satisfies PageModel & Record<string, unknown>
  return model
}
