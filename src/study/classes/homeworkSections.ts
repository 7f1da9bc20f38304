import type { ApiClient } from '@/core/api/client'

type Id = number | string

/** What a teacher chose for a homework: paragraphs, or words by their ids, as records, or as a group. */
export async function fetchHomeworkSections(client: Pick<ApiClient, 'request'>, homework_id: Id) {
  const { data } = await client.request('/api/teach/homework/sections', { homework_id })
  return { ...data, sections: Array.isArray(data?.sections) ? data.sections : [] }
}
