import { api, auth, storage } from '@/core/services'
import { useSessionStore } from '@/core/session/stores'
import { onApp } from '@/platform/appEvents'
import { onNetworkChange } from '@/platform/device'
import type { PlanErrand, StoredRecord } from '../plans/planCompletion'
import { Outbox } from './outbox'

export const outbox = new Outbox({
  api,
  storage,
  userid: () => useSessionStore().userInfo?.userid,
  lastUserid: () => auth.lastUserid,
  // The plans use the outbox themselves, so they can't be imported above.
  arrived: (errand, answer) => void import('../plans').then(({ planCompletion }) => planCompletion.arrived(errand as PlanErrand, answer as StoredRecord)),
})

onApp('hide', () => outbox.keep())
onApp('show', () => outbox.wake())
onNetworkChange(({ isConnected }) => isConnected && outbox.wake())
auth.onUserReady(() => outbox.wake())
