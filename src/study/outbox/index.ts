import { shallowReactive } from 'vue'
import { api, auth, storage } from '@/core/services'
import { useSessionStore } from '@/core/session/stores'
import { onApp } from '@/platform/appEvents'
import { onNetworkChange } from '@/platform/device'
import { showModal, showToast } from '@/platform/dialogs'
import { fetchQuietly } from '@/platform/fetchedLater'
import { dropDraft, homeworkPlace } from '../drafts/draft'
import type { PlanErrand, StoredRecord } from '../plans/planCompletion'
import { Outbox } from './outbox'
import { HAND_IN_HOMEWORK } from './paths'

/** How much work of each path the server has taken since the start; see `useArrivals`. */
export const arrivals = shallowReactive<Record<string, number>>({})

const userid = () => useSessionStore().userInfo?.userid

export const outbox = new Outbox({
  api,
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
  delayed: reason => showToast({ title: reason }),
  // The plans use the outbox themselves, so they can't be imported above.
  async arrived(errand, answer) {
    const { planCompletion } = await fetchQuietly(() => import('../plans'))
    planCompletion.arrived(errand as PlanErrand, answer as StoredRecord)
  },
})

onApp('hide', () => outbox.keep())
onApp('show', () => outbox.wake())
onNetworkChange(({ isConnected }) => isConnected && outbox.wake())
auth.onUserReady(() => outbox.wake())
