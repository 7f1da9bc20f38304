/*
 * Loads one material for the signed-in user and decides whether it may be claimed. The page hooks
 * work in order: load stores the id from the query, show fetches by that id, and claim and share
 * then read the fetched detail. All of them share one shallow state, whose loaded flag keeps a
 * later show from fetching again until forget clears it.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { welfareClaimArticle } from '@/core/config/settings'
import { ExternalOpener } from '@/core/external/opener'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { fixRichTextImages } from '@/core/richText/fixImages'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { MemberService } from './memberService'
import type { WelfareItem } from './answers'

interface Parts {
  service?: Pick<MemberService, 'detail'>
  user?(): UserRecord | null
}

/** One study material, free for who has invited enough friends. */
export function createWelfareDetail({ service = new MemberService(), user = currentUser }: Parts = {}) {
  const session = new PageSession(user)
  const state = shallowReactive({ id: '', detail: {} as WelfareItem, loaded: false, loading: false, failure: '' })
  // Missing counts are taken as 0, so an empty detail yields 0 >= 0 and counts as enough; claim
  // therefore looks at detail.id first. With 2 invited of 3 needed this is false, with 3 of 3
  // true.
  const hasEnough = computed(() => (state.detail.invite_count ?? 0) >= (state.detail.user_amount ?? 0))

  async function fetch(): Promise<void> {
    const pupil = user()
    if (!session.visible || !pupil || state.loaded) return
    await loadPage(state, session, async (isWanted) => {
      // Without an id no request is sent; null then takes the same way as an unknown material and
      // ends in the DeadEnd below.
      const detail = state.id ? await service.detail(state.id, pupil.userid) : null
      // An answer that is no longer wanted is dropped before it can raise an error.
      if (!isWanted()) return
      if (!detail?.id) throw new DeadEnd('没有找到这份资料')
      Object.assign(state, { detail: { ...detail, content: fixRichTextImages(detail.content, true) }, loaded: true })
    }, '加载失败，请稍后重试')
  }

  return withSession(session, {
    state,
    hasEnough,

    claim(): void {
      if (!state.detail.id || !session.visible) return
      if (hasEnough.value) void ExternalOpener.openWebview(welfareClaimArticle)
      else showToast({ title: '邀请人数还不够，赶紧分享页面到微信群，邀请好友助力吧~' })
    },

    share() {
      // The defaults allow for sharing before the detail has arrived: the title is then empty and
      // the path falls back to this page.
      const { id, share_title = '', share_image, share_path } = state.detail
      return {
        title: share_title,
        imageUrl: share_image,
        path: share_path || '/pkgMember/pages/welfareDetail/index',
        params: { id: state.id, welfare_id: id, welfare_user: user()?.userid },
      }
    },

    load(query: Record<string, string>): void {
      state.id = query.id ?? ''
    },
    show(): Promise<void> {
      return fetch()
    },
    forget(): void {
      // state.id stays, because load alone sets it and the next show needs it to fetch the
      // material again.
      Object.assign(state, { detail: {}, loaded: false, failure: '' })
    },
  }) satisfies PageModel & Record<string, unknown>
}
