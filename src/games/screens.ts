export const screens = {
  'pkgLiteracy/pages/wordXxl/index': () => import('./elimination/game/XxlGamePage.vue'),
}
