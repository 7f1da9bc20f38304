/*
 * Fetches a textbook's access data, chapters and pages, from our server or from its publisher. The
 * access answer comes first: its third_party decides in page() who is asked, and its host, token
 * and rid feed the publisher's requests. Both ways end in content or a thrown error, except that a
 * missing chapter list counts as empty.
 */
import type { ApiClient } from '@/core/api/client'
import { ebookAppId } from '@/core/config/settings'
import { api } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { httpRequest } from '@/platform/http'
import type { EbookAccess, EbookChapter, EbookPageAnswer } from './answers'

type Id = number | string

/** Whose pages a textbook has: our own ones, or a publisher's, who has licensed them or not yet for every device. */
export const SOURCE = { own: 1, licensed: 2, notOnAndroid: 3 }

const PROVIDER_TIMEOUT = 10_000

/** Asks the publisher, who knows the pupil by the book's token. */
export async function fetchProviderContent<Data>({ host, token }: EbookAccess, path: string, query: Record<string, Id | undefined>): Promise<Data> {
  // Checked before anything is sent, as the host comes from the access answer and may be missing.
  if (!host || !/^https?:\/\//i.test(host)) throw new Error('内容服务地址无效')
  // An undefined value is sent as an empty one, not as the word "undefined".
  const asked = new URLSearchParams(Object.entries(query).map(([name, value]) => [name, String(value ?? '')]))
  const { statusCode, data: body } = await httpRequest({ url: `${host.replace(/\/$/, '')}${path}?${asked}`, header: { token: token ?? '' }, timeout: PROVIDER_TIMEOUT })
  const { code, msg, data } = (body ?? {}) as { code?: number, msg?: string, data?: Data | null }
  // Content such as '' or 0 passes here, since null and undefined alone count as missing; found()
  // below is stricter and refuses every falsy value.
  if (statusCode !== 200 || code !== 0 || data === undefined || data === null) throw new Error(msg || '内容加载失败')
  return data
}

/** An answer without content is none. */
function found<Content>(data: Content | null | undefined): Content {
  if (!data) throw new Error('内容加载失败')
  return data
}

/**
 * An empty outUserId falls back too: pupil 7 becomes yw7.
 */
const providerUser = ({ outUserId }: EbookAccess, userid: Id) => outUserId || `yw${userid}`

/** The textbook's two sources: our server and its publisher. */
export class EbookService {
  /**
   * Both ways out can be replaced, so a test needs no network.
   */
  constructor(private client: Pick<ApiClient, 'request'> = api, private provider = fetchProviderContent) {}

  async access(bookId: Id, user: Pick<UserRecord, 'userid' | 'family_userids'>): Promise<EbookAccess> {
    const { data } = await this.client.request('/api/product/ebook/query', { book_id: bookId, userid: user.userid, family_userids: user.family_userids || '' })
    const access = found(data)
    // page() compares strictly with SOURCE.own, so a '1' sent as text has to become 1.
    return { ...access, third_party: Number(access.third_party) }
  }

  async catalogs(resId: Id | undefined): Promise<EbookChapter[]> {
    const { data } = await this.client.request('/api/product/ebook/catalogs', { id: resId })
    return data?.list ?? []
  }

  async page(access: EbookAccess, pageNo: number, userid: Id): Promise<EbookPageAnswer> {
    // Licensed or not for every device, 2 and 3 are both asked of the publisher.
    if (access.third_party !== SOURCE.own) {
      return this.provider(access, '/api/reader/getPageInfo', { resId: access.rid, bizType: 'wxReader', pageNo, userId: providerUser(access, userid) })
    }
    const { data } = await this.client.request('/api/product/ebook/page/query', { rid: access.rid, page: pageNo })
    return found(data)
  }

  /** The text that proves the book's licence. */
  auth(access: EbookAccess, userid: Id): Promise<unknown> {
    // Goes to the publisher whatever third_party says, so callers decide beforehand whether the
    // book needs it.
    return this.provider(access, '/api/reader/book-auth', { userId: providerUser(access, userid), appIsbn: ebookAppId, bookId: access.rid })
  }
}

export const ebookService = new EbookService()
