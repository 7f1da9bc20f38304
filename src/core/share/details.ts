import { api } from '../services'
import type { ShareDetail } from './answers'

const HOUR = 3_600_000

export async function fetchShareDetail(type: number): Promise<ShareDetail> {
  const cache = { durationMs: (3 + 3 * Math.random()) * HOUR, keyFields: ['type'] }
  const { data } = await api.request('/api/product/share/detail', { type }, { cache })
  return data ?? {}
}
