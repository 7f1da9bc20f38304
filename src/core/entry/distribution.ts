import { defineStore } from 'pinia'
import { messageOf } from '../messageOf'
import { expectedUser } from '../session/currentUser'
import type { UserRecord } from '../session/user'

/** What a channel switches on or off. A flag is on when it reads as the number 1. */
export interface ChannelConfig {
  /** Shown by the home page in place of the product's own name. */
  product_title?: string
  need_homework_entry?: number | string
  need_qrcode_customer?: number | string
  need_about_entry?: number | string
  need_cooperation_entry?: number | string
  need_mirel_discount_entry?: number | string
}

/** The distributor through whom a pupil came. Most pupils have none. */
export interface DistributorAssociation {
  id?: number | string
  channel?: string
  channel_group?: string
  channel_config?: ChannelConfig | null
  fid?: string
  /** The pupil's own page names the distributor. */
  is_show_id?: number | string | boolean
}

type EntryStatus = 'idle' | 'loading' | 'ready' | 'error'

/** The group of the partners' channels. */
export const PARTNER_GROUP = 'pmwq'

/** Whoever waits for the association goes on at "ready" as well as at "error". */
export const useDistributionStore = defineStore('distribution', {
  state: () => ({
    status: 'idle' as EntryStatus,
    /** The pupil of whom it has turned out before. Each return to the app asks anew. */
    knownFor: '',
    puid: '',
    fid: '',
    assocDistributor: null as DistributorAssociation | null,
    channelSetting: null as ChannelConfig | null,
    error: '',
  }),
  actions: {
    begin(fid: string, puid: string) {
      this.$patch({ status: 'loading', fid, puid, error: '' })
    },
    setResolvedPuid(puid: string) {
      this.puid = puid
    },
    complete(association: DistributorAssociation | null) {
      this.assocDistributor = association
      this.channelSetting = association?.channel_config ?? null
      this.status = 'ready'
      this.knownFor = String(expectedUser()?.userid)
      this.error = ''
    },
    fail(error: unknown) {
      this.status = 'error'
      this.knownFor = String(expectedUser()?.userid)
      this.error = messageOf(error)
    },
    setChannelSetting(setting: ChannelConfig | null) {
      this.channelSetting = setting
    },
  },
})

/** The pupil came by a partner's channel, whoever pays. */
export const isPartnerChannel = (association: DistributorAssociation | null | undefined): boolean => association?.channel_group === PARTNER_GROUP

/** Adverts, the points box and promotions are not shown to members whom a partner pays for. */
export function isPartnerChannelMember(association: DistributorAssociation | null | undefined, user: UserRecord | null | undefined): boolean {
  return isPartnerChannel(association) && !!user?.is_vip && !user.is_paid
}
