/*
 * Fetches the record of a finished hunt and turns it into the report page's model. load keeps the
 * query, show fetches if no report is there, and buildTypoReport converts the record into plain
 * values for display. The same typo items feed the found and missed lists and the sheet that
 * explains them one by one. From there the page leads on to a level or, without a record id, back.
 */
import { computed, shallowReactive } from 'vue'
import type { ApiClient } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import { loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import { api as sharedApi } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { hallSharePicture } from '../../hall/gameHall'
import { clockText } from '../../shared/clockText'
import { GAME_HALL, hallBook } from '../../shared/hall'
import type { TypoRecord } from '../answers'
import { type TypoItem, toTypoItem } from '../typoItem'

class TypoReportClient {
  constructor(private client: Pick<ApiClient, 'request'> = sharedApi) {}

  /**
   * An empty answer is turned into a DeadEnd, so callers get a record or an exception.
   */
  async get(record_id: number): Promise<TypoRecord> {
    const { data } = await this.client.request('/api/product/yw/typo/record/query', { record_id })
    if (!data) throw new DeadEnd('报告不存在')
    return data
  }
}

interface Parts { user?: () => Pick<UserRecord, 'userid'> | null, api?: Pick<TypoReportClient, 'get'> }

const LEAVING = 1500

const praise: Record<number, [evaluation: string, encourage: string]> = {
  3: ['字词终结者 SSS', '您的火眼金睛无人能及，成功拯救了汉字'],
  2: ['识字小达人 SS', '只差一点点就完美了，非常棒！'],
  1: ['纠错小能手 S', '成功通关！还可以做得更好哦'],
}
/**
 * Also used for a number of stars that has no entry in praise, 0 among them.
 */
const comfort = ['再接再厉', '就差一点点啦，不要气馁哦！']

/**
 * Missing fields get defaults, so a bare record still gives a report: no stars, 00:00, 0.0 per
 * cent and level 1. Without an article both lists are empty.
 */
export function buildTypoReport({ stars = 0, result, duration = 0, exceed = 0, found_indexes = [], level_id = 1, next_level, article }: TypoRecord) {
  const typos = (article?.typo_chars ?? []).map(toTypoItem)
  // Strict comparison with the number 1; the string '1' does not count as a win.
  const isWin = result === 1
  const [evaluation, encourage] = praise[stars] ?? comfort
  // A win counts every typo as found, whatever found_indexes says. Otherwise the indexes are
  // places in the list of typos, not in the article: with [0, 3] of five, the first and fourth are
  // found. The missed ones are told apart by object identity, so two typos with the same
  // characters are not confused.
  const found = typos.filter((_, index) => isWin || found_indexes.includes(index))
  return {
    stars,
    isWin,
    timeUsed: clockText(duration),
    beatPercent: Number(exceed).toFixed(1),
    evaluation: evaluation!,
    encourage: encourage!,
    found,
    missed: typos.filter(typo => !found.includes(typo)),
    levelId: level_id,
    nextLevelId: next_level?.id,
  }
}

type TypoReport = ReturnType<typeof buildTypoReport>

/** How one hunt for typos went, with the explanation of every wrong character. */
export function createTypoReport({ user = currentUser, api = new TypoReportClient() }: Parts = {}) {
  const state = shallowReactive({
    loading: false,
    failure: '',
    data: null as TypoReport | null,
    /** What the open sheet explains, and which of it is shown. */
    analysis: [] as TypoItem[],
    index: 0,
    modal: false,
  })
  const session = new PageSession(user)
  let query = { id: 0, book_id: '', grade_id: '', term: '' }

  async function fetchReport(): Promise<void> {
    if (!query.id) {
      // This must come before the toast, which takes its text from state.failure.
      noteFailure(state, new DeadEnd('参数缺失'))
      showToast({ title: state.failure })
      // The page stays for 1500 ms so that the toast can be read before it goes back.
      return void session.later(() => void goBack(), LEAVING)
    }
    await loadPage(state, session, async (isWanted) => {
      const record = await api.get(query.id)
      // The report is stored only if the answer is still wanted once it has arrived.
      if (isWanted()) state.data = buildTypoReport(record)
    }, '加载失败')
  }

  const page = withSession(session, {
    state,
    current: computed(() => state.analysis[state.index]),

    load({ record_id, book_id = '', grade_id = '', term = '' }: Record<string, string>): void {
      // A missing or non-numeric id becomes 0, which fetchReport treats as no id.
      query = { id: Number(record_id) || 0, book_id, grade_id, term }
    },

    async show(): Promise<void> {
      // A report already there is kept when the page shows again; after a failure data is still
      // null, so the next showing tries once more.
      if (!state.data) await fetchReport()
    },

    fallback: '加载失败',

    forget(): void {
      // The sheet is emptied along with the report, as its items come from it. The query stays, so
      // the next showing can fetch the same record anew.
      Object.assign(state, { data: null, modal: false, analysis: [] })
    },

    /** Explains the typos, beginning with one of them. */
    open(items: TypoItem[], index = 0): void {
      // An empty list changes nothing: a closed sheet stays closed.
      if (items.length) Object.assign(state, { analysis: items, index, modal: true })
    },

    select(index: number): void {
      // Places outside the list are ignored, as is a choice while the sheet is closed, so a stray
      // index cannot leave the sheet without an item.
      if (state.modal && state.analysis[index]) state.index = index
    },

    close(): void {
      state.modal = false
    },

    /** The next level after a success, else the same one again. */
    next(): void {
      if (!state.data) return
      const { isWin, levelId, nextLevelId } = state.data
      // `&&` binds first: a win at level 3 with successor 4 gives 4, while a loss, or a win
      // without a successor, gives 3.
      const level_id = isWin && nextLevelId || levelId
      void navigate('redirectTo', { url: '/pkgLiteracy/pages/typoGame/index', params: { level_id } })
    },

    share: () => ({
      title: state.data?.isWin ? '我已成功消灭所有错别字，你能比我找得更快吗？' : '你能找出所有的错别字吗？据说只有1%的人能通关，你来试试？',
      path: GAME_HALL,
      params: hallBook(query),
      imageUrl: hallSharePicture,
    }),
  }) satisfies PageModel & Record<string, unknown>
  return page
}
