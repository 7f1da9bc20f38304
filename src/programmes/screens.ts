/**
 * Maps page paths to the Vue components that draw them, each behind a dynamic import, so a page's
 * code is fetched only when its loader is called. The four score paths share this one loader and
 * so open the same component, whether a reading is the pupil's own or shared.
 */
const materialScore = () => import('./materialScore/MaterialScorePage.vue')

/**
 * Keys have no leading slash, while urls given to navigate do: '/pkgLiteracy/pages/reading/index'
 * there is 'pkgLiteracy/pages/reading/index' here.
 */
export const screens = {
  'pkgLiteracy/pages/score/index': materialScore,
  'pkgLiteracy/pages/scoreShare/index': materialScore,
  'pkgLiteracy/pages/scoreRkl/index': materialScore,
  'pkgLiteracy/pages/scoreRklShare/index': materialScore,
  'pkgLiteracy/pages/rapRank/index': () => import('./twisters/TongueTwisterPage.vue'),
  'pkgLiteracy/pages/reading/index': () => import('./material/MaterialReadingPage.vue'),
  'pkgLiteracy/pages/mornRead/index': () => import('./morning/MorningPlanPage.vue'),
  'pkgLiteracy/pages/challengeLanding/index': () => import('./challenge/ChallengeLandingPage.vue'),
  'pkgLiteracy/pages/challengeReport/index': () => import('./challenge/ChallengeReportPage.vue'),
  'pkgActivity/pages/dailyReadScore/index': () => import('./contest/DailyRankingPage.vue'),
  'pkgActivity/pages/dailyReadScoreShare/index': () => import('./contest/DailyRankingSharePage.vue'),
  'pkgActivity/pages/dailyReading/index': () => import('./contest/DailyReadingPage.vue'),
  'pkgActivity/pages/dailyReadingResult/index': () => import('./contest/DailyResultPage.vue'),
  'pkgLiteracy/pages/reviewClass/index': () => import('./review/ReviewPlanPage.vue'),
  'pkgStudy/pages/extra/index': () => import('./extra/ExtraShelfPage.vue'),
  'pkgStudy/pages/extraList/index': () => import('./extra/ExtraBookPage.vue'),
}
