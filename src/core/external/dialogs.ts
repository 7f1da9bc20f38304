import { showModal } from '@/platform/dialogs'
import { officialAccountHandle } from '../config/settings'
import { isCancellation } from '../share/runtime'

const told = new WeakSet<object>()
const quiet = new WeakSet<object>()

/** The pupil need not know of this failure: whoever gets it later must not tell it, either. */
export function keepQuiet(error: unknown): void {
  if (error instanceof Error) quiet.add(error)
}

const isQuiet = (error: unknown) => error instanceof Error && quiet.has(error)

/** Tells a failure once, however many callers pass it on. Cancellations are the pupil's own doing. */
export function showWeChatError(error: unknown): void {
  if (error instanceof Error) {
    if (told.has(error) || isQuiet(error)) return
    told.add(error)
  }
  const content = error instanceof Error ? error.message : '无法打开微信，请重试'
  if (!isCancellation(content)) void showModal({ title: '微信服务', content, showCancel: false, confirmText: '知道了' })
}

export function showFollowAccountModal(handle = officialAccountHandle): void {
  void showModal({ title: '关注公众号', content: `请在微信中搜索公众号：${handle}`, showCancel: false, confirmText: '知道了' })
}
