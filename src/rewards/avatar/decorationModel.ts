/*
 * Lets a pupil try on frames and titles, and wear or exchange them. A selection is only a preview
 * laid over the profile; `confirmSelection` either wears it or opens the confirm step, from which
 * `exchange` pays. Both requests run through one transfer that shares `busy` with the state, and
 * while it is set no choice can be made. The session, the points account and the transfer each
 * keep state of their own, so showing, hiding and forgetting must reach them too.
 */
import { computed, shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import { dropLoad, loadPage, loadTogether } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { normalizeAvatar } from '@/core/profile/avatar'
import { auth } from '@/core/services'
import { expectedUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { createPointsAccount } from '../points/shared/account'
import { GOODS, type PointsGoods } from '../points/shared/records'
import { createTransfer } from '../points/shared/transfer'
import { AvatarApi } from './avatarApi'

export interface Decoration extends PointsGoods { label: string }

export const DecorationTypes = [
  { type: GOODS.frame, name: '头像框' },
  { type: GOODS.title, name: '称谓' },
] as const
type DecorationType = typeof DecorationTypes[number]['type']

/** The kind stands before the name, as in "头像框：星光". */
const labelled = (goods: PointsGoods): Decoration => ({ ...goods, label: goods.name.split('：')[1]?.trim() || '装饰' })

/**
 * A function rather than a constant, so that each model and each `forget` gets lists of its own.
 */
const nothing = (): Record<DecorationType, Decoration[]> => ({ [GOODS.title]: [], [GOODS.frame]: [] })

interface Parts {
  /** A partner's members see their avatar, but nothing to exchange; and so does everybody until it is known who that is. */
  isHidden(): boolean
  user?(): UserRecord | null
  api?: typeof AvatarApi
  /** The pupil wears something new now. */
  dressed?(): Promise<unknown>
}

/** The pupil's avatar, and what can be put around it: tried on first, then worn or exchanged. */
export function AvatarDecorationModel({ isHidden, user = expectedUser, api = AvatarApi, dressed = () => auth.refresh() }: Parts) {
  const session = new PageSession(user)
  const account = createPointsAccount(user, () => session.visible, api)
  const state = shallowReactive({
    loading: false,
    failure: '',
    /** The decorations have come. */
    ready: false,
    busy: false as false | 'wear' | 'exchange',
    profile: null as UserRecord | null,
    goods: nothing(),
    tab: GOODS.frame as DecorationType,
    selected: null as Decoration | null,
    exchangeStep: '' as '' | 'confirm' | 'insufficient' | 'success',
  })
  const transfer = createTransfer<'wear' | 'exchange'>(session, state)
  // Until the profile has loaded, the user of the session stands in, so an avatar can be shown at
  // once.
  const shownProfile = computed(() => state.profile ?? user())
  // Undefined means that nothing of this kind is tried on, and the profile's picture shows. A
  // selected decoration without a picture gives an empty text instead, which `??` does not
  // replace.
  const preview = (type: DecorationType) => state.selected && state.tab === type ? state.selected.show_img ?? '' : undefined
  const mayChoose = () => session.visible && !state.busy && !isHidden()

  async function loadProfile(isWanted: () => boolean): Promise<void> {
    const profile = await api.profile()
    if (isWanted()) state.profile = profile
  }

  // Both kinds are stored in one step, and `ready` with them. If either request fails, neither
  // list changes.
  async function loadGoods(isWanted: () => boolean): Promise<void> {
    const [frames, titles] = await Promise.all([api.goods(GOODS.frame), api.goods(GOODS.title)])
    if (isWanted()) Object.assign(state, { goods: { [GOODS.frame]: frames.map(labelled), [GOODS.title]: titles.map(labelled) }, ready: true })
  }

  async function refresh(): Promise<void> {
    // Without a user there is nothing to ask for. Whether goods are loaded is decided anew at each
    // refresh, so a refresh made while they are hidden brings only the profile and the points.
    if (!user()) return
    await loadPage(state, session, isWanted => loadTogether(
      loadProfile(isWanted),
      account.refresh(),
      ...isHidden() ? [] : [loadGoods(isWanted)],
    ), '加载失败，请重试')
  }

  /** Perhaps it was done, and only the answer got lost; or the points were spent elsewhere. */
  function tellAndAsk(error: unknown, failure: string): void {
    showToast({ title: messageOf(error, failure) })
    void refresh()
  }

  /** Also when the pupil has left for another page, which shows the avatar. */
  function wearIt<Answer>(answer: Answer): Answer {
    // Not awaited, and its failure is swallowed: the decoration has already been accepted by the
    // server, and the answer must pass on unchanged.
    dressed().catch(() => {})
    return answer
  }

  async function wear({ id }: Decoration): Promise<void> {
    // The open tab is also the kind of the decoration, because changing the tab clears the
    // selection.
    await transfer.run('wear', api.wear(id, state.tab).then(wearIt), {
      done(change) {
        // The answer holds only what changed, so it is laid over the shown profile: {
        // avatar_frame_img: 'image-2' } leaves the name as it was. The selection goes in the same
        // step, and the picture then comes from the profile.
        Object.assign(state, { profile: { ...shownProfile.value, ...change }, selected: null })
      },
      failed: error => tellAndAsk(error, '佩戴失败'),
    })
  }

  return withSession(session, {
    state,
    avatar: computed(() => normalizeAvatar(shownProfile.value)),
    name: computed(() => String(shownProfile.value?.name || shownProfile.value?.nickname || '')),
    items: computed(() => state.goods[state.tab]),
    /** What is worn, or tried on. */
    frame: computed(() => preview(GOODS.frame) ?? shownProfile.value?.avatar_frame_img ?? ''),
    honor: computed(() => preview(GOODS.title) ?? String(shownProfile.value?.honor_title_img ?? '')),

    async show(): Promise<void> {
      // Goes first, as it may bring the result of an exchange that ended while the page was
      // hidden. That sets the step to 'success', and the next line then keeps the selection, which
      // `closeExchange` still needs.
      transfer.show()
      if (!state.busy && !state.exchangeStep) state.selected = null
      await refresh()
    },

    hide(): void {
      account.cancel()
      // An open confirm or result step does not survive leaving the page.
      state.exchangeStep = ''
    },

    forget(): void {
      session.reset()
      account.reset()
      transfer.forget()
      // The chosen tab is kept; everything that belongs to the pupil goes.
      Object.assign(state, { failure: '', ready: false, profile: null, goods: nothing(), selected: null, exchangeStep: '' })
    },

    /** It has turned out that this pupil may choose. */
    async reveal(): Promise<void> {
      if (state.ready) return
      // A load begun while the goods were hidden does not bring them, so it is given up before the
      // new one starts.
      dropLoad(state)
      await refresh()
    },

    selectTab(tab: DecorationType): void {
      // The selection belongs to the tab it was made in. While a request runs the tab stays, since
      // its result refers to it.
      if (!state.busy) Object.assign(state, { tab, selected: null })
    },

    select(decoration: Decoration): void {
      if (mayChoose()) state.selected = decoration
    },

    /** The one button: what is owned is worn, everything else exchanged. */
    confirmSelection(): void {
      if (!mayChoose() || !state.selected || state.exchangeStep) return
      if (state.selected.is_exchange) void wear(state.selected)
      else state.exchangeStep = 'confirm'
    },

    async exchange(): Promise<void> {
      const pupil = user()
      // Taken before the request, so that its result is applied to the same decoration and tab
      // whatever the state holds by then.
      const { selected, tab } = state
      // Only a confirmed choice is paid for. The step remains 'confirm' while the request runs, so
      // it is `busy` that holds back a second tap.
      if (!mayChoose() || !pupil || !selected || state.exchangeStep !== 'confirm') return
      // With 90 points and a price of 100 the pupil is told at once and no request is sent.
      if (!account.affords(selected)) return void (state.exchangeStep = 'insufficient')
      // Begun before the request, but settled by calling `pay` only when the exchange has
      // succeeded.
      const pay = account.beginPayment(selected)
      await transfer.run('exchange', api.exchange(pupil, selected.id).then(wearIt), {
        done() {
          // Builds new objects along the way, because the state is reactive only at its top level.
          // The item now counts as owned, so choosing it again wears it instead of paying twice.
          state.goods = { ...state.goods, [tab]: state.goods[tab].map(item => item.id === selected.id ? { ...item, is_exchange: true } : item) }
          state.exchangeStep = 'success'
          pay()
          // The exchange stands even if the new balance cannot be fetched, so that error is
          // ignored.
          account.refresh().catch(() => {})
        },
        failed: error => tellAndAsk(error, '兑换失败'),
      })
    },

    closeExchange(): void {
      if (state.busy) return
      // Read before the step is cleared. Closing the confirm step or the notice of too few points
      // leaves the decoration tried on.
      const isDone = state.exchangeStep === 'success'
      state.exchangeStep = ''
      if (!isDone) return
      // It is worn already, and stays on the avatar until the new profile says so.
      const { selected, tab } = state
      const worn = tab === GOODS.frame ? 'avatar_frame_img' : 'honor_title_img'
      // Written before the selection is cleared, or the old picture would return until the profile
      // arrives. Frame 1, for example, puts 'image-1' into `avatar_frame_img`.
      if (selected) state.profile = { ...shownProfile.value!, [worn]: selected.show_img ?? '' }
      state.selected = null
      void refresh()
    },
  }) satisfies PageModel & Record<string, unknown>
}

export type AvatarDecorations = ReturnType<typeof AvatarDecorationModel>
