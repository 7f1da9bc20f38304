import { ensureBootstrap } from '@/core/app/bootstrap'
import { distributionService, entrySource } from '@/core/entry'
import { requireLogin } from '@/core/router/login'
import { useSessionStore } from '@/core/session/stores'
import { showToast } from '@/platform/dialogs'
import { isLoginAsked, leadOn, openHome } from './leadOn'
import { sceneResolver } from './sceneLink'

const collaborators = {
  ensureBootstrap, leadOn, openHome, isLoginAsked, requireLogin, showToast,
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
    void reportSharer(started, query)
    return parts.leadOn(navigationType, url)
  }

  return {
    async load(scene: string | undefined, ownUrl: string): Promise<void> {
      if (!scene) return void parts.openHome()
      const isOpen = await follow(scene).catch(() => false)
      // After the login the link is followed anew, and only then is it known whom the sharer has invited.
      if (parts.isLoginAsked()) return parts.requireLogin({ type: 'redirectTo', url: ownUrl })
      if (isOpen || !alive) return
      parts.showToast({ title: '链接已失效' })
      void parts.openHome()
    },
    dispose() {
      alive = false
    },
  }
}
