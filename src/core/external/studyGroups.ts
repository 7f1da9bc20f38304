import { groupLinkBase } from '../config/settings'
import { api } from '../services'
import { commonGroup, provinceGroups } from './provinceGroups'

const ADDRESS = '/api/product/user/ip/info'
const HALF_AN_HOUR = 1_800_000

/** Finds the study group of the pupil's region. */
export const CustomerGroupResolver = {
  /** Never fails: without a known region it is the group for everybody. */
  async query(client: Pick<typeof api, 'request'> = api): Promise<string> {
    const cache = { durationMs: HALF_AN_HOUR * (1 + Math.random()) }
    const answer = await client.request(ADDRESS, {}, { cache }).catch(() => null)
    const province = answer?.data?.province ?? ''
    return groupLinkBase + (provinceGroups.find(([name]) => province.includes(name))?.[1] ?? commonGroup)
  },
}

/** The code in a link to one of our groups; an empty text for every other link. */
export function validateGroupLink(link: string): string {
  const codes = [commonGroup, ...provinceGroups.map(([, code]) => code)]
  return codes.find(code => link === groupLinkBase + code) ?? ''
}
