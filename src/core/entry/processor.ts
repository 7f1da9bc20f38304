import type { LaunchOptions } from '../appStore'
import { decodeQuery } from '../router/url'
import { useMembershipStore, useSessionStore } from '../session/stores'
import { useDistributionStore } from './distribution'
import type { EntrySourceCapture, NewUserReporter } from './reports'
import type { DistributionService } from './service'

interface ProcessorParts {
  distribution: Pick<DistributionService, 'processEntry'>
  source: Pick<EntrySourceCapture, 'capture' | 'keep' | 'recall' | 'forget'>
  newUser: Pick<NewUserReporter, 'report'>
}

/** Acts on the links through which a pupil comes into the app, one showing after the other. A guest's link waits until somebody has signed in. */
export class EntryProcessor {
  private chain: Promise<unknown> = Promise.resolve()
  private lastOptions: LaunchOptions | null = null
  private deferredAnalyticsPending = false
  private accountEpoch = 0

  constructor(private parts: ProcessorParts) {}

  onShow(options: LaunchOptions): Promise<unknown> {
    const epoch = this.accountEpoch
    const step = () => epoch === this.accountEpoch ? this.processShow({ ...options, query: decodeQuery(options.query) }) : undefined
    this.chain = this.chain.then(step, step)
    return this.chain
  }

  /** Forgets everything that belongs to the account; what still runs for it has no effect any more. */
  resetAccount(): void {
    this.accountEpoch++
    this.chain = Promise.resolve()
    this.lastOptions = null
    this.deferredAnalyticsPending = false
  }

  /** Measuring has just been allowed: reports what could not be reported before, now or with the next showing. */
  reportDeferredAnalytics(): void {
    this.deferredAnalyticsPending = true
    const user = useSessionStore().userInfo
    const { status, assocDistributor } = useDistributionStore()
    if (!user || !this.lastOptions || status === 'idle' || status === 'loading') return
    this.parts.newUser.report(user, assocDistributor, this.lastOptions)
    this.deferredAnalyticsPending = false
  }

  private async processShow(options: LaunchOptions): Promise<void> {
    const { source } = this.parts
    const user = useSessionStore().userInfo
    if (!user) return source.keep(options.query ?? {})
    const epoch = this.accountEpoch
    const valid = () => epoch === this.accountEpoch && useSessionStore().userInfo?.userid === user.userid
    const first = !this.lastOptions
    this.lastOptions ??= options

    useMembershipStore().syncUser(user)
    const query = source.recall(options.query ?? {})
    if (first) source.capture({ ...options, query: query as LaunchOptions['query'] }, user)
    const association = await this.parts.distribution.processEntry(query, user, valid)
    if (!valid()) return
    if (useDistributionStore().status === 'ready') source.forget()
    if (!first && !this.deferredAnalyticsPending) return
    this.parts.newUser.report(user, association, this.lastOptions ?? options)
    this.deferredAnalyticsPending = false
  }
}
