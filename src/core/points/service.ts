import type { UserRecord } from '../session/user'
import { type Deliver, type PointsApi, taskCompletion } from './api'
import type { TaskCompletion } from './answers'
import { usePointsStore } from './store'

export interface TaskCompletionRequest {
  taskSlug: string
  /** What earned the points. */
  recordId?: number | string
  isShowPopup?: boolean
  isShowGoods?: boolean
  /** In place of a single call, which is lost without a network. */
  deliver?: Deliver
}

export interface TaskCompletionResult {
  /** The page should show the reward popup. */
  is_popup: boolean
  is_complete: boolean
  /** With this the reward is claimed. */
  record_id?: number | string
  show_goods?: boolean
  data?: TaskCompletion
}

interface PointsServiceParts {
  api: PointsApi
  currentUser(): UserRecord | null
  isPartner(): boolean
  now?: () => number
}

// A page that shows its report twice, or two widgets on one page, must not complete a task twice.
const SAME_COMPLETION = 500

const idOf = (user: UserRecord | null) => String(user?.userid ?? '')
const refused = (): TaskCompletionResult => ({ is_popup: false, is_complete: false })

export class PointsService {
  private loadedId = ''
  private loading: { id: string, done: Promise<void> } | null = null
  /** Questions about the balance are numbered, and so is what a claim or an exchange has left. */
  private asked = 0
  private taken = 0
  private completions = new Map<string, { result: Promise<TaskCompletionResult>, expires: number }>()

  constructor(private parts: PointsServiceParts) {}

  /** Loads the balance once for each user. */
  async initialize(): Promise<void> {
    const user = this.parts.currentUser()
    if (!user) return
    const id = idOf(user)
    // A sign-out empties the store: the same user coming back has to see the balance, not 0.
    if (id === this.loadedId && usePointsStore().status !== 'idle') return
    if (this.loading?.id !== id) {
      const load = { id, done: this.loadPoints(user, id).finally(() => {
        if (this.loading === load) this.loading = null
      }) }
      this.loading = load
    }
    await this.loading.done
  }

  async refresh(): Promise<void> {
    if (this.loading?.id !== idOf(this.parts.currentUser())) this.loadedId = ''
    await this.initialize()
  }

  /** After points have come or gone: an answer that is already on its way may not know of it. */
  async askAnew(): Promise<void> {
    this.loading = null
    await this.refresh()
  }

  /** To be called just before the server is asked for the balance. What it returns takes the answer, unless a newer one has come. */
  ask(): (points: unknown) => void {
    const question = ++this.asked
    return (points) => {
      if (question < this.taken) return
      this.taken = question
      usePointsStore().ready(points)
    }
  }

  async loadPoints(user: UserRecord, id: string): Promise<void> {
    const store = usePointsStore()
    const current = () => idOf(this.parts.currentUser()) === id
    store.begin()
    const take = this.ask()
    try {
      const answer = await this.parts.api.getUserInfo(user)
      if (!current()) return
      take(answer.info?.total_usable_point)
      this.loadedId = id
    }
    catch (error) {
      if (!current()) return
      this.loadedId = ''
      store.fail(error)
    }
  }

  /** For whoever has just learnt the new balance, after an exchange or a claim. */
  updatePoints(points: unknown): void {
    this.ask()(points)
  }

  getPoints(): number {
    return usePointsStore().points
  }

  /** Never fails: a page without an answer simply shows no reward. */
  completeTask(request: TaskCompletionRequest): Promise<TaskCompletionResult> {
    const { taskSlug, recordId, isShowPopup = true, isShowGoods = false } = request
    const now = (this.parts.now ?? Date.now)()
    for (const [key, { expires }] of this.completions) {
      if (expires <= now) this.completions.delete(key)
    }
    const key = [idOf(this.parts.currentUser()), taskSlug, recordId, isShowPopup, isShowGoods].join(':')
    const known = this.completions.get(key)
    if (known) return known.result
    const result = this.complete({ ...request, isShowPopup, isShowGoods }).catch(refused)
    this.completions.set(key, { result, expires: now + SAME_COMPLETION })
    return result
  }

  private async complete({ taskSlug, recordId, isShowPopup, isShowGoods, deliver }: TaskCompletionRequest): Promise<TaskCompletionResult> {
    const { api, currentUser, isPartner } = this.parts
    const user = currentUser()
    if (!user) return refused()
    const data = await api.completeTask(taskCompletion(taskSlug, user, recordId), deliver)
    if (!data || idOf(currentUser()) !== idOf(user)) return refused()

    const withinLimit = (Number(data.can_gain_point) || 0) >= (Number(data.un_gain_point) || 0)
    const popup = !!isShowPopup && withinLimit && !isPartner()
    return {
      is_popup: popup,
      is_complete: true,
      record_id: data.record_id,
      show_goods: popup && !!isShowGoods && !!data.gift_goods,
      data,
    }
  }
}
