import { computed, shallowReactive } from 'vue'
import { DeadEnd, isDeadEnd } from '@/core/api/errors'
import { DefaultTextbooks } from '@/core/books/defaultTextbooks'
import { sameId } from '@/core/books/textbook'
import { openFeedback } from '@/core/feedback/openFeedback'
import { messageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { CLASS_SUMMER_PLAN, isSummerPlan } from '@/study/plans/summerPlan'
import type { WordItem } from '../words/wordItem'
import type { NewWordApi } from './newWordApi'
import type { NewWordGroupAnswer, NewWordLessonAnswer } from './answers'
import { parseNewWordQuery } from './newWordQuery'
import { createStudyCredit } from './studyCredit'
import { arrangeWords, isSingle, type WordLevels } from './wordLevels'

interface Parts {
  api: NewWordApi
  user?: () => Pick<UserRecord, 'userid'> | null
  /** Whether the viewer may report a mistake in the content. */
  feedbackAllowed(): boolean
  completeVacation(task: string): Promise<unknown>
  /** Reports a task of the pupil's own summer camp as done. */
  submitDefault(task: { plan_id: number, record_id: 0, score: 0 }): Promise<unknown>
  /** Reports a task of a class's summer plan as done. */
  submitHomework(task: { task_id: number, student_id: number, error_items: (number | string)[] }): Promise<unknown>
  /** Ends whatever sounds or records for the current card. */
  stop(): void
  now?(): number
}

const PAGE = '/pkgLiteracy/pages/newWord/index'
const SLIDE = 300
/** One impatient finger turns one card. */
const BETWEEN_CARDS = 400
const EMPTY_SHOWN = 1500

const NO_WORDS: WordLevels = [[], [], []]

/** What the server refuses gives nothing; any other failure may pass. */
function notRefused(error: unknown): undefined {
  if (!isDeadEnd(error)) throw error
}

/** The new words of a lesson, or a group of words, card by card. */
export function createNewWordStudy(parts: Parts) {
  const { api, user = currentUser, now = () => performance.now() } = parts
  const state = shallowReactive({
    loading: false,
    /** Why there are no words. */
    failure: '',
    empty: '',
    bookId: 0,
    title: '',
    query: parseNewWordQuery({}),
    groups: NO_WORDS,
    /** From 1; 0 without words. */
    level: 0,
    /** Of the card within its level. */
    index: 0,
    /** The sheet over the card. */
    modal: '' as '' | 'read' | 'strokes' | 'detail',
    /** What the word means that was asked about last. */
    detail: null as WordItem | null,
    detailLoading: false,
    /** One card leaves and the next one comes. */
    moving: false,
  })
  const list = computed(() => state.groups[state.level - 1] ?? [])
  const current = computed<WordItem | undefined>(() => list.value[state.index])
  /** A character of its own can be read and written; words are only heard. */
  const isCharacter = computed(() => state.level < 3 && !!current.value && isSingle(current.value))

  const session = new PageSession(user)
  const isSummer = () => isSummerPlan(state.query.from)
  const isLoaded = () => state.level > 0
  let early: Promise<NewWordLessonAnswer> | undefined
  let cardChangedAt = -Infinity
  let slide: ReturnType<typeof setTimeout> | undefined
  let plan: 'open' | 'sending' | 'done' = 'open'
  let image = ''
  /** Explanations that were asked for; only the last one may open its sheet. */
  const ask = session.latest()

  const credit = createStudyCredit(() => api.study(user()!.userid, state.query.catalogId), now)

  function beginCredit(): void {
    if (session.visible && isLoaded() && state.query.catalogId && user()?.userid) credit.start()
  }

  /** A summer task is done when the last card of a level was seen. What fails is sent again with the next card. */
  async function completePlan(): Promise<void> {
    const { planId, studentId, sections, from } = state.query
    const isLast = list.value.length > 0 && state.index === list.value.length - 1
    if (!session.visible || !isSummer() || !planId || plan !== 'open' || !isLast) return
    const work = session.captureOperation()
    plan = 'sending'
    const sent = from === CLASS_SUMMER_PLAN
      ? parts.submitHomework({ task_id: planId, student_id: studentId, error_items: [...sections] })
      : parts.submitDefault({ plan_id: planId, record_id: 0, score: 0 })
    const isDone = await sent.then(() => true, () => false)
    if (session.validOperation(work)) plan = isDone ? 'done' : 'open'
  }

  async function fetchWords(): Promise<NewWordLessonAnswer | NewWordGroupAnswer> {
    const { query } = state
    const lesson = early
    early = undefined
    if (query.groupId) return api.group(query.groupId)
    if (!isSummer()) return lesson ?? api.lesson(query.catalogId)
    const groupId = query.sections.length ? await api.createGroup([...query.sections]).catch(notRefused) : undefined
    // The pupil hasn't chosen these words, and can't choose others.
    if (!groupId) throw new DeadEnd('加载生字失败')
    state.query = { ...query, groupId }
    return api.group(groupId)
  }

  function leaveEmpty(isGroup: boolean): void {
    state.empty = isGroup ? '生字本内容为空' : '暂无生字数据'
    session.later(() => void goBack(), EMPTY_SHOWN)
  }

  async function loadWords(): Promise<void> {
    state.empty = ''
    await loadPage(state, session, async (isWanted) => {
      const answer = await fetchWords()
      if (!isWanted()) return
      const words = arrangeWords(answer, state.query)
      if (!words.level) return leaveEmpty('list' in answer)
      Object.assign(state, words, { title: answer.title ?? '', bookId: answer.book_id ?? 0 })
      beginCredit()
      void completePlan()
    }, '加载失败')
  }

  /** What the page tells and asks once, beside the words. */
  function greet(): void {
    const { vacation } = state.query
    if (vacation) parts.completeVacation(vacation).catch(() => {})
    if (!isSummer()) api.shareInfo().then(({ image_url = '' }) => { image = image_url }, () => {})
  }

  function close(): void {
    ask()
    Object.assign(state, { modal: '', detailLoading: false })
    parts.stop()
  }

  function endSlide(): void {
    clearTimeout(slide)
    state.moving = false
  }

  function open(modal: 'read' | 'strokes'): void {
    if (!session.visible || !isCharacter.value) return
    close()
    state.modal = modal
  }

  const page = {
    state,
    list,
    current,
    isCharacter,

    load(query: Record<string, string>): void {
      state.query = parseNewWordQuery(query)
    },

    prepare(): void {
      const { catalogId, groupId } = state.query
      if (!catalogId || groupId || isSummer()) return
      early = api.lesson(catalogId)
      early.catch(() => {})
    },

    async show(): Promise<void> {
      if (session.visible) return
      session.show()
      if (isLoaded()) {
        beginCredit()
        return completePlan()
      }
      greet()
      await loadWords()
    },

    fallback: '请求失败',

    hide(): void {
      credit.pause()
      session.hide()
      close()
      endSlide()
    },

    dispose: () => session.dispose(),

    forget(): void {
      session.reset()
      credit.reset()
      plan = 'open'
    },

    /** Turns to a card. Refuses what isn't there, and a second tap right after the first. */
    select(index: number, level = state.level): void {
      const isSame = index === state.index && level === state.level
      if (!session.visible || !state.groups[level - 1]?.[index] || isSame || now() - cardChangedAt < BETWEEN_CARDS) return
      cardChangedAt = now()
      close()
      endSlide()
      const staysInLevel = level === state.level
      Object.assign(state, { level, index, moving: staysInLevel })
      if (staysInLevel) slide = setTimeout(endSlide, SLIDE)
      void completePlan()
    },

    openRead: () => open('read'),
    openStrokes: () => open('strokes'),
    close,

    async showDetail(word: string): Promise<void> {
      if (!session.visible || !word || state.detailLoading) return
      close()
      if (state.detail?.value === word) return void (state.modal = 'detail')
      const isWanted = ask()
      state.detailLoading = true
      try {
        const detail = await api.detail(word)
        if (isWanted()) Object.assign(state, { detail, modal: 'detail', detailLoading: false })
      }
      catch (error) {
        if (!isWanted()) return
        state.detailLoading = false
        showToast({ title: messageOf(error, '加载失败') })
      }
    },

    feedback(): void {
      if (session.visible && state.title && parts.feedbackAllowed()) void openFeedback(state.bookId, state.title, '生字学习')
    },

    share() {
      const { catalogId, wordId, groupId } = state.query
      const book = DefaultTextbooks.find(known => sameId(known.book_id, state.bookId))?.book_name ?? ''
      return {
        title: groupId ? '我用Voxbell听写生字，太好用了！' : `我在学${book}《${state.title}》的生字词 - Voxbell`,
        path: PAGE,
        params: { catalog_id: catalogId, word_id: current.value?.id || wordId || 0, level: state.level, word_group_id: groupId },
        imageUrl: image,
      }
    },
  } satisfies PageModel & Record<string, unknown>
  return page
}
