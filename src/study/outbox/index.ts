import { shallowRef } from 'vue'
import { api, auth, storage } from '@/core/services'
import { useSessionStore } from '@/core/session/stores'
import { onApp } from '@/platform/appEvents'
import { onNetworkChange } from '@/platform/device'
import { fetchQuietly } from '@/platform/fetchedLater'
import type { PlanErrand, StoredRecord } from '../plans/planCompletion'
import { Outbox } from './outbox'
import { HAND_IN_HOMEWORK } from './paths'

/** Grows with every homework that the class has received: a list in view may have been fetched a moment before. */
export const homeworkHandedIn = shallowRef(0)

export const outbox = new Outbox({
  api,
  storage,
  userid: () => useSessionStore().userInfo?.userid,
  lastUserid: () => auth.lastUserid,
  taken: path => path === HAND_IN_HOMEWORK && homeworkHandedIn.value++,
  // The plans use the outbox themselves, so they can't be imported above.
  arrived: (errand, answer) => void fetchQuietly(() => import('../plans')).then(({ planCompletion }) => planCompletion.arrived(errand as PlanErrand, answer as StoredRecord)),
})

onApp('hide', () => outbox.keep())
onApp('show', () => outbox.wake())
onNetworkChange(({ isConnected }) => isConnected && outbox.wake())
auth.onUserReady(() => outbox.wake())
