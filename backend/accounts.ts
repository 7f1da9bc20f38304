import { createHash, randomBytes } from 'node:crypto'
import type { IncomingHttpHeaders } from 'node:http'
import type { UserRecord } from '../src/core/session/user.ts'
import { LONGEST_NEW_NAME } from '../src/homework/joining/rules.ts'
import { Refusal, type Whole } from './family.ts'
import { looksOf, nameFrom } from './names.ts'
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

/** What is known of every account from the start. */
type Entry = Pick<Account, 'userid' | 'nickname' | 'createtime'>
const isEntry = (account: Partial<Account>): account is Entry => !!account.nickname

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

const seedWith = (userid: number) => seeds.find(seed => seed.userid === userid)
export const isSeed = ({ userid }: Pick<Account, 'userid'>): boolean => !!seedWith(userid)

/** Lower ones belong to the made-up classmates. */
const FIRST_NEW_ID = 1_000_000

/** As the app sends it with every call. */
export const tokenIn = ({ authorization = '' }: IncomingHttpHeaders): string => /^Bearer (.+)$/.exec(authorization)?.[1] ?? ''

const digest = (token: string) => createHash('sha256').update(token).digest('hex')

// A day is the pupils' day, wherever the server stands.
process.env.TZ = 'Asia/Shanghai'

/** "2026-12-22 18:00:00", as the records of the service write it. */
export const asDateTime = (time: number) => {
  const local = new Date(time - new Date(time).getTimezoneOffset() * 60_000)
  return local.toISOString().slice(0, 19).replace('T', ' ')
}

/** "2026-12-22", the day of that time here. */
export const dayOf = (time: number): string => asDateTime(time).slice(0, 10)

/** What a pupil wears is kept as a path, because the server may move, and told with its address. */
const WORN = ['avatar_frame_img', 'honor_title_img'] as const

/** All that is kept of a newcomer, and what has changed of a seed. A damaged one would keep everybody else from signing in. */
const kept = defineCollection<Partial<Account>>('accounts', [], { mayMissRows: true })
const sessions = defineCollection<Session>('sessions', ['userid'])
const firstSignIns = defineCollection<number>('first-sign-ins')

/** Former versions kept the whole address of what a pupil wears. */
export function takeOverCostumes(world: { store: Store }): void {
  for (const [userid, account] of kept(world).entries()) {
    for (const field of WORN) account[field] &&= account[field].replace(/^https?:\/\/[^/]+/, '')
    kept(world).put(userid, account)
  }
}

/** Who may use the service, and who is signed in. */
export class Accounts {
  private kept
  private sessions
  private firstSignIns

  constructor(private store: Store, private origin: () => string) {
    this.kept = kept({ store })
    this.sessions = sessions({ store })
    this.firstSignIns = firstSignIns({ store })
  }

  find(userid: number | string): Account | null {
    const seed = seedWith(Number(userid))
    if (seed) return this.completeSeed(seed)
    const newcomer = this.kept.get(Number(userid))
    return newcomer && isEntry(newcomer) ? this.complete(newcomer) : null
  }

  findByUnionid(unionid: unknown): Account | null {
    const found = this.find(String(unionid).replace('union-', ''))
    return found?.unionid === unionid ? found : null
  }

  /** Looks through all accounts. */
  findByName(nickname: string): Account | null {
    const looks = looksOf(nickname)
    return this.list().find(account => looksOf(account.nickname) === looks) ?? null
  }

  /** The latest newcomers first, the seeds last. */
  list(): Account[] {
    const newcomers = this.kept.list().filter(isEntry).reverse()
    return [...newcomers.map(account => this.complete(account)), ...seeds.map(seed => this.completeSeed(seed))]
  }

  /** An account for somebody new. Who writes the own name again each evening would otherwise begin from nothing, or as a namesake. */
  add(name: unknown): Account {
    const nickname = nameFrom(name, LONGEST_NEW_NAME)
    return this.store.together(() => {
      const namesake = this.findByName(nickname)
      if (namesake) throw new Refusal(409, `名单里已经有“${namesake.nickname}”了。是你就选它，不是就换一个昵称。`)
      const userid = this.kept.nextId(FIRST_NEW_ID)
      const newcomer = { userid, nickname, createtime: Date.now() }
      this.kept.put(userid, newcomer)
      return this.complete(newcomer)
    })
  }

  update(userid: number, change: Partial<Account>): Account | null {
    this.kept.put(userid, { ...this.kept.get(userid), ...change })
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
  private completeSeed({ age, ...seed }: Seed): Account {
    // To the day: what the app keeps for an account must outlive a restart of the server.
    const createtime = Math.floor(Date.now() / DAY - age) * DAY
    return this.complete({ ...seed, createtime, ...this.kept.get(seed.userid) })
  }

  private complete(known: Entry & Partial<Account>): Account {
    const { userid, createtime } = known
    const account = {
      openid: `open-${userid}`,
      unionid: `union-${userid}`,
      avatar: '',
      avatar_frame_img: '',
      honor_title_img: '',
      datetime: asDateTime(createtime),
      family_userids: String(userid),
      ...known,
    }
    for (const field of WORN) account[field] &&= this.origin() + account[field]
    return account
  }
}
