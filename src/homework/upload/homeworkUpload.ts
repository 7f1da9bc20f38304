import { computed, shallowReactive, watch } from 'vue'
import { messageOf } from '@/core/messageOf'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { isCancellation } from '@/core/share/runtime'
import { claim, claimed } from '@/platform/claim'
import { getNetworkType, onNetworkChange } from '@/platform/device'
import { showToast } from '@/platform/dialogs'
import { removeFile } from '@/platform/files'
import { homeworkPlace } from '@/study/drafts/draft'
import { type HomeworkFile, type HomeworkFiles, homeworkTransfers } from '@/study/outbox/homeworkFiles'
import type { HomeworkHandIn } from '@/study/outbox/homeworkHandIn'
import { waitingPage, type WaitingPage } from '@/study/outbox/outbox'
import { createTransfers, type Upload } from '@/study/outbox/transfers'
import { photoDraft, photoId, type UploadedPhoto } from './photoDraft'

type Id = number | string

export interface HomeworkUploadParts extends Pick<HomeworkHandIn, 'submit' | 'rejoin' | 'standing'> {
  user?: () => Pick<UserRecord, 'userid'> | null
  runtime: {
    /** Paths of at most `count` photos. They are `chosen` some time before they are ready. */
    choose(count: number, chosen: () => void): Promise<string[]>
    preview(urls: string[], index: number): unknown
  }
  upload: Upload
  imageLimit?: number
  /** Where in the storage a file goes. `stamp` belongs to the files chosen together, `index` is the place among them. */
  key?(userid: Id, path: string, stamp: number, index: number): string
  /** What is handed in beside the photos. */
  content?: {
    hasContent(): boolean
    /** What isn't in the storage yet. */
    unsent(): HomeworkFiles
    sections(photos: readonly UploadedPhoto[]): object[]
    reset(): void
    /** Brings back what the pupil left here. */
    restore(place: string): Promise<void>
    isBusy(): boolean
    /** Sends what isn't in the storage yet. */
    sendRest(): unknown
  }
}

const PAGES_TO_GROUP = 2
const READING_TIME = 1500

/** What shows a photo, wherever it lies. */
export const pictureOf = ({ url, tempPath }: UploadedPhoto): string => tempPath || url

const twoPagesBack = () => goBack(PAGES_TO_GROUP)

/** The day counts as in Greenwich: so the photos have always been filed. */
function photoKey(userid: Id, _: string, stamp: number, index: number): string {
  const day = new Date(stamp).toISOString().slice(0, 10).replaceAll('-', '')
  return `private/vxbl/${userid}/homework/${day}/${stamp + index}_${index}.png`
}

/** Photos go to the storage as soon as they are chosen, and are handed in to the class once. */
export function createHomeworkUploadModel({ user = currentUser, runtime, upload, submit, rejoin, standing, imageLimit = 5, key = photoKey, content }: HomeworkUploadParts) {
  const state = shallowReactive({
    visible: false,
    homeworkId: '',
    memberId: '',
    /** Seconds of the dictation whose sheet is handed in. */
    duration: 0,
    images: [] as UploadedPhoto[],
    choosing: false,
    /** The chosen photos are being made smaller. */
    shrinking: false,
    uploading: false,
    /** The question before handing in is open. */
    confirm: false,
    saving: false,
    /** It can't reach the server yet. */
    held: false,
    submitted: false,
    failure: '',
  })
  // What is under way goes on without its pupil, until `forget`.
  const session = new PageSession(() => null)
  let lastStamp = 0
  let waitingMessage = ''
  let leaving: ReturnType<typeof setTimeout> | undefined
  let retry = () => {}
  let letGo = () => {}
  let draft: ReturnType<typeof photoDraft> | undefined
  /** Ends the claim on the draft. */
  let giveBack = () => {}
  /** The device couldn't keep everything: no other window could go on with it. */
  let isOnlyHere = false
  /** The network came back while an attempt was still under way, which may fail for the lack of it. */
  let isRestDue = false
  /** Until the pupil hands them in, the files belong to this page, and end with it. */
  const ownTransfers = createTransfers(upload)
  const placeFor = (userid: Id) => homeworkPlace(userid, state.homeworkId, state.memberId)
  const shownTransfers = () => state.saving ? homeworkTransfers(placeFor(user()?.userid ?? '')) : ownTransfers
  const transfers = {
    total: computed(() => shownTransfers().total.value),
    share: computed(() => shownTransfers().share.value),
    /** Whoever ends them doesn't want them to begin again. */
    stop() {
      isRestDue = false
      shownTransfers().stop()
    },
  }
  const unsent = () => state.images.filter(({ url }) => !url)
  const stopListening = onNetworkChange(({ isConnected }) => {
    isRestDue = isConnected
    if (isConnected) sendRest()
  })

  const isBusy = computed(() => state.choosing || state.uploading || state.saving || state.submitted)
  const disabled = computed(() => isBusy.value || !(state.images.length || content?.hasContent()))
  /** While the question is open, too: sending what is left would close the page to the tap that answers it. */
  const isAnythingBusy = () => isBusy.value || state.confirm || !!content?.isBusy()
  const stopWaiting = watch(isAnythingBusy, isStillBusy => !isStillBusy && isRestDue && sendRest())
  // Another window may have handed it in, or an earlier visit.
  const stopFollowing = watch(() => standing(state.homeworkId, state.memberId) === 'arrived', (hasArrived) => {
    if (!hasArrived) return
    if (state.saving) return model.sendNow()
    state.submitted = true
    model.finish()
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

  /** Each file of the storage has a name of its own, also when two are chosen in the same millisecond. */
  function takeStamps(count: number): number {
    const first = Math.max(Date.now(), lastStamp + 1)
    lastStamp = first + count - 1
    return first
  }

  /** Runs a picker. One that never answers is given up when the page begins anew. */
  function selectFiles<Choice>(pick: () => Promise<Choice>): Promise<Choice> {
    return new Promise((resolve, reject) => {
      letGo = () => reject({ errMsg: 'chooseFile:fail cancel' })
      pick().then(resolve, reject)
    })
  }

  async function choosePhotos(room: number, isCurrent: () => boolean): Promise<string[]> {
    state.choosing = true
    try {
      const chosen = () => {
        if (isCurrent()) state.shrinking = true
      }
      const paths = await selectFiles(() => runtime.choose(room, chosen))
      return isCurrent() ? paths.filter(Boolean).slice(0, room) : []
    }
    catch (error) {
      if (isCurrent() && !isCancellation(messageOf(error))) tell('照片选择失败，请重试')
      return []
    }
    finally {
      if (isCurrent()) Object.assign(state, { choosing: false, shrinking: false })
    }
  }

  /** Its file stays as long as the page: the stored one would have to come back over the same line, which may be gone by then. */
  async function sendPhoto(photo: UploadedPhoto): Promise<void> {
    photo.url = await ownTransfers.send(photo.key, photo.tempPath!)
    void draft?.keep(photo.key, photo)
  }

  /** Sends the photos that aren't in the storage yet. Those that fail stay, for the camera of a browser leaves no copy. */
  async function sendPhotos(): Promise<boolean> {
    const isCurrent = begin()
    state.uploading = true
    const outcomes = await Promise.allSettled(unsent().map(sendPhoto))
    const failures = outcomes.filter(outcome => outcome.status === 'rejected')
    if (!isCurrent()) return false
    state.uploading = false
    if (failures.some(({ reason }) => !isCancellation(messageOf(reason)))) tell('部分照片上传失败，请重试')
    return !failures.length
  }

  function sendRest(): void {
    if (isAnythingBusy()) return
    isRestDue = false
    if (unsent().length) void sendPhotos()
    content?.sendRest()
  }

  function waiting(): WaitingPage {
    const isCurrent = begin()
    return waitingPage(session, (again) => {
      if (!isCurrent()) return
      retry = again
      state.held = true
    })
  }

  /** The page stays closed until the class has the homework, or refuses it. */
  async function arrival(handedIn: Promise<unknown>): Promise<void> {
    const isCurrent = begin()
    state.saving = true
    try {
      await handedIn
      if (!isCurrent()) return
      state.submitted = true
      model.finish()
    }
    catch (error) {
      if (isCurrent()) tell(messageOf(error, '提交失败'))
    }
    finally {
      if (isCurrent()) Object.assign(state, { saving: false, held: false })
    }
  }

  /** Brings back what the pupil left here, also before a reload or in another window, and sends what couldn't be sent there. */
  async function restore(): Promise<void> {
    // A window that stood still hears only now of what another one has taken.
    if (draft) await claimed()
    const userid = user()?.userid
    if (draft || !session.visible || !userid || !state.homeworkId) return
    state.failure = ''
    const place = placeFor(userid)
    draft = photoDraft(place)
    const isCurrent = begin()
    const earlier = rejoin(state.homeworkId, state.memberId, waiting())
    if (earlier) void arrival(earlier)
    const end = await claim(place, () => isCurrent() && lose())
    if (!isCurrent()) return end()
    giveBack = end
    const [photos] = await Promise.all([draft.pieces(), content?.restore(place)])
    if (!isCurrent()) return
    state.images = [...photos.map(photo => shallowReactive(photo)), ...state.images]
    const { networkType } = await getNetworkType()
    if (isCurrent() && networkType !== 'none') sendRest()
  }

  /** The homework was opened in another window, which goes on with it from the draft. So does this page as soon as it is shown again. */
  function lose(): void {
    if (state.submitted || isOnlyHere) return
    reset()
    if (session.visible) noteFailure(state, '这份练习已在另一个窗口打开')
  }

  /** A full device keeps no draft. Then the pupil has to hear that work which couldn't be sent needs this page. */
  async function warnUnlessKept(keeping: (Promise<boolean> | undefined)[], sending: Promise<boolean>): Promise<void> {
    const isCurrent = begin()
    const isKept = !(await Promise.all(keeping)).includes(false)
    if (isKept || !isCurrent()) return
    isOnlyHere = true
    if (!await sending && isCurrent()) tell('还没有传完，请先不要离开这一页')
  }

  /** What was handed in needs its files until the storage has them, whether or not this page is there. */
  function release(files: readonly HomeworkFile[]): void {
    for (const { url, tempPath = '' } of files) if (url || !state.saving) removeFile(tempPath)
  }

  function reset(): void {
    session.reset()
    isRestDue = false
    ownTransfers.stop()
    giveBack()
    isOnlyHere = false
    draft = undefined
    release(state.images)
    content?.reset()
    letGo()
    waitingMessage = ''
    leaving = undefined
    Object.assign(state, { images: [], choosing: false, shrinking: false, uploading: false, confirm: false, saving: false, held: false, submitted: false })
  }

  /** The storage may still lack some of the files: then their ids stand in place of their addresses. */
  function handIn(): Promise<unknown> {
    const { homeworkId: homework_id, memberId: memberid, duration } = state
    const images = state.images.map(photo => ({ ...photo, url: photo.url || photoId(photo) }))
    const body = content
      ? { homework_id, memberid, sections: content.sections(images) }
      : { homework_id, memberid, sections: images.map(({ url }) => ({ image: url, is_read: 0 })), duration }
    const files = new Map<string, HomeworkFile>([...unsent().map(photo => [photoId(photo), photo] as const), ...content?.unsent() ?? []])
    return submit(body, waiting(), files)
  }

  const model = withSession(session, {
    state,
    disabled,
    transfers,
    release,
    tell,
    begin,
    selectFiles,
    warnUnlessKept,

    load({ homework_id = '', memberid = '', duration = '' }: Record<string, string>): void {
      reset()
      const seconds = Math.max(0, Math.floor(Number(duration)))
      Object.assign(state, { homeworkId: homework_id, memberId: memberid, duration: Number.isFinite(seconds) ? seconds : 0 })
    },

    show(): void {
      state.visible = session.visible
      void restore()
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
      stopWaiting()
      stopFollowing()
    },

    get outlivesSession() { return !disabled.value || isAnythingBusy() || 'restorable' },
    forget: reset,

    async choose(): Promise<void> {
      if (!session.visible || isBusy.value) return
      const room = imageLimit - state.images.length
      if (room <= 0) return tell(imageLimit === 25 ? '最多25张图片' : `最多上传${imageLimit}张照片`)
      const userid = user()?.userid
      if (!userid) return tell('登录状态已失效，请重试')
      const isCurrent = begin()
      const paths = await choosePhotos(room, isCurrent)
      if (!paths.length) return
      const stamp = takeStamps(paths.length)
      const photos = paths.map((path, index) => shallowReactive({ url: '', key: key(userid, path, stamp, index), tempPath: path, duration: state.duration }))
      state.images = [...state.images, ...photos]
      const keeping = photos.map(photo => draft?.keep(photo.key, photo))
      const sending = sendPhotos()
      await Promise.all([sending, warnUnlessKept(keeping, sending)])
    },

    /** The name in the storage of one file that is no photo. A path without an ending gets the given one. */
    keyFor: (path: string, extension = ''): string => key(user()?.userid ?? '', extension ? `${path}.${extension}` : path, takeStamps(1), 0),

    async upload({ key, tempPath }: HomeworkFile): Promise<string> {
      if (!user() || !begin()()) throw new Error('登录状态已失效，请重试')
      return ownTransfers.send(key, tempPath!)
    },

    preview(index: number): void {
      if (session.visible && state.images[index]) runtime.preview(state.images.map(pictureOf), index)
    },

    remove(index: number): void {
      if (!session.visible || state.saving || state.submitted) return
      const photo = state.images[index]
      if (!photo) return
      draft?.remove(photo.key)
      removeFile(photo.tempPath ?? '')
      state.images = state.images.filter((_, place) => place !== index)
    },

    open(): void {
      if (session.visible && !disabled.value) state.confirm = true
    },

    close(): void {
      if (!state.saving) state.confirm = false
    },

    async confirm(): Promise<void> {
      if (!session.visible || disabled.value || !state.confirm) return
      if (!state.homeworkId || !state.memberId) return tell('参数缺失')
      state.confirm = false
      await arrival(rejoin(state.homeworkId, state.memberId, waiting()) ?? handIn())
    },

    /** Tries at once, instead of after a while, to reach the server. */
    sendNow(): void {
      state.held = false
      retry()
    },

    /** Says that all is well and leads back to the group. Who left before comes here again with the next showing. */
    finish(): void {
      if (!session.visible || !state.submitted || leaving) return
      showToast({ title: '提交成功', icon: 'success' })
      leaving = session.later(async () => {
        leaving = undefined
        const { status } = await twoPagesBack()
        if (status === 'failed') tell('返回失败，请重试')
      }, READING_TIME)
    },
  }) satisfies PageModel & Record<string, unknown>
  return model
}
