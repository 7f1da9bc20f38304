import { computed, shallowReactive } from 'vue'
import { urlBases } from '@/core/config/settings'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { showToast } from '@/platform/dialogs'
import type { BackgroundAudioOwner } from '@/study/audio/owner'
import { splitIds } from '@/study/text/queryLists'
import { formatClock } from '@/study/text/timing'
import type { DictationRecord, onlineDictationApi } from '../dictation/dictationApi'
import { createHandingIn, type HandingInParts } from '../dictation/handingIn'
import { leaveFromTips } from '../dictation/leaveFromTips'
import { createSeconds } from '../dictation/seconds'
import type { WordPart, WordItem } from '../words/wordItem'

export const START = 1
const EXAMPLE = 2
/** So long the closing panel still shows the tips for the start. */
const PANEL_CLOSES = 300

const ONLINE = 1

export const PRAISE = '“写对了，你真棒！”'
const REPROACH = '“注意笔顺，仔细书写～”'

interface OnlineWord extends WordItem {
  words: WordPart[]
  syllables: string[]
}

export function parseOnlineDictationQuery(query: Record<string, string>) {
  return {
    catalogId: Number.parseInt(query.catalog_id ?? '', 10) || 0,
    wordIds: splitIds(query.word_ids),
    groupId: query.word_group_id ?? '',
    /** The task of a study plan that this dictation fulfils. */
    vacation: query.vacation_plan ?? '',
  }
}

interface Parts extends HandingInParts {
  api: typeof onlineDictationApi
  player: Pick<BackgroundAudioOwner, 'claim' | 'release'>
}

/** Words are read aloud, and the pupil writes them on the screen, stroke by stroke. */
export function createOnlineDictation(parts: Parts) {
  const { api, user, player } = parts
  const state = shallowReactive({
    visible: false,
    loading: false,
    /** Why there are no words. */
    failure: '',
    title: '',
    words: [] as OnlineWord[],
    /** The word and its character that are being written. */
    index: 0,
    letter: 0,
    /** The panel over the page: the start tips, or how the character is written. */
    tips: false,
    stage: START,
    started: false,
    duration: 0,
    /** A stroke of this character went wrong. */
    error: false,
    message: '',
    /** Each new number lets the pupil write the character from its first stroke. */
    replay: 0,
  })
  const session = new PageSession(user)
  const handingIn = createHandingIn(parts, session, 'dictationOnline')
  const clock = createSeconds(() => { state.duration++ })
  const voice = Symbol('online dictation')

  let query = parseOnlineDictationQuery({})
  let owner = user()?.userid
  /** 1 for each character that the pupil hasn't written to its end, word by word. */
  let errors: number[][] = []

  const word = computed(() => state.words[state.index])
  const character = computed(() => word.value?.words[state.letter])
  const following = computed(() => word.value?.words[state.letter + 1] ?? state.words[state.index + 1]?.words[0])
  const isLast = computed(() => !!word.value && !following.value)

  const isWriting = () => session.visible && state.started && !state.tips && !handingIn.state.saving

  function reset(): void {
    errors = state.words.map(({ words }) => words.map(() => 1))
    handingIn.reset()
    Object.assign(state, { index: 0, letter: 0, error: false, message: '', duration: 0, replay: state.replay + 1 })
  }

  function play(clip = ''): void {
    if (!session.visible || !word.value) return
    const { read_audio, audio, value } = word.value
    const address = clip ? `${urlBases.cos}/yw-static/mp3/${clip}.mp3` : read_audio || audio
    if (!address) return showToast({ title: '音频不可用' })
    const view = session.capture()
    player.claim(voice, address, clip ? '-' : value, 1, ({ type }) => {
      if (type === 'error' && session.valid(view)) showToast({ title: '播放失败，请重试' })
    }, true)
  }

  const loadWords = () => loadPage(state, session, async (isWanted) => {
    const { title = '', words = [] } = await api.query({ catalog_id: query.catalogId, word_ids: query.wordIds, word_group_id: query.groupId })
    if (!isWanted()) return
    if (!words.length || words.some(({ words }) => !words?.length)) throw new Error('暂无听写字词')
    Object.assign(state, { title, words: words.map(word => ({ ...word, syllables: word.py.split(',') })), stage: START, tips: true })
    reset()
    play('ready_online')
  })

  function record(userid: number | string): DictationRecord {
    const sum = (counts: number[]) => counts.reduce((total, count) => total + count, 0)
    const words = state.words.map(({ id, value, syllables, words }, index) => ({
      id,
      error_count: sum(errors[index]!),
      value,
      py: syllables,
      words: words.map(({ content, pinyin }, letter) => ({ error_count: errors[index]![letter]!, value: content, py: pinyin })),
    }))
    return {
      userid,
      catalog_id: query.catalogId,
      title: state.title,
      duration: state.duration,
      type: ONLINE,
      error_count: sum(words.map(({ error_count }) => error_count)),
      words,
      word_group_id: query.groupId,
    }
  }

  async function finish(): Promise<void> {
    const userid = user()?.userid
    if (!userid || !session.visible || !state.started || !state.words.length || handingIn.state.saving) return
    clock.stop()
    player.release(voice)
    await handingIn.finish(record(userid), query.vacation)
  }

  /** The words are there already: the pupil goes on where they stopped, or comes from the report and begins anew. */
  async function goOn(): Promise<void> {
    if (handingIn.isUnderWay) return finish()
    if (handingIn.isReported) {
      reset()
      state.tips = false
      play()
    }
    if (!state.started) return
    state.stage = EXAMPLE
    clock.start()
  }

  const page = withSession(session, {
    state,
    saving: computed(() => handingIn.state.saving),
    held: computed(() => handingIn.state.held),
    handInAgain: finish,
    word,
    character,
    isLast,
    clockText: computed(() => formatClock(state.duration)),

    load(values: Record<string, string>): void {
      query = parseOnlineDictationQuery(values)
    },

    show(): Promise<void> {
      state.visible = true
      return state.words.length ? goOn() : loadWords()
    },

    hide(): void {
      clock.stop()
      handingIn.hide()
      Object.assign(state, { visible: false, loading: false })
    },

    dispose(): void {
      page.hide()
      player.release(voice)
    },

    /** Another pupil begins with the first word. */
    identityChanged(): void {
      // An ended session takes nobody's dictation away: who signs in next decides whose it was.
      if (!user() || user()?.userid === owner) return
      owner = user()?.userid
      const wasVisible = session.visible
      page.hide()
      player.release(voice)
      Object.assign(state, { words: [], started: false, tips: false })
      reset()
      if (wasVisible) void page.show()
    },

    readyGo(): void {
      if (!session.visible || !state.words.length || state.stage !== START || !state.tips) return
      Object.assign(state, { tips: false, started: true })
      player.release(voice)
      clock.start()
      play()
      session.later(() => { state.stage = EXAMPLE }, PANEL_CLOSES)
    },

    /** The panel was closed by something else than its button. */
    dismissTips(): void {
      if (!session.visible || !state.tips) return
      if (state.stage === EXAMPLE) return page.closeExample()
      const view = session.capture()
      void leaveFromTips(state, () => session.valid(view))
    },

    play,

    restart(): void {
      if (isWriting()) Object.assign(state, { message: '', replay: state.replay + 1 })
    },

    correct(): void {
      if (isWriting()) state.message = PRAISE
    },

    complete(): void {
      if (!isWriting()) return
      errors[state.index]![state.letter] = 0
      play('correct')
    },

    mistake(): void {
      if (!isWriting() || !word.value) return
      // Of a longer word nobody knows which of its characters to practise.
      if (!state.error && word.value.words.length === 1) api.mistake(word.value.id).catch(() => {})
      Object.assign(state, { error: true, message: REPROACH })
    },

    openExample(): void {
      if (session.visible && state.started && state.error && !handingIn.state.saving) Object.assign(state, { tips: true, stage: EXAMPLE })
    },

    closeExample(): void {
      if (state.stage === EXAMPLE) state.tips = false
    },

    async next(): Promise<void> {
      if (!isWriting() || !word.value) return
      if (isLast.value) return finish()
      const isWordWritten = state.letter === word.value.words.length - 1
      Object.assign(state, {
        index: state.index + Number(isWordWritten),
        letter: isWordWritten ? 0 : state.letter + 1,
        error: false,
        message: '',
        replay: state.replay + 1,
      })
      play()
    },

    finish,

    share: () => ({
      title: query.groupId ? '我在用Voxbell听写生字，太好用了！' : `《${state.title}》生字词列表，点击一起学习吧～`,
      path: '/pkgLiteracy/pages/wordList/index',
      params: { catalog_id: query.catalogId, word_group_id: query.groupId },
    }),
  }) satisfies PageModel & Record<string, unknown>
  return page
}
