import { isPartnerChannelMember, useDistributionStore } from '../entry'
import { api } from '../services'
import { useMembershipStore, useSessionStore } from '../session/stores'
import { createPointsApi } from './api'
import { PointsService } from './service'

export type { TaskCompletion } from './api'
export { PointsService, type TaskCompletionRequest, type TaskCompletionResult } from './service'
export { usePointsStore } from './store'

export const pointsService = new PointsService({
  api: createPointsApi(api),
  currentUser: () => useMembershipStore().effectiveUser ?? useSessionStore().userInfo,
  isPartnerMember: () => isPartnerChannelMember(useDistributionStore().assocDistributor, useMembershipStore().effectiveUser),
})
