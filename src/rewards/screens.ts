/**
 * Maps page paths to functions that import their components. An import starts only when its
 * function is called, so listing a page here doesn't load it.
 */
export const screens = {
  'pkgMember/pages/distributor/index': () => import('./distributor/DistributorBindPage.vue'),
  'pkgMember/pages/welfare/index': () => import('./welfare/WelfareCentrePage.vue'),
  'pkgMember/pages/welfareDetail/index': () => import('./welfare/WelfareDetailPage.vue'),
  'pkgActivity/pages/shareInvite/index': () => import('./invite/InviteActivityPage.vue'),
  'pkgActivity/pages/shareInvitePrize/index': () => import('./invite/PrizeListPage.vue'),
  'pkgStudy/pages/materialActivity/index': () => import('./material/MaterialActivityPage.vue'),
}
