/*
 * Loads the class that belongs to a code, sends the child's name to join it, and leads on by the
 * outcome. Each outcome that leaves the page is first stored in `next`, and `goOn` then carries it
 * out. Because it stays there until navigation succeeds, a hidden page or a failed opening loses
 * nothing: `show` and `submit` both look at `next` before they do anything else.
 */
import { computed, shallowReactive } from 'vue'
import { ApiError, DeadEnd } from '@/core/api/errors'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { messageOf } from '@/core/messageOf'
import { goBack, navigate, type NavigationResult } from '@/core/router/router'
import { showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import type { Classroom, ClassStudentInfo, StudentRecord } from '@/study/classes/teachRecords'
import { JOINED_BEFORE, NAME_TAKEN } from './rules'

interface Parts {
  teach: Pick<TeachApi, 'queryClassroom' | 'getStudents' | 'joinClassroomWithReview' | 'getClassStudentInfo'>
  /** The homework list then asks the family to join in. */
  markJoined(): void
}

/** Where the pupil goes next. It is kept until the page has really opened. */
type Next =
  | { kind: 'back' }
  | { kind: 'class', nickname: string }
  | { kind: 'audit', recordId: number, from?: string }

const page = (name: string) => `/pkgHomework/pages/${name}/index`

/** A child enters the class that its family has found. */
export function createStudentJoin({ teach, markJoined }: Parts) {
  const session = new PageSession()
  const state = shallowReactive({
    info: null as Classroom | null,
    students: [] as StudentRecord[],
    name: '',
    showList: true,
    loading: false,
    failure: '',
    busy: false,
    /** The next page is about to open. */
    resting: false,
    /** A child of that name is in the class already, in somebody else's account. */
    duplicate: null as ClassStudentInfo | null,
  })
  const disabled = computed(() => state.loading || state.busy || state.resting || !state.info)
  let code = ''
  let from = ''
  let next: Next | null = null
  // Keeps a showing and a tap from opening the same page twice while navigation is under way.
  let isLeaving = false

  // The class route can rely on `state.info`: only `submit` makes that route, it is disabled
  // without a class, and `forget` clears both together.
  function follow(route: Next): Promise<NavigationResult> {
    if (route.kind === 'back') {
      markJoined()
      return goBack()
    }
    if (route.kind === 'class') return navigate('redirectTo', { url: page('classHomework'), params: { class_id: state.info!.class_id, nickname: route.nickname } })
    return navigate('redirectTo', { url: page('joinClassAudit'), params: { record_id: route.recordId, code, ...(route.from && { from: route.from }) } })
  }

  async function goOn(): Promise<void> {
    const route = next
    if (!route || isLeaving || !session.visible) return
    isLeaving = state.busy = true
    const { status } = await follow(route)
    isLeaving = state.busy = false
    // Kept after a failure: the button, or the next showing, tries again.
    if (status !== 'failed') next = null
  }

  /** Lets the pupil read what happened. A page that was left meanwhile goes on when it is shown again. */
  function goOnAfter(milliseconds: number, toast: { title: string, duration?: number }): void {
    // The caller has set `next` already, so leaving here only skips the toast and the rest; `show`
    // takes the route up.
    if (!session.visible) return
    state.resting = true
    const endRest = session.during(() => { state.resting = false })
    showToast(toast)
    session.later(() => {
      endRest()
      void goOn()
    }, milliseconds)
  }

  const load = () => loadPage(state, session, async (isWanted) => {
    if (!code) throw new DeadEnd('参数缺失')
    // The class is required, so its failure fails the loading. The family's own pupils are an
    // extra: if that request fails, the list stays empty and the form still works.
    const [found, own] = await Promise.all([teach.queryClassroom({ code }), teach.getStudents({ class_code: code }).catch(() => null)])
    if (!isWanted()) return
    if (!found?.class_id) throw new TypeError('no class')
    Object.assign(state, { info: found, students: own?.list ?? [] })
    // The audit page sends a refused family here with `from` set to `audit`. Without that
    // exception, the refused application would lead straight back there, and the two pages would
    // send the family round in a circle.
    const [latest] = own?.apply_records ?? []
    // Whoever applies anew has read the refusal.
    if (!latest || from === 'audit') return
    // Stored before `goOn` is tried, since a page that is hidden by then goes nowhere yet.
    next = { kind: 'audit', recordId: latest.id, from: 'class_homework' }
    void goOn()
  }, '班级加载失败，请重试')

  async function showDuplicate(nickname: string): Promise<void> {
    const view = session.capture()
    state.busy = true
    const failure = '获取同名学生信息失败，请稍后重试'
    try {
      const duplicate = await teach.getClassStudentInfo({ class_id: state.info!.class_id, nickname })
      if (!duplicate?.user) throw new Error(failure)
      // The answer counts only for the view that asked; after the page was left, neither the popup
      // nor the toast appears.
      if (session.valid(view)) state.duplicate = duplicate
    }
    catch (error) {
      if (session.valid(view)) showToast({ title: messageOf(error, failure) })
    }
    finally {
      state.busy = false
    }
  }

  async function submit(): Promise<void> {
    if (disabled.value || !session.visible) return
    // The server has already answered, and only the opening of the page is still due. Asking again
    // would send a second request to join.
    if (next) return goOn()
    const nickname = state.name.trim()
    if (!nickname) return showToast({ title: '请输入学生姓名' })
    // Unlike the view captured in `showDuplicate`, an operation outlives hiding. The server may
    // have let the child in meanwhile, so the answer must still set `next`.
    const operation = session.captureOperation()
    state.busy = true
    try {
      const answer = await teach.joinClassroomWithReview({ nickname, class_id: state.info!.class_id })
      if (!session.validOperation(operation)) return
      state.busy = false
      // Holds the application record itself, not `true`, so that its `id` can be used below.
      const isReviewed = Number(answer?.is_join_review) === 1 && answer.apply_record
      next = isReviewed ? { kind: 'audit', recordId: isReviewed.id } : { kind: 'back' }
      if (isReviewed) await goOn()
      else goOnAfter(500, { title: '加入成功' })
    }
    catch (error) {
      if (!session.validOperation(operation)) return
      state.busy = false
      // Anything but an `ApiError` becomes 0, which matches neither refusal code and ends in the
      // general toast.
      const failure = error instanceof ApiError ? error.code : 0
      if (failure === JOINED_BEFORE) {
        next = { kind: 'class', nickname }
        goOnAfter(2000, { title: '学生已加入', duration: 2000 })
      }
      else if (failure === NAME_TAKEN && session.visible) await showDuplicate(nickname)
      else if (session.visible) showToast({ title: messageOf(error, '加入失败，请稍后再试'), duration: 5000 })
    }
  }

  // A class that is loaded already isn't fetched again, so coming back keeps the typed name.
  async function show(): Promise<void> {
    if (next) await goOn()
    else if (!state.info) await load()
  }

  return withSession(session, {
    state,
    disabled,

    load(query: Record<string, string>): void {
      code = query.code ?? ''
      from = query.from ?? ''
    },
    show,
    // The code and `from` stay, so the next showing loads the same class afresh.
    forget(): void {
      session.reset()
      next = null
      isLeaving = false
      Object.assign(state, { info: null, students: [], name: '', showList: true, failure: '', busy: false, duplicate: null })
    },

    submit,
    select(nickname: string): void {
      if (!disabled.value) Object.assign(state, { name: nickname.trim(), showList: false })
    },
  }) satisfies PageModel & Record<string, unknown>
}
