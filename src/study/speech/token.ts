/*
 * Requests a token and returns it only as non-blank text, taken from under `data` or else from the
 * top level; anything else throws.
 */
import type { ApiClient } from '@/core/api/client'
import { decodeResponsePayload } from '@/core/api/payload'

interface TokenAnswer { token?: unknown, data?: { token?: unknown } }

const TOKEN_LIMIT = 5000

/** Fetches the token that opens one connection to the speech service. */
export async function requestSpeechToken(api: Pick<ApiClient, 'request'>, patience = 1): Promise<string> {
  // `patience` stretches the time limit: 2 gives 5000 * 2 = 10000.
  const { data } = await api.request('/api/product/zy/tk/create', {}, { timeout: TOKEN_LIMIT * patience })
  const payload: TokenAnswer | null = decodeResponsePayload(data)
  const token = payload?.data?.token ?? payload?.token
  if (typeof token !== 'string' || !token.trim()) throw new Error('the speech service gave no token')
  return token
}
