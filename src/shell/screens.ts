export const screens = {
  'pages/appBoot/index': () => import('./boot/BootPage.vue'),
}
