import type { ApiClient } from '@/core/api/client'
import { decodeResponsePayload } from '@/core/api/payload'

interface TokenAnswer { token?: unknown, data?: { token?: unknown } }

/** Fetches the token that opens one connection to the speech service. */
export async function requestSpeechToken(api: Pick<ApiClient, 'request'>): Promise<string> {
  const { data } = await api.request('/api/product/zy/tk/create', {}, { timeout: 5000 })
  const payload = decodeResponsePayload<TokenAnswer | null>(data)
  const token = payload?.data?.token ?? payload?.token
  if (typeof token !== 'string' || !token.trim()) throw new Error('the speech service gave no token')
  return token
}
