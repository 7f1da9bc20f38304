/**
 * Ties each route of these pages to a function that imports its component, so a page's code is
 * loaded when its function is called. The keys have no leading slash, unlike the addresses given
 * to navigate.
 */
const poetryCatalog = () => import('./poetry/catalog/PoetryCatalogPage.vue')

/**
 * Five poetry routes share one loader and so one component; what differs between them has to come
 * from the route or its query.
 */
export const screens = {
  'pkgReading/pages/textbook_reading/index': () => import('./reader/TextbookReadingPage.vue'),
  'pkgReading/pages/books/index': () => import('./shelf/BookShelfPage.vue'),
  'pkgStudy/pages/poetry/index': () => import('./poetry/hub/PoetryHubPage.vue'),
  'pkgStudy/pages/poetryAuthorList/index': () => import('./poetry/poets/PoetListPage.vue'),
  'pkgStudy/pages/poetryTextbookRecit/index': poetryCatalog,
  'pkgStudy/pages/poetryPrimaryRecite/index': poetryCatalog,
  'pkgStudy/pages/poetryThreeHundred/index': poetryCatalog,
  'pkgStudy/pages/poetryAuthor/index': poetryCatalog,
  'pkgStudy/pages/poetryTheme/index': poetryCatalog,
  'pkgDoc/pages/chapters/index': () => import('./documents/chapters/DocChaptersPage.vue'),
  'pkgDoc/pages/docList/index': () => import('./documents/list/DocListPage.vue'),
  'pkgDoc/pages/docDetail/index': () => import('./documents/detail/DocDetailPage.vue'),
  'pkgDoc/pages/docDownload/index': () => import('./documents/download/DocDownloadPage.vue'),
  'pkgDoc/pages/docDownloads/index': () => import('./documents/downloads/DocDownloadsPage.vue'),
}
