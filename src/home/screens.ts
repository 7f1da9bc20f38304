export const screens = {
  'pages/user/index': () => import('./user/UserPage.vue'),
}
