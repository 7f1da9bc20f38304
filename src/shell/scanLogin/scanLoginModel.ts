import { reactive } from 'vue'
import { createLoginService } from '@/core/login'
import { findSession, openLoginTarget } from '@/core/login/openTarget'
import { appRouter } from '@/core/router/router'
import { auth } from '@/core/services'
import { QrLoginPoller, type QrLoginState } from './qrLoginPoller'

const collaborators = {
  login: createLoginService,
  session: auth,
  findSession,
  openTarget: openLoginTarget,
  // Repeatable: whoever looks at the code only for a moment must get back as well.
  openLoginPage: () => appRouter.navigate('redirectTo', { url: '/pages/appLogin/index' }, { repeatable: true }),
}

export function createScanLoginPage(parts = collaborators) {
  const state = reactive<QrLoginState>({ status: 'idle', image: '', message: '' })
  let alive = true
  let shown = false
  let leaving = false

  const poller = new QrLoginPoller(state, parts.login(), parts.session, async () => {
    const { status } = await parts.openTarget()
    if (status === 'failed') throw new Error('登录成功，页面打开失败，请返回重试')
  })
  const stopWatching = parts.session.onCleared(() => poller.sessionChanged())

  void parts.findSession().then((isFound) => {
    if (isFound && alive) void parts.openTarget()
  })

  async function back(): Promise<void> {
    if (leaving) return
    leaving = true
    poller.hide()
    const { status } = await parts.openLoginPage()
    leaving = false
    if (status === 'success' || !alive) return
    if (shown) poller.show()
    if (status === 'failed') state.message = '返回失败，请重试'
  }

  return {
    state,
    back,
    refresh: () => poller.refresh(),
    show() {
      shown = true
      poller.show()
    },
    hide() {
      shown = false
      poller.hide()
    },
    dispose() {
      alive = false
      stopWatching()
      poller.dispose()
    },
  }
}
