import { isRefusal } from '@/core/api/errors'
import type { LoginQr, QrStatus } from '@/core/login/answers'
import { messageOf } from '@/core/messageOf'
import type { UserRecord } from '@/core/session/user'

export interface QrLoginState {
  status: 'idle' | 'loading' | 'waiting' | 'success' | 'expired' | 'error'
  /** The code's picture as the server sent it. */
  image: string
  message: string
}

interface QrLogin {
  createQr(): Promise<LoginQr>
  checkQr(scene: string): Promise<QrStatus>
}

interface Session {
  readonly revision: number
  acceptLogin(user: unknown, revision: number): UserRecord
}

const INTERVAL = 1_500
const DEFAULT_LIFETIME = 300
const LONGEST_LIFETIME = 900
const EXPIRED = '二维码已过期，请刷新'
const EXPIRED_STATUSES = new Set(['expired', 'expire', 'timeout'])

/** Shows a code and asks the server whether it was confirmed, as long as somebody can see it. */
export class QrLoginPoller {
  /** Whatever began under an older number is dropped. */
  private epoch = 0
  private visible = false
  private disposed = false
  private scene = ''
  private deadline = 0
  private revision = 0
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private state: QrLoginState,
    private login: QrLogin,
    private session: Session,
    private succeed: () => Promise<void>,
    private now: () => number = Date.now,
  ) {}

  show(): void {
    if (this.disposed || this.visible) return
    this.visible = true
    if (this.state.status !== 'success') this.resume()
  }

  hide(): void {
    this.visible = false
    this.epoch++
    clearTimeout(this.timer)
  }

  dispose(): void {
    this.hide()
    this.disposed = true
  }

  /** The session changed under the code: the same code serves on. */
  sessionChanged(): void {
    if (!this.visible) return
    this.hide()
    this.show()
  }

  async refresh(): Promise<void> {
    if (!this.visible || this.disposed) return
    const epoch = ++this.epoch
    clearTimeout(this.timer)
    this.scene = ''
    this.revision = this.session.revision
    Object.assign(this.state, { status: 'loading', image: '', message: '正在加载二维码…' } satisfies QrLoginState)
    try {
      const code = await this.login.createQr()
      if (!this.valid(epoch)) return
      this.deadline = this.now() + 1000 * readLifetime(code.ttl)
      this.scene = code.scene
      Object.assign(this.state, { status: 'waiting', image: code.qrcode_image, message: '请使用微信扫码，并在微信中确认登录' } satisfies QrLoginState)
    }
    catch (error) {
      if (this.valid(epoch)) this.report('error', messageOf(error, '二维码加载失败，请重试'))
      return
    }
    await this.poll(epoch)
  }

  async poll(epoch: number): Promise<void> {
    if (!this.valid(epoch)) return
    try {
      if (this.expired()) return
      const { login_status: status = '', userinfo } = await this.ask()
      if (!this.valid(epoch) || this.expired()) return
      if (status === 'success') await this.accept(userinfo)
      else if (EXPIRED_STATUSES.has(status)) this.report('expired', EXPIRED)
      else this.timer = setTimeout(() => void this.poll(epoch), INTERVAL)
    }
    catch (error) {
      if (this.valid(epoch)) this.report('error', messageOf(error, '登录状态查询失败，请刷新重试'))
    }
  }

  /** A lost answer may have been the confirmation: the next question brings it. Only a refusal is the end. */
  private async ask(): Promise<QrStatus> {
    try {
      return await this.login.checkQr(this.scene)
    }
    catch (error) {
      if (isRefusal(error)) throw error
      return {}
    }
  }

  valid(epoch: number): boolean {
    return !this.disposed && this.visible && epoch === this.epoch && this.revision === this.session.revision
  }

  private resume(): void {
    if (!this.scene || this.state.status === 'loading') return void this.refresh()
    this.revision = this.session.revision
    void this.poll(++this.epoch)
  }

  private async accept(user: UserRecord | null | undefined): Promise<void> {
    if (!user) throw new Error('登录响应缺少用户信息')
    this.session.acceptLogin(user, this.revision)
    this.revision = this.session.revision
    this.report('success', '登录成功，正在进入…')
    await this.succeed()
  }

  private expired(): boolean {
    if (this.now() < this.deadline) return false
    this.report('expired', EXPIRED)
    return true
  }

  private report(status: QrLoginState['status'], message: string): void {
    Object.assign(this.state, { status, message })
  }
}

/** Seconds for which a code counts on this device. */
function readLifetime(ttl: LoginQr['ttl']): number {
  if (ttl === undefined || ttl === null) return DEFAULT_LIFETIME
  const seconds = Number(ttl)
  if (!Number.isFinite(seconds) || seconds <= 0) throw new Error(EXPIRED)
  return Math.min(seconds, LONGEST_LIFETIME)
}
