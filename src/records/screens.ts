export const screens = {
  'pkgStudy/pages/learningRecords/index': () => import('./learningRecords/LearningRecordsPage.vue'),
}
