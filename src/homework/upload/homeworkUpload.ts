import { computed, shallowReactive, watch } from 'vue'
import { useAppStore } from '@/core/appStore'
import { messageOf } from '@/core/messageOf'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { isCancellation } from '@/core/share/runtime'
import { claim, claimed } from '@/platform/claim'
import { onNetworkBack } from '@/platform/device'
import { showToast } from '@/platform/dialogs'
import { homeworkPlace, isOnlyHere } from '@/study/drafts/draft'
import { noteDate, takeOverDates } from '@/study/drafts/homeworkDates'
import { type HomeworkFile, homeworkTransfers, isUnderWay } from '@/study/outbox/homeworkFiles'
import type { HomeworkHandIn } from '@/study/outbox/homeworkHandIn'
import { waitingPage, type WaitingPage } from '@/study/outbox/outbox'
import { PHOTOS, type UploadedPhoto } from './photoDraft'
import { createRetries } from './retries'
import { createUploadList, type UploadList } from './uploadList'

type Id = number | string

export interface HomeworkUploadParts extends Pick<HomeworkHandIn, 'submit' | 'rejoin' | 'standing'> {
  user?: () => Pick<UserRecord, 'userid'> | null
  runtime: {
    /** Paths of at most `count` photos. They are `chosen` some time before they are ready. */
    choose(count: number, chosen: () => void): Promise<string[]>
    preview(urls: string[], index: number): unknown
  }
  imageLimit?: number
  /** What is said when there are so many. */
  noRoom?: string
  /** Where in the storage a file goes. `stamp` belongs to the files chosen together, `index` is the place among them. */
  key?(userid: Id, path: string, stamp: number, index: number): string
  /** What is handed in beside the photos. */
  content?: {
    list: UploadList
    isRecording(): boolean
    /** The lists show what the pupil left here. What is still to be sent follows. */
    opened(place: string): Promise<void>
    /** What the class gets, once `list` and the photos are as they are handed in. */
    sections(photos: readonly UploadedPhoto[], others: readonly object[]): object[]
    reset(): void
  }
}

/** What goes on on the page. As long as it does, it is the pupil's turn only with "nothing". */
type Doing = 'looking' | 'nothing' | 'asking' | 'choosing' | 'recording' | 'handing in' | 'done'

const PAGES_TO_GROUP = 2
const READING_TIME = 1500
/** A database that never answers mustn't keep anybody from the homework. */
const LONGEST_LOOK = 10_000

/** What shows a photo, wherever it lies. */
export const pictureOf = ({ url, tempPath }: UploadedPhoto): string => tempPath || url

const HANDED_IN = { title: '提交成功', icon: 'success' as const }
/** By another window or device. */
const WAS_THERE = { title: '班级已经收到这份练习，不用再交了' }

const twoPagesBack = () => goBack(PAGES_TO_GROUP)

/** What is said of a file that the storage doesn't have yet. */
export function markOf(file: HomeworkFile, isHandedIn: boolean): string {
  if (isUnderWay(file)) return '上传中'
  return file.isRefused && !isHandedIn ? '传不上去，请删掉' : '待上传'
}

/** The day counts as in Greenwich: so the photos have always been filed. */
function photoKey(userid: Id, _: string, stamp: number, index: number): string {
  const day = new Date(stamp).toISOString().slice(0, 10).replaceAll('-', '')
  return `private/vxbl/${userid}/homework/${day}/${stamp + index}_${index}.png`
}

/**
 * Photos go to the storage as soon as they are chosen, and are handed in to the class once. Sending them closes nothing; after the hand-in
 * nothing changes until the class has it or refuses.
 */
export function createHomeworkUploadModel({ user = currentUser, runtime, submit, rejoin, standing, imageLimit = 5, noRoom = `最多上传${imageLimit}张照片`, key = photoKey, content }: HomeworkUploadParts) {
  const photos = createUploadList<UploadedPhoto>({ folder: PHOTOS, idOf: ({ key }) => key, failure: '部分照片上传失败，请重试' })
  const lists: UploadList[] = content ? [photos, content.list] : [photos]
  const state = shallowReactive({
    visible: false,
    /** Whose homework it is, also while nobody is signed in. */
    owner: '' as Id,
    homeworkId: '',
    memberId: '',
    /** Seconds of the dictation whose sheet is handed in. */
    duration: 0,
    get images() { return photos.items },
    /** A picker is open, or what was chosen there is being made ready. */
    choosing: false,
    /** The chosen photos are being made smaller. */
    shrinking: false,
    /** The question before handing in is open. */
    confirm: false,
    saving: false,
    /** It can't reach the server yet. */
    held: false,
    submitted: false,
    failure: '',
    /** What the pupil left here earlier isn't known yet, and belongs to the homework: until then the page stays closed. */
    looking: false,
  })
  // What is under way goes on without its pupil, until `forget`.
  const session = new PageSession(() => null)
  let lastStamp = 0
  let waitingMessage = ''
  let lastWords: typeof HANDED_IN | typeof WAS_THERE = HANDED_IN
  let leaving: ReturnType<typeof setTimeout> | undefined
  let retry = () => {}
  let letGo = () => {}
  let isOpened = false
  /** Ends the claim on the draft. */
  let giveBack = () => {}
  const place = () => homeworkPlace(state.owner, state.homeworkId, state.memberId)
  const transfers = computed(() => homeworkTransfers(place()))

  const doing = computed((): Doing => {
    if (state.submitted) return 'done'
    if (state.saving) return 'handing in'
    if (state.looking) return 'looking'
    if (state.choosing) return 'choosing'
    if (content?.isRecording()) return 'recording'
    return state.confirm ? 'asking' : 'nothing'
  })
  const mayChange = () => session.visible && doing.value === 'nothing'
  const isHandedIn = computed(() => state.saving || state.submitted)
  const hasWork = () => lists.some(({ items }) => items.length)
  /** Films and documents can be handed in only once the storage has them. */
  const mustWait = computed(() => !isHandedIn.value && lists.some(({ mustWait }) => mustWait))
  /** Something isn't in the storage yet, and may still get there. */
  const hasRest = computed(() => lists.some(({ due }) => due.length))
  const needsScreen = computed(() => transfers.value.total > 0 || !isHandedIn.value && hasRest.value && retries.isWatched)
  const disabled = computed(() => !['nothing', 'asking'].includes(doing.value) || mustWait.value || !hasWork())

  const retries = createRetries(() => sendDue())
  const stopListening = onNetworkBack(retries.now)
  const stopNoting = watch(hasWork, isBegun => isBegun && noteDate(place()), { flush: 'sync' })
  const hasArrived = () => standing(state.homeworkId, state.memberId) === 'arrived'
  // Another window may have handed it in, or an earlier visit.
  const stopFollowing = watch(hasArrived, (isThere) => {
    if (!isThere || state.submitted) return
    if (state.saving) model.sendNow()
    else end(WAS_THERE)
  })

  /** A system picker hides the page; what there is to say meanwhile waits for the pupil. */
  function tell(title: string): void {
    if (session.visible) showToast({ title })
    else waitingMessage = title
  }

  /** Holds through a system picker and a switch of apps, but not for another pupil. */
  function begin(): () => boolean {
    const operation = session.captureOperation()
    return () => session.validOperation(operation)
  }

  /** Names in the storage for files chosen together. Each has one of its own, also when two are chosen in the same millisecond. */
  function keysFor(paths: string[]): string[] {
    const stamp = Math.max(Date.now(), lastStamp + 1)
    lastStamp = stamp + paths.length - 1
    return paths.map((path, index) => key(state.owner, path, stamp, index))
  }

  /** What fails is tried again, also while a phone is locked. Only a pupil who has just asked for it and still looks on hears of it. */
  async function send<Item extends HomeworkFile>(list: UploadList<Item>, items: Item[], isAsked: boolean, keeping?: Promise<void>): Promise<void> {
    const isCurrent = begin()
    const haveArrived = await list.send(items)
    await keeping
    // What was handed in meanwhile is the outbox's.
    if (haveArrived || !isCurrent() || state.saving) return
    retries.plan()
    if (!isAsked || !session.visible) return
    // With a wrong clock nothing moves until somebody sets it.
    tell(useAppStore().objection || (isOnlyHere(place()) ? '还没有传完，请先不要关闭应用' : list.failure))
  }

  function sendDue(isAsked = false): void {
    if (isHandedIn.value || !user()) return
    for (const list of lists) void send(list, list.due, isAsked)
  }

  function sendRest(isAsked = false): void {
    retries.begin()
    sendDue(isAsked)
  }

  /** What was just put on the page is written down and sent, and so is what waits for another try: the line may be good again. */
  function takeIn<Item extends HomeworkFile>(list: UploadList<Item>, items: Item[], keeping = list.keep(items)): Promise<void> {
    sendRest()
    return send(list, items, session.visible, keeping)
  }

  function waiting(): WaitingPage {
    const isCurrent = begin()
    return waitingPage(session, (again) => {
      if (!isCurrent()) return
      retry = again
      state.held = true
    })
  }

  function end(words: typeof lastWords): void {
    lastWords = words
    state.submitted = true
    model.finish()
  }

  /** The page stays closed until the class has the homework, or refuses it. */
  async function arrival(handedIn: Promise<unknown>): Promise<void> {
    const isCurrent = begin()
    state.saving = true
    try {
      await handedIn
      if (isCurrent()) end(HANDED_IN)
    }
    catch (error) {
      if (!isCurrent()) return
      if (hasArrived()) end(WAS_THERE)
      else tell(messageOf(error, '提交失败'))
    }
    finally {
      if (isCurrent()) {
        Object.assign(state, { saving: false, held: false })
        sendRest()
      }
    }
  }

  /** Brings back what the pupil left here, also before a reload or in another window, and sends what couldn't be sent there. */
  async function open(): Promise<void> {
    // A window that stood still hears only now of what another one has taken.
    if (isOpened) await claimed()
    if (!session.visible || !user() || !state.homeworkId) return
    if (isOpened) return sendRest()
    isOpened = true
    state.failure = ''
    const isCurrent = begin()
    const earlier = rejoin(state.homeworkId, state.memberId, waiting())
    if (earlier) void arrival(earlier)
    const turn = claim(place(), () => isCurrent() && lose())
    const knowAll = () => { if (isCurrent()) state.looking = false }
    state.looking = true
    const limit = setTimeout(knowAll, LONGEST_LOOK)
    await Promise.all([takeOverDates(state.owner), ...lists.map(list => list.open(place(), turn))])
    const end = await turn
    if (!isCurrent()) return end()
    giveBack = end
    await content?.opened(place())
    clearTimeout(limit)
    knowAll()
    if (isCurrent()) sendRest()
  }

  /** The homework was opened in another window, which goes on with it from the draft. So does this page as soon as it is shown again. */
  function lose(): void {
    if (state.submitted) return
    reset()
    if (session.visible) noteFailure(state, '这份练习已在另一个窗口打开')
  }

  function reset(): void {
    session.reset()
    retries.stop()
    isOpened = false
    giveBack()
    for (const list of lists) list.clear(state.saving)
    content?.reset()
    letGo()
    waitingMessage = ''
    leaving = undefined
    Object.assign(state, { choosing: false, shrinking: false, confirm: false, saving: false, held: false, submitted: false, looking: false })
  }

  /** The storage may still lack some of the files: then their ids stand in place of their addresses. */
  function handIn(): Promise<unknown> {
    const { homeworkId: homework_id, memberId: memberid, duration } = state
    const images = photos.parcel()
    const others = content?.list.parcel()
    const body = others
      ? { homework_id, memberid, sections: content!.sections(images.items, others.items) }
      : { homework_id, memberid, sections: images.items.map(({ url }) => ({ image: url, is_read: 0 })), duration }
    return submit(body, waiting(), new Map([...images.files, ...others?.files ?? []]))
  }

  const model = withSession(session, {
    state,
    photos,
    doing,
    isHandedIn,
    mustWait,
    hasRest,
    needsScreen,
    disabled,
    transfers,
    mayChange,
    tell,
    begin,
    takeIn,
    sendRest,
    noteBeginning: () => noteDate(place()),

    load({ homework_id = '', memberid = '', duration = '' }: Record<string, string>): void {
      reset()
      const seconds = Math.max(0, Math.floor(Number(duration)))
      Object.assign(state, { homeworkId: homework_id, memberId: memberid, duration: Number.isFinite(seconds) ? seconds : 0 })
    },

    show(): void {
      state.visible = session.visible
      state.owner = user()?.userid ?? state.owner
      void open()
      model.finish()
      if (waitingMessage) showToast({ title: waitingMessage })
      waitingMessage = ''
    },

    /** Uploads and the handing in go on. */
    hide(): void {
      leaving = undefined
      Object.assign(state, { visible: false, confirm: false })
    },

    dispose(): void {
      model.hide()
      reset()
      stopListening()
      stopNoting()
      stopFollowing()
    },

    get outlivesSession() { return hasWork() || doing.value !== 'nothing' || 'restorable' },
    forget: reset,

    /** Runs a picker: undefined when nothing came of it, as the pupil knows by then. One that never answers is given up when the page begins anew. */
    async selectFiles<Choice>(pick: () => Promise<Choice>, failureOf: (error: unknown) => string): Promise<Choice | undefined> {
      const isCurrent = begin()
      state.choosing = true
      try {
        const choice = await new Promise<Choice>((resolve, reject) => {
          letGo = () => reject({ errMsg: 'chooseFile:fail cancel' })
          pick().then(resolve, reject)
        })
        return isCurrent() ? choice : undefined
      }
      catch (error) {
        if (isCurrent() && !isCancellation(messageOf(error))) tell(failureOf(error))
      }
      finally {
        if (isCurrent()) Object.assign(state, { choosing: false, shrinking: false })
      }
    },

    async choose(): Promise<void> {
      if (!mayChange()) return
      const room = imageLimit - photos.items.length
      if (room <= 0) return tell(noRoom)
      if (!user()) return tell('登录状态已失效，请重试')
      const isCurrent = begin()
      const chosen = () => {
        if (isCurrent()) state.shrinking = true
      }
      const answer = await model.selectFiles(() => runtime.choose(room, chosen), () => '照片选择失败，请重试') ?? []
      const paths = answer.filter(Boolean).slice(0, room)
      const keys = keysFor(paths)
      const added = photos.add(paths.map((tempPath, index) => ({ url: '', key: keys[index]!, tempPath, duration: state.duration })))
      if (added.length) await takeIn(photos, added)
    },

    /** The name in the storage of one file that is no photo. A path without an ending gets the given one. */
    keyFor: (path: string, extension = ''): string => keysFor([extension ? `${path}.${extension}` : path])[0]!,

    preview(index: number): void {
      if (session.visible && photos.items[index]) runtime.preview(photos.items.map(pictureOf), index)
    },

    remove(index: number): void {
      const photo = photos.items[index]
      if (mayChange() && photo) photos.remove(photo)
    },

    open(): void {
      if (session.visible && !disabled.value) state.confirm = true
    },

    close(): void {
      if (!state.saving) state.confirm = false
    },

    async confirm(): Promise<void> {
      if (!session.visible || doing.value !== 'asking') return
      state.confirm = false
      if (!state.homeworkId || !state.memberId) return tell('参数缺失')
      await arrival(rejoin(state.homeworkId, state.memberId, waiting()) ?? handIn())
    },

    /** Tries at once, instead of after a while, to reach the server. */
    sendNow(): void {
      state.held = false
      retry()
    },

    /** Says that the class has it, and leads back to the group. Who left before comes here again with the next showing. */
    finish(): void {
      if (!session.visible || !state.submitted || leaving) return
      showToast(lastWords)
      leaving = session.later(async () => {
        leaving = undefined
        const { status } = await twoPagesBack()
        if (status === 'failed') tell('返回失败，请重试')
      }, READING_TIME)
    },
  }) satisfies PageModel & Record<string, unknown>
  return model
}
