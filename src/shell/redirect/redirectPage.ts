import { DeadEnd, isDeadEnd } from '@/core/api/errors'
import { ensureBootstrap } from '@/core/app/bootstrap'
import { distributionService, entrySource } from '@/core/entry'
import { requireLogin } from '@/core/router/login'
import { isPageGone } from '@/core/router/recover'
import { useSessionStore } from '@/core/session/stores'
import { showToast } from '@/platform/dialogs'
import { isLoginAsked, leadOn, openHome } from './leadOn'
import { sceneResolver } from './sceneLink'

const BROKEN = '链接已失效'

const collaborators = {
  ensureBootstrap, isPageGone, leadOn, openHome, isLoginAsked, requireLogin, showToast,
  resolve: (scene: string) => sceneResolver.resolve(scene),
  currentUser: () => useSessionStore().userInfo,
  keepLink: entrySource.keep.bind(entrySource),
  reportInvitation: distributionService.reportInvitation.bind(distributionService),
}

/** Opens what a scanned code or a short link stands for. */
export function createRedirectPage(parts = collaborators) {
  let alive = true

  /** Goes on after the page has been replaced. */
  async function reportSharer(started: Promise<unknown>, query: Record<string, string>): Promise<void> {
    await started
    const user = parts.currentUser()
    if (!user) parts.keepLink(query)
    else if (query.puid) await parts.reportInvitation(query.puid, user, query)
  }

  async function follow(scene: string): Promise<boolean> {
    const started = parts.ensureBootstrap().catch(() => {})
    const { url, query, navigationType } = await parts.resolve(scene)
    if (!alive) return true
    if (parts.isPageGone(url)) throw new DeadEnd(BROKEN)
    void reportSharer(started, query)
    return parts.leadOn(navigationType, url)
  }

  return {
    /** False when nothing has opened, and the pupil may try again. */
    async load(scene: string | undefined, ownUrl: string): Promise<boolean> {
      if (!scene) return parts.openHome()
      let isBroken = false
      const isOpen = await follow(scene).catch((error) => {
        isBroken = isDeadEnd(error)
        return false
      })
      if (parts.isLoginAsked()) {
        // After the login the link is followed anew, and only then is it known whom the sharer has invited.
        parts.requireLogin({ type: 'reLaunch', url: ownUrl })
        return true
      }
      if (!isBroken || !alive) return isOpen
      parts.showToast({ title: BROKEN })
      return parts.openHome()
    },
    dispose() {
      alive = false
    },
  }
}
