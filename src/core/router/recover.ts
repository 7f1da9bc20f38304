import { isKnownRoute } from '@/platform/pageRoutes'
import { splitAddress } from '@/platform/query'
import { LegacyRouteAliases } from './aliases'
import { appRouter, type NavigationResult } from './router'
import { isTabPage } from './tabPages'
import { decodeQuery, type QueryValues, resolveRoute } from './url'

/** No page stands behind the address, not even under a newer path. */
export const isPageGone = (url: string): boolean => !isKnownRoute(splitAddress(resolveRoute(url)).route)

/** Opens what stands today at the place of a page that is gone, or the home tab. */
export function recoverMissingPage({ path, query }: { path: string, query?: QueryValues }, router = appRouter): Promise<NavigationResult> {
  const route = path.replace(/^\//, '').split('?')[0]!
  const target = LegacyRouteAliases.get(route) ?? 'pages/index/index'
  return router.navigate(isTabPage(target) ? 'reLaunch' : 'redirectTo', { url: '/' + target, params: decodeQuery(query) })
}
