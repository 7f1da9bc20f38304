export const screens = {
  'pages/index/index': () => import('./index/HomePage.vue'),
}
