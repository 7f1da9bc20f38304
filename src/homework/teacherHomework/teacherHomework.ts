/*
 * Keeps the list of homework that a teacher has published, fetched page by page, and opens single
 * tasks for a trial. `load` takes class and time from the address; `show` then fetches page 1 and
 * asks alongside whether the teacher follows the account, and `more` adds the next page. Each
 * answer is merged into `state.items`, from which the groups are computed. The member id for a
 * trial comes with the list, so a task can be opened once its page has arrived.
 */
import { computed, shallowReactive } from 'vue'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { StorageService } from '@/core/storage/service'
import { showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import type { TeacherHomework } from '@/study/classes/teachRecords'
import { homeworkHandIn } from '@/study/outbox/homeworkHandIn'
import { isNoticeDue } from '../tasks/dailyNotice'
import { groupTeacherHomework, teacherTrialRoute } from './trials'

interface Parts {
  teach: Pick<TeachApi, 'getBridgeHomeworkPage' | 'getBridgeHomeworkList'>
  isPartner(): boolean
  storage: Pick<StorageService, 'getCache' | 'setMark'>
  /** Whether the teacher follows the account that tells of homework. */
  isFollowing(): Promise<boolean>
  showFollowAccount(): void
}

/**
 * Rows asked for at once, and the measure for the end: a shorter answer is the last page. With
 * exactly 20 tasks a third, empty page is fetched before the list counts as finished.
 */
const ROWS = 10

/** What a teacher has published, to be tried out. */
export function createTeacherHomeworkModel(parts: Parts) {
  const session = new PageSession()
  const state = shallowReactive({
    items: [] as TeacherHomework[],
    /** The member id under which the teacher tries the tasks. */
    member: '',
    finished: false,
    loading: false,
    loaded: false,
    failure: '',
    subscribeOpen: false,
  })
  // Decides between the two list calls: with a class its own homework is fetched, without one the
  // call that takes no class.
  let classId = ''
  let time: string | number = 0
  let nextPage = 1
  /** What failed began anew, so the retry does, too. */
  let isFromStart = true
  let isFollowKnown = false

  /** A task that comes again takes its earlier place; of those without an id none is another's copy. */
  function merge(known: TeacherHomework[], fresh: TeacherHomework[], page: number): TeacherHomework[] {
    // A missing, zero or empty id falls through to the substitute key.
    const keyOf = ({ _id, id }: TeacherHomework, otherwise: string) => String(_id || id || otherwise)
    // Substitute keys of known items carry one number and those of fresh ones two, such as
    // `missing-9` and `missing-2-1`, so they can't collide. Setting a key that a Map already has
    // keeps its position, which is how a repeated task stays in place with its new content.
    const byKey = new Map(known.map((item, i) => [keyOf(item, `missing-${i}`), item]))
    fresh.forEach((item, i) => byKey.set(keyOf(item, `missing-${page}-${i}`), item))
    return [...byKey.values()]
  }

  async function load(fromStart: boolean): Promise<void> {
    // A finished list stops `more`, but not a load from the start.
    if (!session.visible || !currentUser() || (state.finished && !fromStart)) return
    // Noted before the request, so that `loadAgain` repeats the same kind of load if it fails.
    isFromStart = fromStart
    await loadPage(state, session, async (isWanted) => {
      const page = fromStart ? 1 : nextPage
      const range = { page, rows: ROWS, time }
      const answer = await (classId ? parts.teach.getBridgeHomeworkPage({ class_id: classId, ...range }) : parts.teach.getBridgeHomeworkList(range))
      // Nothing may be written before this check, or a late answer would mix into a newer list.
      if (!isWanted()) return
      const list = answer?.list ?? []
      const finished = list.length < ROWS
      // A load from the start merges into an empty list, yet the old tasks stay visible until the
      // answer is there.
      Object.assign(state, { items: merge(fromStart ? [] : state.items, list, page), member: String(answer?.ty_memberid ?? ''), finished, loaded: true })
      // Moves on after an answer has been taken over, so a failed page is the next one to be asked
      // for.
      nextPage = finished ? page : page + 1
    }, '加载失败，请重试')
  }

  async function checkFollowing(): Promise<void> {
    if (isFollowKnown || !currentUser() || parts.isPartner()) return
    // Taken before the wait, to recognise afterwards whether the answer still belongs to this
    // view.
    const view = session.capture()
    // A failed question becomes `undefined`, which is neither yes nor no: nothing is remembered,
    // and the next `show` asks again.
    const isFollowing = await parts.isFollowing().catch(() => undefined)
    if (isFollowing === undefined || !session.valid(view)) return
    isFollowKnown = true
    // Whether the notice is due is looked up last, and so not at all for someone who follows the
    // account.
    if (!isFollowing && isNoticeDue(parts.storage, currentUser()?.userid)) state.subscribeOpen = true
  }

  return withSession(session, {
    state,
    groups: computed(() => groupTeacherHomework(state.items)),
    isEmpty: computed(() => state.loaded && !state.loading && !state.failure && !state.items.length),

    load(query: Record<string, string>): void {
      classId = query.class_id ?? ''
      time = query.time ?? 0
    },
    async show(): Promise<void> {
      await Promise.all([load(true), checkFollowing()])
    },
    hide(): void {
      state.subscribeOpen = false
    },
    forget(): void {
      nextPage = 1
      isFollowKnown = false
      Object.assign(state, { items: [], member: '', finished: false, loaded: false, failure: '' })
    },

    more: () => load(false),
    loadAgain: () => load(isFromStart),

    /** Opens the task as a pupil would do it. */
    practice(record: TeacherHomework): void {
      // Compared by identity: a record from before a reload is ignored if the list now holds
      // another object for it.
      if (!session.visible || !state.items.includes(record)) return
      if (record.time_status === '已截止') return showToast({ title: '班级练习已截止' })
      const route = teacherTrialRoute(record, state.member)
      if (!route) return showToast({ title: '暂不支持此练习类型' })
      // The id is empty if the record had none. This must come before `reopen`, which needs it.
      if (!route.params.homework_id) return showToast({ title: '练习参数缺失' })
      // Teachers may try it as often as they like.
      homeworkHandIn.reopen(String(route.params.homework_id), state.member)
      void navigate('navigateTo', route)
    },

    closeSubscribe(): void {
      state.subscribeOpen = false
    },
    official(): void {
      if (!session.visible) return
      state.subscribeOpen = false
      parts.showFollowAccount()
    },
  }) satisfies PageModel & Record<string, unknown>
}
