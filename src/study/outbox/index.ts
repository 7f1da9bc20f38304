import { api, auth, storage } from '@/core/services'
import { useSessionStore } from '@/core/session/stores'
import { onApp } from '@/platform/appEvents'
import { onNetworkChange } from '@/platform/device'
import { Outbox } from './outbox'

export const outbox = new Outbox({ api, storage, userid: () => useSessionStore().userInfo?.userid })

onApp('hide', () => outbox.keep())
onApp('show', () => outbox.wake())
onNetworkChange(({ isConnected }) => isConnected && outbox.wake())
auth.onUserReady(() => outbox.wake())
