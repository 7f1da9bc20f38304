import { shallowRef } from 'vue'
import { api, auth, storage } from '@/core/services'
import { useSessionStore } from '@/core/session/stores'
import { onApp } from '@/platform/appEvents'
import { onNetworkChange } from '@/platform/device'
import { showModal, showToast } from '@/platform/dialogs'
import { fetchQuietly } from '@/platform/fetchedLater'
import type { PlanErrand, StoredRecord } from '../plans/planCompletion'
import { Outbox } from './outbox'
import { HAND_IN_HOMEWORK, STORE_GAME } from './paths'

/** Grows with every homework that the class has received: a list in view may have been fetched a moment before. */
export const homeworkHandedIn = shallowRef(0)
/** Grows with every arcade game that the server has stored, such as a level that a map in view shows as open. */
export const gamesStored = shallowRef(0)

export const outbox = new Outbox({
  api,
  storage,
  userid: () => useSessionStore().userInfo?.userid,
  lastUserid: () => auth.lastUserid,
  taken(path) {
    if (path === HAND_IN_HOMEWORK) homeworkHandedIn.value++
    if (path === STORE_GAME) gamesStored.value++
  },
  refused: (reason, path) => void showModal({
    title: path === HAND_IN_HOMEWORK ? '有一份班级练习没有交上' : '有一份练习没有存上',
    content: reason,
    showCancel: false,
  }),
  delayed: reason => showToast({ title: reason }),
  // The plans use the outbox themselves, so they can't be imported above.
  arrived: (errand, answer) => void fetchQuietly(() => import('../plans')).then(({ planCompletion }) => planCompletion.arrived(errand as PlanErrand, answer as StoredRecord)),
})

onApp('hide', () => outbox.keep())
onApp('show', () => outbox.wake())
onNetworkChange(({ isConnected }) => isConnected && outbox.wake())
auth.onUserReady(() => outbox.wake())
