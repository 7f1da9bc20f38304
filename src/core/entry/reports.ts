import type { LaunchOptions } from '../appStore'
import { siblingAttribution } from '../config/settings'
import type { AnalyticsTracker } from '../consent/analytics'
import type { UserRecord } from '../session/user'
import type { StorageService } from '../storage/service'
import type { DistributorAssociation } from './answers'
import { type EntryQuery, trimToString } from './service'

type Tracker = Pick<AnalyticsTracker, 'report'>

const HOUR = 3_600_000
const DEFAULT_HOURS = 720
const NEW_ACCOUNT = 900_000
const SCANNED_CODE = 1047
const UNKNOWN = '000000'

function lifetimeOf(hours: unknown): number {
  const lifetime = Number(hours) * HOUR
  return lifetime > 0 && Number.isFinite(lifetime) ? lifetime : DEFAULT_HOURS * HOUR
}

/** An inviter, a distributor or a campaign. */
const isFromSomebody = ({ puid, fid, outm }: EntryQuery): boolean => [puid, fid, outm].some(trimToString)
/** Somebody gets something for whom it brings. */
const isInvitation = ({ puid, fid, invite_activity }: EntryQuery): boolean => !!trimToString(fid) || [puid, invite_activity].every(trimToString)

const GUEST_LINK = 'guest_link'
const WEEK = 7 * 24 * HOUR

/** Remembers through whom and by which campaign a pupil came. */
export class EntrySourceCapture {
  constructor(private analytics: Tracker, private storage: StorageService) {}

  /** A guest may look around for days before somebody signs in. The newest link counts, but one that invites nobody doesn't take an invitation's place. */
  keep(query: EntryQuery): void {
    if (isFromSomebody(query)) this.storage.setMark(GUEST_LINK, this.recall(query), WEEK)
  }

  /** What the pupil came by: this link, if it is from somebody, else the one that brought the guest who has now signed in. */
  recall(query: EntryQuery): EntryQuery {
    const kept = this.storage.getCache<EntryQuery>(GUEST_LINK)
    if (!kept || !isFromSomebody(query)) return kept ?? query
    // Never of both together: with an invitation, a distributor would get the friend's reward.
    if (!isInvitation(kept) || isInvitation(query)) return query
    const { outm, et } = query
    return trimToString(outm) ? { ...kept, outm, et } : kept
  }

  /** The server has heard of it. */
  forget(): void {
    this.storage.remove(GUEST_LINK)
  }

  capture({ query = {} }: LaunchOptions, user: UserRecord): void {
    const outm = trimToString(query.outm)
    if (!outm) return
    this.storage.setMark('outm-data', outm, lifetimeOf(query.et))
    this.analytics.report('user_outm', { outm, userid: String(user.userid) }, { reportSourcePage: false })
  }
}

/** Tells once that an account was just created, and through whom. */
export class NewUserReporter {
  constructor(private analytics: Tracker, private storage: StorageService, private topRoute: () => string | undefined, private now: () => number = Date.now) {}

  report(user: UserRecord, association: DistributorAssociation | null, options: LaunchOptions): boolean {
    if (!this.isNew(user)) return false
    const { appId, event, params } = siblingAttribution
    const fromSibling = !!appId && options.referrerInfo?.appId === appId
    if (fromSibling || options.scene === SCANNED_CODE) this.analytics.report(event, params, { reportSourcePage: false })

    if (this.storage.getCache('newUserIsReport')) return false
    const accepted = this.analytics.report('ch_new_user', {
      user_ID: String(user.userid),
      open_ID: user.openid,
      union_ID: user.unionid || UNKNOWN,
      distributor_name: association?.channel || UNKNOWN,
      distributor_ID: association?.fid || UNKNOWN,
      landing_page: this.topRoute() || options.path || UNKNOWN,
    }, { reportSourcePage: false })
    if (accepted) this.storage.setMark('newUserIsReport', true, NEW_ACCOUNT)
    return accepted
  }

  private isNew({ datetime }: UserRecord): boolean {
    if (typeof datetime !== 'string') return false
    // With slashes every browser reads the text as local time.
    const created = new Date(datetime.replaceAll('-', '/')).getTime()
    return this.now() - created <= NEW_ACCOUNT
  }
}
