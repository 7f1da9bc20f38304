import { usePage } from '@/core/page/usePage'
import { miniProgramLinks } from '@/core/share/instances'
import { usePageShare } from '@/core/share/usePageShare'
import { writeClipboard } from '@/platform/clipboard'
import { teachApi } from '@/study/classes'
import { createHomeworkShare } from './homeworkShare'

/** Both pages that tell a teacher that homework was published. For use while a view is being set up. */
export function useHomeworkSharePage(summer: boolean) {
  const parts = { teach: teachApi, links: miniProgramLinks, writeClipboard }
  const page = usePage(() => createHomeworkShare(parts, summer))
  usePageShare((event = { from: 'menu' }) => page.share(event))
  return page
}
