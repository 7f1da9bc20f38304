export interface ApiResponse<T = unknown> {
  code: number
  msg: string
  data: T
  /** What was sent is refused itself: to send it again is of no use. */
  final?: boolean
}

/** The server answered, but not with success. */
export class ApiError extends Error {
  override name = 'ApiError'

  constructor(message: string, public code: number, public response?: unknown) {
    super(message)
  }
}

/** The call needs a new sign-in; the login page is already open. */
export class LoginRequiredError extends Error {
  override name = 'LoginRequiredError'

  constructor() {
    super('请登录后重新操作')
  }
}

export const isSessionInvalid = (code: unknown): boolean => [601, 602, 603].includes(Number(code))

/** It wasn't the server that answered, but a network that wants a login first, or whatever stands before a server that is down. */
export const isFromElsewhere = (error: unknown): boolean => error instanceof ApiError && error.code === 0

/** Why the server turns every call of this device away, in its own words: the clock is wrong, or the app too old. */
export const objectionIn = ({ code, final, msg }: Partial<ApiResponse>): string => code === 403 && !final && msg || ''

/** Too busy, just being renewed, or puzzled by this device's clock or version: who answers so hasn't looked at the call yet. */
const UNHEARD = [403, 404, 408, 426, 429, 500]

/** The server doesn't want this call, and won't the next time. */
export function isRefusal(error: unknown): boolean {
  if (!(error instanceof ApiError) || error.code <= 0 || isSessionInvalid(error.code)) return false
  return !UNHEARD.includes(error.code) || !!(error.response as Partial<ApiResponse> | undefined)?.final
}

/**
 * An older copy of the server's data was brought back, and what this call goes on with, or names, isn't there any more. To ask again is of no use:
 * what the device still has is given again, and the rest is let go. Gives the names that mean nothing now, if only some do.
 */
export function lostIn(error: unknown): unknown[] | undefined {
  if (!(error instanceof ApiError) || error.code !== 410) return
  const { data } = (error.response ?? {}) as Partial<ApiResponse<{ lost?: unknown[] } | null>>
  return data?.lost ?? []
}

/** A page can't have what its address asks for, however often it tries: something is missing there, or has expired. */
export class DeadEnd extends Error {
  override name = 'DeadEnd'
}

/** There is nothing left to do: the pupil has done what the page is for. */
export class DoneAlready extends DeadEnd {
  override name = 'DoneAlready'
}

const TOO_OFTEN = 429

export const isDeadEnd = (error: unknown): boolean => error instanceof DeadEnd || (isRefusal(error) && (error as ApiError).code !== TOO_OFTEN)
