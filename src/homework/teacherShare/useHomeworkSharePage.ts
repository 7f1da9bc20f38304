import { usePage } from '@/core/page/usePage'
import { useMembershipStore } from '@/core/session/stores'
import { miniProgramLinks } from '@/core/share/instances'
import { usePageShare } from '@/core/share/usePageShare'
import { writeClipboard } from '@/platform/clipboard'
import { teachApi } from '@/study/classes'
import { createHomeworkShare } from './homeworkShare'

/** Both pages that tell a teacher that homework was published. For use while a view is being set up. */
export function useHomeworkSharePage(summer: boolean) {
  const membership = useMembershipStore()
  const parts = { teach: teachApi, links: miniProgramLinks, user: () => membership.effectiveUser, writeClipboard }
  const page = usePage(() => createHomeworkShare(parts, summer))
  usePageShare((event = { from: 'menu' }) => page.share(event))
  return page
}
