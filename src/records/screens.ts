export const screens = {
  'pkgStudy/pages/historyRank/index': () => import('./historyRank/HistoryRankPage.vue'),
  'pkgStudy/pages/learningReport/learningReport': () => import('./learningReport/LearningReportPage.vue'),
  'pkgStudy/pages/learningRecords/index': () => import('./learningRecords/LearningRecordsPage.vue'),
}
