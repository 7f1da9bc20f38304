/*
 * The one claim client on the app's api, which the reward popup and the gift card use by default.
 */
import { api } from '@/core/services'
import { PointsClaimApi } from './pointsClaimApi'

export const pointsClaimApi = new PointsClaimApi(api)
