import type { AnswerOf, ApiClient, CallPath } from '@/core/api/client'
import { isUnanswered, payOnce } from '@/core/api/payOnce'
import { createSharedLoads } from '@/core/api/sharedLoads'
import { api } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { fetchShareDetail } from '@/core/share/details'
import type { RecordKind } from './records'
import type { InviteHome, InvitePage, InvitePrizeRow, InviteRow, LotteryDraw } from './answers'

type Userid = UserRecord['userid']
type Id = number | string

const ACTIVITY = 6
const PER_PAGE = 20
/** A second tap that comes so soon after a success means the first one. */
const SHARED_FOR = 1000

const drawOf = (userid?: Userid) => `${userid}:draw`

const lists = {
  invite: '/api/product/user/invitations/list',
  reward: '/api/product/invite/activity/point/reward/list',
  prize: '/api/product/invite/activity/prize/list',
} as const satisfies Record<RecordKind, CallPath>

export class InviteApi {
  private once = createSharedLoads(SHARED_FOR)

  constructor(private client: Pick<ApiClient, 'request'>) {}

  home = (): Promise<InviteHome | null> => this.query('/api/product/invite/activity/home')
  share = () => fetchShareDetail(1)

  list = (kind: RecordKind, page: number): Promise<InvitePage<InviteRow> | null> => this.query(lists[kind], { page, per_page: PER_PAGE })

  /** The memberships and other rights that were won, all at once. */
  prizes = (): Promise<InvitePage<InvitePrizeRow> | null> => this.query(lists.prize, { prize_type: 2 })

  stages = (threshold: number, userid: Userid) =>
    this.once(`${userid}:stage:${threshold}`, () => this.query('/api/product/invite/activity/stage/claim', { threshold }))

  /** After a lost answer the next draw is the same one again, whenever that is: it was won already. */
  draw = (userid: Userid): Promise<LotteryDraw> =>
    this.once(drawOf(userid), () => payOnce(drawOf(userid), repeat_key => this.query('/api/product/invite/activity/draw', { repeat_key }), Infinity))

  /** Something was won, perhaps, and the pupil hasn't heard what. */
  isDrawUnanswered = (userid?: Userid): boolean => isUnanswered(drawOf(userid), Infinity)

  claimPrize = (id: Id, userid: Userid) =>
    this.once(`${userid}:prize:${id}`, () => this.query('/api/product/invite/activity/prize/claim', { prize_id: id }))

  private async query<Path extends CallPath>(path: Path, body: object = {}): Promise<AnswerOf<Path>> {
    return (await this.client.request(path, { ...body, invite_activity: ACTIVITY })).data
  }
}

export const inviteApi = new InviteApi(api)
