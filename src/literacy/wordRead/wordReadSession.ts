/*
 * Ties playback, stored readings, recording and delivery together around one shared `context` and
 * decides when each of them may act. `load` has to come before the first `show`, which fetches the
 * words and restores earlier results. From there a score travels from the recording to `recorded`,
 * which keeps the better reading, and on to the part that stores the list. `state.phase`,
 * `session.visible` and the delivery's `saving` gate what the pupil can do. Results are kept by
 * place in the list, not by word id.
 */
import { computed } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import { showToast } from '@/platform/dialogs'
import type { SpeechEvaluationPayload } from '@/study/speech/payload'
import { formatClock } from '@/study/text/timing'
import { diagnoseSyllable } from '../pronunciation/diagnosis'
import { normalizeWordResult } from '../pronunciation/wordResult'
import type { WordSet } from '../words/wordItem'
import { createWordReadState, homeworkEvent, isDone, PAGE, type Reader, type WordReadContext, type WordReadParts } from './context'
import { createFinishing } from './finishing'
import { createPlayback } from './playback'
import { createReadings } from './readings'
import { createRecording } from './recording'
import { checkTargets, parseWordReadHomework, parseWordReadQuery } from './wordReadQuery'

/** The page where a homework's words were chosen leaves them here. */
export const CHOSEN_WORDS = 'word_ids'

/**
 * Inclusive: 60 goes into the mistake book, 60.01 does not.
 */
const MISTAKE_UP_TO = 60
/**
 * Value of `state.playing` during the pupil's own reading. Words use `word_` and their id, so the
 * two can't be confused.
 */
const OWN_READING = 'user_read'

type Given = Omit<WordReadParts, 'user' | 'now'> & Partial<Pick<WordReadParts, 'user' | 'now'>>

/** The pupil reads a list of words aloud, one by one; then comes the report. */
export function createWordReadSession(given: Given) {
  const parts: WordReadParts = { user: currentUser, now: Date.now, ...given }
  const { api, user } = parts
  const state = createWordReadState()
  const session = new PageSession(user)
  // The empty queries give the context its shape until `load`. The helpers hold on to this very
  // object, so later changes have to be made in it, not by replacing it.
  const context: WordReadContext = { parts, state, session, query: parseWordReadQuery({}), assignment: parseWordReadHomework({}) }
  const playback = createPlayback(context)
  const readings = createReadings(context)
  const recording = createRecording(context, { recorded, held: readings.hold })
  const finishing = createFinishing(context, readings)
  const { delivery } = finishing

  const current = computed(() => state.words[state.index])
  const currentResult = computed(() => state.results.get(state.index))
  // Compared by identity: the weaker reading shows just as long as the result it lost to is the
  // current one. Another word or a better reading hides it without any clearing.
  const weaker = computed(() => state.weaker?.than === currentResult.value ? state.weaker : undefined)
  const isLast = computed(() => state.index === state.words.length - 1)
  const isReady = () => session.visible && state.phase === 'idle' && !delivery.state.saving

  // The recording is ended first, so a late score can't land in the new, empty map.
  function resetProgress(): void {
    recording.reset()
    playback.stop()
    delivery.forget()
    Object.assign(state, { results: new Map(), index: 0, minimumOpen: false })
  }

  // Homework is looked up by its id and member alone. For a text without word ids in the query,
  // the choice left in storage by the page before is sent as it is.
  async function fetchWords(): Promise<WordSet> {
    const { query: { catalogId, articleId, wordIds, groupId }, assignment } = context
    if (assignment.active) return parts.homework.query(assignment.id, assignment.member)
    return api.query({
      catalog_id: catalogId || undefined,
      article_id: articleId || undefined,
      word_ids: articleId && !wordIds.length ? storage.getRaw(CHOSEN_WORDS) : wordIds,
      word_group_id: groupId,
    })
  }

  const loadWords = () => loadPage(state, session, async (isWanted) => {
    const { query, assignment } = context
    // Whoever couldn't hand the homework in should know before the first word.
    if (assignment.active && !(assignment.id && assignment.member)) throw new DeadEnd('班级练习参数缺失，请从作业重新进入')
    const { catalog_id, title = '', words = [] } = await fetchWords()
    // Asked again after each wait, so an answer that is no longer wanted doesn't touch the state.
    if (!isWanted()) return
    checkTargets(words, query)
    if (!words.length) throw new DeadEnd('暂无跟读字词')
    query.catalogId = catalog_id ?? query.catalogId
    const results = await readings.restore(words)
    if (!isWanted()) return
    Object.assign(state, { title, words })
    // This empties the results and sets the index to 0, so the restored results and the new index
    // must be set after it.
    resetProgress()
    state.results = results
    // The first word that isn't done yet: with scores of 85 and 70 and a minimum of 80 that is
    // index 1. If all are done it is the last word, as `createReport` works from there alone.
    const next = words.findIndex((_, place) => !isDone(context, place))
    state.index = next < 0 ? words.length - 1 : next
    const isOnItsWay = next < 0 && assignment.active && finishing.rejoin()
    if (!isOnItsWay) page.play()
  })

  // Runs after the recording has gone back to idle. `next` is refused until then, so `state.index`
  // still points to the word that was read.
  function recorded(payload: SpeechEvaluationPayload, key: string, reader: Reader): void {
    const isHomework = context.assignment.active
    // A missing or unreadable score becomes 0 and is treated like silence.
    const score = Number(payload.overall) || 0
    playback.stop()
    if (isHomework) parts.event('homework_cn_assess', homeworkEvent(score))
    if (score <= 0) return void (session.visible && showToast({ title: '请认真朗读哦' }))

    const info = normalizeWordResult(payload)
    const before = currentResult.value
    // Of two readings of a word the better one counts. A list that is on its way to the server has it already.
    if (before && score < before.score) return void (state.weaker = { than: before, score, info })

    // A better reading of a word makes another record.
    delivery.forget()
    context.newest = reader
    readings.add(state.index, { score, info, key })
    // If the page is already hidden, this late score may be the one that completes the list, and
    // no tap will follow to store it.
    finishing.reportUnasked()
    if (!isHomework && score <= MISTAKE_UP_TO) api.mistake(current.value!.id).catch(() => {})
  }

  // Besides answering, this opens the notice, so callers ask it last, when everything else already
  // allows the step.
  function passesMinimum(): boolean {
    const passes = !context.assignment.active || isDone(context)
    if (!passes) {
      playback.stop()
      state.minimumOpen = true
    }
    return passes
  }

  const page = {
    state,
    current,
    currentResult,
    /** The latest reading of the current word, if an earlier one was better. */
    weaker,
    isLast,
    /** Whether the list that was read has arrived. */
    delivery: delivery.state,
    diagnostic: computed(() => diagnoseSyllable((weaker.value ?? currentResult.value)?.info)),
    timeLabel: computed(() => formatClock(state.time)),
    // A getter, because `load` puts a new object into the context; a plain property would keep the
    // empty one from the beginning.
    get assignment() {
      return context.assignment
    },

    load(values: Record<string, string>): void {
      Object.assign(context, { query: parseWordReadQuery(values), assignment: parseWordReadHomework(values) })
    },

    async show(): Promise<void> {
      if (session.visible) return
      session.show()
      // An empty list also means that loading failed before, so showing the page again tries once
      // more.
      if (!state.words.length) return loadWords()
      if (delivery.state.reported) resetProgress()
      // Whoever was led back to a word has to read it first.
      if (delivery.hasBegun && state.results.size === state.words.length) return delivery.goOn()
      recording.again()
      page.play()
    },

    fallback: '请求失败',

    // The session is hidden first, so what the following steps set off finds the page invisible
    // and shows no toast. The recording is ended before the list is looked at for storing.
    hide(): void {
      session.hide()
      recording.hide()
      playback.stop()
      state.minimumOpen = false
      finishing.reportUnasked()
    },

    // Hiding comes first, as it may still store a finished list. After that a score that is
    // outstanding is given up.
    dispose(): void {
      page.hide()
      recording.reset()
      session.dispose()
      delivery.forget()
    },

    // `true` stands for practice that would be lost: something was read or is being recorded, and
    // no delivery has begun. Homework and lists already on their way are `restorable`.
    get outlivesSession() {
      const isKept = delivery.hasBegun || context.assignment.active
      return (!isKept && (state.results.size > 0 || state.phase !== 'idle')) || 'restorable'
    },
    /** Another pupil begins with the first word. */
    forget(): void {
      session.reset()
      resetProgress()
    },

    /** Reads the word out. */
    play(place = state.index): void {
      // Does nothing while recording, scoring or saving, for a place outside the list, or for a
      // word without sound.
      const word = state.words[place]
      if (isReady() && word?.audio) playback.start(word.audio, `word_${word.id}`)
    },

    /** The pupil hears their own reading; a second tap ends it. */
    replay(): void {
      // This is the better reading, even while the advice on the page is about a weaker one.
      const address = currentResult.value?.info.audioUrl
      if (!isReady() || !address) return
      if (state.playing === OWN_READING) playback.stop()
      else playback.start(address, OWN_READING)
    },

    async start(): Promise<void> {
      const word = current.value
      const userid = user()?.userid
      if (!isReady() || !word || !userid) return
      state.minimumOpen = false
      playback.stop()
      await recording.start(word, userid)
    },

    /** The button rests until then, or a tap would end in silence. */
    mayFinish: recording.mayFinish,
    finish: recording.finish,
    scoreAgain: recording.again,

    // At the last word or without a result it returns before the minimum is checked, so the notice
    // doesn't open there.
    next(): void {
      if (!isReady() || !currentResult.value || isLast.value || !passesMinimum()) return
      state.index++
      page.play()
    },

    async createReport(): Promise<void> {
      if (!isReady() || !user() || !isLast.value || !currentResult.value || !passesMinimum()) return
      // Being on the last word doesn't prove that the others have results: a lost recording takes
      // its result away.
      if (state.results.size !== state.words.length) return showToast({ title: '请先完成全部字词跟读' })
      playback.stop()
      await finishing.report()
    },

    closeMinimum(): void {
      state.minimumOpen = false
    },

    // Without a group the link leads to choosing words from the lesson. A group with a lesson
    // leads there too and carries the group along; a group without one leads straight to this
    // page.
    share() {
      const { query } = context
      if (!query.groupId) {
        return {
          title: `《${state.title}》生字词列表，点击一起学习吧～`,
          path: '/pkgLiteracy/pages/wordSelect/index',
          params: { catalog_id: query.catalogId, study_type: 'read', word_group_id: '' },
        }
      }
      const title = '我用Voxbell学生字，太好用了！'
      // Words that were put together from several lessons can only be read as they are.
      return query.catalogId
        ? { title, path: '/pkgLiteracy/pages/wordSelect/index', params: { catalog_id: query.catalogId, study_type: 'read', word_group_id: query.groupId } }
        : { title, path: `/${PAGE}`, params: { word_group_id: query.groupId } }
    },
  } satisfies PageModel & Record<string, unknown>
  return page
}
