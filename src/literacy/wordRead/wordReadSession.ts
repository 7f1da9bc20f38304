import { computed, shallowReactive } from 'vue'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { messageOf } from '@/core/messageOf'
import { buildObjectKey } from '@/core/upload/uploader'
import { showToast } from '@/platform/dialogs'
import { withinTime } from '@/platform/timeLimit'
import { Draft, homeworkPlace } from '@/study/drafts/draft'
import type { HandedIn, HomeworkHandIn } from '@/study/outbox/homeworkHandIn'
import { waitingPage, type WaitingPage } from '@/study/outbox/outbox'
import type { SpeechEvaluationPayload } from '@/study/speech/payload'
import { RecordingLost } from '@/study/speech/persistRecording'
import { AssessmentRunner, pauseBeforeRescoring, type SpeechEngineFactory } from '@/study/speech/runner'
import { formatClock } from '@/study/text/timing'
import { withToneMark } from '@/study/text/tones'
import type { HomeworkWordPractice } from '../wordHomework/homeworkWordPractice'
import { diagnoseSyllable } from '../pronunciation/diagnosis'
import { normalizeWordResult, summarizeWordRead, type WordReading } from '../pronunciation/wordResult'
import type { WordItem } from '../words/wordItem'
import type { wordReadApi, WordReadList } from './wordReadApi'
import { checkTargets, parseWordReadHomework, parseWordReadQuery } from './wordReadQuery'

/** How a word was read. */
interface WordReadResult extends WordReading {
  score: number
  /** The copying of its recording to our storage, while it runs and after it succeeded. */
  kept?: Promise<void>
}

/** A word that was read for a homework, until that is handed in. */
type KeptReading = Omit<WordReadResult, 'kept'> & { word: WordItem['id'], isCopied: boolean }

interface Parts extends HomeworkHandIn {
  api: Pick<typeof wordReadApi, 'query' | 'store' | 'mistake'>
  homework: Pick<HomeworkWordPractice, 'query'>
  event(name: string, data: Record<string, string>): void
  user?: () => Pick<UserRecord, 'userid'> | null
  engine: SpeechEngineFactory
  persist(url: string, key: string, isCurrent: () => boolean): Promise<string>
  /** Tells `done` when the clip ends, fails or is stopped. */
  play(address: string, done: () => void): void
  stopAudio(): void
  now?(): number
}

/** The page where a homework's words were chosen leaves them here. */
export const CHOSEN_WORDS = 'word_ids'

const PAGE = 'pkgLiteracy/pages/wordRead/index'
const RECORDING_LIMIT = 10_000
const SHORTEST_RECORDING = 2
const MISTAKE_UP_TO = 60
const LONGEST_COPYING = 3000
const OWN_READING = 'user_read'

const ignore = () => {}

/** The pupil reads a list of words aloud, one by one; then comes the report. */
export function createWordReadSession({ api, homework, submit, rejoin, event, user = currentUser, engine, persist, play, stopAudio, now = Date.now }: Parts) {
  const state = shallowReactive({
    loading: false,
    /** Why there are no words; they may be asked for again. */
    failure: '',
    /** There can't be any. */
    invalid: '',
    title: '',
    words: [] as WordItem[],
    /** By the place of the word. */
    results: new Map<number, WordReadResult>() as ReadonlyMap<number, WordReadResult>,
    index: 0,
    /** Seconds of the recording. */
    time: 0,
    /** "unscored": the recording is there, but the service couldn't be reached. */
    phase: 'idle' as 'idle' | 'preparing' | 'recording' | 'scoring' | 'unscored' | 'saving',
    /** "word_" and an id, or the pupil's own reading. */
    playing: '',
    recordId: '',
    /** It is stored, but nobody has seen its report yet. */
    savedPending: false,
    /** It can't reach the server yet. */
    held: false,
    /** The word was read, but not well enough for the homework. */
    minimumOpen: false,
  })
  const session = new PageSession(user)
  let query = parseWordReadQuery({})
  let assignment = parseWordReadHomework({})
  let owner = user()?.userid
  let playback = 0
  let recording = 0
  let runner: AssessmentRunner | undefined
  /** Counts what is handed in; a later reading replaces what is still on its way. */
  let saving = 0
  let isSaving = false
  let retryStoring: (() => void) | undefined

  const current = computed(() => state.words[state.index])
  const currentResult = computed(() => state.results.get(state.index))
  const isLast = computed(() => state.index === state.words.length - 1)

  const isReady = () => session.visible && state.phase === 'idle'
  const eventData = (score: number) => ({ study_type: '字词', study_mode: '朗读字词', study_score: String(Math.trunc(score)), source_page: PAGE })

  function stopPlayback(): void {
    playback++
    stopAudio()
    state.playing = ''
  }

  function startPlayback(address: string, playing: string): void {
    stopPlayback()
    const mine = playback
    state.playing = playing
    play(address, () => {
      if (mine === playback) state.playing = ''
    })
  }

  function resetRecording(): void {
    recording++
    const ended = runner
    runner = undefined
    Object.assign(state, { phase: 'idle', time: 0 })
    ended?.dispose()
    stopPlayback()
  }

  function forgetRecord(): void {
    saving++
    isSaving = false
    retryStoring = undefined
    Object.assign(state, { recordId: '', savedPending: false, held: false })
  }

  function resetProgress(): void {
    resetRecording()
    forgetRecord()
    Object.assign(state, { results: new Map(), index: 0, minimumOpen: false })
  }

  async function fetchWords(): Promise<WordReadList> {
    if (!assignment.active) {
      const { catalogId, articleId, wordIds, groupId } = query
      return api.query<WordReadList>({
        catalog_id: catalogId || undefined,
        article_id: articleId || undefined,
        word_ids: articleId ? storage.getRaw(CHOSEN_WORDS) : wordIds,
        word_group_id: groupId,
      })
    }
    return homework.query(assignment.id)
  }

  const homeworkDraft = () => new Draft<KeptReading>(`${homeworkPlace(user()?.userid ?? '', assignment.id, assignment.member)}words/`)

  /** Words that were read on an earlier visit needn't be read again. */
  async function restoreReadings(words: readonly WordItem[]): Promise<ReadonlyMap<number, WordReadResult>> {
    const readings = assignment.active ? await homeworkDraft().pieces() : []
    const results = new Map<number, WordReadResult>()
    for (const { word, isCopied, ...reading } of readings) {
      const place = words.findIndex(({ id }) => id === word)
      if (place >= 0) results.set(place, { ...reading, ...isCopied && { kept: Promise.resolve() } })
    }
    return results
  }

  const loadWords = () => loadPage(state, session, async (isWanted) => {
    const { catalog_id, title = '', words = [] } = await fetchWords()
    if (!isWanted()) return
    checkTargets(words, query)
    if (!words.length) throw new Error('暂无跟读字词')
    query.catalogId = catalog_id ?? query.catalogId
    const results = await restoreReadings(words)
    if (!isWanted()) return
    Object.assign(state, { title, words })
    resetProgress()
    const next = words.findIndex((_, place) => (results.get(place)?.score ?? 0) < (assignment.minimum || 1))
    Object.assign(state, { results, index: next < 0 ? words.length - 1 : next })
    const earlier = next < 0 && assignment.active && rejoin(assignment.id, assignment.member, waiting())
    if (earlier) void arrival(user()!.userid, earlier)
    else page.play()
  })

  /** Copies the recording from the speech service, which keeps it for a while only. */
  async function copyRecording(place: number, { key, info }: WordReadResult): Promise<void> {
    if (!info.audioUrl) throw new RecordingLost('录音地址为空，请重新跟读')
    await persist(info.audioUrl, key, () => state.results.get(place)?.key === key)
  }

  function keepRecording(place: number, result: WordReadResult): Promise<void> {
    result.kept ??= copyRecording(place, result).catch((error) => {
      result.kept = undefined
      throw error
    })
    return result.kept
  }

  /** Written down once more when its recording is safe. */
  function keepReading(place: number, result: WordReadResult): void {
    const draft = homeworkDraft()
    const { kept, ...reading } = result
    const word = state.words[place]!.id
    const keep = (isCopied: boolean) => draft.keep(String(word), { ...reading, word, isCopied })
    void keep(false)
    // By then it may have been read anew, or handed in.
    kept?.then(() => state.results.get(place) === result && !state.recordId && keep(true), ignore)
  }

  function recorded(payload: SpeechEvaluationPayload, key: string): void {
    const word = current.value!
    const place = state.index
    const score = Number(payload.overall) || 0
    resetRecording()
    if (assignment.active) event('homework_cn_assess', eventData(score))
    if (score <= 0) return showToast({ title: '请认真朗读哦' })

    const result: WordReadResult = { score, info: normalizeWordResult(payload), key }
    state.results = new Map(state.results).set(place, result)
    forgetRecord()
    keepRecording(place, result).catch(ignore)
    if (assignment.active) keepReading(place, result)
    if (!assignment.active && score <= MISTAKE_UP_TO) api.mistake(word.id).catch(ignore)
  }

  function passesMinimum(): boolean {
    const passes = !assignment.active || (currentResult.value?.score ?? 0) >= assignment.minimum
    if (!passes) {
      stopPlayback()
      state.minimumOpen = true
    }
    return passes
  }

  function waiting(): WaitingPage {
    const mine = saving
    return waitingPage(session, (retry) => {
      if (mine !== saving) return
      retryStoring = retry
      state.held = true
      if (state.phase === 'saving') state.phase = 'idle'
    })
  }

  /** Hands the homework in, or stores the record. */
  function store(userid: number | string): Promise<HandedIn> {
    const summary = summarizeWordRead(state.words, state.results)
    const { duration, score, words } = summary
    if (assignment.active) {
      if ([...state.results.values()].some(result => result.score < assignment.minimum)) throw new Error('请先完成达标跟读')
      event('homework_cn_score', eventData(score))
      return submit({ homework_id: assignment.id, memberid: assignment.member, userid, duration, score, wordscore: words }, waiting())
    }
    return api.store({
      userid,
      catalog_id: query.catalogId,
      ...query.articleId && { article_id: query.articleId },
      title: state.title,
      ...summary,
      word_group_id: query.groupId,
    }, { page: waiting(), errand: query.vacation ? { task: query.vacation, score } : undefined })
  }

  async function openReport(): Promise<void> {
    if (!session.visible) return
    const { recordId } = state
    const { status } = assignment.active
      ? await navigate('redirectTo', {
          url: '/pkgHomework/pages/wordWinterReadScore/index',
          params: { scoreid: recordId, from: 'wordRead', homework_id: assignment.id, memberid: assignment.member, submit_score: assignment.minimum },
        })
      : await navigate('navigateTo', { url: '/pkgLiteracy/pages/wordReadScore/index', params: { record_id: recordId, from: 'wordRead' } })
    if (status === 'failed') throw new Error('报告打开失败，请重试')
    if (status === 'success') state.savedPending = false
  }

  function saveFailed(error: unknown): void {
    if (!session.visible) return
    if (error instanceof RecordingLost || assignment.active) showToast({ title: messageOf(error, '生成失败') })
    else showToast({ title: '生成失败', icon: 'error' })
  }

  /** The record is stored already: only its report is missing. */
  async function openPending(): Promise<void> {
    const view = session.capture()
    state.phase = 'saving'
    try {
      await openReport()
    }
    catch (error) {
      saveFailed(error)
    }
    finally {
      if (session.valid(view)) state.phase = 'idle'
    }
  }

  /** The first word whose recording is gone for good. A weak line holds nothing up: the server completes the copies. */
  async function findLost(): Promise<{ place: number, error: unknown } | undefined> {
    const copies = state.words.map((_, place) => keepRecording(place, state.results.get(place)!).then(() => undefined, error => ({ place, error })))
    const failures = await withinTime(LONGEST_COPYING, Promise.all(copies)).catch(() => [])
    return failures.find(failure => failure?.error instanceof RecordingLost)
  }

  /** A word whose recording is gone has to be read again, or its report would stay silent. */
  function returnTo(place: number): void {
    const results = new Map(state.results)
    results.delete(place)
    Object.assign(state, { results, index: place })
  }

  async function storeAudible(userid: number | string): Promise<HandedIn> {
    const mine = saving
    const lost = await findLost()
    if (mine !== saving) return null
    if (!lost) return store(userid)
    returnTo(lost.place)
    throw lost.error
  }

  function save(userid: number | string): Promise<void> {
    forgetRecord()
    return arrival(userid, storeAudible(userid))
  }

  /** Goes on while the page is hidden; its report then waits for the next showing. */
  async function arrival(userid: number | string, storing: Promise<HandedIn>): Promise<void> {
    const mine = saving
    // A page that is gone hears of no other pupil.
    const isMine = () => mine === saving && (user()?.userid ?? userid) === userid
    isSaving = true
    state.phase = 'saving'
    try {
      const id = (await storing)?.record_id
      if (!isMine()) return
      if (!id) throw new Error('生成失败')
      Object.assign(state, { recordId: String(id), savedPending: true, held: false })
      // A pupil who reads a word once more meanwhile isn't torn away from it.
      if (isReady() || state.phase === 'saving') await openReport()
    }
    catch (error) {
      if (!isMine()) return
      saveFailed(error)
    }
    finally {
      if (isMine()) {
        isSaving = false
        if (state.phase === 'saving') state.phase = 'idle'
      }
    }
  }

  const page = {
    state,
    current,
    currentResult,
    isLast,
    diagnostic: computed(() => diagnoseSyllable(currentResult.value?.info)),
    timeLabel: computed(() => formatClock(state.time)),
    get assignment() {
      return assignment
    },

    load(values: Record<string, string>): void {
      query = parseWordReadQuery(values)
      assignment = parseWordReadHomework(values)
    },

    async show(): Promise<void> {
      if (session.visible) return
      session.show()
      // Whoever couldn't hand the homework in should know before the first word.
      state.invalid = assignment.active && !(assignment.id && assignment.member) ? '班级练习参数缺失，请从作业重新进入' : ''
      if (state.invalid) return showToast({ title: state.invalid })
      if (!state.words.length) return loadWords()
      if (isSaving && !state.held) {
        state.phase = 'saving'
        return
      }
      if (state.savedPending) return openPending()
      if (state.recordId) resetProgress()
      page.play()
    },

    fail: () => showToast({ title: '请求失败' }),

    hide(): void {
      session.hide()
      resetRecording()
      Object.assign(state, { loading: false, minimumOpen: false })
    },

    /** Whoever has read every word needn't ask for the report to have it stored. Homework is only handed in at a tap. */
    dispose(): void {
      page.hide()
      session.dispose()
      const userid = user()?.userid
      const isFinished = state.words.length > 0 && state.results.size === state.words.length
      if (isFinished && userid && !state.recordId && !isSaving && !assignment.active) void save(userid)
    },

    /** Another pupil begins with the first word. */
    identityChanged(): void {
      // An ended session takes nobody's readings away: who signs in next decides whose they were.
      if (!user() || user()?.userid === owner) return
      owner = user()?.userid
      session.reset()
      resetProgress()
      if (!session.visible || state.words.length) return
      page.hide()
      void page.show()
    },

    /** Reads the word out. */
    play(place = state.index): void {
      const word = state.words[place]
      if (isReady() && word?.audio) startPlayback(word.audio, `word_${word.id}`)
    },

    /** The pupil hears their own reading; a second tap ends it. */
    replay(): void {
      const address = currentResult.value?.info.audioUrl
      if (!isReady() || !address) return
      if (state.playing === OWN_READING) stopPlayback()
      else startPlayback(address, OWN_READING)
    },

    async start(): Promise<void> {
      const word = current.value
      const userid = user()?.userid
      if (!(isReady() || state.phase === 'unscored') || !word || !userid) return
      state.minimumOpen = false
      resetRecording()
      const mine = recording
      const view = session.capture()
      const isLive = () => mine === recording && session.valid(view)
      const fail = (error: unknown) => {
        if (!isLive()) return
        resetRecording()
        showToast({ title: messageOf(error, '录音启动失败') })
      }
      let misses = 0
      const keepUnscored = () => {
        if (!isLive()) return
        state.phase = 'unscored'
        session.later(() => isLive() && runner?.again(), pauseBeforeRescoring(misses++))
      }

      const begin = now()
      const key = buildObjectKey(userid, 'w_read', `${begin}.mp3`, new Date(begin))
      state.phase = 'preparing'
      try {
        runner = new AssessmentRunner(engine, RECORDING_LIMIT, userid, 1, {
          start() {
            if (isLive()) state.phase = 'recording'
          },
          time(seconds) {
            if (!isLive()) return
            state.time = seconds
            if (seconds * 1000 >= RECORDING_LIMIT) state.phase = 'scoring'
          },
          record: payload => isLive() && recorded(payload, key),
          result: ignore,
          error: (error, canRepeat) => canRepeat ? keepUnscored() : fail(error),
        }, now)
        // A character of several readings has to be read as this lesson reads it.
        const isCharacter = Array.from(word.value).length === 1
        await runner.start(isCharacter ? withToneMark(word.value, word.py) : word.value, isCharacter ? 'chapter' : 'word')
      }
      catch (error) {
        fail(error)
      }
    },

    /** Ends the recording; the result follows. */
    finish(): void {
      if (!session.visible || state.phase !== 'recording' || state.time < SHORTEST_RECORDING) return
      state.phase = 'scoring'
      runner?.stop()
    },

    /** Has the same recording scored once more. */
    scoreAgain(): void {
      if (state.phase !== 'unscored') return
      state.phase = 'scoring'
      runner?.again()
    },

    next(): void {
      if (!isReady() || !currentResult.value || isLast.value || !passesMinimum()) return
      state.index++
      page.play()
    },

    async createReport(): Promise<void> {
      const userid = user()?.userid
      if (!isReady() || !userid || !isLast.value || !currentResult.value || !passesMinimum()) return
      if (state.results.size !== state.words.length) return showToast({ title: '请先完成全部字词跟读' })
      stopPlayback()
      if (state.recordId) return openPending()
      if (!state.held) return save(userid)
      Object.assign(state, { held: false, phase: 'saving' })
      retryStoring?.()
    },

    closeMinimum(): void {
      state.minimumOpen = false
    },

    share() {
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
