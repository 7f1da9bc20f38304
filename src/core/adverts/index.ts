import { shallowReactive } from 'vue'
import { idle } from '@/platform/idle'
import type { ApiClient } from '../api/client'
import { useAppStore } from '../appStore'
import { useDistributionStore } from '../entry/distribution'
import { api, storage } from '../services'
import { expectedUser } from '../session/currentUser'
import { type AdvertAudience, AdvertService } from './service'

function currentAudience(): AdvertAudience {
  const { lastShowOptions, device } = useAppStore()
  const { assocDistributor } = useDistributionStore()
  return {
    user: expectedUser(),
    channel: assocDistributor?.channel,
    distributorId: assocDistributor?.id,
    outm: lastShowOptions?.query?.outm,
    adfn: lastShowOptions?.query?.adfn,
    platform: device?.platform,
  }
}

// A page is drawn before anybody asks for its adverts.
const patientApi: Pick<ApiClient, 'request'> = { request: (...call) => idle().then(() => api.request(...call)) }

export const advertService = new AdvertService(patientApi, currentAudience, storage)

/** Placements whose floating adverts the pupil closed. They stay away on every page until the app ends. */
export const ClosedAdCodes = shallowReactive(new Set<string>())
