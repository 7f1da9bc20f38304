import { computed, reactive, shallowReactive, shallowRef } from 'vue'
import { ApiError } from '@/core/api/errors'
import { exchangeOf, isUnanswered } from '@/core/api/payOnce'
import { messageOf, plainMessageOf } from '@/core/messageOf'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { GameClock } from '../../shared/clock/gameClock'
import { clockText } from '../../shared/clockText'
import { createReportDelivery } from '@/study/outbox/reportDelivery'
import { ORDINARY_TIME, PENALTY } from '../rules'
import type { TypoItem } from '../typoItem'
import { TypoGameClient } from './typoGameClient'
import { buildTypoGrid, type TypoCell } from './typoGrid'
import type { TypoArticle } from '../answers'

interface Parts {
  api?: Pick<TypoGameClient, 'article' | 'save' | 'exchange'>
  user?: () => Pick<UserRecord, 'userid'> | null
  /** Somebody else pays for the pupil, who has no points. */
  isPartner(): boolean
  /** The balance in mirel; null as long as it isn't known. */
  balance(): number | null
  /** Takes what was paid from the balance that is shown. */
  paid(cost: number): void
  /** It may be wrong: somebody has spent mirel on another device. */
  askBalance(): void
}

/** A mark that rises over the page for a moment. */
interface TypoFloat { id: number, kind: 'penalty' | 'mirel', left: string, top: string }

const SECOND = 1000
const COUNTDOWN = 3
const SHAKING = 300
const FLOATING = { penalty: 800, mirel: 1500 }
const BEFORE_ANALYSIS = 500
const BEFORE_LEAVING = 1500

const freshGame = () => ({
  phase: 'idle' as 'idle' | 'loading' | 'ready' | 'playing' | 'finished' | 'error',
  /** What is left of the countdown. */
  countdown: COUNTDOWN,
  /** Seconds. */
  left: ORDINARY_TIME,
  elapsed: 0,
  errors: 0,
  /** Places of the found typos in the article's list. */
  found: [] as number[],
  modal: '' as '' | 'confirm' | 'lack' | 'analysis',
  /** The typo that a hint explains. */
  analysis: null as TypoItem | null,
  /** A hint is being bought, or about to be explained. */
  hintBusy: false,
  floats: [] as TypoFloat[],
  /** Why there is no level to play. */
  failure: '',
  isDeadEnd: false,
})

/** The hunt for the wrong characters of a short text, against the clock. */
export function createTypoGame({ api = new TypoGameClient(), user = currentUser, isPartner, balance, paid, askBalance }: Parts) {
  const state = shallowReactive(freshGame())
  const session = new PageSession(user)
  const delivery = createReportDelivery(session, { unsent: '成绩上报失败，请重试', unopened: '报告打开失败，请重试' })
  /** Stands still while nobody looks, and everything that is due with it. */
  const clock = new GameClock()
  const article = shallowRef<TypoArticle | null>(null)
  const cells = shallowRef<TypoCell[]>([])
  let query = { levelId: 1, book_id: '', grade_id: '', term: '' }
  let lastFloat = 0

  const typoCells = computed(() => cells.value.filter(({ typo }) => typo))
  const goods = computed(() => article.value?.mirel_goods)
  const cost = computed(() => Number(goods.value?.user_point_num) || 0)
  const canHint = computed(() => !!goods.value && !isPartner())
  const isPlaying = () => session.visible && state.phase === 'playing'

  function tick(): void {
    if (state.phase === 'ready') {
      if (--state.countdown <= 0) state.phase = 'playing'
      return
    }
    state.elapsed++
    spendTime(1)
  }

  function spendTime(seconds: number): void {
    state.left = Math.max(0, state.left - seconds)
    if (!state.left) finish()
  }

  function float(kind: TypoFloat['kind'], left: string, top: string): void {
    const id = ++lastFloat
    state.floats = [...state.floats, { id, kind, left, top }]
    clock.add(() => game.removeFloat(id), FLOATING[kind])
  }

  async function loadArticle(): Promise<void> {
    const loading = session.captureOperation()
    Object.assign(state, { phase: 'loading', failure: '' })
    try {
      const found = await api.article(query.levelId)
      if (!session.validOperation(loading)) return
      cells.value = reactive(buildTypoGrid(found))
      article.value = found
      Object.assign(state, { phase: 'ready', left: Number(found!.limit_duration) || ORDINARY_TIME })
      clock.add(tick, SECOND, true)
    }
    catch (error) {
      if (!session.validOperation(loading)) return
      state.phase = 'error'
      noteFailure(state, error, '加载失败', plainMessageOf)
      if (!session.visible) return
      showToast({ title: state.failure })
      if (state.isDeadEnd) session.later(() => void goBack(), BEFORE_LEAVING)
    }
  }

  function finish(): void {
    clock.clearAll()
    for (const cell of cells.value) cell.isShaking = false
    Object.assign(state, { phase: 'finished', hintBusy: false, modal: '', analysis: null, floats: [] })
    const { levelId, ...book } = query
    const record = {
      level_id: levelId,
      article_id: article.value!.id,
      duration: Math.max(1, state.elapsed + PENALTY * state.errors),
      found_indexes: state.found,
      error_count: state.errors,
    }
    let recordId: number | string
    void delivery.begin(async (page) => {
      recordId ??= await api.save(record, page)
      return { url: '/pkgLiteracy/pages/typoReport/index', params: { record_id: recordId, ...book } }
    })
  }

  function find(cell: TypoCell): void {
    Object.assign(cell, { isFound: true, isHinted: false })
    state.found = [...state.found, cell.arrayIndex]
    if (typoCells.value.every(({ isFound }) => isFound)) finish()
  }

  function punish(cell: TypoCell, { clientX = 150, clientY = 200 }: Partial<MouseEvent>): void {
    state.errors++
    cell.isShaking = true
    clock.add(() => { cell.isShaking = false }, SHAKING)
    float('penalty', `${clientX}px`, `${clientY}px`)
    spendTime(PENALTY)
  }

  function showHint(target: TypoCell): void {
    state.modal = ''
    if (state.phase !== 'playing' || target.isFound) return void (state.hintBusy = false)
    target.isHinted = true
    float('mirel', '50%', '40%')
    clock.add(() => Object.assign(state, { analysis: target.typo, modal: 'analysis', hintBusy: false }), BEFORE_ANALYSIS)
  }

  function refuseHint(error: unknown): void {
    const isLack = error instanceof ApiError && /不足|积分/.test(error.message)
    // "不足" beside a balance that looks sufficient says nothing to a child.
    if (isLack) askBalance()
    Object.assign(state, { modal: isLack ? 'lack' : '', hintBusy: false })
    if (!isLack && session.visible) showToast({ title: messageOf(error, '请求失败') })
  }

  const game = withSession(session, {
    state,
    /** Whether the finished game has arrived. */
    delivery: delivery.state,
    submitAgain: delivery.goOn,
    cells,
    total: computed(() => typoCells.value.length),
    display: computed(() => clockText(state.left)),
    /** A wrong tap was a moment ago. */
    warning: computed(() => cells.value.some(({ isShaking }) => isShaking)),
    cost,
    canHint,
    /** Something was found, or a hint was paid for: the pupil would lose it by leaving. */
    hasFinds: computed(() => state.phase === 'playing' && typoCells.value.some(({ isFound, isHinted }) => isFound || isHinted)),

    load({ level_id, book_id = '', grade_id = '', term = '' }: Record<string, string>): void {
      query = { levelId: Number(level_id) || 1, book_id, grade_id, term }
    },

    async show(): Promise<void> {
      clock.hold(false)
      if (state.phase === 'idle' || state.phase === 'error') return loadArticle()
      if (state.phase === 'finished') await delivery.goOn()
    },

    fallback: '加载失败',

    /** Nobody hunts while a question covers the text. */
    hold: (isAsked: boolean) => clock.hold(isAsked || !session.visible),

    /** The clock goes on where it stopped, and what was asked for still arrives. */
    hide(): void {
      clock.hold(true)
    },

    /** A game goes on, or arrives, once its pupil has signed in again. */
    get outlivesSession() { return !!article.value },
    forget(): void {
      session.reset()
      clock.clearAll()
      delivery.forget()
      cells.value = []
      article.value = null
      Object.assign(state, freshGame())
    },

    dispose(): void {
      clock.dispose()
      delivery.forget()
    },

    tap(index: number, event: Partial<MouseEvent> = {}): void {
      const cell = cells.value[index]
      if (!isPlaying() || !cell || cell.isFound || cell.isShaking) return
      if (cell.typo) find(cell)
      else if (cell.globalIndex >= 0 && !cell.isPunctuation) punish(cell, event)
    },

    hint(): void {
      if (isPlaying() && canHint.value && !state.hintBusy) state.modal = 'confirm'
    },

    close(): void {
      if (!state.hintBusy) Object.assign(state, { modal: '', analysis: null })
    },

    async confirmHint(): Promise<void> {
      const goodsId = goods.value?.id
      const userid = user()?.userid
      if (!isPlaying() || state.modal !== 'confirm' || state.hintBusy || isPartner() || !userid || !goodsId) return
      const target = typoCells.value.find(cell => !cell.isFound && !cell.isHinted)
      if (!target) {
        state.modal = ''
        return showToast({ title: '暂无更多提示' })
      }
      // An unknown balance is for the server to judge, and so is one from which this hint may be off already: an answer got lost.
      const isRepeated = isUnanswered(exchangeOf(userid, goodsId))
      const points = balance()
      if (!isRepeated && points !== null && points < cost.value) return void (state.modal = 'lack')

      const buying = session.captureOperation()
      const price = cost.value
      state.hintBusy = true
      try {
        await api.exchange(goodsId, userid)
        // Paid is paid, also when the game is gone meanwhile.
        if (user()?.userid === userid) {
          if (isRepeated) askBalance()
          else paid(price)
        }
        if (session.validOperation(buying)) showHint(target)
      }
      catch (error) {
        if (session.validOperation(buying)) refuseHint(error)
        else if (!user()) Object.assign(state, { modal: '', hintBusy: false })
      }
    },

    removeFloat(id: number): void {
      state.floats = state.floats.filter(shown => shown.id !== id)
    },
  }) satisfies PageModel & Record<string, unknown>
  return game
}
