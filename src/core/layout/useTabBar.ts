import { watch } from 'vue'
import { setTabBarHidden } from '@/platform/tabBar'
import { usePageEvents } from '@/platform/usePage'
import { checkLoginForPage } from '../router/login'

// What the platform was last asked for, by whichever tab page.
let requested = false
let requests = 0

function requestHidden(hidden: boolean): void {
  if (hidden === requested) return
  requested = hidden
  const request = ++requests
  setTabBarHidden(hidden).catch(() => {
    if (request === requests) requested = !hidden
  })
}

/** Binds a tab page to the tab bar, which disappears while `hide` is true. A guest is sent to the login page. */
export function useTabBar(hide: () => boolean = () => false): void {
  let active = false
  const apply = () => {
    if (active) requestHidden(hide())
  }
  usePageEvents({
    show() {
      active = checkLoginForPage()
      apply()
    },
    ready: apply,
    hide: () => { active = false },
  })
  watch(hide, apply, { flush: 'sync' })
}
