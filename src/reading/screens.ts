/**
 * Maps each page path of the reading package to a function that imports its component, so a page's
 * code is loaded when that function is called. The keys lack the leading slash that urls for
 * navigation carry: `/pkgReading/pages/newRead/index` there is `pkgReading/pages/newRead/index`
 * here.
 */
export const screens = {
  'pkgReading/pages/list/index': () => import('./list/ListPage.vue'),
  'pkgReading/pages/newDetail/index': () => import('./listen/ListenPage.vue'),
  'pkgReading/pages/newRead/index': () => import('./read/ReadPage.vue'),
  'pkgReading/pages/textbook/index': () => import('./textbook/TextbookPage.vue'),
  'pkgReading/pages/article/index': () => import('./article/ArticlePage.vue'),
  'pkgReading/pages/recite/index': () => import('./recite/RecitePage.vue'),
  'pkgReading/pages/likeRecord/index': () => import('./likes/LikeRecordPage.vue'),
  'pkgReading/pages/rank/index': () => import('./rank/RankPage.vue'),
  'pkgReading/pages/score/index': () => import('./report/ScorePage.vue'),
  'pkgReading/pages/scoreShare/index': () => import('./report/ScoreSharePage.vue'),
  'pkgReading/pages/reciteScore/index': () => import('./report/ReciteScorePage.vue'),
  'pkgReading/pages/reciteScoreShare/index': () => import('./report/ReciteScoreSharePage.vue'),
}
