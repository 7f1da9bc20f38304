import type { ApiClient } from '../api/client'
import type { StsCredentials } from './answers'

interface Held<T> { value: T, session: number }

const MINUTE = 60_000
const SHORTEST = 1000

/**
 * The temporary right to upload, shared by all uploads of one session. It stays in memory: on the device's storage
 * the next user would find it and upload with the previous user's rights.
 */
export class StsCredentialCache {
  private cached: Held<StsCredentials> & { expires: number } | null = null
  private pending: Held<Promise<StsCredentials>> | null = null

  /** `session` is a number that changes with every sign-in and sign-out. */
  constructor(
    private api: Pick<ApiClient, 'request'>,
    private session: () => number,
    private random: () => number = Math.random,
    private now: () => number = Date.now,
  ) {}

  get(): Promise<StsCredentials> {
    const session = this.session()
    if (this.cached?.session === session && this.now() < this.cached.expires) return Promise.resolve(this.cached.value)
    if (this.pending?.session === session) return this.pending.value
    const request = this.fetch(session).finally(() => {
      if (this.pending?.value === request) this.pending = null
    })
    this.pending = { value: request, session }
    return request
  }

  clear(): void {
    this.cached = null
  }

  private async fetch(session: number): Promise<StsCredentials> {
    const { data } = await this.api.request('/api/tool/sts')
    if (this.session() !== session) throw new Error('会话已变更，请重新操作')
    this.cached = { value: data, session, expires: this.now() + this.lifetime(data) }
    return data
  }

  /** Ends a minute before the credentials do, and never lasts long. */
  private lifetime({ expiredTime }: StsCredentials): number {
    const longest = (15 + 10 * this.random()) * MINUTE
    if (!expiredTime) return longest
    return Math.min(longest, Math.max(SHORTEST, expiredTime * 1000 - this.now() - MINUTE))
  }
}
