/**
 * Ties page routes to functions that import the Vue component for them. An import starts when its
 * function is called, not when the table is read, so listing a page here doesn't load it. Routes
 * that share a component share one function, and the component has to learn by other means which
 * address it serves.
 */
const redirect = () => import('./redirect/HomeworkRedirectPage.vue')
const customReport = () => import('./customReport/CustomReportPage.vue')

/**
 * The keys have no leading slash, while the urls given to `navigate` do. Pages such as
 * `createStudent` and `joinClassAudit` are also named as plain strings in the joining models, so a
 * renamed key must be changed there too. The routes given to `redirect` appear as keys of
 * `homeworkRedirects` as well.
 */
export const screens = {
  'pkgHomework/pages/classSetting/index': () => import('./classSetting/ClassSettingPage.vue'),
  'pkgHomework/pages/weeklyReport/index': () => import('./classReport/WeeklyReportPage.vue'),
  'pkgHomework/pages/homeworkAnalysis/index': () => import('./classReport/HomeworkAnalysisPage.vue'),
  'pkgHomework/pages/classRank/index': () => import('./classRank/ClassRankPage.vue'),
  'pkgHomework/pages/customHomeworkScore/index': customReport,
  'pkgHomework/pages/customReciteScore/index': customReport,
  'pkgHomework/pages/customHomeworkScoreShare/index': customReport,
  'pkgHomework/pages/customRead/index': () => import('./customText/CustomReadPage.vue'),
  'pkgHomework/pages/customRecite/index': () => import('./customText/CustomRecitePage.vue'),
  'pkgHomework/pages/classJoin/index': () => import('./joining/ClassJoinPage.vue'),
  'pkgHomework/pages/createStudent/index': () => import('./joining/StudentJoinPage.vue'),
  'pkgHomework/pages/joinClassAudit/index': () => import('./joining/JoinAuditPage.vue'),
  'pkgHomework/pages/classHomework/index': () => import('./classHomework/ClassHomeworkPage.vue'),
  'pkgHomework/pages/classHomeworkDetail/index': () => import('./classHomeworkDetail/ClassHomeworkDetailPage.vue'),
  'pkgHomework/pages/wordWinterRead/index': redirect,
  'pkgHomework/pages/wordWinterReadScore/index': redirect,
  'pkgHomework/pages/wordXxlHomeworkScore/index': redirect,
  'pkgHomework/pages/dictationPaper/index': () => import('./dictation/DictationPaperPage.vue'),
  'pkgHomework/pages/customizeDetail/index': () => import('./customizeDetail/CustomizeDetailPage.vue'),
  'pkgHomework/pages/customizeUpload/index': () => import('./customizeUpload/CustomizeUploadPage.vue'),
  'pkgHomework/pages/summerPlanHomework/index': () => import('./summerPlan/SummerPlanHomeworkPage.vue'),
  'pkgHomework/pages/summerPlan/index': () => import('./summerPlan/SummerCampPage.vue'),
  'pkgActivity/pages/summerPlanIntro/index': () => import('./summerPlan/SummerPlanIntroPage.vue'),
  'pkgHomework/pages/dictationUpload/index': () => import('./upload/DictationUploadPage.vue'),
}
