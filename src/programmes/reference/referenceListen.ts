/*
 * Keeps the state of the audio book's player page in step with a player that other pages use too.
 * load() picks the chapter, show() fetches the list once and starts it, and select(), toggle() and
 * tryAgain() all end in play(), which claims the player with hear() as listener. hear() writes the
 * player's events into the state and moves on to the next chapter. The symbol me tells the owner
 * who is calling. After a failure comeback holds the next attempt, which must be dropped wherever
 * the book is to stay silent.
 */
import { computed, shallowReactive } from 'vue'
import type { Report } from '@/core/log/reporter'
import { loadQuietly, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { CAME_BACK, createComeback } from '@/study/audio/comeback'
import type { BackgroundAudioOwner, PlayerEvent } from '@/study/audio/owner'
import type { ReferenceChapter } from './referenceBook'

interface Parts {
  user?: () => Pick<UserRecord, 'userid'> | null
  service: { chapters(): Promise<ReferenceChapter[]> }
  audio: Pick<BackgroundAudioOwner, 'claim' | 'isOwner' | 'snapshot' | 'pause' | 'seek' | 'release'>
  report(problem: Report): unknown
  track(event: string, data: Record<string, unknown>): unknown
  go?: typeof navigate
}

const PAGE = '/pkgReferenceBook/pages/qvlrListen/index'
const AUDIO_FAILURE = '音频播放失败'

/** Plays the chapters of the audio book one after another, also while the pupil looks at other pages. */
export function createReferenceListen({ user = currentUser, service, audio, report, track, go = navigate }: Parts) {
  const session = new PageSession(user as () => UserRecord | null)
  const me = Symbol('reference book')
  const state = shallowReactive({
    chapters: [] as ReferenceChapter[],
    index: 0,
    playing: false,
    /** Seconds, as is the duration. */
    time: 0,
    duration: 0,
    /** The catalog is open. */
    popup: false,
    loading: false,
    failure: '',
  })
  const current = computed(() => state.chapters[state.index])
  // Until the duration is known it is 0, and dividing by it would give NaN. 30 of 120 seconds give
  // 25.
  const progress = computed(() => state.duration ? Math.min(100, state.time / state.duration * 100) : 0)
  let isAlive = true
  // An attempt makes sense while this model lives and still owns the player; otherwise it would
  // take the sound from another page.
  const comeback = createComeback(() => isAlive && audio.isOwner(me))

  function hear({ type, time, duration, error }: PlayerEvent): void {
    if (!isAlive) return
    // Has to be read before the error below sets playing to false, as it decides whether another
    // attempt is made.
    const wasPlaying = state.playing
    Object.assign(state, { time, duration })
    if (type === 'play') state.playing = true
    // A time event alone doesn't prove that sound is back: the duration must be known and the
    // player running.
    if (type === 'time' && duration && audio.snapshot(me)?.playing) {
      comeback.succeeded()
      state.failure = ''
    }
    if (type === 'silence') comeback.drop()
    if (['pause', 'stop', 'silence', 'ended', 'error'].includes(type)) state.playing = false
    if (type === 'ended') {
      if (state.index + 1 < state.chapters.length) select(state.index + 1)
      else state.time = 0
    }
    if (type === 'error') {
      // When nothing was playing, the short circuit skips comeback.failed, so a paused book isn't
      // started again. Otherwise its answer tells whether the pupil should hear of this failure.
      const isNews = !wasPlaying || comeback.failed(() => play(false))
      noteFailure(state, AUDIO_FAILURE)
      if (isNews && session.visible) showToast({ title: AUDIO_FAILURE })
      report({ page: PAGE, scene: 'audio', error, data: { audio: current.value?.audio } })
    }
  }

  function play(isAnew: boolean): void {
    const chapter = current.value
    if (!isAlive || !user() || !chapter?.audio) return
    // A waiting attempt is replaced by this one and mustn't start the player a second time.
    comeback.drop()
    try {
      // select() passes true for isAnew, as the chapter begins at 0; resuming passes false and
      // keeps the position.
      audio.claim(me, chapter.audio, chapter.title, 1, hear, isAnew)
    }
    catch {
      noteFailure(state, AUDIO_FAILURE)
    }
  }

  function select(index: number): void {
    if (!isAlive || !state.chapters[index]) return
    Object.assign(state, { index, popup: false, time: 0, duration: 0 })
    play(true)
  }

  async function loadChapters(): Promise<void> {
    if (!user()) return
    await loadQuietly(state, session, async (isWanted) => {
      const chapters = await service.chapters()
      if (!isWanted()) return
      // The index comes from the address and may lie beyond the list: index 2 of two chapters
      // becomes 0.
      Object.assign(state, { chapters, index: state.index < chapters.length ? state.index : 0 })
      if (chapters.length) play(true)
      else noteFailure(state, '暂无音频')
    }, '加载失败')
  }

  function release(): void {
    comeback.drop()
    audio.release(me)
    state.playing = false
  }

  return withSession(session, {
    state,
    select,
    get current() { return current.value },
    get progress() { return progress.value },

    load({ page = '' }: Record<string, string>): void {
      // Page '2' gives index 1; '0' and 'x' both fall back to 1 and so to index 0; '-4' would give
      // -5 and is raised to 0.
      state.index = Math.max(0, Math.trunc(Number(page) || 1) - 1)
    },
    async show(): Promise<void> {
      // Loading ends in play(true), which would start the chapter over, so a page that has its
      // chapters skips it.
      if (!state.chapters.length) return loadChapters()
      // Another page may have taken the player meanwhile, which then tells us nothing any more.
      Object.assign(state, audio.snapshot(me) ?? { playing: false })
      if (comeback.tryNow()) showToast({ title: CAME_BACK })
    },
    hide(): void {
      state.popup = false
    },
    forget(): void {
      // Emptying the chapters makes the next show() load them again. The index stays.
      release()
      Object.assign(state, { chapters: [], time: 0, duration: 0 })
    },
    dispose(): void {
      release()
      // From here on hear(), play() and select() do nothing, even if a late event or answer
      // arrives.
      isAlive = false
    },

    toggle(): void {
      if (state.playing && audio.isOwner(me)) audio.pause(me)
      else play(false)
    },
    /** The next attempt may be under way already, and isn't to be paused. */
    tryAgain: () => play(false),
    seek(percent: number): void {
      if (!Number.isFinite(percent) || !audio.isOwner(me)) return
      // Percent becomes seconds: 25 of a 200-second chapter is 50, and 130 is taken as 100.
      // Setting the time here moves the progress at once.
      state.time = Math.min(100, Math.max(0, percent)) * state.duration / 100
      audio.seek(me, state.time)
    },
    /** The pupil reads the chapter's text aloud. */
    async read(): Promise<void> {
      const id = current.value?.id
      if (!id) return showToast({ title: '课文尚未开放' })
      void track('user_action', { name: 'AI测评按钮', value: '' })
      // The next attempt would sound into the recording.
      comeback.drop()
      audio.pause(me)
      await go('navigateTo', { url: '/pkgReferenceBook/pages/qvlrRead/index', params: { id, book_id: 1, group: 'extra' } })
    },
  })
}
