import type { ShareMessage } from '@/platform/messaging/types'
import { isTimeout, withinTime } from '@/platform/timeLimit'
import { messageOf } from '../messageOf'
import { buildCard, buildImageMessage, type CardTarget, type PrepareImage } from './card'
import type { PageShare } from './params'

type ShareStatus = 'accepted' | 'cancelled' | 'error'

/** What the device does for a share. */
export interface ShareRuntime {
  /** Fails with a reason for the pupil when the messaging app can't be used. */
  check(): Promise<void>
  open(message: ShareMessage, answer: (status: ShareStatus, text?: string) => void): void
  image: PrepareImage
  loading(on: boolean): void
  feedback(text: string): void
}

interface ShareAttempt {
  /** Whether the page that asked is still in view. */
  valid(): boolean
  finished: Promise<void>
  /** Ends the preparation, without a word. */
  giveUp?(): void
  /** There from the moment the message is handed over. */
  closeHandoff?(): void
  leftApp: boolean
}

const LIMIT = 15_000
/** The messaging app's answer may arrive just behind the pupil. */
const LATE_ANSWER = 500

async function limited<T>(work: Promise<T>, lateText: string): Promise<T> {
  try {
    return await withinTime(LIMIT, work)
  }
  catch (error) {
    throw isTimeout(error) ? new Error(lateText) : error
  }
}

/** Hands cards and images to the messaging app, one at a time for the whole app. */
export class ShareService {
  private running: ShareAttempt | null = null

  constructor(private runtime: ShareRuntime, private target: CardTarget) {}

  /**
   * Shares a page. Never fails: whatever goes wrong is told to the pupil, as long as `valid` holds.
   * False when nothing was sent; an app that never answers gets the benefit of the doubt.
   */
  open(build: () => PageShare, valid: () => boolean): Promise<boolean> {
    return this.admit(valid, async () => buildCard(build(), this.target, this.runtime.image))
  }

  openImage(path: string, valid: () => boolean): Promise<boolean> {
    return this.admit(valid, () => buildImageMessage(path, this.runtime.image))
  }

  /** Coming back from the messaging app ends the hand-off, even when that app never answers. */
  setAppVisible(visible: boolean): void {
    const attempt = this.running
    if (!attempt?.closeHandoff) return
    if (!visible) attempt.leftApp = true
    else if (attempt.leftApp) setTimeout(attempt.closeHandoff, LATE_ANSWER)
  }

  /** Whoever has left a page no longer waits for its card, and can share the next one at once. */
  pageLeft(): void {
    this.running?.giveUp?.()
  }

  private async admit(valid: () => boolean, build: () => Promise<ShareMessage>): Promise<boolean> {
    if (!valid()) return false
    const { running } = this
    if (running) {
      if (!running.closeHandoff || (running.valid() && !running.leftApp)) return false
      running.closeHandoff()
      await running.finished
      if (this.running || !valid()) return false
    }
    const attempt: ShareAttempt = { valid, finished: Promise.resolve(), leftApp: false }
    this.running = attempt
    const sending = this.run(attempt, build)
    attempt.finished = sending.then(() => {})
    return sending
  }

  private async run(attempt: ShareAttempt, build: () => Promise<ShareMessage>): Promise<boolean> {
    const { loading, feedback } = this.runtime
    const givenUp = new Promise<null>((resolve) => { attempt.giveUp = () => resolve(null) })
    try {
      loading(true)
      const message = await limited(Promise.race([this.prepare(attempt, build), givenUp]), '分享准备超时，请重试')
      loading(false)
      return !!message && attempt.valid() && await this.awaitAnswer(attempt, message)
    }
    catch (error) {
      loading(false)
      if (attempt.valid()) feedback(messageOf(error, '分享失败，请重试'))
      return false
    }
    finally {
      this.running = null
    }
  }

  private async prepare(attempt: ShareAttempt, build: () => Promise<ShareMessage>): Promise<ShareMessage | null> {
    await this.runtime.check()
    return this.running === attempt && attempt.valid() ? build() : null
  }

  /** Whoever looks for the right chat may take long: only while our app stays in front, a missing answer is a failure. */
  private awaitAnswer(attempt: ShareAttempt, message: ShareMessage): Promise<boolean> {
    const answer = this.handOver(attempt, message)
    return limited(answer, '微信未响应，请重试').catch((error) => {
      if (attempt.leftApp) return answer
      throw error
    })
  }

  private handOver(attempt: ShareAttempt, message: ShareMessage): Promise<boolean> {
    return new Promise((resolve, reject) => {
      attempt.closeHandoff = () => resolve(true)
      this.runtime.open(message, (status, text) => status === 'error' ? reject(new Error(text)) : resolve(status === 'accepted'))
    })
  }
}
