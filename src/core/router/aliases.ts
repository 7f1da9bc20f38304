// Where the pages of earlier versions are today. Old links and share cards still carry these paths.

const moved = (from: string, to: string, names: string): [string, string][] =>
  names.split(' ').map(name => [`${from}/pages/${name}/index`.replace(/^pages\/pages/, 'pages'), `${to}/pages/${name}/index`])

/**
 * Split at single spaces, so a second space in a row would add an alias for an empty name. Each
 * name makes one entry: newWord leads from subpackageB/pages/newWord/index to
 * pkgLiteracy/pages/newWord/index.
 */
const literacy = 'challengeReport challengeLanding newWord wordList wordSelect dictationOnline dictationOffline dictationOfflineReport dictationOfflineShare dictationOnlineReport dictationOnlineShare mornRead rapRank reading score scoreShare scoreRkl scoreRklShare reviewClass wordChapterList wordRead wordReadScore wordReadScoreShare wordXxl wordXxlChapterList wordXxlScore wordIdiomPk wordIdiomPkScore wordIdiomPkScoreShare mistakeBook gameHall typoLevelList typoGame typoReport'
/**
 * Names that kept their spelling when subpackageC became pkgHomework. The page summerPlan also has
 * an older path under pkgActivity, which is written out at the end of the map.
 */
const homework = 'homeworkCreateSuccess homeworkCreateSummerSuccess joinFamily classHomework classHomeworkDetail classJoin weeklyReport homeworkAnalysis createStudent classRank summerPlanHomework summerPlan customRead customHomeworkScore customHomeworkScoreShare customRecite customReciteScore classSetting wordWinterRead wordWinterReadScore classHomeworkTeacher wordXxlHomeworkScore twkInviteStudent joinClassAudit dictationPaper dictationUpload customizeDetail customizeUpload'

/**
 * Keys and targets have no leading slash: recoverMissingPage takes it off before the lookup and
 * puts it back for the navigation. A path without an entry leads to the home tab. From 'pages',
 * moved first makes pages/pages/list/index and then cuts it to pages/list/index. The pairs written
 * out singly either don't end in /index or moved apart from the rest of their package. If a key
 * appeared twice, the later target would win.
 */
export const LegacyRouteAliases: ReadonlyMap<string, string> = new Map([
  ...moved('pages', 'pkgReading', 'list score scoreShare newDetail newRead textbook recite reciteScore reciteScoreShare article rank likeRecord textbook_reading books'),
  ...moved('pages', 'pkgCommon', 'webview share'),
  ...moved('pages', 'pkgMember', 'distributor welfare welfareDetail'),
  ...moved('pages', 'pkgStudy', 'vacationPlans avatar poetry extra extraList learningRecords studyReport'),
  ...moved('pages', 'pkgDoc', 'chapters docList docDetail docDownload docDownloads'),
  ...moved('pkgSub', 'pkgStudy', 'winterVacationPlan summerVacationPlan feedback poetryTextbookRecit poetryPrimaryRecite poetryThreeHundred poetryAuthor poetryTheme poetryAuthorList materialActivity pmwqLogin avatar poetry extra extraList learningRecords historyRank studyReport finalReviewPlans'),
  ...moved('subpackageB', 'pkgLiteracy', literacy),
  ...moved('subpackageC', 'pkgHomework', homework),
  ...moved('subpackagePinyin', 'pkgPinyin', 'index detail'),
  ...moved('subpackageMirel', 'pkgRewards', 'mirelMall mirelTasks mirelGoodsDetail mirelRecords mirelExchangeOK reward'),
  ['pkgSub/pages/learningReport/learningReport', 'pkgStudy/pages/learningReport/learningReport'],
  ['pkgReading/pages/challengeLanding/index', 'pkgLiteracy/pages/challengeLanding/index'],
  ['pkgActivity/pages/historyRank/index', 'pkgStudy/pages/historyRank/index'],
  ['pkgActivity/pages/summerPlan/index', 'pkgHomework/pages/summerPlan/index'],
  ['pkgComponents/pages/empty', 'pages/index/index'],
])
