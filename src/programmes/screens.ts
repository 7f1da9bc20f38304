export const screens = {
  'pkgLiteracy/pages/challengeLanding/index': () => import('./challenge/ChallengeLandingPage.vue'),
  'pkgLiteracy/pages/challengeReport/index': () => import('./challenge/ChallengeReportPage.vue'),
}
