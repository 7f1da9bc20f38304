import { isPartnerChannelMember, useDistributionStore } from '../entry/distribution'
import { api } from '../services'
import { useMembershipStore, useSessionStore } from '../session/stores'
import { createPointsApi } from './api'
import { PointsService } from './service'

export const pointsService = new PointsService({
  api: createPointsApi(api),
  currentUser: () => useMembershipStore().effectiveUser ?? useSessionStore().userInfo,
  isPartnerMember: () => isPartnerChannelMember(useDistributionStore().assocDistributor, useMembershipStore().effectiveUser),
})
