import { createHash, randomBytes } from 'node:crypto'
import type { IncomingHttpHeaders } from 'node:http'
import type { UserRecord } from '../src/core/session/user.ts'
import type { Whole } from './family.ts'
import { defineCollection, type Store } from './store.ts'

type Known = 'nickname' | 'openid' | 'unionid' | 'avatar' | 'avatar_frame_img' | 'honor_title_img' | 'createtime' | 'datetime' | 'family_userids'

export interface Account extends Whole<Pick<UserRecord, Known>> {
  userid: number
  [field: string]: unknown
}

interface Session {
  userid: number
  since: number
  /** To the day. None as long as it is new. */
  lastUse?: number
}

const DAY = 24 * 60 * 60 * 1000
/** From its last use. */
const SESSION_LIFETIME = 90 * DAY

// The seed accounts. What they did before anybody came stands in the folder of each subject.
export const PUPIL = 100_001
export const BEGINNER = 100_002
export const TWO_DAYS_OLD = 100_003
export const FIVE_DAYS_OLD = 100_004
export const INSIDER = 100_005
const PARTNERS_MEMBER = 100_006
export const TEACHER = 100_007

interface Seed extends Partial<Account> { userid: number, nickname: string, /** Age of the account in days. */ age: number }

const seeds: Seed[] = [
  { userid: PUPIL, nickname: '班级学生', age: 200, is_student: true, familyid: 9001 },
  { userid: BEGINNER, nickname: '无班学生', age: 120 },
  { userid: TWO_DAYS_OLD, nickname: '两天新生', age: 2 },
  { userid: FIVE_DAYS_OLD, nickname: '五天新生', age: 5 },
  { userid: INSIDER, nickname: '内部用户', age: 900 },
  { userid: PARTNERS_MEMBER, nickname: '渠道会员', age: 60, channel_group: 'pmwq', is_vip: true, is_paid: false },
  { userid: TEACHER, nickname: '班级老师', age: 400 },
]

export const seedNames = seeds.map(seed => seed.nickname)

/** As the app sends it with every call. */
export const tokenIn = ({ authorization = '' }: IncomingHttpHeaders): string => /^Bearer (.+)$/.exec(authorization)?.[1] ?? ''

const digest = (token: string) => createHash('sha256').update(token).digest('hex')

/** "2026-12-22 18:00:00", as the records of the service write it. */
export const asDateTime = (time: number) => {
  const local = new Date(time - new Date(time).getTimezoneOffset() * 60_000)
  return local.toISOString().slice(0, 19).replace('T', ' ')
}

/** "2026-12-22", the day of that time here. */
export const dayOf = (time: number): string => asDateTime(time).slice(0, 10)

/** What a pupil wears is kept as a path, because the server may move, and told with its address. */
const WORN = ['avatar_frame_img', 'honor_title_img'] as const

const changes = defineCollection<Partial<Account>>('accounts')
const sessions = defineCollection<Session>('sessions', ['userid'])
const firstSignIns = defineCollection<number>('first-sign-ins')

/** Former versions kept the whole address of what a pupil wears. */
export function takeOverCostumes(world: { store: Store }): void {
  for (const [userid, account] of changes(world).entries()) {
    for (const field of WORN) account[field] &&= account[field].replace(/^https?:\/\/[^/]+/, '')
    changes(world).put(userid, account)
  }
}

/** Who may use the service, and who is signed in. */
export class Accounts {
  private changes
  private sessions
  private firstSignIns

  constructor(store: Store, private origin: () => string) {
    this.changes = changes({ store })
    this.sessions = sessions({ store })
    this.firstSignIns = firstSignIns({ store })
  }

  find(userid: number | string): Account | null {
    const seed = seeds.find(account => account.userid === Number(userid))
    return seed ? this.complete(seed) : null
  }

  findByName(nickname: string): Account | null {
    const seed = seeds.find(account => account.nickname === nickname)
    return seed ? this.complete(seed) : null
  }

  list(): Account[] {
    return seeds.map(seed => this.complete(seed))
  }

  update(userid: number, change: Partial<Account>): Account | null {
    this.changes.put(userid, { ...this.changes.get(userid), ...change })
    return this.find(userid)
  }

  /** The record with the bearer token of a new session. Only the token's digest is kept. */
  openSession(userid: number): Account & Whole<Pick<UserRecord, 'token'>> {
    const account = this.find(userid)
    if (!account) throw new Error(`There is no account ${userid}`)
    const token = randomBytes(24).toString('hex')
    this.firstSignIns.put(userid, this.firstSignIn(userid))
    this.sessions.put(digest(token), { userid, since: Date.now() })
    return { ...account, token }
  }

  /** Now, for somebody who was never here. */
  firstSignIn(userid: number): number {
    return this.firstSignIns.get(userid) ?? Math.min(Date.now(), ...this.sessions.where('userid', userid).map(({ since }) => since))
  }

  ofToken(token: string): Account | null {
    const session = this.sessions.get(digest(token))
    if (!session) return null
    const unused = Date.now() - (session.lastUse ?? session.since)
    if (unused > SESSION_LIFETIME) return null
    if (unused > DAY) this.renew(token, session)
    return this.find(session.userid)
  }

  /** Also of a session that is over by this machine's clock, which may be wrong. */
  whoHad(token: string): Account | null {
    const session = this.sessions.get(digest(token))
    return session ? this.find(session.userid) : null
  }

  private renew(token: string, session: Session): void {
    try {
      this.sessions.put(digest(token), { ...session, lastUse: Date.now() })
    }
    catch {
      // On a full disk everybody can still look at what is there.
    }
  }

  /** Ends one session, or all of a user's. */
  revoke({ token, userid }: { token?: string, userid?: number }): void {
    if (token) this.sessions.delete(digest(token))
    if (userid) for (const [key] of this.sessions.entriesWhere({ userid })) this.sessions.delete(key)
  }

  // The accounts that are named after their age keep it, however long the data folder lives.
  private complete({ age, ...seed }: Seed): Account {
    // To the day: what the app keeps for an account must outlive a restart of the server.
    const createtime = Math.floor(Date.now() / DAY - age) * DAY
    const account = {
      openid: `open-${seed.userid}`,
      unionid: `union-${seed.userid}`,
      avatar: '',
      avatar_frame_img: '',
      honor_title_img: '',
      createtime,
      datetime: asDateTime(createtime),
      family_userids: String(seed.userid),
      ...seed,
      ...this.changes.get(seed.userid),
    }
    for (const field of WORN) account[field] &&= this.origin() + account[field]
    return account
  }
}
