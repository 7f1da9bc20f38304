/*
 * Builds the one shared `PointsService` from the real API client, session and distribution store.
 */
import { isPartnerChannelMember, useDistributionStore } from '../entry/distribution'
import { api } from '../services'
import { currentUser, expectedUser } from '../session/currentUser'
import { createPointsApi } from './api'
import { PointsService } from './service'

export const pointsService = new PointsService({
  api: createPointsApi(api),
  currentUser: expectedUser,
  // Looked up at each question, so a change of distributor or user counts at once.
  isPartner: () => isPartnerChannelMember(useDistributionStore().assocDistributor, currentUser()),
})
