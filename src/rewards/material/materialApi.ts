import { api } from '@/core/services'

export interface MaterialActivityDetail {
  /** The text to post. */
  intro: string
  image_urls: string[]
}

export const MaterialActivityApi = {
  async detail(): Promise<MaterialActivityDetail> {
    const { data } = await api.request('/api/product/activity/material', { pid: 1 })
    return { intro: data?.intro ?? '', image_urls: data?.image_urls ?? [] }
  },
}
