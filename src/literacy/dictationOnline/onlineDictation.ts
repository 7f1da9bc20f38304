/*
 * Holds the model of a dictation page on which words are written character by character. `load`
 * parses the address into `query`, loading then fills `state` and opens the tips, and `readyGo`
 * starts the clock and reads the first word aloud. From there the writing reports back through
 * `begin`, `mistake` and `complete`, while `next` moves on or finishes. `state`, `query` and
 * `errors` are shared with the dictation frame, which gets callbacks for loading, resetting and
 * building the record.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { urlBases } from '@/core/config/settings'
import { NO_NETWORK } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { showToast } from '@/platform/dialogs'
import type { BackgroundAudioOwner } from '@/study/audio/owner'
import { splitIds } from '@/study/text/queryLists'
import { formatClock } from '@/study/text/timing'
import type { onlineDictationApi } from '../dictation/dictationApi'
import type { DictationRecord } from '../dictation/answers'
import { createDictationFrame, type DictationParts } from '../dictation/dictationFrame'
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

function parseOnlineDictationQuery(query: Record<string, string>) {
  // An id that is missing or doesn't start with a number gives NaN, which becomes 0; "12" gives
  // 12.
  return {
    catalogId: Number.parseInt(query.catalog_id ?? '', 10) || 0,
    wordIds: splitIds(query.word_ids),
    groupId: query.word_group_id ?? '',
    /** The task of a study plan that this dictation fulfils. */
    vacation: query.vacation_plan ?? '',
  }
}

interface Parts extends DictationParts {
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
    /** The character can't be written yet: what it is judged by is still on its way. */
    blank: true,
    /** Each new number lets the pupil write the character from its first stroke. */
    replay: 0,
  })
  const session = new PageSession(user)
  const clock = createSeconds(() => { state.duration++ })
  const voice = Symbol('online dictation')

  // `load` replaces this object as a whole, so whoever needs it must read it at the time of use
  // and not keep a copy.
  let query = parseOnlineDictationQuery({})
  /** 1 for each character that the pupil hasn't written to its end, word by word. */
  let errors: number[][] = []

  const word = computed(() => state.words[state.index])
  const character = computed(() => word.value?.words[state.letter])
  // Looks in the same word first, then at the first character of the next word. With words of two
  // and one characters, position 0/0 is followed by 0/1, 0/1 by 1/0, and 1/0 by nothing, which
  // makes it the last.
  const following = computed(() => word.value?.words[state.letter + 1] ?? state.words[state.index + 1]?.words[0])
  const isLast = computed(() => !!word.value && !following.value)

  const frame = createDictationFrame(parts, session, {
    page: 'dictationOnline',
    state,
    clock,
    voice,
    load: loadWords,
    record,
    // A function, because the frame is created before `load` has stored the real query.
    task: () => query.vacation,
    reset() {
      // Each character starts as unwritten, so a word of two characters gives [1, 1]. The shape
      // must match `state.words`, since `record` and `complete` index both by the same positions.
      errors = state.words.map(({ words }) => words.map(() => 1))
      // `replay` is counted up instead of set to 0, as only a number that differs from the last
      // one starts the writing afresh.
      Object.assign(state, { index: 0, letter: 0, error: false, message: '', blank: true, duration: 0, replay: state.replay + 1 })
    },
    beginAnew() {
      state.tips = false
      play()
    },
    goOn() {
      state.stage = EXAMPLE
    },
    // Asks only about the last character. Earlier ones may have been passed over with `next` and
    // still hold their 1.
    isWritten: () => isLast.value && errors[state.index]![state.letter] === 0,
  })

  // Reads the current word, preferring `read_audio` to `audio`, or plays the named clip instead.
  // Even a clip needs a current word, so nothing sounds before the words are in the state.
  function play(clip = ''): void {
    if (!session.visible || !word.value) return
    const { read_audio, audio, value } = word.value
    const address = clip ? `${urlBases.cos}/yw-static/mp3/${clip}.mp3` : read_audio || audio
    if (!address) return showToast({ title: '音频不可用' })
    // An error can arrive after the pupil has left this view; the captured view keeps it from
    // showing a message there.
    const view = session.capture()
    player.claim(voice, address, clip ? '-' : value, 1, ({ type }) => {
      if (type === 'error' && session.valid(view)) showToast({ title: '播放失败，请重试' })
    }, true)
  }

  function loadWords(): Promise<void> {
    return loadPage(state, session, async (isWanted) => {
      const { title = '', words = [] } = await api.query({ catalog_id: query.catalogId, word_ids: query.wordIds, word_group_id: query.groupId })
      // The request may have been overtaken while it was under way; its answer must not overwrite
      // what is shown now.
      if (!isWanted()) return
      // A single word without characters rejects the whole list, because positions, `following`
      // and `errors` rely on each word having at least one.
      if (!words.length || words.some(({ words }) => !words?.length)) throw new DeadEnd('暂无听写字词')
      // The words must be in the state before the reset, which builds the error lists from them,
      // and before the clip, which needs a current word. A `py` of "jìng,yè" becomes two
      // syllables.
      Object.assign(state, { title, words: words.map(word => ({ ...word, syllables: word.py.split(',') })), stage: START, tips: true })
      frame.reset()
      play('ready_online')
    })
  }

  // Counts characters not written to their end, not wrong strokes. Errors of [[0, 1], [0]] give
  // the words 1 and 0 and the whole record 1; a character finished after several mistakes still
  // counts 0.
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

  // The frame's own page object is extended, not copied, so `page` and `frame.page` are one object
  // and the frame's methods such as `finish` stay available on it.
  const page = Object.assign(frame.page, {
    state,
    word,
    character,
    isLast,
    clockText: computed(() => formatClock(state.duration)),

    load(values: Record<string, string>): void {
      query = parseOnlineDictationQuery(values)
    },

    readyGo(): void {
      // A second tap finds the tips closed and ends here, so the clock and the word aren't started
      // twice.
      if (!session.visible || !state.words.length || state.stage !== START || !state.tips) return
      Object.assign(state, { tips: false, started: true })
      // The opening clip is given up before `play` claims the same voice for the first word; the
      // other way round, the release would hit the word.
      player.release(voice)
      clock.start()
      play()
      session.later(() => { state.stage = EXAMPLE }, PANEL_CLOSES)
    },

    /** The panel was closed by something else than its button. */
    dismissTips(): void {
      if (!session.visible || !state.tips) return
      // Closing an example returns to the writing, whereas closing the start tips goes through
      // `leaveFromTips`.
      if (state.stage === EXAMPLE) return page.closeExample()
      const view = session.capture()
      void leaveFromTips(state, () => session.valid(view))
    },

    play,

    restart(): void {
      // `error` stays as it is, so after a mistake the example remains available and `mistake`
      // doesn't report the word again.
      if (frame.isOpen()) Object.assign(state, { message: '', replay: state.replay + 1 })
    },

    begin(): void {
      if (state.blank) Object.assign(state, { blank: false, message: '' })
    },

    missing(reason: string): void {
      state.message = reason
      // What no line brings may be skipped.
      state.blank = reason === NO_NETWORK
    },

    correct(): void {
      if (frame.isOpen()) state.message = PRAISE
    },

    complete(): void {
      if (!frame.isOpen()) return
      // Earlier mistakes don't matter here, and completing the character again after a restart
      // just writes the same 0.
      errors[state.index]![state.letter] = 0
      play('correct')
    },

    mistake(): void {
      // `error` is set below, so only the first wrong stroke of a character can send a report. A
      // report that fails is dropped silently and the writing goes on.
      if (!frame.isOpen() || !word.value) return
      // Of a longer word nobody knows which of its characters to practise.
      if (!state.error && word.value.words.length === 1) api.mistake(word.value.id).catch(() => {})
      Object.assign(state, { error: true, message: REPROACH })
    },

    openExample(): void {
      if (state.error && frame.isOpen()) Object.assign(state, { tips: true, stage: EXAMPLE })
    },

    closeExample(): void {
      if (state.stage === EXAMPLE) state.tips = false
    },

    // Moves to the next character without asking whether this one was completed; if it wasn't, its
    // 1 stays in `errors`. In a word of two characters, letter 0 leads to letter 1 of the same
    // word, and letter 1 to letter 0 of the next.
    async next(): Promise<void> {
      if (!frame.isOpen() || !word.value) return
      if (isLast.value) return frame.page.finish()
      const isWordWritten = state.letter === word.value.words.length - 1
      Object.assign(state, {
        index: state.index + Number(isWordWritten),
        letter: isWordWritten ? 0 : state.letter + 1,
        error: false,
        message: '',
        blank: true,
        replay: state.replay + 1,
      })
      // Runs after the move, so it reads the word now current; within a longer word that is the
      // same word once more.
      play()
    },

    share: () => ({
      title: query.groupId ? '我在用Voxbell听写生字，太好用了！' : `《${state.title}》生字词列表，点击一起学习吧～`,
      path: '/pkgLiteracy/pages/wordList/index',
      params: { catalog_id: query.catalogId, word_group_id: query.groupId },
    }),
  }) satisfies PageModel & Record<string, unknown>
  return page
}
