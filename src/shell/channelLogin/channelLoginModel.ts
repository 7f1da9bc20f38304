import { reactive } from 'vue'
import { showToast } from '@/platform/dialogs'
import { messageOf } from '@/core/messageOf'
import { navigate } from '@/core/router/router'
import { api, storage } from '@/core/services'
import { openHome } from '../redirect/leadOn'

const PASSED = 'pmwq_go_login'
const PASSED_FOR = 7 * 24 * 60 * 60 * 1000
const CONFIRMATION = 500
const HOME = '/pages/index/index'

interface ChannelAccount { account: string, password: string }

const collaborators = {
  storage,
  /** The server alone knows the accounts, and these only as salted hashes. */
  check: async (given: ChannelAccount) => (await api.request('/api/product/channel/login', { ...given })).data.passed,
  toast: showToast,
  navigate,
  openHome,
}

/** The way in for the customers of a partner, who have an account of that partner. */
export function createChannelLoginPage(parts = collaborators) {
  const state = reactive({ visible: false, showPassword: false, pending: false, username: '', password: '' })
  let alive = true
  /** Rises when the page is hidden: an answer for an earlier showing counts no more. */
  let showing = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  async function login(): Promise<void> {
    if (!alive || state.pending) return
    const account = state.username.trim()
    const password = state.password.trim()
    if (!account || !password) return parts.toast({ title: '请输入账号密码登录~' })

    const current = showing
    state.pending = true
    try {
      const passed = await parts.check({ account, password })
      if (current !== showing) return
      if (passed) return enter()
      parts.toast({ title: '账号或密码错误~' })
    }
    catch (error) {
      if (current === showing) parts.toast({ title: messageOf(error, '登录失败，请重试') })
    }
    if (current === showing) state.pending = false
  }

  function enter(): void {
    parts.storage.setMark(PASSED, 1, PASSED_FOR)
    parts.toast({ title: '登录成功~', icon: 'success' })
    timer = setTimeout(async () => {
      await parts.navigate('switchTab', { url: HOME })
      state.pending = false
    }, CONFIRMATION)
  }

  function hide(): void {
    showing++
    clearTimeout(timer)
    state.pending = false
  }

  return {
    state,
    login,
    hide,
    /** False when the home page, where whoever has passed before is led, doesn't come. */
    async load(): Promise<boolean> {
      if (parts.storage.getCache(PASSED)) return parts.openHome()
      state.visible = true
      return true
    },
    dispose() {
      alive = false
      hide()
      state.password = ''
    },
  }
}
