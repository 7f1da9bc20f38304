/*
 * Sends signed calls to the back end and turns what comes back into an answer or an error. A call
 * goes straight to `execute`, or first through the cache, which wraps the same path and so holds
 * data that is already transformed. `execute` signs, sends and judges the answer; if the session
 * has ended, it signs in and calls itself again with one retry less. The class keeps no state but
 * its parts, so token, clock and device are asked for anew with each try.
 */
import type { AnswerOf, CallPath } from '../../../backend/answers'
import type { HttpAnswer } from '@/platform/http'
import { remember } from '../storage/remember'
import { ANSWER_PREFIX, type StorageService } from '../storage/service'
import { buildRequestDiagnostics, type RequestDiagnostics } from './diagnostics'
import { ApiError, type ApiResponse, isSessionInvalid, objectionIn } from './errors'
import { normalizeBody, type RequestBody, signBody } from './sign'

export type { AnswerOf, CallPath }

export interface RequestOptions {
  /**
   * Parameters that aren't in `keyFields` don't tell answers apart: calls that differ only there
   * share one. Another `version` leads to another key, so answers stored under the old one are no
   * longer found.
   */
  cache?: { durationMs: number, version?: number, keyFields?: string[] }
  timeout?: number
  authRetries?: number
  /** Applied to the answer's data before it is cached and returned. */
  transformResponseData?(data: unknown): unknown
}

export interface ApiConfig { host: string, signSecret: string, productId: string, version: string }

export interface HttpTransport {
  request(options: { url: string, method: 'POST', data: unknown, header: Record<string, string>, timeout: number }): Promise<HttpAnswer>
}

interface ApiClientParts {
  config: ApiConfig
  transport: HttpTransport
  storage: Pick<StorageService, 'getCache' | 'setCache'>
  getToken(): string
  /**
   * Gets the token that was refused, not the one that is current by then.
   */
  clearToken(sent: string): void
  /**
   * If this rejects, the call ends with that error, and no failure is reported.
   */
  authenticate(): Promise<unknown>
  onRequestError(error: unknown, url: string, diagnostics: RequestDiagnostics): void
  /** Called with each answer: why the server looks at none of this device's calls, or nothing while it does. */
  onAdmission(objection: string): void
  device(): { platform: string, versionCode: number }
  /** Unix seconds. */
  clock(): number
}

const DEFAULT_TIMEOUT = 10_000

export class ApiClient {
  constructor(private parts: ApiClientParts) {}

  /** A path that is written whole tells what arrives, as the back end answers it. */
  request<Path extends CallPath>(path: Path, params?: RequestBody, options?: RequestOptions): Promise<ApiResponse<AnswerOf<Path>>>
  request(path: string, params: RequestBody = {}, options: RequestOptions = {}): Promise<ApiResponse> {
    const { cache } = options
    // A duration of 0 means no cache at all, neither for reading nor for sharing a request.
    return cache && cache.durationMs > 0 ? this.requestCached(path, params, options, cache) : this.requestFresh(path, params, options)
  }

  private async requestFresh(path: string, params: RequestBody, options: RequestOptions): Promise<ApiResponse> {
    const answer = await this.execute(path, params, options.timeout ?? DEFAULT_TIMEOUT, options.authRetries ?? 3)
    if (!options.transformResponseData) return answer
    return { ...answer, data: await options.transformResponseData(answer.data) }
  }

  private requestCached(path: string, params: RequestBody, options: RequestOptions, cache: NonNullable<RequestOptions['cache']>): Promise<ApiResponse> {
    // Taken from the parameters as given, before they are normalised: 5 and '5' make the same key,
    // while a field that is missing reads `undefined`.
    const fields = (cache.keyFields ?? []).map(name => `${name}=${String(params[name])}`).join('&')
    const key = `${ANSWER_PREFIX}${path}:v${cache.version ?? 1}:${fields}`
    return remember(this.parts.storage, key, cache.durationMs, () => this.requestFresh(path, params, options))
  }

  async execute(path: string, params: RequestBody, timeout: number, retriesLeft: number): Promise<ApiResponse> {
    const { config, transport, onRequestError } = this.parts
    // Kept for the whole try, to tell later whether the refused token is still the current one.
    const token = this.parts.getToken()
    // Built again for each try, so a repeated call has a fresh timestamp and a signature that fits
    // it.
    const body = this.buildBody(params)
    const url = config.host + path
    const started = Date.now()
    const diagnose = (status?: number) => buildRequestDiagnostics(path, params, body, Date.now() - started, status)

    let answer: HttpAnswer
    try {
      const header = { 'accept': 'application/json', 'content-type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) }
      answer = await transport.request({ url, method: 'POST', data: body, header, timeout })
    }
    catch (failure) {
      // No answer came, so there is no status to tell. The failure goes on as it is, not as an
      // ApiError, and nothing is repeated.
      onRequestError(failure, url, diagnose())
      throw failure
    }

    const response = (typeof answer.data === 'object' && answer.data !== null ? answer.data : {}) as Partial<ApiResponse>
    // Told before the code is judged, so that a success, too, can take back an earlier objection.
    this.parts.onAdmission(objectionIn(response))
    // The code in the body decides, not the HTTP status.
    if (response.code === 200) return response as ApiResponse

    if (isSessionInvalid(response.code) && (retriesLeft > 0 || token)) {
      // Checked before signing out, which would otherwise end the newer session. The call isn't
      // repeated either, as it was made under the old one.
      if (this.parts.getToken() !== token) throw new ApiError('会话已变更，请重新操作', Number(response.code), response)
      // A guest has nothing to sign out of, and perhaps a login under way.
      if (token) this.parts.clearToken(token)
      await this.parts.authenticate()
      // From 3 retries down to 0 this makes four requests at most. When none is left, a signed-in
      // caller is still signed out and asked to sign in, but then gets the error below.
      if (retriesLeft > 0) return this.execute(path, params, timeout, retriesLeft - 1)
    }

    // The error keeps the raw body, in which `isRefusal` looks for `final` and `lostIn` for the
    // lost names.
    const error = new ApiError(response.msg || '请求失败', Number(response.code ?? 0), answer.data)
    onRequestError(error, url, diagnose(answer.statusCode))
    throw error
  }

  private buildBody(params: RequestBody): RequestBody {
    const { config, device, clock } = this.parts
    const { platform, versionCode } = device()
    const body = normalizeBody({
      v: config.version,
      platform: platform === 'ios' ? '5' : '6',
      product_id: config.productId,
      timestamp: Math.floor(clock()),
      app_version: versionCode,
      ...params,
    })
    // The signature is made over the normalised body, exactly as it is sent, and added last, so it
    // doesn't cover itself.
    return { ...body, sign: signBody(body, config.signSecret) }
  }
}
