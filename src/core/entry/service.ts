/*
 * Finds the distributor behind an entry link and leaves the outcome in the distribution store.
 * processEntry looks up the inviter by fid, reports the invitation without waiting for it, and
 * then asks the server for the association. Since the account may change during a request, valid()
 * is asked again after each awaited answer, before the store is touched.
 */
import type { ApiClient } from '../api/client'
import { leaveCall } from '../api/leaveCall'
import type { UserRecord } from '../session/user'
import { useDistributionStore } from './distribution'
import type { DistributorAssociation } from './answers'

export type EntryQuery = Record<string, unknown>

export const trimToString = (value: unknown): string => value === null || value === undefined ? '' : String(value).trim()

export function createEntryCalls(api: Pick<ApiClient, 'request'>, leave = leaveCall) {
  return {
    async getInviterUnionid(fid: string): Promise<string> {
      const { data } = await api.request('/api/product/distributor/unionid/get', { fid })
      return data?.unionid ?? ''
    },
    async reportInvite(user: UserRecord | null, inviter: string, query: EntryQuery): Promise<void> {
      await leave('/api/product/invite/report', {
        inviter_unionid: inviter,
        be_invited_unionid: user?.unionid,
        be_invited_openid: user?.openid,
        invite_activity: query.invite_activity || undefined,
        pv_uid: query.pv_uid || undefined,
      })
    },
    async associate(user: UserRecord | null, puid: string, fid: string): Promise<DistributorAssociation | null> {
      const { data } = await api.request('/api/product/user/assoc/distributor', {
        puid: puid || undefined,
        unionid: user?.unionid,
        openid: user?.openid,
        fid: fid || undefined,
      })
      return data ?? null
    },
  }
}

/** Finds out who brought the pupil here, and tells the server. */
export class DistributionService {
  private pending: { key: string, request: Promise<DistributorAssociation | null> } | null = null

  constructor(private calls: ReturnType<typeof createEntryCalls>) {}

  /** `valid` tells whether the same user is still signed in. */
  async processEntry(query: EntryQuery, user: UserRecord | null, valid: () => boolean): Promise<DistributorAssociation | null> {
    const store = useDistributionStore()
    const fid = trimToString(query.fid)
    let puid = trimToString(query.puid)
    store.begin(fid, puid)

    // A failed lookup counts as no inviter, so the puid from the link stays in force. With puid
    // '7' and fid 'A', a found unionid 'U' replaces '7'; after a failure '7' goes on together with
    // 'A'.
    const inviter = fid && await this.calls.getInviterUnionid(fid).catch(() => '')
    if (!valid()) return null
    if (inviter) {
      puid = inviter
      store.setResolvedPuid(inviter)
    }
    if (puid) void this.reportInvitation(puid, user, query)

    // A signed-in pupil is asked about even when the link names nobody; user 5 then gets the key
    // '5||'. Only a guest without puid and fid ends here, with no request.
    if (!user?.userid && !puid && !fid) {
      store.complete(null)
      return null
    }
    try {
      const association = await this.associateOnce([user?.userid, puid, fid].join('|'), user, puid, fid)
      if (!valid()) return null
      store.complete(association)
      return association
    }
    catch (error) {
      if (valid()) store.fail(error)
      return null
    }
  }

  /** An invitation that can't be reported must not disturb the pupil. */
  async reportInvitation(inviter: string, user: UserRecord | null, query: EntryQuery = {}): Promise<void> {
    if (inviter) await this.calls.reportInvite(user, inviter, query).catch(() => {})
  }

  associateOnce(key: string, user: UserRecord | null, puid: string, fid: string): Promise<DistributorAssociation | null> {
    // Calls with the same user, puid and fid share one running request. Just the latest is
    // remembered, so a different key takes its place.
    if (this.pending?.key === key) return this.pending.request
    const request = this.calls.associate(user, puid, fid).finally(() => {
      // An older request that ends late must not clear the entry of a newer one, hence the
      // comparison.
      if (this.pending?.request === request) this.pending = null
    })
    this.pending = { key, request }
    return request
  }
}
