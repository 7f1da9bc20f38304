/*
 * Creates the shared Readings object with the services of the running app, and wakes it when the
 * app is shown, the network is back or the session is cleared.
 */
import { auth, reporter } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import { onApp } from '@/platform/appEvents'
import { onNetworkBack } from '@/platform/device'
import { showModal } from '@/platform/dialogs'
import { afterRecording } from '@/platform/recorder/afterRecording'
import { outbox } from '../outbox'
import { createSpeechEngine } from '../speech'
import { persistRecording } from '../speech/persistRecording'
import { Readings } from './readings'

/**
 * Asked anew for each report, since the user may have changed in the meantime.
 */
const origin = () => ({ userid: currentUser()?.userid, scene: 'soe' as const })

export const readings = new Readings({
  user: currentUser,
  engine: createSpeechEngine,
  outbox,
  copySound: persistRecording,
  unscored: (title, content) => afterRecording(() => void showModal({ title: `《${title}》没有得到分数`, content, showCancel: false, isUnasked: true })),
  report: (error, data) => void reporter.report({ ...origin(), error, data }),
  warn: (status, message) => void reporter.report({ ...origin(), error: { status, message, from: 'warningCallback' }, level: 'warn' }),
})

const wake = () => void readings.wake()

onApp('show', wake)
onNetworkBack(wake)
// A reading that no page shows must end its scoring once its pupil is no longer the current user.
auth.onCleared(wake)
