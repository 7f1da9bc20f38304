import { api } from '../services'

/** What a shared card says and shows, as the service would like it today. Pages have words of their own to fall back on. */
export interface ShareDetail { content?: string, image_url?: string }

const HOUR = 3_600_000

export async function fetchShareDetail(type: number): Promise<ShareDetail> {
  const cache = { durationMs: (3 + 3 * Math.random()) * HOUR, keyFields: ['type'] }
  const { data } = await api.request('/api/product/share/detail', { type }, { cache })
  return data ?? {}
}
