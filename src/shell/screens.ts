import { LegacyRouteAliases } from '@/core/router/aliases'

const legacyPage = () => import('./redirect/LegacyPage.vue')

export const screens = {
  ...Object.fromEntries([...LegacyRouteAliases.keys()].map(path => [path, legacyPage])),
  'pages/appLogin/index': () => import('./login/LoginPage.vue'),
  'pages/appScanLogin/index': () => import('./scanLogin/ScanLoginPage.vue'),
  'pages/redirect/index': () => import('./redirect/RedirectPage.vue'),
  'pages/inside-page/index': () => import('./redirect/InsideEntryPage.vue'),
  'pages/handle/index': () => import('./redirect/HandlePage.vue'),
  'pkgCommon/pages/webview/index': () => import('./web/WebPage.vue'),
  'pkgCommon/pages/share/index': () => import('./redirect/ShareLandingPage.vue'),
  'pkgCommon/pages/inside-page/index': () => import('./web/InsidePage.vue'),
  'pkgStudy/pages/pmwqLogin/index': () => import('./channelLogin/ChannelLoginPage.vue'),
}
