/*
 * Runs the page of a summer plan, either a class's or, with a camp, a pupil's own. Showing the
 * page first settles the class and the book for a camp, then the introduction, then any running
 * hand-in, and only then loads the plan. The plan is the source of the map, which is computed from
 * it, and after a load the view is moved to the open level. Session checks after the waits keep
 * late answers from writing into a page that has moved on. Two flags tell the pupil's own
 * movements from the page's, so neither a late load nor its own scrolling changes the view by
 * mistake.
 */
import { computed, nextTick, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { sameId } from '@/core/books/textbook'
import type { TextbookStage } from '@/core/books/answers'
import { homeworkPictures, summerPlanArticleUrl } from '@/core/config/settings'
import { messageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import type { StorageService } from '@/core/storage/service'
import { showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import type { LevelBook, LevelList, LevelTask } from '@/study/classes/teachRecords'
import { BOOK_KEPT, CLASS_SUMMER_PLAN, SUMMER_CAMP } from '@/study/plans/summerPlan'
import { type CampBook, type CampProgress, normalizeCampBook, type SummerCampAdapter } from './camp'
import { buildLevelMap, type LevelNode } from './levelMap'
import { hasNothingToReview, summerTaskRoute } from './summerTasks'

/** Where a node and the banner between the zones stand, in pixels of the window. */
export interface MapMeasurement { top: number, height: number, scrollTop: number, windowHeight: number, previewTop?: number }

interface Parts {
  api: Pick<TeachApi, 'getLevelTasks' | 'submitLevelTask'>
  storage: Pick<StorageService, 'getCache' | 'setMark' | 'getRaw' | 'setRaw'>
  /** Given for the plan of a pupil alone; without it the plan is a class's. */
  camp?: SummerCampAdapter
}

const FAILED = '加载失败，请重试'
const VISITED = 'has_visited_summer_plan'
const CHOSEN_BOOK = 'summer_camp_book'
/** The map is drawn by then. */
const DRAWN = 100

const PLAN = '/pkgHomework/pages/summerPlan/index'

export const summerShare = (path: string) => ({ title: '暑假学习闯关营，一起来闯关吧！', path, imageUrl: `${homeworkPictures}/share-summer.png` })

/** A way of daily levels through the summer: first what was learnt, then what comes. */
export function createSummerPlanModel({ api, storage, camp }: Parts) {
  const session = new PageSession()
  // Shallow on purpose of identity: tasks stay the plain objects of the plan, so they can be
  // compared with ===, but a change inside the plan isn't noticed until the plan itself is
  // replaced.
  const state = shallowReactive({
    loading: false,
    saving: false,
    failure: '',
    plan: null as LevelList | CampProgress | null,
    /** The zone in view. */
    preview: false,
    /** The level whose tasks are shown. */
    active: 0,
    /** Where the map is to be scrolled; the pupil's own scrolling never changes it. */
    target: { top: 0 },
    success: false,
    limit: false,
    stages: [] as TextbookStage[],
    selectedBook: null as CampBook | null,
    bookOpen: false,
  })
  // Without a plan the map is built from an empty object, so readers needn't check for null.
  // Spreading null or false adds nothing, so a class plan without a percentage keeps the one
  // counted from its levels.
  const map = computed(() => {
    const { plan } = state
    // Alone, a pupil's progress counts tasks and not only whole levels: the server knows.
    return { ...buildLevelMap(plan ?? {}), ...plan && 'percentage' in plan && { percentage: plan.percentage } }
  })
  let query = { planId: '', studentId: '', from: '' }
  let isCampReady = false
  /** The server has told whether the class runs a plan. Until then each showing asks again. */
  let isClassKnown = false
  let isIntroWanted = false
  /** The pupil looks around: what arrives late changes the marks, but not the view. */
  let isHeld = false
  /** The pupil moves the map: since the last touch the page hasn't. */
  let isTouched = false
  /** Scrolled above it, the map shows the preview zone. */
  let threshold = 0
  let measure: (id: string, withBanner: boolean) => MapMeasurement | null = () => null
  // The hand-in that is under way, or a settled promise. show and refresh wait for it, so the plan
  // they fetch isn't older than the work. It doesn't reject on a failed request, since complete
  // catches that.
  let completing: Promise<void> = Promise.resolve()
  // show and refresh can load at the same time; an answer that is no longer wanted is dropped.
  const beginMap = session.latest()

  const book = computed(() => {
    const { plan, preview, selectedBook } = state
    // Falls back to the other zone's book when the zone in view has none. A plan with just a
    // preview_book shows that one in both zones, marked as preview.
    const isPreviewed = preview ? !!plan?.preview_book : !plan?.review_book
    const known = (isPreviewed ? plan?.preview_book : plan?.review_book) ?? selectedBook ?? {}
    const { book_name = '', version_name = '', book_image = '', cover_url = '', tag = '' } = known as Partial<CampBook & LevelBook & { cover_url: string }>
    const purpose = isPreviewed ? '预习' : '复习'
    // The purpose is added only to a class's book that has a name; otherwise the suffix would
    // stand alone.
    return { book_name: camp || !book_name ? book_name : book_name + purpose, version_name, book_image: book_image || cover_url, tag }
  })

  function clearMap(): void {
    threshold = 0
    Object.assign(state, { plan: null, failure: '', preview: false, active: 0, target: { top: 0 } })
  }

  // False when the page isn't visible or the navigation failed. Callers that depend on leaving the
  // page have to check it.
  async function open(url: string, params?: QueryValues, type: 'navigateTo' | 'redirectTo' = 'navigateTo'): Promise<boolean> {
    return session.visible && (await navigate(type, { url, params })).status !== 'failed'
  }

  // Throws when the chosen book, or the ids of plan and pupil, are missing. loadMap turns that
  // into a rejection.
  const ask = () => {
    const { planId: plan_id, studentId: student_id } = query
    if (camp && state.selectedBook?.book_id) return camp.progress(state.selectedBook.book_id)
    if (camp || !plan_id || !student_id) throw new DeadEnd('参数缺失')
    return api.getLevelTasks({ plan_id, student_id })
  }

  async function loadMap(): Promise<void> {
    const isWanted = beginMap()
    const plan = await ask()
    if (!isWanted()) return
    if (!Array.isArray(plan?.list)) throw new Error('计划数据缺失')
    // Reads the computed map anew at each call, so it answers for the old plan before the
    // assignment below and for the new one after it.
    const isReviewOpen = () => map.value.levels.some(({ status, preview }) => status === 'current' && !preview)
    // Has to be asked before the plan is replaced. The view goes over to the preview zone on the
    // first load or when this load closes the last open review level. If review was finished
    // earlier and the pupil went back to it, a new load leaves the zone alone.
    const isReviewDue = !state.plan || isReviewOpen()
    state.plan = plan
    const { hasPreview, hasReview } = map.value
    if (hasPreview && isReviewDue && !isReviewOpen()) state.preview = true
    // A plan with a single zone leaves no choice, and an empty one counts as review.
    if (!hasPreview || !hasReview) state.preview = hasPreview
    if (!isHeld) session.later(() => void locate(), DRAWN)
  }

  async function fetch(): Promise<void> {
    // During a hand-in no load starts.
    if (session.visible && !state.saving) await loadPage(state, session, loadMap, FAILED)
  }

  // Keeps state and storage alike: what can't be normalized becomes null in both.
  function keepBook(chosen: unknown): void {
    state.selectedBook = normalizeCampBook(chosen) ?? null
    storage.setMark(CHOSEN_BOOK, state.selectedBook, BOOK_KEPT)
  }

  /** Finds the book to begin with. Who has a plan of the class is led there instead. */
  async function prepareCamp(camp: SummerCampAdapter, isWanted: () => boolean): Promise<void> {
    // A failed check leaves the answer undefined. The pupil can go on alone, and the class stays
    // unknown for the next showing.
    const answer = await camp.check().catch(() => {
      // Once is enough: without a network each showing asks again.
      if (isWanted() && !state.selectedBook) showToast({ title: '班级计划查询失败，已显示自主练习' })
    })
    if (!isWanted()) return
    // Number() takes 1 and "1" alike. When the redirect succeeds, the return leaves isCampReady
    // false, so show stops here too.
    if (Number(answer?.has_plan) === 1) {
      const isGone = await open('/pkgHomework/pages/classHomework/index', { class_id: answer!.class_id ?? '' }, 'redirectTo')
      if (!isGone) throw new Error('页面打开失败，请重试')
      return
    }
    const stages = await camp.books()
    if (!isWanted()) return
    const books = stages.flatMap(({ books }) => books)
    const earlier = normalizeCampBook(storage.getCache(CHOSEN_BOOK))
    // Compared as strings, because ids may come as numbers or text. A book that is no longer
    // offered gives way to the first in the list.
    const chosen = books.find(({ book_id }) => String(book_id) === String(earlier?.book_id)) ?? books[0]
    if (!chosen) throw new Error('暂无可选教材')
    state.stages = stages
    keepBook(chosen)
    isCampReady = true
    isClassKnown = !!answer
  }

  /** The first visit begins with what the plan is about. True when the pupil reads that now. */
  async function introduce(): Promise<boolean> {
    if (!isIntroWanted) return false
    // Cleared before the wait, so a second showing meanwhile doesn't open the introduction twice.
    // If it fails to open, the wish is restored and the visit isn't marked.
    isIntroWanted = false
    const isOpen = await actions.intro()
    if (isOpen) storage.setRaw(VISITED, true)
    else isIntroWanted = true
    return isOpen
  }

  // Centres the map on one level of the zone and shows that level's tasks. Without a measurement
  // nothing changes.
  async function locate(preview = state.preview): Promise<void> {
    const view = session.capture()
    const { levels, first, tabs } = map.value
    const zone = levels.filter(level => level.preview === preview)
    // The open level comes first, then the one already shown, then the zone's entry. A zone
    // without levels leads to the start node.
    const target = zone.find(({ status }) => status === 'current') ?? zone.find(({ id }) => id === state.active) ?? zone.find(({ id }) => !preview || id === first)
    // Vue has to render the new levels before they can be measured.
    await nextTick()
    const place = session.valid(view) && measure(target ? `node-${target.id}` : 'start-node', tabs)
    if (!place) return
    const { scrollTop, top, height, windowHeight, previewTop } = place
    // The scroll events that follow come from the page, and mustn't change the zone.
    isTouched = false
    // The scroll position at which the banner stands in the middle of the window: 1000 + 300 - 400
    // / 2 = 1100.
    if (previewTop !== undefined) threshold = scrollTop + previewTop - windowHeight / 2
    // With scrollTop 1000, top 500, height 100 and a window of 400, the target is 1000 + 500 - 150
    // = 1350. The object is new each time, so Vue sees a change even at the same position.
    Object.assign(state, { target: { top: Math.max(0, scrollTop + top - (windowHeight - height) / 2) }, active: target?.id ?? state.active, preview })
  }

  async function complete(task: LevelTask): Promise<void> {
    // Missing, zero and unreadable ids all end here.
    const id = Number(task.id)
    if (!id) return showToast({ title: '任务参数缺失' })
    const operation = session.captureOperation()
    state.saving = true
    try {
      await (camp ? camp.complete(id) : api.submitLevelTask({ task_id: id, student_id: Number(query.studentId) || 0, error_items: [] }))
      // A hidden page still records the work, but shows neither success nor failure. After a reset
      // nothing is written, and forget has cleared saving itself.
      if (!session.validOperation(operation)) return
      task.is_done = 1
      // The task was changed in place, which shallow state doesn't notice. The copy makes the map
      // compute again.
      state.plan = { ...state.plan! }
      if (session.visible) state.success = true
    }
    catch (error) {
      if (session.validOperation(operation) && session.visible) showToast({ title: messageOf(error, '提交失败，请重试') })
    }
    finally {
      if (session.validOperation(operation)) state.saving = false
    }
  }

  const actions = withSession(session, {
    state,
    map,
    book,
    personal: !!camp,
    locate,

    load({ plan_id = '', student_id = '', from = '' }: Record<string, string>): void {
      query = { planId: plan_id, studentId: student_id, from }
      isIntroWanted = !storage.getRaw(VISITED)
    },
    async show(): Promise<void> {
      // Taken before the waits, so a page that was left or reset meanwhile doesn't fetch.
      const view = session.capture()
      state.failure = ''
      if (camp && !isClassKnown) {
        isCampReady = false
        await loadPage(state, session, isWanted => prepareCamp(camp, isWanted), FAILED)
        if (!isCampReady) return
      }
      if (await introduce()) return
      // Must come before the fetch, which does nothing while saving is set.
      await completing
      if (session.valid(view)) await fetch()
    },
    /** Work has arrived late: nobody who taps the map has to wait for that. */
    async refresh(): Promise<void> {
      if (!state.plan) return actions.show()
      const view = session.capture()
      await completing
      // A failure is swallowed: the map already shown stays, without an error or a loading state.
      if (session.valid(view)) await loadMap().catch(() => {})
    },
    hide(): void {
      // On coming back the map may move to the open level again.
      isHeld = false
      state.bookOpen = false
    },
    forget(): void {
      // Ends what is under way before the state is emptied. The class becomes unknown, so the next
      // showing prepares the camp afresh.
      session.reset()
      isClassKnown = false
      clearMap()
      Object.assign(state, { saving: false, success: false, limit: false, stages: [], selectedBook: null })
    },

    setLayout(given: typeof measure): void {
      measure = given
    },
    scroll(top: number): void {
      // A threshold of 0 means that no banner has been measured.
      if (isTouched && threshold > 0) state.preview = top < threshold
    },

    /** For every touch of the map. */
    hold(): void {
      isHeld = isTouched = true
    },
    node({ id, status, preview }: LevelNode): void {
      // A tap on the level already shown closes it, as 0 is no level. Its tasks may shift the map,
      // so the touch no longer counts as scrolling, but late loads still leave the view alone.
      if (status !== 'locked') {
        isHeld = true
        isTouched = false
        Object.assign(state, { active: state.active === id ? 0 : id, preview })
      }
      else if (map.value.limited) state.limit = true
      else {
        showToast({ title: '请先完成前方关卡吧～' })
        // Leads to the open level of the same zone.
        void locate(preview)
      }
    },
    async task({ task, status }: LevelNode['tasks'][number]): Promise<void> {
      if (!session.visible || state.saving) return
      // Comes before the check for locked, because the daily limit locks tasks as well and the
      // pupil should read the real reason.
      if (!task.is_done && map.value.limited) return void (state.limit = true)
      if (status === 'locked') return showToast({ title: '当前环节未解锁哦~' })
      if (hasNothingToReview(task)) {
        if (task.is_done) state.success = true
        else await (completing = complete(task))
        return
      }
      // Whoever comes back finds the zone of the task, wherever the map was scrolled.
      state.preview = map.value.levels.find(level => level.tasks.some(entry => entry.task === task))?.preview ?? state.preview
      const route = summerTaskRoute(task, camp ? '' : query.studentId, camp ? SUMMER_CAMP : CLASS_SUMMER_PLAN)
      if (route) await open(route.url, route.params)
      else showToast({ title: '暂不支持该任务类型' })
    },

    openBooks(): void {
      // Books can be changed only alone, in the review zone and with no hand-in running.
      if (camp && session.visible && !state.preview && !state.saving) state.bookOpen = true
    },
    selectBook({ book_id }: { book_id: number | string }): void {
      const chosen = state.stages.flatMap(({ books }) => books).find(book => sameId(book.book_id, book_id))
      if (!chosen || !session.visible || state.saving) return
      // What is still on its way belongs to the other book.
      session.reset()
      // With the plan gone, the next load chooses the zone as on a first visit.
      clearMap()
      state.bookOpen = isHeld = false
      keepBook(chosen)
      void fetch()
    },
    closeSuccess(): void {
      // Released, so that the fetch moves the map on to the level that has just opened.
      state.success = isHeld = false
      void fetch()
    },

    intro: () => open('/pkgActivity/pages/summerPlanIntro/index'),
    // Coming from "experience", the rank is asked for with pupil 0.
    rank: () => open('/pkgHomework/pages/classRank/index', { from: 'summer_plan', plan_id: query.planId, student_id: query.from === 'experience' ? 0 : query.studentId }),
    help: () => open('/pkgCommon/pages/webview/index', { pageUrl: summerPlanArticleUrl }),
    share: () => summerShare(PLAN),
  }) satisfies PageModel & Record<string, unknown>
  return actions
}

export type SummerPlanModel = ReturnType<typeof createSummerPlanModel>
