/*
 * Asks the server for the text and pictures of the material activity, with empty values for what
 * is lacking.
 */
import { api } from '@/core/services'
import type { MaterialActivityDetail } from './answers'

export const MaterialActivityApi = {
  async detail(): Promise<MaterialActivityDetail> {
    const { data } = await api.request('/api/product/activity/material', { pid: 1 })
    return { intro: data?.intro ?? '', image_urls: data?.image_urls ?? [] }
  },
}
