import { miniPrograms } from '@/core/config/settings'
import { ExternalOpener } from '@/core/external/opener'
import { messageOf } from '@/core/messageOf'
import { appRouter } from '@/core/router/router'
import { topPage } from '@/platform/pages'

// Repeatable: a pupil who taps the tab twice within a second must not end on the empty page.
const openHome = () => void appRouter.navigate('switchTab', { url: '/pages/index/index' }, { repeatable: true })

/** The hand-over ends with this when the pupil leaves before the other app has opened. */
const LEFT_TOO_EARLY = '操作已取消'

/** English is learnt in a mini program of its own. The tab leads there, and home on the way back. */
export function createEnglishTab({ goHome = openHome, opener = ExternalOpener } = {}) {
  let alive = true
  let visible = false
  let opening = false
  /** The pupil was sent over and is to be led home on the return, whether the other app has answered or not. */
  let pending = false

  async function handOver(): Promise<void> {
    opening = pending = true
    const page = topPage()
    try {
      await opener.openMiniProgram({ appId: miniPrograms.english.appId, path: 'pages/index/index', allowFullScreen: false })
    }
    catch (error) {
      const isAwaited = alive && pending && topPage() === page
      pending = isAwaited && !visible && messageOf(error) !== LEFT_TOO_EARLY
      if (isAwaited && visible) goHome()
    }
    opening = false
  }

  return {
    show() {
      visible = true
      if (!alive) return
      // While the last hand-over isn't over, another one can't begin: nothing would come after the empty page.
      if (!pending && !opening) return void handOver()
      pending = false
      goHome()
    },
    hide() {
      visible = false
    },
    dispose() {
      alive = visible = false
    },
  }
}
