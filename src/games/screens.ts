export const screens = {
  'pkgLiteracy/pages/gameHall/index': () => import('./hall/GameHallPage.vue'),
  'pkgLiteracy/pages/wordXxlChapterList/index': () => import('./elimination/chapters/XxlChapterListPage.vue'),
  'pkgLiteracy/pages/wordXxl/index': () => import('./elimination/game/XxlGamePage.vue'),
  'pkgLiteracy/pages/wordXxlScore/index': () => import('./elimination/report/XxlReportPage.vue'),
}
