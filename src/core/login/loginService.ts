import type { AnswerOf, ApiClient, CallPath } from '../api/client'
import type { AuthService } from '../session/auth'
import type { UserRecord } from '../session/user'
import { CancelToken } from '../step/cancelToken'
import type { LoginQr, QrStatus } from './answers'
import { LoginAuthorizer, type LoginProvider } from './authorizer'
import { cancelled } from './loginStep'

/** Signs in with a code of another app: one login at a time, and what comes after its end is dropped. */
export class LoginService {
  private pending: Promise<UserRecord> | null = null
  private attempt = 0
  private token?: CancelToken

  constructor(
    private api: Pick<ApiClient, 'request'>,
    private session: Pick<AuthService, 'acceptLogin' | 'revision'>,
    private authorizer: Pick<LoginAuthorizer, 'authorize'> = new LoginAuthorizer(),
  ) {}

  login(provider: LoginProvider): Promise<UserRecord> {
    if (this.pending) return this.pending
    const token = this.token = CancelToken()
    const login = this.run(provider, token).finally(() => {
      if (this.pending !== login) return
      this.pending = null
      this.token = undefined
    })
    return this.pending = login
  }

  cancel(): void {
    this.attempt++
    this.token?.cancel()
    this.token = undefined
    this.pending = null
  }

  async createQr(): Promise<LoginQr> {
    const data = await this.post('/api/product/wx/tmp/qrcode/gen', { scene: 'login' })
    if (!data?.qrcode_image || !data.scene) throw new Error('二维码数据不完整')
    return data
  }

  async checkQr(scene: string): Promise<QrStatus> {
    return await this.post('/api/product/wx/qrcode/login', { scene }) ?? {}
  }

  private async run(provider: LoginProvider, token: CancelToken): Promise<UserRecord> {
    const attempt = ++this.attempt
    const revision = this.session.revision
    const code = await this.authorizer.authorize(provider, token)
    if (attempt !== this.attempt) throw cancelled()
    // The code would be used up for a login that the session refuses in the end.
    if (revision !== this.session.revision) throw new Error('登录已取消，请重试')
    const user = await this.post(provider === 'huawei' ? '/api/product/login/for/huawei' : '/api/product/login', { code })
    if (attempt !== this.attempt) throw cancelled()
    return this.session.acceptLogin(user, revision)
  }

  /** Never repeated after a new login: a code counts only once. */
  private async post<Path extends CallPath>(path: Path, body: Record<string, string>): Promise<AnswerOf<Path>> {
    return (await this.api.request(path, body, { authRetries: 0 })).data
  }
}
