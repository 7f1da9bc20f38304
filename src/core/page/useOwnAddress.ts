import { watch } from 'vue'
import { readdress } from '@/platform/pages'
import { useOwnPage } from '@/platform/usePage'
import { appendQuery, decodeQuery, type QueryValues } from '../router/url'

/** For a page on which something else is chosen than it was opened with: the returned function writes that into its address, or a reload would bring back what was there first. */
export function useOwnAddress(): (query: QueryValues) => void {
  const page = useOwnPage()
  return query => readdress(page, appendQuery('/' + page.route, { ...decodeQuery(page.query), ...query }))
}

/**
 * The same for a textbook. The one with which the page begins isn't written down: the pupil may have moved up by the next time.
 * `rest` corrects what else the address says of a book.
 */
export function useChosenBook(bookId: () => unknown, rest: () => QueryValues = () => ({})): void {
  const readdress = useOwnAddress()
  watch(bookId, (book_id, before) => {
    if (before && book_id) readdress({ book_id: Number(book_id), ...rest() })
  })
}
