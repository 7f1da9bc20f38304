/*
 * Opens the customer service chat and the configured mini programs, each inside
 * runWeChatOperation. The messaging app is called only after beginHandoff has agreed, and finish
 * then settles the operation with success or a reason.
 */
import { messagingApp } from '@/platform/messaging'
import { miniPrograms } from '../config/settings'
import { messageOf } from '../messageOf'
import { showWeChatError } from './dialogs'
import { runWeChatOperation } from './operation'

export interface MiniProgramRequest {
  appId: string
  path?: string
  allowFullScreen?: boolean
  extraData?: Record<string, unknown>
  /** The released one when absent. */
  version?: 'develop' | 'trial'
}

const VERSIONS = { develop: 1, trial: 2 } as const
const HOME = '/pages/index/index'

export const WeChatBridge = {
  openCustomerService(url: string, corpId: string): Promise<void> {
    return runWeChatOperation('联系客服', (finish, beginHandoff) => {
      if (!beginHandoff()) return
      messagingApp.openServiceChat({ corpId, url }).then(() => finish(), error => finish(messageOf(error, '客服打开失败，请重试')))
    })
  },

  async openMiniProgram({ appId, path, extraData = {}, version }: MiniProgramRequest): Promise<void> {
    const program = Object.values(miniPrograms).find(known => known.appId === appId)
    if (!program) {
      const unknown = new Error('此小程序尚未配置 App 跳转，请联系客服')
      // Told here because the operation, which tells its own failures, hasn't started yet.
      showWeChatError(unknown)
      throw unknown
    }
    // The path goes out without its leading slash: '/pages/a' becomes 'pages/a', and no path
    // becomes 'pages/index/index'. Without a version the type is 0.
    const launch = { id: program.userName, name: program.name, path: (path || HOME).replace(/^\//, ''), type: version ? VERSIONS[version] : 0 } as const
    await runWeChatOperation('打开小程序', (finish, beginHandoff) => {
      if (Object.keys(extraData).length) return finish('当前平台尚未支持此入口的扩展参数')
      if (!messagingApp.offersMiniPrograms()) return finish('当前版本未配置小程序跳转')
      // False means the operation has already ended, for instance because the pupil left the page.
      if (!beginHandoff()) return
      messagingApp.launchMiniProgram(launch).then(() => finish(), error => finish(messageOf(error, '小程序打开失败')))
    })
  },
}
