import { type ModalOptions, showModal } from '@/platform/dialogs'
import { currentUser } from '../session/currentUser'
import type { UserRecord } from '../session/user'
import type { PageModel } from './usePage'

type Timer = ReturnType<typeof setTimeout>
interface Token { mark: number, userid: UserRecord['userid'] | undefined }
export type ViewToken = Token & { kind?: 'view' }
type OperationToken = Token & { kind?: 'operation' }

/**
 * Decides whether a late answer may still be applied.
 * A view token holds for one showing of the page, an operation token for as long as the page lives; both for one user.
 */
export class PageSession {
  private alive = true
  private shown = false
  private revision = 0
  private ownership = 0
  private timers = new Set<Timer>()
  private endings = new Set<() => void>()

  constructor(private user: () => Pick<UserRecord, 'userid'> | null = currentUser) {}

  get visible(): boolean {
    return this.alive && this.shown
  }

  capture(): ViewToken {
    return { mark: this.revision, userid: this.user()?.userid }
  }

  valid(token: ViewToken): boolean {
    return this.visible && token.mark === this.revision && token.userid === this.user()?.userid
  }

  /** For answers that may overtake one another: each call of what this returns begins a request, and gives a check that holds while no later one has begun. */
  latest(): () => () => boolean {
    let last = 0
    return () => {
      const view = this.capture()
      const mine = ++last
      return () => mine === last && this.valid(view)
    }
  }

  captureOperation(): OperationToken {
    return { mark: this.ownership, userid: this.user()?.userid }
  }

  validOperation(token: OperationToken): boolean {
    return this.alive && token.mark === this.ownership && token.userid === this.user()?.userid
  }

  show(): void {
    if (this.alive) this.shown = true
  }

  hide(): void {
    this.shown = false
    this.endShowing()
  }

  reset(): void {
    this.ownership++
    this.endShowing()
  }

  dispose(): void {
    this.hide()
    this.alive = false
    this.ownership++
  }

  /** Runs the callback after the delay, but only if the page is still in the same showing. */
  later(callback: () => void, delay: number): Timer {
    const token = this.capture()
    const timer = setTimeout(() => {
      this.timers.delete(timer)
      if (this.valid(token)) callback()
    }, delay)
    this.timers.add(timer)
    return timer
  }

  cancel(timer?: Timer): void {
    if (timer === undefined) return
    clearTimeout(timer)
    this.timers.delete(timer)
  }

  /** Runs `end` once: when the returned function is called, or when this showing is over before that. */
  during(end: () => void): () => void {
    const ending = () => {
      if (this.endings.delete(ending)) end()
    }
    this.endings.add(ending)
    return ending
  }

  /** True when the pupil agrees. The question goes with the showing in which it was asked. */
  async ask(question: Omit<ModalOptions, 'signal'>): Promise<boolean> {
    const view = this.capture()
    const taken = new AbortController()
    const answered = this.during(() => taken.abort())
    const { confirm } = await showModal({ ...question, signal: taken.signal })
    answered()
    return confirm && this.valid(view)
  }

  private endShowing(): void {
    this.revision++
    this.timers.forEach(clearTimeout)
    this.timers.clear()
    this.endings.forEach(end => end())
  }
}

/** Lets the session follow the page's life, a step ahead of the model. */
export function withSession<Model extends PageModel>(session: PageSession, model: Model) {
  const { show, hide, dispose } = model
  return Object.assign(model, {
    show(): unknown {
      session.show()
      return show?.call(model)
    },
    hide(): void {
      session.hide()
      hide?.call(model)
    },
    dispose(): void {
      session.dispose()
      dispose?.call(model)
    },
  })
}
