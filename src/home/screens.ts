/**
 * Joins page paths to loaders, so a page's component is imported only when its loader runs.
 */
export const screens = {
  'pages/ulka/index': () => import('./english/EnglishTabPage.vue'),
  'pages/olvo/index': () => import('./toolbox/ToolboxPage.vue'),
  'pages/user/index': () => import('./user/UserPage.vue'),
  'pkgStudy/pages/feedback/index': () => import('./feedback/FeedbackPage.vue'),
}
