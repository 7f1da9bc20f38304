import type { CallPath } from '@/core/api/client'
import type { RequestBody } from '@/core/api/sign'
import { ApiError, lostIn } from '@/core/api/errors'
import { useAppStore } from '@/core/appStore'
import { api, auth, storage } from '@/core/services'
import { useSessionStore } from '@/core/session/stores'
import { onApp } from '@/platform/appEvents'
import { onNetworkBack } from '@/platform/device'
import { showModal, showToast } from '@/platform/dialogs'
import { guardWork } from '@/platform/newVersion'
import { afterRecording } from '@/platform/recorder/afterRecording'
import { forgetLatestHomework } from '../classes/latestHomework'
import { dropDraft, homeworkPlace } from '../drafts/draft'
import { dateOf, forgetDate, noteDate } from '../drafts/homeworkDates'
import { PlanCompletion, type PlanErrand, type StoredRecord } from '../plans/planCompletion'
import { copyLater } from '../speech/copyRecording'
import { handedIn } from './handedIn'
import { forgetFiles, sendFiles, sendLost } from './homeworkFiles'
import { Outbox, UNSENT_WORK } from './outbox'
import { COPY_RECORDING, ENTER_CONTEST, HAND_IN_HOMEWORK, PLAN_DONE } from './paths'
import { countArrival } from './useArrivals'

/** Nobody as soon as another window has signed somebody else in: until this one has started anew, its calls would go in that pupil's session. */
const userid = () => auth.isSuperseded ? undefined : useSessionStore().userInfo?.userid

const placeOf = ({ homework_id, memberid }: RequestBody, owner = userid()) => homeworkPlace(owner!, homework_id, memberid)

const copyRecording = async (body: RequestBody) => ({ data: await copyLater(body as Parameters<typeof copyLater>[0]) })

/** What a dialog says of work that is refused when its page is gone. */
const refusals: { [Path in CallPath]?: string } = {
  [HAND_IN_HOMEWORK]: '有一份班级练习没有交上',
  [ENTER_CONTEST]: '有一次朗读没有进入每日挑战',
}

/** The class has it already, such as from another device. */
const HANDED_IN_BEFORE = 409

/** The class has it: nobody is asked for it any more. */
function close(place: string, owner: ReturnType<typeof userid>): void {
  forgetDate(place)
  handedIn.add(place)
  forgetLatestHomework(owner!)
}

/** In the body stands the id of each of the `files`, in place of the address that it gets now. */
async function handIn({ files = {}, ...body }: RequestBody) {
  const owner = userid()!
  const place = placeOf(body)
  const keys = files as Record<string, string>
  const addresses = await sendFiles(place, keys)
  const filled = addresses.size ? JSON.parse(JSON.stringify(body), (_, value) => addresses.get(value) ?? value) as RequestBody : body
  const ask = async () => {
    // A film takes minutes. What fails here waits until its own pupil is back.
    if (userid() !== owner) throw new Error('somebody else has signed in')
    try {
      return await api.request(HAND_IN_HOMEWORK, { ...filled, counts_from: dateOf(place) })
    }
    catch (error) {
      // What lies here stays for its month: a recording may exist nowhere else.
      if (error instanceof ApiError && error.code === HANDED_IN_BEFORE) close(place, owner)
      throw error
    }
  }
  let again = {}
  const answer = await ask().catch(async (error) => {
    again = await sendLost(place, lostIn(error) ?? [])
    if (!Object.keys(again).length) throw error
    return ask()
  })
  forgetFiles(place, { ...keys, ...again })
  return answer
}

function request(path: CallPath, body: RequestBody) {
  if (path === COPY_RECORDING) return copyRecording(body)
  return path === HAND_IN_HOMEWORK ? handIn(body) : api.request(path, body)
}

export const outbox = new Outbox({
  api: { request },
  storage,
  userid,
  lastUserid: () => auth.lastUserid,
  setsOut({ path, body }, at, owner) {
    // What versions until December 2026 have left says itself since when there was something.
    if (path === HAND_IN_HOMEWORK) noteDate(placeOf(body, owner), body.finished_at ? 1000 * Number(body.finished_at) : at)
  },
  taken(path, body, owner) {
    if (path === HAND_IN_HOMEWORK) {
      const place = placeOf(body, owner)
      void dropDraft(place)
      close(place, owner)
    }
    countArrival(path)
  },
  refused: (reason, path) => afterRecording(() => void showModal({
    title: refusals[path] ?? '有一份练习没有存上',
    content: reason,
    showCancel: false,
    isUnasked: true,
  })),
  delayed(reason) {
    // What the server has against this device stands on the page already.
    if (reason !== useAppStore().objection) showToast({ title: reason })
  },
  async arrived(errand, answer, work) {
    planCompletion.arrived(errand as PlanErrand, answer as StoredRecord, work)
  },
})

/** Stands here because what waits since an earlier start arrives before any page with plans is open. */
export const planCompletion = new PlanCompletion((task, work) => outbox.leave(PLAN_DONE, task, work), storage)

// What a full device didn't take in would end with the app.
guardWork(() => storage.isOnlyHere(UNSENT_WORK))

onApp('hide', () => outbox.keep())
onApp('show', () => {
  // There may be room by now.
  if (storage.isOnlyHere(UNSENT_WORK)) outbox.keep()
  outbox.wake()
})
onNetworkBack(() => outbox.wake())
auth.onUserReady(() => outbox.wake())
