/**
 * Maps page paths to functions that import the page's component, so a page's code is loaded only
 * when its function is called. Loaders used under several paths are named constants; the others
 * are written in place.
 */
const dictationReport = () => import('./dictationReport/DictationReportPage.vue')
/**
 * Serves both the score path and its share path. The loader isn't told which one was asked for, so
 * the component has to tell them apart by other means if it needs to.
 */
const wordReadReport = () => import('./wordReadReport/WordReadScorePage.vue')

/**
 * The keys must match the requested paths exactly; another path finds undefined here.
 */
export const screens = {
  'pkgLiteracy/pages/wordChapterList/index': () => import('./chapters/WordChapterListPage.vue'),
  'pkgLiteracy/pages/wordList/index': () => import('./wordList/WordListPage.vue'),
  'pkgLiteracy/pages/newWord/index': () => import('./newWord/NewWordPage.vue'),
  'pkgLiteracy/pages/mistakeBook/index': () => import('./mistakes/MistakeBookPage.vue'),
  'pkgLiteracy/pages/wordSelect/index': () => import('./wordSelect/WordSelectPage.vue'),
  'pkgLiteracy/pages/wordRead/index': () => import('./wordRead/WordReadPage.vue'),
  'pkgLiteracy/pages/wordReadScore/index': wordReadReport,
  'pkgLiteracy/pages/wordReadScoreShare/index': wordReadReport,
  'pkgLiteracy/pages/dictationOnline/index': () => import('./dictationOnline/OnlineDictationPage.vue'),
  'pkgLiteracy/pages/dictationOffline/index': () => import('./dictationOffline/PaperDictationPage.vue'),
  'pkgLiteracy/pages/dictationOnlineReport/index': dictationReport,
  'pkgLiteracy/pages/dictationOnlineShare/index': dictationReport,
  'pkgLiteracy/pages/dictationOfflineReport/index': dictationReport,
  'pkgLiteracy/pages/dictationOfflineShare/index': dictationReport,
  'pkgPinyin/pages/index/index': () => import('./pinyin/alphabet/AlphabetPage.vue'),
  'pkgPinyin/pages/detail/index': () => import('./pinyin/phoneme/PhonemePage.vue'),
}
