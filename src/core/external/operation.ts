import { onApp } from '@/platform/appEvents'
import { topPage } from '@/platform/pages'
import { messageOf } from '../messageOf'
import { checkWeChatAvailable } from '../share/runtime'
import { keepQuiet, showWeChatError } from './dialogs'

/** The pupil came back before the messaging app reported success. */
export class WeChatCancelledError extends Error {
  constructor() {
    super('微信操作已取消')
  }
}

/** Ends the operation: well, or with a reason. Only the first call counts. */
type Finish = (failure?: string | Error) => void
type Body = (finish: Finish, beginHandoff: () => boolean) => void

const LIMIT = 20_000

let running = false

/**
 * Goes over to the messaging app for one purpose at a time. A failure reaches the caller;
 * the pupil hears of it only if they stayed on the page and in the app.
 */
export async function runWeChatOperation(purpose: string, body: Body): Promise<void> {
  if (running) {
    const busy = new Error('微信操作正在进行，请稍后重试')
    keepQuiet(busy)
    throw busy
  }
  running = true
  const page = topPage()
  const isOnPage = () => topPage() === page
  let leftApp = false
  try {
    await operate(purpose, body, isOnPage, () => { leftApp = true })
  }
  catch (error) {
    if (leftApp || !isOnPage()) keepQuiet(error)
    else showWeChatError(error)
    throw error
  }
  finally {
    running = false
  }
}

function operate(purpose: string, body: Body, isOnPage: () => boolean, leaving: () => void): Promise<void> {
  return new Promise((resolve, reject) => {
    let finished = false
    let handedOver = false
    let away = false

    const finish: Finish = (failure) => {
      if (finished) return
      finished = true
      clearTimeout(timer)
      for (const stop of listening) stop()
      if (failure === undefined) resolve()
      else reject(failure instanceof Error ? failure : new Error(failure))
    }

    const beginHandoff = () => {
      if (!finished && !isOnPage()) finish('操作已取消')
      handedOver = !finished
      return handedOver
    }

    const timer = setTimeout(() => finish('微信响应超时，请重试'), LIMIT)
    const listening = [
      onApp('hide', () => {
        away = true
        leaving()
        if (!handedOver) finish('操作已取消')
      }),
      onApp('show', () => {
        if (away && handedOver) finish(new WeChatCancelledError())
      }),
    ]

    checkWeChatAvailable(purpose).then(() => {
      if (finished) return
      if (!isOnPage()) return finish('操作已取消')
      try {
        body(finish, beginHandoff)
      }
      catch {
        finish('无法打开微信，请重试')
      }
    }, error => finish(messageOf(error, '无法打开微信，请重试')))
  })
}
