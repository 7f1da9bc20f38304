export const screens = {
  'pkgReading/pages/list/index': () => import('./list/ListPage.vue'),
  'pkgReading/pages/newRead/index': () => import('./read/ReadPage.vue'),
}
