import { onApp } from '@/platform/appEvents'
import { getDeviceInfo } from '@/platform/device'
import { messagingApp } from '@/platform/messaging'
import type { MessagingApp } from '@/platform/messaging/types'
import type { Cancellable } from '../step/awaitStep'
import { runLoginStep, TOO_LATE } from './loginStep'

export type LoginProvider = 'weixin' | 'huawei' | 'apple'

interface AuthorizerParts {
  platform: Pick<MessagingApp, 'loginProviders' | 'authorize'>
  onHide(listener: () => void): () => void
  onShow(listener: () => void): () => void
  isAndroid(): boolean
}

const PROVIDERS_TIMEOUT = 8_000
/** An app that never answers must not hold the page for good. */
const LONGEST_VISIT = 60 * 60_000

/** How long a code may take while our app is in front, and what is said then. */
type Patience = [time: number, lateText: string]
const USUAL: Patience = [90_000, TOO_LATE]
/** Android never tells that the user came back without confirming; a code may still follow the return closely. */
const BACK_ON_ANDROID: Patience = [1_500, '微信登录已取消，请重试']

const NOT_OFFERED: Record<LoginProvider, string> = {
  weixin: '当前安装包未配置微信登录，请检查登录模块',
  huawei: '当前安装包未配置华为登录，请检查登录模块和 Client ID',
  apple: '当前安装包未配置 Apple 登录',
}

const device: AuthorizerParts = {
  platform: messagingApp,
  onHide: listener => onApp('hide', listener),
  onShow: listener => onApp('show', listener),
  isAndroid: () => getDeviceInfo().platform === 'android',
}

/** Obtains the one-time code that the server exchanges for the user. */
export class LoginAuthorizer {
  constructor(private parts: AuthorizerParts = device) {}

  async authorize(provider: LoginProvider, token: Cancellable): Promise<string> {
    const offered = await runLoginStep(() => this.parts.platform.loginProviders(), PROVIDERS_TIMEOUT, token)
    if (!offered.some(({ id }) => id === provider)) throw new Error(NOT_OFFERED[provider])
    return this.requestCode(provider, token)
  }

  private async requestCode(provider: LoginProvider, token: Cancellable): Promise<string> {
    const isWeixin = provider === 'weixin'
    let stopWatching = () => {}
    const givenUp = new Promise<never>((_, reject) => {
      stopWatching = this.watchTime(isWeixin && this.parts.isAndroid() ? BACK_ON_ANDROID : USUAL, reject)
    })
    try {
      const { code } = await runLoginStep(() => Promise.race([this.parts.platform.authorize({ provider, onlyAuthorize: isWeixin }), givenUp]), LONGEST_VISIT, token)
      if (!code) throw new Error('授权未返回登录凭证，请检查应用配置')
      return code
    }
    finally {
      stopWatching()
    }
  }

  /** The time runs only while our app is in front: in the other one, a child may be writing its name. Each return begins it anew. */
  private watchTime(afterReturn: Patience, giveUp: (error: Error) => void): () => void {
    let away = false
    let timer: ReturnType<typeof setTimeout> | undefined
    const wait = ([time, lateText]: Patience) => { timer = setTimeout(() => giveUp(new Error(lateText)), time) }
    wait(USUAL)
    const stops = [
      this.parts.onHide(() => {
        away = true
        clearTimeout(timer)
      }),
      this.parts.onShow(() => {
        if (!away) return
        away = false
        wait(afterReturn)
      }),
    ]
    return () => {
      clearTimeout(timer)
      for (const stop of stops) stop()
    }
  }
}
