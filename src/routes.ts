/*
 * Turns a compact table into the flat list of routes. A row of packages gives a package, a subject
 * and page names parted by blanks; pathOf makes the path of each page, and options adds what is
 * special about it. The subject stays on the route, since loadView uses it to pick the module that
 * holds the view. A package may fill several rows where its subjects alternate, and the order of
 * rows and names becomes the order of routes.
 */
import type { PageOptions, PageRoute } from '@/platform/pageRoutes'

/**
 * Each name is also a folder next to this module: loadView and the routes test put it into
 * `./${subject}/screens.ts`. A new subject therefore needs a folder of that name with a screens.ts
 * in it.
 */
export type Subject = 'shell' | 'reading' | 'home' | 'literacy' | 'records' | 'programmes' | 'homework' | 'games' | 'libraries' | 'rewards'

/**
 * loadView receives a plain PageRoute and casts it to this type, so the compiler doesn't notice a
 * route without a subject; outside the two pages loaded at once, its import would then fail.
 */
export interface ScreenRoute extends PageRoute { subject: Subject }

// Every screen in order, by package; the subject's screens.ts says which view stands behind a path.
const packages: [name: string, subject: Subject, pages: string][] = [
  ['pages', 'shell', 'appBoot appLogin appScanLogin'],
  ['pages', 'home', 'index user ulka'],
  ['pages', 'shell', 'redirect'],
  ['pages', 'home', 'olvo'],
  ['pages', 'shell', 'inside-page handle'],
  // Paths of earlier versions: they lead to today's page.
  ['pages', 'shell', 'list webview score scoreShare newDetail newRead share textbook recite reciteScore reciteScoreShare article rank distributor likeRecord textbook_reading books welfare welfareDetail vacationPlans'],
  ['pkgCommon', 'shell', 'webview share inside-page'],
  ['pkgReading', 'reading', 'list score scoreShare newDetail newRead textbook recite reciteScore reciteScoreShare article rank likeRecord'],
  ['pkgReading', 'libraries', 'textbook_reading books'],
  ['pkgMember', 'rewards', 'distributor welfare welfareDetail'],
  ['pkgStudy', 'records', 'vacationPlans winterVacationPlan summerVacationPlan learningReport'],
  ['pkgStudy', 'home', 'feedback'],
  ['pkgStudy', 'libraries', 'poetryTextbookRecit poetryPrimaryRecite poetryThreeHundred poetryAuthor poetryTheme poetryAuthorList'],
  ['pkgStudy', 'rewards', 'materialActivity'],
  ['pkgStudy', 'shell', 'pmwqLogin'],
  ['pkgStudy', 'rewards', 'avatar'],
  ['pkgStudy', 'libraries', 'poetry'],
  ['pkgStudy', 'programmes', 'extra extraList'],
  ['pkgStudy', 'records', 'learningRecords historyRank studyReport finalReviewPlans'],
  ['pkgLiteracy', 'programmes', 'challengeReport challengeLanding'],
  ['pkgLiteracy', 'literacy', 'newWord wordList wordSelect dictationOnline dictationOffline dictationOfflineReport dictationOfflineShare dictationOnlineReport dictationOnlineShare'],
  ['pkgLiteracy', 'programmes', 'mornRead rapRank reading score scoreShare scoreRkl scoreRklShare reviewClass'],
  ['pkgLiteracy', 'literacy', 'wordChapterList wordRead wordReadScore wordReadScoreShare'],
  ['pkgLiteracy', 'games', 'wordXxl wordXxlChapterList wordXxlScore wordIdiomPk wordIdiomPkScore wordIdiomPkScoreShare'],
  ['pkgLiteracy', 'literacy', 'mistakeBook'],
  ['pkgLiteracy', 'games', 'gameHall typoLevelList typoGame typoReport'],
  ['pkgHomework', 'homework', 'homeworkCreateSuccess homeworkCreateSummerSuccess joinFamily classHomework classHomeworkDetail classJoin createStudent classRank summerPlanHomework summerPlan customRead customHomeworkScore customHomeworkScoreShare customRecite customReciteScore classSetting wordWinterRead wordWinterReadScore classHomeworkTeacher wordXxlHomeworkScore twkInviteStudent joinClassAudit dictationPaper dictationUpload customizeDetail customizeUpload weeklyReport homeworkAnalysis'],
  ['pkgPinyin', 'literacy', 'index detail'],
  ['pkgRewards', 'rewards', 'mirelMall mirelTasks mirelGoodsDetail mirelRecords mirelExchangeOK reward'],
  ['pkgActivity', 'programmes', 'dailyReadScore dailyReadScoreShare dailyReading dailyReadingResult'],
  ['pkgActivity', 'homework', 'summerPlanIntro'],
  ['pkgActivity', 'rewards', 'shareInvite shareInvitePrize'],
  ['pkgReferenceBook', 'programmes', 'transfer qvlrListen qvlrList qvlrRead qvlrScore qvlrScoreShare'],
  ['pkgSyncRead', 'programmes', 'index reading score scoreShare'],
  ['pkgDoc', 'libraries', 'docDownload docList docDetail chapters docDownloads'],
  ['pkgGame', 'games', 'polyphoneSort wordTowerDefense wordTowerDefenseReport wordTowerDefenseLanding whackMole balloonBattle wordNinja ninjaReport ninjaLanding whackMoleReport whackMoleLanding balloonReport balloonLanding chapterSelect chaiziLanding chaiziGame'],
]

/**
 * One object stands behind many entries below, so it must not be changed in place: a change would
 * reach all the pages that refer to it directly.
 */
const still: PageOptions = { disableScroll: true }
/**
 * The position is given by hand and can't be taken from packages: there user comes before ulka and
 * olvo, while its tab index is 3, after theirs.
 */
const tab = (tabBarIndex: number): PageOptions => ({ isTabBar: true, tabBarIndex, isQuit: true })

/** What sets a page apart; every other page scrolls, stands upright and has no title of its own. */
const options: Record<string, PageOptions> = {
  'pages/appBoot': { isEntry: true, isQuit: true, ...still },
  'pages/index': tab(0),
  'pages/ulka': tab(1),
  'pages/olvo': tab(2),
  'pages/user': tab(3),
  'pkgGame/wordTowerDefense': { pageOrientation: 'landscape', ...still },
  'pkgGame/polyphoneSort': { ...still, title: '多音字分拣' },
  'pkgGame/whackMole': still,
  'pkgGame/balloonBattle': still,
  'pkgGame/wordNinja': still,
  'pkgGame/chapterSelect': still,
  'pkgGame/chaiziLanding': { title: '拆字游戏' },
  'pkgGame/chaiziGame': { title: '拆字游戏' },
  'pkgLiteracy/typoGame': { ...still, title: '消灭错别字' },
  'pkgLiteracy/typoReport': { ...still, title: '消灭错别字' },
  'pkgLiteracy/typoLevelList': still,
  'pkgLiteracy/wordXxlChapterList': still,
  'pkgLiteracy/challengeReport': { title: 'PK 战报' },
  'pkgLiteracy/challengeLanding': { title: '挑战准备' },
  'pkgLiteracy/gameHall': { title: '游戏大厅' },
  'pkgLiteracy/dictationOnline': still,
  'pkgHomework/dictationPaper': { title: '纸笔听写' },
  'pkgHomework/dictationUpload': { title: '上传听写照片' },
  'pkgReading/list': still,
  'pkgStudy/poetryTextbookRecit': still,
  'pkgStudy/poetryPrimaryRecite': still,
  'pkgStudy/poetryThreeHundred': still,
  'pkgStudy/poetryTheme': still,
  'pkgStudy/poetryAuthorList': still,
  'pkgDoc/docDetail': still,
}

/**
 * The result has no leading slash. loadView and the boot page compare paths in this form, as in
 * 'pages/index/index', whereas a url for navigation has the slash in front.
 */
function pathOf(name: string, page: string): string {
  // The package 'pages' gets no second pages folder: 'user' becomes pages/user/index, while
  // 'docList' of pkgDoc becomes pkgDoc/pages/docList/index.
  if (name === 'pages') return `pages/${page}/index`
  // learningReport is the exception, ending in its own name instead of index. Views are looked up
  // by the whole path, so the key in the subject's screens.ts must have the same ending.
  return page === 'learningReport' ? `${name}/pages/learningReport/learningReport` : `${name}/pages/${page}/index`
}

/**
 * Options are looked up by package and page, not by the finished path: 'pkgGame/whackMole' finds
 * its entry although the path is pkgGame/pages/whackMole/index. A key that matches no page is
 * passed over silently, so a page renamed in packages must be renamed in options too. The package
 * belongs in the key because names repeat: 'share' exists in pages and in pkgCommon. Names must be
 * parted by exactly one blank, as a doubled one would yield a page with an empty name.
 */
export const routes: ScreenRoute[] = packages.flatMap(([name, subject, pages]) =>
  pages.split(' ').map(page => ({ path: pathOf(name, page), subject, options: options[`${name}/${page}`] ?? {} })))
