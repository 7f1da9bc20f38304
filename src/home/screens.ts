export const screens = {
  'pages/index/index': () => import('./index/HomePage.vue'),
  'pages/user/index': () => import('./user/UserPage.vue'),
}
