import { readdress } from '@/platform/pages'
import { useOwnPage } from '@/platform/usePage'
import { appendQuery, decodeQuery, type QueryValues } from '../router/url'

/** For a page on which something else is chosen than it was opened with: the returned function writes that into its address, or a reload would bring back what was there first. */
export function useOwnAddress(): (query: QueryValues) => void {
  const page = useOwnPage()
  return query => readdress(page, appendQuery('/' + page.route, { ...decodeQuery(page.query), ...query }))
}
