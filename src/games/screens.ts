/**
 * Maps the path of each page to a function that imports its component, so a page's code is fetched
 * only when that function is called. Eight paths, a report and a landing for each of four arcade
 * games, share this one loader and therefore one component.
 */
const gameResult = () => import('./arcade/reports/GameResultPage.vue')

/**
 * The keys have no leading slash, whereas `navigate` and shared cards are given the path with one.
 * The idiom report puts the path of its share page into the cards it hands out, so a renamed key
 * would leave cards already sent without their page.
 */
export const screens = {
  'pkgLiteracy/pages/gameHall/index': () => import('./hall/GameHallPage.vue'),
  'pkgLiteracy/pages/wordXxlChapterList/index': () => import('./elimination/chapters/XxlChapterListPage.vue'),
  'pkgLiteracy/pages/wordXxl/index': () => import('./elimination/game/XxlGamePage.vue'),
  'pkgLiteracy/pages/wordXxlScore/index': () => import('./elimination/report/XxlReportPage.vue'),
  'pkgLiteracy/pages/typoLevelList/index': () => import('./typo/map/TypoLevelMapPage.vue'),
  'pkgLiteracy/pages/typoGame/index': () => import('./typo/game/TypoGamePage.vue'),
  'pkgLiteracy/pages/typoReport/index': () => import('./typo/report/TypoReportPage.vue'),
  'pkgLiteracy/pages/wordIdiomPk/index': () => import('./idiom/match/IdiomPkPage.vue'),
  'pkgLiteracy/pages/wordIdiomPkScore/index': () => import('./idiom/report/IdiomReport.vue'),
  'pkgLiteracy/pages/wordIdiomPkScoreShare/index': () => import('./idiom/report/IdiomReportSharePage.vue'),
  'pkgGame/pages/wordNinja/index': () => import('./arcade/ninja/WordNinjaPage.vue'),
  'pkgGame/pages/chapterSelect/index': () => import('./arcade/chapters/ChapterSelectPage.vue'),
  'pkgGame/pages/ninjaReport/index': gameResult,
  'pkgGame/pages/ninjaLanding/index': gameResult,
  'pkgGame/pages/whackMoleReport/index': gameResult,
  'pkgGame/pages/whackMoleLanding/index': gameResult,
  'pkgGame/pages/balloonReport/index': gameResult,
  'pkgGame/pages/balloonLanding/index': gameResult,
  'pkgGame/pages/wordTowerDefenseReport/index': gameResult,
  'pkgGame/pages/wordTowerDefenseLanding/index': gameResult,
}
