import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { advertService } from '@/core/adverts'
import type { AdvertItem } from '@/core/adverts/service'
import { openAdTarget } from '@/core/adverts/targets'
import type { Textbook } from '@/core/books/textbook'
import { showFollowAccountModal } from '@/core/external/dialogs'
import { CustomerGroupResolver } from '@/core/external/studyGroups'
import { useBackHandler } from '@/core/page/useBackHandler'
import { appendQuery } from '@/core/router/url'
import { analytics } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'

interface HomePopupProps {
  user: UserRecord | null
  ready: boolean
  active: boolean
  /** Nothing else lies over the page, and an update is not on its way. */
  privacyAllowed: boolean
  book: Textbook | null
}

const CODE = 'POP_MAIN'
/** Above everything else that lies over the page. */
const PRIORITY = 999_999
/** Leads to lessons that are chosen by the textbook. */
const LESSONS_ADVERT = 9
const CHINESE = 1

const isHeld = (item: AdvertItem) => Number(item.can_longpress) === 1

/** A picture that is only held would stay forever without a way to close it. */
const isClosable = (item: AdvertItem) => Number(item.show_close) !== 2 || isHeld(item)

function targetOf(item: AdvertItem, book: Textbook | null): AdvertItem {
  const origin = item.nav_type === 'navigate' ? { ad_code: CODE, ad_id: item.id } : {}
  const lessons = Number(item.id) === LESSONS_ADVERT ? { subject_id: CHINESE, stage_id: book?.stage_id ?? '', grade_name: book?.book_name ?? '' } : {}
  return { ...item, nav_path: appendQuery(String(item.nav_path ?? ''), { ...origin, ...lessons }) }
}

/** The advert that welcomes the pupil: one for each time that the app is opened. */
export function useHomePopup(props: HomePopupProps) {
  const chosen = shallowRef<AdvertItem | null>(null)
  const groupLink = shallowRef('')
  let loading = false
  let done = false
  let alive = true
  onScopeDispose(() => { alive = false })

  const popup = computed(() => props.privacyAllowed ? chosen.value : null)
  const isWanted = () => alive && props.active && props.ready && props.privacyAllowed

  async function load(): Promise<void> {
    const id = props.user?.userid
    if (!id || loading || done || !isWanted()) return
    loading = true
    try {
      const offered = await advertService.load(CODE)
      if (!isWanted() || props.user?.userid !== id) return
      done = true
      chosen.value = advertService.selectPopup(offered)
      if (!chosen.value) return
      report('popup', chosen.value)
      if (chosen.value.nav_type !== 'group_chat') return
      const link = await CustomerGroupResolver.query()
      if (alive) groupLink.value = link
    }
    catch {
      // Without an answer the page stays free.
    }
    finally {
      loading = false
    }
  }

  const report = (pop_up_event: 'popup' | 'click', { name }: AdvertItem) =>
    analytics.report('pop_up_ad', { pop_up_name: name, pop_up_event, pop_up_url: '/pages/index/index' })

  const close = () => { chosen.value = null }

  function open(): void {
    const item = popup.value
    if (!item) return
    if (isHeld(item)) return showToast({ title: '请长按图片识别' })
    if (item.nav_type === 'follow_official') showFollowAccountModal()
    // Its own button opens the group.
    else if (item.nav_type !== 'group_chat') void openAdTarget(targetOf(item, props.book))
    report('click', item)
    close()
  }

  watch([() => props.active, () => props.ready, () => props.user?.userid, () => props.privacyAllowed], load, { immediate: true })
  useBackHandler(() => props.active && !!popup.value, () => popup.value && isClosable(popup.value) ? close() : false, () => PRIORITY)

  return { popup, groupLink, open, close, isClosable }
}
