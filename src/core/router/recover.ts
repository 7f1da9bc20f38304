import { LegacyRouteAliases } from './aliases'
import { appRouter, type NavigationResult } from './router'
import { isTabPage } from './tabPages'
import { decodeQuery, type QueryValues } from './url'

/** Opens what stands today at the place of a page that is gone, or the home tab. */
export function recoverMissingPage({ path, query }: { path: string, query?: QueryValues }, router = appRouter): Promise<NavigationResult> {
  const route = path.replace(/^\//, '').split('?')[0]!
  const target = LegacyRouteAliases.get(route) ?? 'pages/index/index'
  return router.navigate(isTabPage(target) ? 'reLaunch' : 'redirectTo', { url: '/' + target, params: decodeQuery(query) })
}
