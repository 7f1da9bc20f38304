import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { urlBases } from '@/core/config/settings'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { showToast } from '@/platform/dialogs'
import type { BackgroundAudioOwner, PlayerEvent } from '@/study/audio/owner'
import { splitIds } from '@/study/text/queryLists'
import type { dictationApi } from '../dictation/dictationApi'
import type { DictationRecord } from '../dictation/answers'
import { createDictationFrame, type DictationParts } from '../dictation/dictationFrame'
import { leaveFromTips } from '../dictation/leaveFromTips'
import { createSeconds } from '../dictation/seconds'
import type { WordItem } from '../words/wordItem'

/** How often a word is read, and how many seconds there are to write after each time. */
export const dictationChoices = { times: [1, 2, 3], gap: [5, 10, 15] } as const
export type DictationSetting = keyof typeof dictationChoices

const PAPER = 2
const FIRST_SECOND = 1
/** Seconds of silence after which the pupil learns why. */
const LONG_SILENCE = 10

function parsePaperDictationQuery(query: Record<string, string>) {
  return {
    catalogId: Number.parseInt(query.catalog_id ?? '', 10) || 0,
    wordIds: splitIds(query.word_ids),
    /** The task of a study plan that this dictation fulfils. */
    vacation: query.vacation_plan ?? '',
  }
}

interface Parts extends DictationParts {
  api: typeof dictationApi
  player: Pick<BackgroundAudioOwner, 'claim' | 'release' | 'pause' | 'isOwner'>
}

/** Words are read aloud one after the other, while the pupil writes them on paper. */
export function createPaperDictation(parts: Parts) {
  const { api, user, player } = parts
  const state = shallowReactive({
    visible: false,
    loading: false,
    /** Why there are no words. */
    failure: '',
    title: '',
    words: [] as WordItem[],
    index: 0,
    started: false,
    /** The current word is being read and its time runs. */
    playing: false,
    /** The start tips are open. */
    tips: false,
    /** The settings sheet is open. */
    settings: false,
    readTimes: 2,
    readGap: 5,
    /** Seconds that the current word has had. */
    wordTime: 0,
    duration: FIRST_SECOND,
  })
  const session = new PageSession(user)
  const clock = createSeconds(tick)
  const voice = Symbol('paper dictation')

  let query = parsePaperDictationQuery({})
  /** Seconds for which the word's sound has been on its way; absent once it is heard. */
  let silence: number | undefined

  const word = computed(() => state.words[state.index])
  const timePerWord = computed(() => state.readGap * state.readTimes)

  const frame = createDictationFrame(parts, session, {
    page: 'dictationOffline',
    state,
    clock,
    voice,
    load: loadWords,
    record,
    task: () => query.vacation,
    reset: () => Object.assign(state, { index: 0, wordTime: 0, duration: FIRST_SECOND, playing: false }),
    end() {
      state.playing = false
    },
    beginAnew() {
      if (!state.tips) playWord()
    },
    hide: leaveSettings,
  })

  /** The word gets its whole time again, which may be shorter now than what it has had. */
  function leaveSettings(): void {
    if (state.settings) Object.assign(state, { settings: false, wordTime: 0 })
  }

  function heard({ type, time }: PlayerEvent): void {
    if (type === 'time' && time > 0) silence = undefined
    if (type === 'error' && session.visible) showToast({ title: '播放失败，请重试' })
    if (type === 'error' || type === 'pause' || type === 'stop') state.playing = false
    if (type === 'play') state.playing = state.started && !state.tips && !state.settings
  }

  const playReadyClip = () => player.claim(voice, `${urlBases.cos}/yw-static/mp3/ready_offline.mp3`, '-', 1, heard, true)

  function playWord(): void {
    if (!session.visible || !word.value) return
    const { read_audio, audio, value } = word.value
    const address = read_audio || audio
    state.playing = !!address
    silence = 0
    if (address) player.claim(voice, address, value, 1, heard, true)
    else showToast({ title: '音频不可用' })
  }

  function loadWords(): Promise<void> {
    return loadPage(state, session, async (isWanted) => {
      const { title = '', words = [] } = await api.query({ catalog_id: query.catalogId, word_ids: query.wordIds })
      if (!isWanted()) return
      if (!words.length) throw new DeadEnd('暂无听写字词')
      Object.assign(state, { title, words, index: 0, tips: true })
      playReadyClip()
    })
  }

  function tick(): void {
    state.duration++
    if (!state.playing || state.settings) return
    // Another page speaks now.
    if (!player.isOwner(voice)) return void (state.playing = false)
    if (silence !== undefined) {
      if (++silence === LONG_SILENCE) showToast({ title: '声音还没加载好，请稍等' })
      return
    }
    state.wordTime++
    if (state.wordTime === timePerWord.value) {
      state.wordTime = 0
      move(1)
    }
    else if (state.wordTime % state.readGap === 0) playWord()
  }

  function move(step: number): void {
    const index = state.index + step
    if (index < 0) return
    if (index >= state.words.length) return void frame.page.finish()
    Object.assign(state, { index, wordTime: 0 })
    playWord()
    clock.start()
  }

  function record(userid: number | string): DictationRecord {
    const unchecked = { error_count: 0 }
    return {
      userid,
      catalog_id: query.catalogId,
      title: state.title,
      duration: state.duration,
      type: PAPER,
      ...unchecked,
      words: state.words.map(({ id, value, py, words = [] }) => ({
        id,
        ...unchecked,
        value,
        py,
        words: words.map(({ content, pinyin }) => ({ ...unchecked, value: content, py: pinyin })),
      })),
    }
  }

  return Object.assign(frame.page, {
    state,
    word,
    /** How much of its time the current word has had, from 0 to 1. */
    wordProgress: computed(() => state.wordTime / timePerWord.value),

    load(values: Record<string, string>): void {
      query = parsePaperDictationQuery(values)
    },

    readyGo(): void {
      if (!session.visible || !state.words.length || !state.tips) return
      Object.assign(state, { tips: false, started: true })
      player.release(voice)
      playWord()
      clock.start()
    },

    /** The panel was closed by something else than its button. */
    dismissTips(): void {
      if (!session.visible || !state.tips) return
      const view = session.capture()
      void leaveFromTips(state, () => session.valid(view))
    },

    /** Pauses, or reads the word once more; its time goes on where it stopped. */
    toggle(): void {
      if (!frame.isOpen() || state.settings) return
      if (state.playing) {
        state.playing = false
        return player.pause(voice)
      }
      playWord()
      clock.start()
    },

    move(step: -1 | 1): void {
      if (frame.isOpen() && !state.settings) move(step)
    },

    openSettings(): void {
      if (!frame.isOpen()) return
      state.settings = true
      player.release(voice)
      state.playing = false
    },

    setting(type: DictationSetting, value: number): void {
      if (!state.settings || !(dictationChoices[type] as readonly number[]).includes(value)) return
      if (type === 'times') state.readTimes = value
      else state.readGap = value
    },

    closeSettings(): void {
      if (!session.visible || !state.settings) return
      leaveSettings()
      playWord()
      clock.start()
    },

    share: () => ({
      title: `《${state.title}》生字词列表，点击一起学习吧～`,
      path: '/pkgLiteracy/pages/wordList/index',
      params: { catalog_id: query.catalogId },
    }),
  }) satisfies PageModel & Record<string, unknown>
}
