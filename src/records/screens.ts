/**
 * Maps each page path to a function that imports its component, so a page's code is loaded only
 * when that function is called. The paths are written without a leading slash, unlike those used
 * for navigation.
 */
export const screens = {
  'pkgStudy/pages/studyReport/index': () => import('./studyReport/StudyReportPage.vue'),
  'pkgStudy/pages/vacationPlans/index': () => import('./holidayCards/VacationPlansPage.vue'),
  'pkgStudy/pages/historyRank/index': () => import('./historyRank/HistoryRankPage.vue'),
  'pkgStudy/pages/learningReport/learningReport': () => import('./learningReport/LearningReportPage.vue'),
  'pkgStudy/pages/winterVacationPlan/index': () => import('./plans/WinterPlanPage.vue'),
  'pkgStudy/pages/summerVacationPlan/index': () => import('./plans/SummerPlanPage.vue'),
  'pkgStudy/pages/finalReviewPlans/index': () => import('./plans/FinalReviewPlanPage.vue'),
  'pkgStudy/pages/learningRecords/index': () => import('./learningRecords/LearningRecordsPage.vue'),
}
