import type { RequestBody } from '@/core/api/sign'
import { useAppStore } from '@/core/appStore'
import { api, auth, storage } from '@/core/services'
import { useSessionStore } from '@/core/session/stores'
import { onApp } from '@/platform/appEvents'
import { onNetworkChange } from '@/platform/device'
import { showModal, showToast } from '@/platform/dialogs'
import { fetchQuietly } from '@/platform/fetchedLater'
import { dropDraft, homeworkPlace } from '../drafts/draft'
import type { PlanErrand, StoredRecord } from '../plans/planCompletion'
import { copyLater } from '../speech/copyRecording'
import { Outbox } from './outbox'
import { COPY_RECORDING, HAND_IN_HOMEWORK } from './paths'
import { arrivals } from './useArrivals'

const userid = () => useSessionStore().userInfo?.userid

const copyRecording = async (body: RequestBody) => ({ data: await copyLater(body as Parameters<typeof copyLater>[0]) })

export const outbox = new Outbox({
  api: { request: (path, body) => path === COPY_RECORDING ? copyRecording(body) : api.request(path, body) },
  storage,
  userid,
  lastUserid: () => auth.lastUserid,
  taken(path, { homework_id, memberid }) {
    if (path === HAND_IN_HOMEWORK) dropDraft(homeworkPlace(userid()!, homework_id, memberid))
    arrivals[path] = (arrivals[path] ?? 0) + 1
  },
  refused: (reason, path) => void showModal({
    title: path === HAND_IN_HOMEWORK ? '有一份班级练习没有交上' : '有一份练习没有存上',
    content: reason,
    showCancel: false,
  }),
  delayed(reason) {
    // What the server has against this device stands on the page already.
    if (reason !== useAppStore().objection) showToast({ title: reason })
  },
  async arrived(errand, answer) {
    // Plans use the outbox themselves, so they can't be imported above.
    const { planCompletion } = await fetchQuietly(() => import('../plans'))
    planCompletion.arrived(errand as PlanErrand, answer as StoredRecord)
  },
})

onApp('hide', () => outbox.keep())
onApp('show', () => outbox.wake())
onNetworkChange(({ isConnected }) => isConnected && outbox.wake())
auth.onUserReady(() => outbox.wake())
