export const screens = {
  'pages/ulka/index': () => import('./english/EnglishTabPage.vue'),
  'pages/user/index': () => import('./user/UserPage.vue'),
}
