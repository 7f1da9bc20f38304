export const screens = {
  'pkgMember/pages/distributor/index': () => import('./distributor/DistributorBindPage.vue'),
  'pkgMember/pages/welfare/index': () => import('./welfare/WelfareCentrePage.vue'),
  'pkgMember/pages/welfareDetail/index': () => import('./welfare/WelfareDetailPage.vue'),
}
