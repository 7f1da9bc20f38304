import { shallowReactive } from 'vue'
import type { AnswerOf, CallPath } from '@/core/api/client'
import type { PageSession } from '@/core/page/pageSession'
import { ApiError, isRefusal } from '@/core/api/errors'
import { NO_NETWORK } from '@/core/messageOf'
import { newKey } from '@/core/api/payOnce'
import type { RequestBody } from '@/core/api/sign'
import type { UserRecord } from '@/core/session/user'
import type { StorageService } from '@/core/storage/service'
import { type Dated, stillKept } from '../drafts/stillKept'
import { createLine } from './line'

/** A piece of work on its way to the server, dated when the pupil did it. */
interface Parcel extends Dated {
  /** By which the server knows a repetition: what it has taken already, it answers again and stores no second time. */
  key: string
  userid?: UserRecord['userid']
  path: CallPath
  body: RequestBody
  title?: string
  /** A page waited for it, so that the pupil has to hear if it is refused in the end. */
  isAwaited?: boolean
  /** What else is to be done once it has arrived, even if that is after another start. */
  errand?: unknown
  /** Keeps this name, as devices store it in unsent work: else classes would miss homework that waits while the app is updated. */
  handIns?: FollowingCall[]
}

/** A call that takes a new record to whoever asked for it, such as a class. */
export interface FollowingCall {
  /** Two calls that follow one record must not share it: the server would take the second for a repetition. */
  path: CallPath
  body: RequestBody
  /** Which of its fields come from the record, and their names there. */
  fromRecord: Record<string, string>
  /** Follow only if this one is taken. Their fields come from the same record. */
  handIns?: FollowingCall[]
}

/** The body with what comes from the record. */
export const fill = ({ body, fromRecord }: FollowingCall, record: RequestBody = {}): RequestBody =>
  ({ ...body, ...Object.fromEntries(Object.entries(fromRecord).map(([field, name]) => [field, record[name]])) })

/** The page on which a pupil waits for the work to arrive. Once it is gone, a refusal is told in a dialog. */
export interface WaitingPage {
  /** Hears of every failed attempt. The next one follows by itself; the given function begins it at once. */
  held(retry: () => void): void
  isPageGone(): boolean
}

/** Where work comes from, if not from here and now. */
export interface Origin {
  /** When the pupil did it, if that was earlier. */
  at?: number
  /** Whose work it is, if somebody else may have signed in since. */
  userid?: UserRecord['userid']
  /** Of the text that was read, so that a refusal can name it. */
  title?: string
}

export interface Delivery extends Origin {
  page?: WaitingPage
  /** Plain data. It is run when the work has arrived, whoever still waits for that. */
  errand?: unknown
  /** They set out as soon as the record has arrived, whether or not its page is there. A page that needs the answer takes them over (`rejoin`). */
  handIns?: FollowingCall[]
  /** Of work that its owner may bring again, perhaps after another start: whatever is under way by this key is joined, not sent twice. */
  key?: string
}

/** A parcel between its first attempt and its arrival, and the page that waits for it. */
interface Journey {
  parcel: Parcel
  page: WaitingPage
  /** An earlier run of the app has tried it, or another window. */
  isFromBefore: boolean
  arrival?: Promise<unknown>
}

/** Counts, listening, points: no page has waited for it, and nothing is to be done once it has arrived. After hours without a network there are hundreds. */
const isOneOfMany = ({ isAwaited, errand, handIns }: Parcel): boolean => !isAwaited && !errand && !handIns?.length

/** Whoever works for a pupil who isn't there: a refusal is told in a dialog. */
export const nobody: WaitingPage = { held() {}, isPageGone: () => true }

/** The page of that session as it is now: for this pupil, and until it begins anew. */
export function waitingPage(session: PageSession, held: WaitingPage['held']): WaitingPage {
  const operation = session.captureOperation()
  return { held, isPageGone: () => !session.validOperation(operation) }
}

interface OutboxParts {
  /** Carries one call to where it belongs. */
  api: { request(path: CallPath, body: RequestBody): Promise<{ data: unknown }> }
  storage: Pick<StorageService, 'getShared' | 'setRaw' | 'remove' | 'isOnlyHere'>
  /** Whose session the calls are made in. */
  userid(): Parcel['userid']
  /** Whose work it is that arrives when nobody is signed in any more. */
  lastUserid(): Parcel['userid']
  /** A call is to be made, now or as soon as its record has arrived, for what the pupil did at that time. */
  setsOut?(call: Pick<FollowingCall, 'path' | 'body'>, at: number, userid: Parcel['userid']): void
  /** Work with an errand has arrived. Resolves when the errand is in good hands. What follows from it has the same date and pupil. */
  arrived(errand: unknown, answer: unknown, work: Origin): Promise<void>
  /** The server has taken a call of that path. */
  taken?(path: CallPath, body: RequestBody, userid: Parcel['userid']): void
  /** Work is refused whose page is gone. */
  refused?(reason: string, path: CallPath): void
  /** Why the work can't be taken now: the server says so, or the pupil has just tried it in vain. */
  delayed?(reason: string): void
}

/** Under this key stands what an earlier run of the app couldn't send. */
export const UNSENT_WORK = 'unsent_work'

const PAUSES = [500, 3000, 10_000, 30_000, 60_000, 300_000]
/** A first failure that comes sooner is made up for before anybody needs to hear of it. */
const QUICK = 3000
const OLDEST = 30 * 24 * 60 * 60 * 1000
/** What arrives meanwhile is crossed out together: to write a long list takes a cheap phone a moment, in which no tap is answered. */
const LATER = 30_000

/**
 * Takes a pupil's work to the server and repeats the call until it has arrived, also after the page was left.
 * What is unsent when the app ends follows at the next start, in the session of the pupil whose work it is.
 */
export class Outbox {
  private underWay = shallowReactive(new Map<string, Journey>())
  /** What becomes of work from an earlier start. Its owner may bring it again a moment later, and is told the same, once. */
  private outcomes = new Map<string, Promise<unknown>>()
  private waiting = new Set<() => void>()
  private inLine = createLine()
  /** The keys of what has come to its end, until the list on the device says so: a full one may keep an old list for long. */
  private ended = new Set<string>()
  private crossingOut?: ReturnType<typeof setTimeout>

  constructor(private parts: OutboxParts) {}

  /** Resolves with the server's answer, however many attempts it takes; rejects only when the server refuses the work. */
  send<Path extends CallPath>(path: Path, body: object, { page, errand, handIns, ...known }: Delivery = {}): Promise<AnswerOf<Path>> {
    const { key = '' } = known
    const journey = this.underWay.get(key)
    const outcome = journey?.arrival ?? this.outcomes.get(key)
    this.outcomes.delete(key)
    if (journey && page) journey.page = page
    if (outcome) return outcome as Promise<AnswerOf<Path>>
    return this.deliver({ ...this.pack(path, body), ...known, isAwaited: !!page, errand, handIns }, page)
  }

  /**
   * For what no page has to wait for: resolves with the answer, or with nothing when the work is held until it can arrive.
   * With `isForSomebody` a refusal is told in a dialog: a class, for example, waits for the work.
   */
  leave<Path extends CallPath>(path: Path, body: object, { isForSomebody = false, ...origin }: Origin & { isForSomebody?: boolean } = {}): Promise<AnswerOf<Path> | undefined> {
    return new Promise((resolve, reject) => {
      this.deliver<AnswerOf<Path>>({ ...this.pack(path, body), ...origin, isAwaited: isForSomebody }, { held: () => resolve(undefined), isPageGone: () => isForSomebody }).then(resolve, reject)
    })
  }

  /**
   * For a page that is opened again after it was left, perhaps before a reload: takes over the work that was sent there, and settles as `send` does.
   * Undefined when none is under way.
   */
  rejoin<Path extends CallPath>(path: Path, isMeant: (body: RequestBody) => boolean, page: WaitingPage): Promise<AnswerOf<Path>> | undefined {
    this.wake()
    const userid = this.parts.userid()
    const journey = [...this.underWay.values()].find(({ parcel }) => parcel.path === path && parcel.userid === userid && isMeant(parcel.body))
    return journey && Object.assign(journey, { page }).arrival as Promise<AnswerOf<Path>>
  }

  /** Whether a call of that path is on its way, or follows as soon as its record has arrived. Whoever computes with it hears of what this window sends. */
  isExpected(path: CallPath, isMeant: (body: RequestBody) => boolean): boolean {
    return this.ownParcels().some(parcel => [parcel, ...parcel.handIns ?? []].some(call => call.path === path && isMeant(call.body)))
  }

  /** Whether this pupil has done something here that hasn't arrived yet. What no page waited for is no work in its eyes. */
  hasWork(): boolean {
    return this.ownParcels().some(({ isAwaited }) => isAwaited)
  }

  /** Network, app or pupil are back: time for another attempt. */
  wake(): void {
    for (const attempt of [...this.waiting]) attempt()
    for (const parcel of this.kept()) {
      const isOurs = parcel.userid === this.parts.userid() && !this.underWay.has(parcel.key)
      if (!isOurs) continue
      const arrival = this.deliver(parcel, nobody, true)
      arrival.catch(() => {})
      this.outcomes.set(parcel.key, arrival)
    }
  }

  /** Writes down what is under way, and crosses out what has arrived; the app may end at any moment. */
  keep(): void {
    clearTimeout(this.crossingOut)
    this.crossingOut = undefined
    if (!this.underWay.size) return
    const others = this.kept().filter(({ key }) => !this.underWay.has(key))
    for (const key of this.ended) this.underWay.delete(key)
    const all = [...others, ...[...this.underWay.values()].map(({ parcel }) => parcel)]
    if (all.length) this.parts.storage.setRaw(UNSENT_WORK, all)
    else this.parts.storage.remove(UNSENT_WORK)
    if (!this.parts.storage.isOnlyHere(UNSENT_WORK)) this.ended.clear()
  }

  /** Those of this pupil, also from an earlier start or another window. */
  private ownParcels(): Parcel[] {
    const userid = this.parts.userid()
    const sent = [...this.underWay.values()].map(({ parcel }) => parcel)
    const kept = this.kept().filter(({ key }) => !this.underWay.has(key))
    return [...sent, ...kept].filter(parcel => parcel.userid === userid && !this.ended.has(parcel.key))
  }

  private pack(path: CallPath, body: object): Parcel {
    return { key: newKey(), userid: this.parts.userid() ?? this.parts.lastUserid(), path, body: { ...body }, at: Date.now() }
  }

  private deliver<Answer>(parcel: Parcel, page = nobody, isFromBefore = false): Promise<Answer> {
    const journey: Journey = { parcel, page, isFromBefore }
    this.underWay.set(parcel.key, journey)
    // What was refused may be sent once more.
    this.ended.delete(parcel.key)
    for (const call of [parcel, ...parcel.handIns ?? []]) this.parts.setsOut?.(call, parcel.at, parcel.userid)
    const arrival = this.carry<Answer>(journey)
    journey.arrival = arrival
    return arrival
  }

  private async carry<Answer>(journey: Journey): Promise<Answer> {
    const { parcel } = journey
    const { key, path, title, errand, at, isAwaited } = parcel
    /** Asked now: later its hand-ins have set out, and are gone from it. */
    const goesWithOthers = isOneOfMany(parcel)
    let errandRun: Promise<void> | undefined
    /** The pupil has asked for this attempt, and waits for an answer. */
    let isAsked = false
    /** Nobody waits for this answer any more: who left it was told that it takes longer, or is away. */
    let hasTime = journey.isFromBefore
    try {
      for (let failures = 0; ; failures++) {
        const began = Date.now()
        let reason = isAsked ? NO_NETWORK : ''
        try {
          const answer = hasTime && goesWithOthers ? this.inLine(at, () => this.request(parcel)) : this.request(parcel)
          // Writing a long reading down takes a cheap phone 20 ms, in which the call is on its way already.
          if (!failures && !journey.isFromBefore) this.keep()
          const { data } = await answer
          this.parts.taken?.(path, parcel.body, parcel.userid)
          this.sendFollowing(parcel, data as RequestBody | null)
          if (errand) errandRun = this.parts.arrived(errand, data, { at, userid: parcel.userid })
          return data as Answer
        }
        catch (error) {
          if (isRefusal(error)) {
            const { message } = error as ApiError
            if (isAwaited && journey.page.isPageGone()) this.parts.refused?.(title ? `《${title}》：${message}` : message, path)
            throw error
          }
          if (error instanceof ApiError && error.code !== 500) reason = error.message
        }
        const isWorthAWord = failures > 0 || Date.now() - began > QUICK
        if (isWorthAWord && reason && isAwaited && !journey.page.isPageGone()) this.parts.delayed?.(reason)
        hasTime ||= isWorthAWord || parcel.userid !== this.parts.userid()
        isAsked = await this.pause(parcel, PAUSES[failures] ?? PAUSES.at(-1)!, isWorthAWord ? journey.page : nobody)
      }
    }
    finally {
      // If the app ends before, the next start asks for the same answer again.
      if (errandRun) void errandRun.then(() => this.forget(key))
      else if (goesWithOthers) this.forgetLater(key)
      else this.forget(key)
    }
  }

  /** Only in the session of its own pupil, who may have gone while it stood in line. */
  private request({ key, userid, path, body, at }: Parcel): Promise<{ data: unknown }> {
    if (userid !== this.parts.userid()) return Promise.reject(new Error('its pupil is away'))
    return this.parts.api.request(path, { ...body, repeat_key: key, made_at: Math.floor(at / 1000) })
  }

  /** Another window, or the next start, may have the same answer: it makes the same calls, for their keys follow from the record's. */
  private sendFollowing(parcel: Parcel, record: RequestBody | null): void {
    const { key, userid, at, handIns = [] } = parcel
    // The first of them writes the list down, where each now stands for itself.
    parcel.handIns = undefined
    const filled = (call: FollowingCall): FollowingCall => ({ path: call.path, body: fill(call, record!), fromRecord: {}, handIns: call.handIns?.map(filled) })
    const isStored = ({ fromRecord }: FollowingCall) => Object.values(fromRecord).every(name => record?.[name] !== undefined)
    for (const { path, body, handIns: next } of handIns.filter(isStored).map(filled)) {
      this.deliver({ key: `${key} ${path}`, userid, path, body, at, isAwaited: true, handIns: next }).catch(() => {})
    }
  }

  /** Ends with the time or at a good moment, but never while somebody else is signed in. True when the page has asked for it. */
  private pause({ userid }: Parcel, milliseconds: number, page = nobody): Promise<boolean> {
    return new Promise((resolve) => {
      const goOn = (isAsked = false) => {
        if (this.parts.userid() !== userid) return
        clearTimeout(timer)
        this.waiting.delete(goOn)
        resolve(isAsked)
      }
      const timer = setTimeout(goOn, milliseconds)
      this.waiting.add(goOn)
      page.held(() => goOn(true))
    })
  }

  private kept(): Parcel[] {
    const parcels = this.parts.storage.getShared<Parcel[]>(UNSENT_WORK) ?? []
    return parcels.filter(({ key }) => !this.ended.has(key)).flatMap(parcel => stillKept(parcel, OLDEST) ?? [])
  }

  private forget(key: string): void {
    this.ended.add(key)
    this.keep()
  }

  private forgetLater(key: string): void {
    this.ended.add(key)
    this.crossingOut ??= setTimeout(() => this.keep(), LATER)
  }
}
