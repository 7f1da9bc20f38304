import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { leaveCall } from '@/core/api/leaveCall'
import { createSharedLoads } from '@/core/api/sharedLoads'
import { fetchJson } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'
import { type BookSummary, bookSummaryKey, buildBookSummary, chaptersKey, isBookChapters, loadBookChapters } from '@/core/learning/chapters'
import { today } from '@/core/page/calendar'
import { api, storage } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { fetchShareDetail } from '@/core/share/details'
import { remember } from '@/core/storage/remember'
import type { StorageService } from '@/core/storage/service'
import { tryToKeep } from '@/core/storage/tryToKeep'
import { latestHomeworkKey } from '@/study/classes/latestHomework'
import { OWN_CHANNEL } from './homeAudience'
import type { HomeEntryQuery, LatestHomework, MorningStatistic, OfferedTool, PoemChallenge, ReferenceBookCard } from './types'

type Id = number | string

/** What a pupil has recited, of all poems and in each collection. */
export type PoetrySummary = Partial<AnswerOf<'/api/product/yw/poem/summary'>>

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const WEEK = 7 * 24 * HOUR
const MONTH = 30 * 24 * HOUR
const INVITATION = 'invitation'
const REFERENCE_BOOK = `${urlBases.static}/qz-config/vxbl/reference-book/1.json`

const lastHomework = (userId: Id) => `student-last-homework:${userId}`

/** Everything the home page asks the server for. Who asks decides whether the answer is still wanted. */
export class HomeDataService {
  /** Who asks for something that is on its way already gets the same answer. */
  readonly single = createSharedLoads()

  constructor(
    private client: Pick<ApiClient, 'request'> = api,
    private fetchFile: (address: string) => Promise<unknown> = fetchJson,
    private store: StorageService = storage,
    private leave = leaveCall,
  ) {}

  /** The textbook's summary, mostly from the device. It lives no longer than the chapters that it comes from. */
  async book(bookId: Id): Promise<BookSummary> {
    const known = this.store.getCache(bookSummaryKey(bookId))
    if (typeof known === 'object' && known && !('chapter' in known)) return known
    const chapters = this.store.getCacheEntry(chaptersKey(bookId))
    if (!isBookChapters(chapters?.value)) return buildBookSummary(await loadBookChapters(this.client, this.store, bookId))
    const value = buildBookSummary(chapters.value)
    this.store.setRaw(bookSummaryKey(bookId), { value, expireTime: chapters.expireTime })
    return value
  }

  morning({ userid }: UserRecord, gradeId?: Id): Promise<MorningStatistic | null> {
    return this.single(`morning:${userid}:${gradeId}`, () => this.ask('/api/product/yw/morn/read/statistic', { userid, grade_id: gradeId }))
  }

  challenge(gradeId?: Id): Promise<PoemChallenge | null> {
    return this.single(`challenge:${gradeId}`, () => this.ask('/api/product/yw/poem/challenge', { grade_id: gradeId, date: today() }))
  }

  poetry(bookId: Id, userId: Id): Promise<PoetrySummary | null> {
    return this.single(`poetry:${userId}:${bookId}`, () => this.ask('/api/product/yw/poem/summary', { book_id: bookId }))
  }

  async homework(userId: Id): Promise<LatestHomework | null> {
    const answer = await remember(this.store, latestHomeworkKey(userId), 10 * MINUTE, () => this.ask('/api/teach/latest/homework', { userid: userId }))
    tryToKeep(this.store, lastHomework(userId), answer, MONTH)
    return answer
  }

  /** For as long as the server can't be asked: without a network, too, a child finds the way to its class. What was new there may be done by now. */
  knownHomework(userId: Id): LatestHomework | null {
    const known = this.store.getCache<LatestHomework>(lastHomework(userId))
    return known && { ...known, homework: known.homework && { class_id: known.homework.class_id } }
  }

  share = () => fetchShareDetail(1)

  /** The learning apps that a channel offers. */
  toolkit(channel: string): Promise<OfferedTool[]> {
    const name = channel || OWN_CHANNEL
    return this.single(`toolkit:${name}`, async () => {
      const answer = await this.ask('/api/product/olvo/query/v2', { channel: name })
      return answer?.list ?? []
    })
  }

  reference(): Promise<ReferenceBookCard> {
    return remember(this.store, 'home:reference_book_1', HOUR, async () => {
      const { book_cover, book_title, book_desc } = await this.fetchFile(REFERENCE_BOOK) as ReferenceBookCard
      // The page of a captive portal must not be kept as the book.
      if (!book_title) throw new Error('导读书数据格式错误')
      return { book_cover, book_title, book_desc }
    })
  }

  /** Tells who invited the pupil: a guest's invitation once somebody has signed in. Nobody is disturbed if it is refused. */
  async handleEntry({ pv_uid, invite_user }: HomeEntryQuery, user: UserRecord | null): Promise<void> {
    const invitation = invite_user ? { pv_uid, invite_user } : this.store.getCache<HomeEntryQuery>(INVITATION)
    if (!invitation) return
    this.store.setMark(INVITATION, invitation, WEEK)
    if (!user) return
    const told = { pv_uid: invitation.pv_uid, invite_user_id: invitation.invite_user, invited_user_id: user.userid, invited_user_created_at: user.datetime }
    await this.leave('/api/product/user/invitations/store', told).catch(() => {})
    this.store.remove(INVITATION)
  }

  private async ask<Path extends CallPath>(path: Path, params: Record<string, unknown>): Promise<AnswerOf<Path> | null> {
    return (await this.client.request(path, params)).data ?? null
  }
}
