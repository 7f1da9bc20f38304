export const screens = {
  'pkgReading/pages/list/index': () => import('./list/ListPage.vue'),
  'pkgReading/pages/newDetail/index': () => import('./listen/ListenPage.vue'),
  'pkgReading/pages/newRead/index': () => import('./read/ReadPage.vue'),
  'pkgReading/pages/recite/index': () => import('./recite/RecitePage.vue'),
}
