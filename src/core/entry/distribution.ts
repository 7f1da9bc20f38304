import { defineStore } from 'pinia'
import { messageOf } from '../messageOf'
import { expectedUser } from '../session/currentUser'
import { pupilStore } from '../session/pupilStore'
import type { UserRecord } from '../session/user'
import type { ChannelConfig, DistributorAssociation } from './answers'

type EntryStatus = 'idle' | 'loading' | 'ready' | 'error'

/** The group of the partners' channels. */
export const PARTNER_GROUP = 'pmwq'

/** Under this key stands what was found out last, for as long as the server can't be asked. */
const LAST_KNOWN = 'distributor'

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
    take(association: DistributorAssociation | null) {
      this.assocDistributor = association
      this.channelSetting = association?.channel_config ?? null
    },
    complete(association: DistributorAssociation | null) {
      this.take(association)
      pupilStore.setRaw(LAST_KNOWN, association)
      this.status = 'ready'
      this.knownFor = String(expectedUser()?.userid)
      this.error = ''
    },
    fail(error: unknown) {
      if (!this.assocDistributor) this.take(pupilStore.getRaw(LAST_KNOWN))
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
