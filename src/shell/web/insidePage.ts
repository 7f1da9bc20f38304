import { DeadEnd } from '@/core/api/errors'
import { api } from '@/core/services'

/** An article of the server. */
interface InsideArticle { content?: string | null }

export async function fetchInsidePage(id: string, client: Pick<typeof api, 'request'> = api): Promise<InsideArticle> {
  if (!id) throw new DeadEnd('缺少内页 id')
  const { data } = await client.request<InsideArticle | null>('/api/product/inside/page/get', { id })
  if (typeof data !== 'object' || !data) throw new Error('内页响应为空')
  return data
}
