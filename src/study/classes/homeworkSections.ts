import type { ApiClient } from '@/core/api/client'
import { uniquePositiveIds } from '../lessons/ids'

type Id = number | string

/** What a teacher chose for a homework: paragraphs, or words by their ids, as records, or as a group. */
export async function fetchHomeworkSections(client: Pick<ApiClient, 'request'>, homework_id: Id) {
  const { data } = await client.request('/api/teach/homework/sections', { homework_id })
  const sections = data?.sections
  // Some servers write the numbers of paragraphs as a text, such as "2,4".
  return { ...data, sections: Array.isArray(sections) ? sections : uniquePositiveIds(sections) }
}
