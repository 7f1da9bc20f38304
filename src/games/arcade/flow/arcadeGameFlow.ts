import { reactive, shallowRef } from 'vue'
import { ApiError, isDeadEnd } from '@/core/api/errors'
import { sharedPictures } from '@/core/config/settings'
import { plainMessageOf } from '@/core/messageOf'
import { noteFailure } from '@/core/page/loadPage'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { untilFalse } from '@/core/untilFalse'
import { showToast } from '@/platform/dialogs'
import { refuseTwice } from '@/study/outbox/homeworkHandIn'
import { createReportDelivery, type Submit } from '@/study/outbox/reportDelivery'
import { GAME_HALL, hallBook } from '../../shared/hall'
import { gameByKey, type LessonGameKey } from '../lessonGames'
import { gamePage, leaveGame } from '../pages'
import type { GameRuntime } from '../runtime/gameRuntime'
import { RIGHT, WRONG } from '../runtime/sounds'
import type { GameWord } from '../words/gameWords'
import { gameWordService, type GameWordService, HANDED_OVER_WORDS } from '../words/gameWordService'
import { isHomework, memberOf, parseGameQuery } from '../words/launchQuery'
import { createArcadeSubmission } from './arcadeSubmission'
import { starsFor } from './stars'

/** The games that share this way from their words to their report. */
export type ArcadeKey = Exclude<LessonGameKey, 'wordTowerDefense'>

const UNSENT = '报告提交失败，请重试'

interface FlowParts {
  service: Pick<GameWordService, 'questions' | 'create'>
  user(): Pick<UserRecord, 'userid'> | null
}

const appParts: FlowParts = { service: gameWordService, user: currentUser }

/**
 * What surrounds an arcade game: the words it is played with, its report, the class or plan that waits for the result,
 * and the ways out. The game itself only plays.
 */
export function createArcadeGameFlow(game: ArcadeKey, runtime: GameRuntime, { service, user }: FlowParts = appParts) {
  const { gameType, report: reportPage, shareTitle, sharePicture } = gameByKey(game)!
  const delivery = createReportDelivery(runtime.state, { unsent: UNSENT, unopened: UNSENT })
  /** Why the server doesn't want the game or what it was played for. */
  const refusal = shallowRef('')
  const state = reactive({
    /** Where the words come from. */
    title: '',
    bookId: '',
    loading: false,
    loaded: false,
    /** Why the words couldn't be fetched. */
    loadFailure: '',
    /** Why this game can't be played at all. */
    failure: '',
    /** A finished game is on its way to the server. */
    get saving() { return delivery.state.saving },
    /** Its last scene is still on. */
    get ending() { return delivery.state.ending },
    /** It didn't get there yet: the page offers another attempt. */
    get reportError() { return delivery.state.failed },
    /** It waits for the network, and arrives by itself. */
    get held() { return delivery.state.held },
    /** Why it didn't. */
    get reason() { return refusal.value || delivery.state.reason },
  })

  const words = shallowRef<GameWord[]>([])
  let query = parseGameQuery()
  /** Rises when what is under way belongs to nobody any more. */
  let generation = 0
  let reporting: Promise<void> | null = null

  /** Waits until nothing lies over the game; false once the step's page or pupil is gone. */
  async function mayGoOn(step: number): Promise<boolean> {
    while (step === generation) {
      if (await runtime.awaitVisible()) return step === generation
    }
    return false
  }

  async function fetchWords() {
    if (isHomework(query)) refuseTwice(query.homework_id, memberOf(query))
    return service.questions(game, query)
  }

  async function loadWords(): Promise<void> {
    if (state.loaded || state.loading || !user()) return
    const step = generation
    Object.assign(state, { loading: true, loadFailure: '', failure: '' })
    let reason = ''
    const found = await fetchWords().catch((error) => {
      if (isDeadEnd(error) && step === generation) noteFailure(state, error)
      reason = plainMessageOf(error, '题库加载失败，请重试')
      return null
    })
    if (!await mayGoOn(step)) return
    state.loading = false
    if (found) {
      words.value = found.words
      Object.assign(state, { loaded: true, title: found.title, bookId: query.book_id || found.bookId })
      runtime.prepare(RIGHT, WRONG)
    }
    else if (!state.failure) {
      state.loadFailure = reason
      showToast({ title: reason })
    }
  }

  /** A report that is still on its way arrives without its page. */
  function leaveReport(): void {
    reporting = null
    delivery.forget()
  }

  /** A failure is always told in the same words; those of the server stay on the page. */
  function tellRefusal(error: unknown): never {
    if (error instanceof ApiError) refusal.value = error.message
    throw new Error(UNSENT)
  }

  function createSubmission(seconds: number, score: number, errors: Record<string, number>): Submit {
    const submit = createArcadeSubmission({ service, mayOpen: runtime.awaitVisible, reportPage: gamePage(reportPage) }, query, {
      game_type: gameType,
      book_id: state.bookId || 0,
      ...query.article_id && { article_id: query.article_id },
      duration: seconds,
      stars: starsFor(words.value, score, errors),
      list: words.value.map(({ id, word }) => ({ id: Number(id) || 0, error_count: errors[word] ?? 0 })),
    })
    return page => submit(page).catch(tellRefusal)
  }

  /** Ends with the attempt, successful or not. The outbox may go on trying for a long time. */
  const attemptEnds = () => untilFalse(() => delivery.state.saving)

  return {
    state,
    words,
    get query() { return query },

    /** Whether the game may be played again and passed on; a task is done once. */
    get bottom(): boolean {
      return !query.homework_id && !query.from_teacher
    },

    load(pageQuery: Record<string, string>): void {
      query = parseGameQuery(pageQuery)
      state.bookId = query.book_id
    },
    prepare: loadWords,
    async show(): Promise<void> {
      runtime.show()
      await loadWords()
    },
    hide: () => runtime.hide(),

    outlivesSession: true,
    forget(): void {
      generation++
      leaveReport()
      words.value = []
      Object.assign(state, { title: '', loaded: false, loading: false, loadFailure: '', failure: '' })
      runtime.reset()
    },

    dispose(): void {
      generation++
      leaveReport()
      runtime.dispose()
      storage.remove(HANDED_OVER_WORDS)
    },

    /** For the button under words that didn't come. */
    reload: loadWords,

    /** A new game begins: its report will be another one. */
    begin: leaveReport,

    /**
     * Stores the finished game, tells whoever waits for it, and opens the report in place of the game once its last scene is over.
     * `errors` counts the mistakes by word. After a failure another call goes on where this one stopped.
     */
    report(seconds: number, score: number, errors: Record<string, number>, isLastSceneOn?: () => boolean): Promise<void> {
      if (!runtime.state.visible || !words.value.length) return Promise.resolve()
      if (reporting) return reporting
      refusal.value = ''
      const attempt = delivery.hasBegun ? delivery.goOn() : delivery.begin(createSubmission(seconds, score, errors), isLastSceneOn)
      const mine = reporting = Promise.race([attempt, attemptEnds()]).then(() => {
        if (mine === reporting) reporting = null
      })
      return mine
    },

    /** To the lessons of this game. */
    selectBook: () => navigate('redirectTo', { url: gamePage('chapterSelect'), params: { game, book_id: hallBook({ book_id: state.bookId }).book_id } }),

    exit(): void {
      // Or a report that arrives now would open over the page that the pupil goes to.
      leaveReport()
      runtime.reset()
      leaveGame(state.bookId)
    },

    share: () => ({
      title: shareTitle,
      path: GAME_HALL,
      params: { game, ...hallBook({ book_id: state.bookId }) },
      imageUrl: `${sharedPictures}game/${sharePicture}.png`,
    }),
  } satisfies PageModel & Record<string, unknown>
}

export type ArcadeGameFlow = ReturnType<typeof createArcadeGameFlow>
