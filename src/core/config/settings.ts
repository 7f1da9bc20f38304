import { ownOrigin } from '@/platform/device'

// Everything that a build may set. Without a setting the app talks to the server that it came from.
const env = import.meta.env
const here = ownOrigin()

export const apiConfig = Object.freeze({
  host: env.VITE_API_HOST || here,
  signSecret: env.VITE_SIGN_SECRET || '',
  productId: 'vxbl',
  version: '1.0',
})

export const urlBases = Object.freeze({
  static: env.VITE_STATIC_HOST || here,
  cos: env.VITE_COS_HOST || `${here}/cos`,
  site: env.VITE_SITE_HOST || here,
})

export const webPages = Object.freeze({
  agreement: `${urlBases.site}/web/agreement.html`,
  privacy: `${urlBases.site}/web/privacy.html`,
  feedback: `${urlBases.site}/web/feedback.html`,
  help: `${urlBases.site}/web/help.html`,
  complaints: `${urlBases.site}/web/feedback.html`,
  about: `${urlBases.site}/web/about.html`,
  cooperation: `${urlBases.site}/web/cooperation.html`,
  officialAccount: `${urlBases.site}/web/official-account.html`,
})

/** Host of the messaging app's public platform, whose page for writing articles is never shown in the app. */
export const publicPlatformHost = env.VITE_PUBLIC_PLATFORM_HOST || ''

export const logService = Object.freeze({
  endpoint: env.VITE_LOG_HOST || here,
  topics: { 'record-log': env.VITE_RECORD_LOG_TOPIC || 'record', 'realtime-log': env.VITE_REALTIME_LOG_TOPIC || 'realtime' },
})

/** Under this name the device remembers that the agreement and the privacy policy were accepted. */
export const consentRecordKey = 'terms-accepted'

/** What the sister product wants to know of a new account that came from there. Without an event name nothing is told. */
export const siblingAttribution = Object.freeze({
  appId: env.VITE_SIBLING_APP_ID || '',
  event: env.VITE_SIBLING_EVENT || '',
  params: { source: 'vxbl' },
})

const bucketAddress = env.VITE_UPLOAD_ADDRESS || `${urlBases.cos}/`

/** Where files are uploaded to. A build names the address with "{bucket}" and "{region}" in their places. */
export const uploadEndpoint = (bucket: string, region: string): string =>
  bucketAddress.replaceAll('{bucket}', bucket).replaceAll('{region}', region)

const appStoreId = env.VITE_APP_STORE_ID || '1000000001'

export const appUpdates = Object.freeze({
  appStoreId,
  bundleId: env.VITE_BUNDLE_ID || 'app.voxbell',
  lookupAddress: env.VITE_APP_STORE_LOOKUP || `${here}/phone/app-store/lookup`,
  appStorePageUrl: env.VITE_APP_STORE_PAGE || `${here}/phone/app-store/app/${appStoreId}`,
  /** Packages are taken from these domains and what lies below them. */
  downloadDomains: (env.VITE_DOWNLOAD_DOMAINS || 'voxbell.example').split(','),
})

/** Where readings are scored. */
export const speechServiceHost = env.VITE_SPEECH_HOST || `${here}/speech`

/** Parts of addresses by which avatars of the messaging app are recognised: its picture host, and its picture for people without one. */
export const avatarMarkers = Object.freeze({
  host: env.VITE_AVATAR_HOST_MARKER || '',
  defaultPicture: env.VITE_DEFAULT_AVATAR_MARKER || '',
})

/** The article that says how to reach the customer service. */
export const serviceArticle = env.VITE_SERVICE_ARTICLE || webPages.help

interface MiniProgram {
  appId: string
  name: string
  /** Begins with "gh_". */
  userName: string
}

const localPrograms = {
  product: { appId: 'wxvoxbell000000001', name: 'Voxbell', userName: 'gh_voxbell01' },
  english: { appId: 'wxvoxbell000000002', name: 'Voxbell 英语', userName: 'gh_voxbell02' },
  family: { appId: 'wxvoxbell000000003', name: 'Voxbell 家庭号', userName: 'gh_voxbell03' },
  teacher: { appId: 'wxvoxbell000000004', name: 'Voxbell 老师', userName: 'gh_voxbell04' },
  lessons: { appId: 'wxvoxbell000000005', name: 'Voxbell 小课堂', userName: 'gh_voxbell05' },
  maths: { appId: 'wxvoxbell000000006', name: 'Voxbell 口算', userName: 'gh_voxbell06' },
  writing: { appId: 'wxvoxbell000000007', name: 'Voxbell 练字', userName: 'gh_voxbell07' },
  science: { appId: 'wxvoxbell000000008', name: 'Voxbell 科学', userName: 'gh_voxbell08' },
  papers: { appId: 'wxvoxbell000000009', name: 'Voxbell 试卷', userName: 'gh_voxbell09' },
} satisfies Record<string, MiniProgram>

/** Our mini programs in the messaging app; no others are opened. A build names its own as JSON. */
export const miniPrograms: Readonly<Record<keyof typeof localPrograms, MiniProgram>> =
  env.VITE_MINI_PROGRAMS ? JSON.parse(env.VITE_MINI_PROGRAMS) : localPrograms

/** The learning apps that aren't offered to those for whom a partner pays. */
export const partnerHiddenTools: readonly string[] = (env.VITE_PARTNER_HIDDEN_TOOLS || 'lessons,papers').split(',')

/** What a shared card opens: the product's mini program, or this web page where mini programs can't be opened. */
export const shareCardTarget = Object.freeze({
  id: miniPrograms.product.userName,
  webUrl: env.VITE_SHARE_PAGE || `${urlBases.site}/`,
  /** For pages without a picture of their own. */
  cover: '/static/app/icons/192.png',
})

/** Opens the page behind a link that was pasted into a chat. */
export const shareLinkPage = env.VITE_SHARE_LINK_PAGE || `${urlBases.site}/web/open`

/** The chat with our customer service. */
export const customerService = Object.freeze({
  url: env.VITE_SERVICE_CHAT || `${urlBases.site}/web/service`,
  corpId: env.VITE_SERVICE_CORP || 'voxbell',
})

/** Under this name the messaging app finds our official account. A dialog asks to search for it, so the name itself says that there is none yet. */
export const officialAccountHandle = env.VITE_OFFICIAL_ACCOUNT || 'Voxbell语文（还没有开通）'

/** Invitations to the study groups begin with this. */
export const groupLinkBase = env.VITE_GROUP_LINK_BASE || `${urlBases.site}/web/group/`

/** The official account that sends the learning reports. */
export const subscribeAccountHandle = env.VITE_REPORT_ACCOUNT || 'Voxbell学习报告（还没有开通）'

const article = (name: string) => `${urlBases.site}/inside-page/article/${name}`

/** What pupils get who share a good report. */
export const welfareArticle = env.VITE_WELFARE_ARTICLE || article('reading-card')

/** How the prizes of the invite activity are redeemed. */
export const inviteSupportArticle = env.VITE_INVITE_SUPPORT_ARTICLE || article('invite-prizes')

/** Codes of the lottery's prizes, row by row; in the middle is the button that draws. */
export const lotteryGridCodes: readonly string[] =
  (env.VITE_LOTTERY_GRID || 'vip-lifetime,english-year,vip-year,writing-year,,points-1000,maths-year,lessons-year,reader-voucher').split(',')

/** How families get the study materials for which they have invited enough friends. */
export const welfareClaimArticle = env.VITE_WELFARE_CLAIM_ARTICLE || article('welfare-claim')

/** What families read about classes: how notices of homework arrive, how relatives join in, how a teacher's decision becomes known, how the summer plan works. */
export const homeworkNoticeArticleUrl = env.VITE_HOMEWORK_NOTICE_ARTICLE || article('homework-notice')
export const familyInviteGuideUrl = env.VITE_FAMILY_INVITE_GUIDE || article('family-invitation')
export const joinReviewNoticeUrl = env.VITE_JOIN_REVIEW_ARTICLE || article('join-review')
export const summerPlanArticleUrl = env.VITE_SUMMER_PLAN_ARTICLE || article('summer-plan')

/** Where pupils tell which gifts they miss in the mall, and how they receive what they exchanged points for. */
export const giftRequestArticle = env.VITE_GIFT_REQUEST_ARTICLE || article('gift-request')
export const exchangeClaimArticle = env.VITE_EXCHANGE_CLAIM_ARTICLE || article('exchange-claim')

/** Leads to our customer service when it is scanned. */
export const serviceCodePicture = env.VITE_SERVICE_CODE || `${urlBases.cos}/yy-static/images/service_code.png`

/** The pictures of classes and homework. */
export const homeworkPictures = `${urlBases.static}/assets/vxbl/homework`

/** Videos about studying well. Our mini program shows them; without any the daily report says nothing of them. */
export const strategyVideoIds: readonly string[] = (env.VITE_STRATEGY_VIDEOS ?? 'listen-first,read-aloud,recite-a-little,write-well,review-often,rest-enough').split(',').filter(Boolean)

/** On posters: whoever scans it gets to know the app. */
export const posterCodePicture = env.VITE_POSTER_CODE || `${urlBases.cos}/yy-static/images/poster_code.png`

interface AppTile {
  key: string
  /** The mini program; without one the tile stands for this app. */
  id?: string
  title: string
  icon: string
  notForPartners?: boolean
}

const tileIcon = (name: string) => `/static/app/tiles/${name}.png`

/** Our apps as shared reports offer them, this one first. A build names its own as JSON. */
export const appTiles: readonly AppTile[] = env.VITE_APP_TILES
  ? JSON.parse(env.VITE_APP_TILES)
  : [
      { key: 'product', id: miniPrograms.product.appId, title: '语文', icon: '/static/app/icons/192.png' },
      { key: 'english', id: miniPrograms.english.appId, title: '英语', icon: tileIcon('english') },
      { key: 'lessons', id: miniPrograms.lessons.appId, title: '小课堂', icon: tileIcon('lessons'), notForPartners: true },
      { key: 'family', id: miniPrograms.family.appId, title: '家庭号', icon: tileIcon('family') },
    ]

/** What the list of readers says about the featured ones. */
export const featuredReaderDescription = '语气亲切，吐字清楚'

/** Pictures that several subjects show. */
export const sharedPictures = env.VITE_SHARED_PICTURES || `${urlBases.static}/assets/vxbl/images/`

/** Whether each study plan is open (1), over (2) or still to come (any other number). */
export const planStatus = Object.freeze({
  winter: Number(env.VITE_WINTER_PLAN || 2),
  summer: Number(env.VITE_SUMMER_PLAN || 2),
  final: Number(env.VITE_FINAL_PLAN || 1),
})

/** Has the summer plan of 21 days as a table to print. */
export const planTableArticle = env.VITE_PLAN_TABLE_ARTICLE || article('plan-table')

/** Where the mini program with lessons begins: its subject, grade and stage. */
export const lessonsStart = env.VITE_LESSONS_START || '/pages/index/index?subject_id=1&grade_id=44&stage_id=1'

/** By this name the publisher of the textbooks knows the app. */
export const ebookAppId = env.VITE_EBOOK_APP || 'voxbell'
