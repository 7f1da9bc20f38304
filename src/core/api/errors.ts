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
