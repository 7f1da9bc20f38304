import type { ApiClient } from '@/core/api/client'
import { uniquePositiveIds } from '../lessons/ids'

type Id = number | string

/**
 * What a teacher chose for a homework: paragraphs, or words by their ids, as records, or as a group.
 * `memberid` is the child for whom it will be handed in, also if that is empty: then the server refuses at once what it wouldn't take in the end.
 * Undefined where nothing is handed in.
 */
export async function fetchHomeworkSections(client: Pick<ApiClient, 'request'>, homework_id: Id, memberid: string | undefined) {
  const { data } = await client.request('/api/teach/homework/sections', { homework_id, memberid })
  const sections = data?.sections
  // Some servers write the numbers of paragraphs as a text, such as "2,4".
  return { ...data, sections: Array.isArray(sections) ? sections : uniquePositiveIds(sections) }
}
