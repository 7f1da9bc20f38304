import { computed, shallowRef, watch } from 'vue'
import { useAdverts } from '@/components/adverts/useAdverts'
import { advertService } from '@/core/adverts'
import type { AdvertItem } from '@/core/adverts/service'
import { openAdTarget } from '@/core/adverts/targets'
import type { Textbook } from '@/core/books/textbook'
import { useBackHandler } from '@/core/page/useBackHandler'
import { appendQuery } from '@/core/router/url'
import { analytics } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { loadImage } from '@/platform/images'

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
  const adverts = useAdverts({ code: CODE }, () => props.active && props.ready && props.privacyAllowed && props.user?.userid, (offered) => {
    const chosen = advertService.selectPopup(offered)
    if (!chosen) return []
    report('popup', chosen)
    return [chosen]
  })
  const offered = computed(() => adverts.value?.[0])
  /** Comes with its picture: before that there would be only the dark page, and a tap would open what nobody sees. */
  const drawn = shallowRef<AdvertItem>()
  watch(offered, async (item) => {
    if (item && await loadImage(item.image_url).catch(() => null)) drawn.value = item
  }, { immediate: true })
  const popup = computed(() => props.privacyAllowed && drawn.value === offered.value ? drawn.value : undefined)

  const report = (pop_up_event: 'popup' | 'click', { name }: AdvertItem) =>
    analytics.report('pop_up_ad', { pop_up_name: name, pop_up_event, pop_up_url: '/pages/index/index' })

  const close = () => { adverts.value = [] }

  function open(): void {
    const item = popup.value
    if (!item) return
    if (isHeld(item)) return showToast({ title: '请长按图片识别' })
    void openAdTarget(targetOf(item, props.book))
    report('click', item)
    close()
  }

  useBackHandler(() => props.active && !!popup.value, () => popup.value && isClosable(popup.value) ? close() : false, () => PRIORITY)

  return { popup, open, close, isClosable }
}
