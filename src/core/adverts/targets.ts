import { DefaultTextbooks } from '../books/defaultTextbooks'
import { sameId, type Textbook } from '../books/textbook'
import { showFollowAccountModal, showWeChatError } from '../external/dialogs'
import { ExternalOpener } from '../external/opener'
import { navigate } from '../router/router'
import { appendQuery } from '../router/url'
import type { AdvertItem } from './service'

/** Where an advert leads that its page opens itself. Both may be empty. */
export interface BannerTarget { path: string, appid: string }

/** Opens what an advert leads to. The study group is opened by a button of its own. */
export async function openAdTarget(
  { nav_type, nav_path, nav_appid }: Pick<AdvertItem, 'nav_type' | 'nav_path' | 'nav_appid'>,
  openCustom?: (target: BannerTarget) => void,
): Promise<void> {
  const target = String(nav_path ?? '')
  const appId = String(nav_appid ?? '')
  if (nav_type === 'custom') openCustom?.({ path: target, appid: appId })
  else if (nav_type === 'follow_official') showFollowAccountModal()
  else if (nav_type === 'miniapp') await ExternalOpener.openMiniProgram({ appId, path: target }).catch(showWeChatError)
  else if (nav_type === 'navigate' && target.startsWith('http')) await ExternalOpener.openWebview(target)
  else if (nav_type === 'navigate') await navigate('navigateTo', { url: target })
  else if (nav_type === 'switchTab') await navigate('switchTab', { url: target })
  else if (nav_type === 'redirect') await navigate('redirectTo', { url: target })
}

// Grade and stage of the sibling service for books that it doesn't know.
const ANY_GRADE = 47
const PRIMARY_SCHOOL = 1

/** Opens a page's own advert with the grade of the textbook. */
export async function openBookBanner(bookId: Textbook['book_id'], { path, appid }: Partial<BannerTarget>): Promise<void> {
  if (!appid) return
  const book = DefaultTextbooks.find(known => sameId(known.book_id, bookId))
  const grade = { grade_id: book?.pvw_grade_id || ANY_GRADE, stage_id: book?.stage_id || PRIMARY_SCHOOL }
  await ExternalOpener.openMiniProgram({ appId: appid, path: appendQuery(path || '/pages/index/index', grade) }).catch(showWeChatError)
}
