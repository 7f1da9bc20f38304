export const screens = {
  'pages/appLogin/index': () => import('./login/LoginPage.vue'),
  'pages/appScanLogin/index': () => import('./scanLogin/ScanLoginPage.vue'),
  'pkgStudy/pages/pmwqLogin/index': () => import('./channelLogin/ChannelLoginPage.vue'),
}
