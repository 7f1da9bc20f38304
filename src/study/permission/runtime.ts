import { useRuntimeStore } from '@/core/consent/stores'
import { messageOf } from '@/core/messageOf'
import { currentUser } from '@/core/session/currentUser'
import { onApp } from '@/platform/appEvents'
import { getDeviceInfo } from '@/platform/device'
import { showModal } from '@/platform/dialogs'
import type { Page } from '@/platform/page'
import { topPage } from '@/platform/pages'
import { keepMicrophoneOpen, openMicrophone } from '@/platform/recorder/microphone'
import { isTimeout, withinTime } from '@/platform/timeLimit'
import { backgroundAudio } from '../audio'
import { RecordPermissionError, recordPermissionMessages } from './error'
import type { MicrophoneRuntime } from './permission'

const ASK_LIMIT = 60_000
const SETTINGS_LIMIT = 120_000
const RETURN_LIMIT = 1000

const thisDevice = {
  silence: () => backgroundAudio.silence(),
  keepMicrophoneOpen,
  openMicrophone,
  showModal,
  topPage: topPage as () => Page | undefined,
  userId: () => currentUser()?.userid,
  inForeground: () => useRuntimeStore().foreground,
  isAndroid: () => getDeviceInfo().platform === 'android',
}

export type MicrophoneDevice = typeof thisDevice

/** Carries out the steps of one permission check. `guard` tells whether its caller still wants the microphone. */
export function createMicrophoneRuntime(guard: () => boolean = () => true, device: MicrophoneDevice = thisDevice): { runtime: MicrophoneRuntime, dispose(): void } {
  let isWanted = guard
  let page: Page | undefined
  let userId: ReturnType<MicrophoneDevice['userId']>
  let lastError: RecordPermissionError | undefined

  const isValid = () => isWanted() && page === device.topPage() && userId === device.userId() && device.inForeground()

  /** The system's own question may have sent the app to the background, and its answer may be here sooner than the app is back. */
  async function returned(): Promise<void> {
    if (!device.inForeground()) await nextShow(RETURN_LIMIT)
  }

  function assertWanted(): void {
    if (!isWanted()) throw new RecordPermissionError('录音已取消', 'denied')
  }

  const runtime: MicrophoneRuntime = {
    noteAsker() {
      userId = device.userId()
      page = device.topPage()
      device.silence()
    },

    // Only an open microphone counts: opening it now, not at the first word, is what keeps the first syllables.
    async isAuthorized() {
      assertWanted()
      return device.keepMicrophoneOpen()
    },

    async authorize() {
      assertWanted()
      lastError = undefined
      try {
        if (await withinTime(ASK_LIMIT, device.openMicrophone(isValid))) return await returned()
      }
      catch (cause) {
        const message = isTimeout(cause) ? '录音授权超时，请重试' : messageOf(cause, recordPermissionMessages.failed)
        throw lastError = new RecordPermissionError(message, 'failed', cause)
      }
      throw new Error('录音权限未开启')
    },

    async confirmOpenSettings() {
      if (lastError) throw lastError
      if (device.isAndroid()) await returned()
      if (!isValid()) return false
      const agreed = await answerTo({ title: '录音权限未开启', content: '请到系统设置中允许Voxbell使用麦克风', confirmText: '去设置' }, ASK_LIMIT)
      return agreed && isValid()
    },

    // The app can't open the settings itself, so it says where they are and tries again.
    async openSettings() {
      const content = '在手机的“设置”或浏览器的网站设置里，把麦克风改为“允许”，再回到这里继续。'
      return await answerTo({ title: '打开麦克风', content, confirmText: '已允许' }, SETTINGS_LIMIT) && withinTime(ASK_LIMIT, device.openMicrophone(isValid))
    },
  }

  /** A dialog that nobody answers counts as refused: it must not keep every later recording waiting. */
  async function answerTo(question: Parameters<typeof showModal>[0], limit: number): Promise<boolean> {
    try {
      return (await withinTime(limit, device.showModal(question))).confirm
    }
    catch (error) {
      if (isTimeout(error)) return false
      throw error
    }
  }

  return {
    runtime,
    dispose() {
      isWanted = () => false
    },
  }
}

function nextShow(limit: number): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(done, limit)
    const forget = onApp('show', done)
    function done() {
      clearTimeout(timer)
      forget()
      resolve()
    }
  })
}
