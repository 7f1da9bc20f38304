export const screens = {
  'pkgLiteracy/pages/challengeLanding/index': () => import('./challenge/ChallengeLandingPage.vue'),
  'pkgLiteracy/pages/challengeReport/index': () => import('./challenge/ChallengeReportPage.vue'),
  'pkgActivity/pages/dailyReadScore/index': () => import('./contest/DailyRankingPage.vue'),
  'pkgActivity/pages/dailyReadScoreShare/index': () => import('./contest/DailyRankingSharePage.vue'),
  'pkgActivity/pages/dailyReading/index': () => import('./contest/DailyReadingPage.vue'),
  'pkgActivity/pages/dailyReadingResult/index': () => import('./contest/DailyResultPage.vue'),
  'pkgLiteracy/pages/reviewClass/index': () => import('./review/ReviewPlanPage.vue'),
}
