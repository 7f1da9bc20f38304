/*
 * Holds the state of the invite page: the figures of the activity, the open panel, the claims
 * under way and the text to share. `show` loads the figures and wakes the lottery, which reports
 * back through callbacks that change `home` or open the win panel. A draw or a milestone claim
 * corrects the figures on the spot, and a quiet reload follows. Page, lottery and record lists
 * share one session; what was captured from it before a draw or claim decides whether the answer
 * may still be used. The state is shallow, so nested values are replaced, not changed in place.
 */
import { computed, shallowReactive } from 'vue'
import { inviteSupportArticle, urlBases } from '@/core/config/settings'
import { ExternalOpener } from '@/core/external/opener'
import { messageOf } from '@/core/messageOf'
import { dropLoad, loadPage, loadQuietly } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { pointsService } from '@/core/points'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { ShareDetail } from '@/core/share/answers'
import { writeClipboard } from '@/platform/clipboard'
import { showToast } from '@/platform/dialogs'
import { openRewards } from '../points/shared/openRewards'
import { inviteApi, type InviteApi } from './inviteApi'
import { createLottery } from './lottery'
import { progressPercent, toMilestone } from './milestones'
import { createRecordList } from './recordList'
import { type InviteRecord, PAID, type RecordKind, UNPAID } from './records'
import type { InviteHome } from './answers'
import { INVITE_SHARE_TEXTS } from './texts'

interface Parts {
  user?(): Pick<UserRecord, 'userid'> | null
  api?: Pick<InviteApi, 'home' | 'stages' | 'draw' | 'isDrawUnanswered' | 'list' | 'claimPrize' | 'share'>
  /** The whole app shows the pupil's points. */
  refreshPoints?(): void
}

/**
 * The record kinds have a list behind them that has to be loaded; 'rule' and 'win' don't.
 */
export type PanelKind = RecordKind | 'rule' | 'win'

const FAILED_CLAIM = '领取失败，请稍后重试'

/** Who brings friends gets points and draws of the lottery, and more at each milestone. */
export function createInviteActivity({ user = currentUser, api = inviteApi, refreshPoints = () => void pointsService.askAnew() }: Parts = {}) {
  const session = new PageSession(user)
  const state = shallowReactive({
    /** Null until it is known. */
    home: null as InviteHome | null,
    loading: false,
    failure: '',
    modal: '' as PanelKind | '',
    contentIndex: 0,
    shareInfo: null as ShareDetail | null,
    /** The row that is being claimed. */
    claiming: null as InviteRecord['id'] | null,
    /** The milestones that are being claimed. */
    stages: [] as readonly number[],
  })
  const records = createRecordList(session, api)
  const lottery = createLottery({
    session,
    home: () => state.home,
    draw: () => api.draw(user()!.userid),
    isUnanswered: () => api.isDrawUnanswered(user()?.userid),
    drawn(left) {
      // A load that began before the draw would bring back the old number of draws, so it is
      // dropped first.
      outdateHome()
      state.home = { ...state.home, draw_available: left }
    },
    refresh: catchUp,
    won() {
      records.close()
      state.modal = 'win'
    },
  })

  const count = computed(() => Number(state.home?.valid_invite_count) || 0)
  const milestones = computed(() => (state.home?.stages ?? []).map(stage => toMilestone(stage, state.stages)))
  // Counts on stages that come in rising order: the first target above the count is taken as the
  // nearest. Undefined when no target is left above it.
  const next = computed(() => {
    const milestone = milestones.value.find(({ target }) => target > count.value)
    return milestone && { diff: milestone.target - count.value, name: milestone.name }
  })

  /** An answer that is on its way doesn't know yet what has just changed. */
  const outdateHome = () => dropLoad(state)

  async function loadHome(load: typeof loadPage | typeof loadQuietly = loadPage): Promise<void> {
    if (!user()) return
    await load(state, session, async (isWanted) => {
      const home = await api.home()
      // An empty answer becomes {}, since null means that nothing is known yet.
      if (isWanted()) state.home = home ?? {}
    }, '活动数据加载失败')
  }

  /** Something was won, or may have been. */
  function catchUp(): void {
    void loadHome(loadQuietly)
    refreshPoints()
  }

  /** A claim goes on when the page is left; its outcome is told only to who still looks at it. */
  async function claim<Answer>(claiming: Promise<Answer>, claimed: (answer: Answer) => string): Promise<void> {
    // Taken when the claim starts, so an answer that comes after `forget` is neither told nor
    // written into the next pupil's figures.
    const operation = session.captureOperation()
    const tell = (title: string) => {
      if (session.visible) showToast({ title })
    }
    try {
      const answer = await claiming
      if (!session.validOperation(operation)) return
      tell(claimed(answer))
    }
    catch (error) {
      if (!session.validOperation(operation)) return
      tell(messageOf(error, FAILED_CLAIM))
    }
    // Also after a failure: perhaps only the answer got lost.
    outdateHome()
    catchUp()
  }

  function close(): void {
    state.modal = ''
    records.close()
  }

  function open(kind: PanelKind): void {
    if (!session.visible) return
    close()
    state.modal = kind
    if (kind !== 'rule' && kind !== 'win') records.open(kind)
  }

  return withSession(session, {
    state,
    records,
    lottery,
    count,
    milestones,
    next,
    percent: computed(() => progressPercent(count.value)),
    text: computed(() => INVITE_SHARE_TEXTS[state.contentIndex]!),
    open,
    close,

    async stage(target: number): Promise<void> {
      const milestone = milestones.value.find(known => known.target === target)
      const pupil = user()
      // `claiming` comes from `state.stages`, which is filled before the first wait, so a second
      // tap on the same milestone ends here.
      if (!session.visible || !pupil || !milestone || milestone.claiming) return
      // Claimed but not paid out: the retry is made on its row among the rewards, not by claiming
      // the milestone again.
      if (milestone.claimed && milestone.isUnpaid) return open('reward')
      if (milestone.claimed || !milestone.canClaim) return
      state.stages = [...state.stages, target]
      await claim(api.stages(target, pupil.userid), (answer) => {
        // An answer without a status counts as paid.
        const status = Number(answer?.status ?? PAID)
        // The threshold may come as text, so '5' has to be made a number to match the target 5.
        const stages = state.home?.stages?.map(stage => Number(stage.threshold) === target ? { ...stage, claimed: true, status } : stage)
        state.home = { ...state.home, stages }
        return status === UNPAID ? '发放失败，请在mirel奖励中重试' : '领取成功'
      })
      // Removes just this target: with 5 and 10 under way, [5, 10] becomes [10]. After a success
      // the figures already say claimed, so the button doesn't offer the claim again while the
      // reload is on its way.
      state.stages = state.stages.filter(other => other !== target)
    },

    async claim({ id, status }: InviteRecord): Promise<void> {
      const pupil = user()
      // One row at a time: while a claim is under way, taps on other rows are ignored, too.
      if (!session.visible || !pupil || state.claiming !== null || status !== UNPAID) return
      state.claiming = id
      await claim(api.claimPrize(id, pupil.userid), (answer) => {
        records.update(id, answer ?? {})
        // Without a status this compares NaN and reads as a failure, unlike at a milestone.
        return Number(answer?.status) === PAID ? '领取成功' : FAILED_CLAIM
      })
      // After `forget` the next pupil may be claiming another row, whose mark has to stay.
      if (state.claiming === id) state.claiming = null
    },

    changeContent(): void {
      state.contentIndex = (state.contentIndex + 1) % INVITE_SHARE_TEXTS.length
    },
    async copy(): Promise<void> {
      if (!session.visible) return
      const view = session.capture()
      const isCopied = await writeClipboard(INVITE_SHARE_TEXTS[state.contentIndex]!).then(() => true, () => false)
      if (session.valid(view)) showToast({ title: isCopied ? '复制成功' : '操作失败，请手动复制' })
    },
    gift: () => openRewards('mirelMall'),
    support: () => void ExternalOpener.openWebview(inviteSupportArticle),

    /** Buttons recommend the app; the messaging app's own menu shares this page. */
    share(isFromButton: boolean) {
      const params = { invite_activity: 6 }
      if (!isFromButton) {
        const imageUrl = `${urlBases.static}/assets/orvl/images/invite/share_invite_img.png`
        return { title: 'Voxbell-开学季邀请好友一起学，赢mirel换好礼，还能抽终身会员！', path: '/pkgActivity/pages/shareInvite/index', imageUrl, params }
      }
      // Until the share details arrive, or if they fail, the built-in title and an empty picture
      // address are used.
      const { content, image_url: imageUrl = '' } = state.shareInfo ?? {}
      return { title: content || '【新学期·新教材】用Voxbell，课文听读背、生字词古诗词，预习复习更高效！', path: '/pages/index/index', imageUrl, params }
    },

    async show(): Promise<void> {
      if (!user()) return
      // Started here but awaited last, so a prize from an earlier draw is named without waiting
      // for the figures.
      const loading = loadHome()
      lottery.show()
      api.share().then((detail) => { state.shareInfo = detail }, () => {})
      await loading
    },
    hide(): void {
      // Stops the light and its timer; a draw under way goes on, and its prize waits for `show`.
      lottery.hide()
      close()
    },
    dispose(): void {
      lottery.hide()
    },
    forget(): void {
      session.reset()
      lottery.forget()
      records.forget()
      Object.assign(state, { home: null, failure: '', claiming: null, stages: [] })
    },
  }) satisfies PageModel & Record<string, unknown>
}
