export const screens = {
  'pkgMember/pages/distributor/index': () => import('./distributor/DistributorBindPage.vue'),
  'pkgMember/pages/welfare/index': () => import('./welfare/WelfareCentrePage.vue'),
  'pkgMember/pages/welfareDetail/index': () => import('./welfare/WelfareDetailPage.vue'),
  'pkgStudy/pages/materialActivity/index': () => import('./material/MaterialActivityPage.vue'),
}
