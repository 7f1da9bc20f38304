import type { AuthorizeRequest, MiniProgramLaunch, ServiceChat, ShareMessage } from './types'

/** Why the user goes over to the other app. */
export type Visit =
  | { kind: 'authorize', request: AuthorizeRequest }
  | { kind: 'share', message: ShareMessage }
  | { kind: 'miniProgram', launch: MiniProgramLaunch }
  | { kind: 'service', chat: ServiceChat }

/** What the screens of the other app can do about it. */
export interface VisitActions {
  answer(value?: unknown): void
  refuse(errMsg: string): void
  /** Back to our app; on Android a request without an answer stays without one. */
  leave(): void
}
