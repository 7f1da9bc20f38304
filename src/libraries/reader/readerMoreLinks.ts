/*
 * Holds the study links as plain data: a short row of three and two tagged groups of four. Nothing
 * here navigates; titles, pictures and routes are fixed once the module has loaded.
 */
import { homePicture } from '@/artwork/homePicture'

/**
 * A link without hasBook leaves it undefined, which reads as false.
 */
interface Link { title: string, icon: string, route: string, hasBook?: boolean }

/**
 * Five links share this route, two of them in the row of three, so a route can't serve as a unique
 * key; within each list the titles can.
 */
const LESSONS = '/pkgReading/pages/list/index'
const MORNING = '/pkgLiteracy/pages/mornRead/index'

export const moreIcon = homePicture('zcxx')

export const footLinks: Link[] = [
  { title: '课文朗读', icon: homePicture('ldcp'), route: LESSONS, hasBook: true },
  { title: '每日晨读', icon: homePicture('mn_reading'), route: MORNING },
  { title: '背诵', icon: homePicture('bscp'), route: LESSONS, hasBook: true },
]

/** What else there is to study, with the open book and beyond it. */
export const ReaderMoreLinks: { tag: string, links: Link[] }[] = [
  {
    tag: '课本同步学',
    links: [
      { title: '听课文', icon: homePicture('tkw'), route: LESSONS, hasBook: true },
      { title: '朗读', icon: homePicture('ldcp'), route: LESSONS, hasBook: true },
      { title: '背诵', icon: homePicture('bscp'), route: LESSONS, hasBook: true },
      { title: '古诗词', icon: homePicture('poetry_icon'), route: '/pkgStudy/pages/poetry/index', hasBook: true },
    ],
  },
  {
    tag: '课外强化',
    links: [
      { title: '每日晨读', icon: homePicture('mn_reading'), route: MORNING },
      { title: '背诵计划', icon: homePicture('qmfx'), route: '/pkgLiteracy/pages/reviewClass/index' },
      { title: '绕口令', icon: homePicture('kl_icon'), route: '/pkgLiteracy/pages/rapRank/index' },
      { title: '课外朗读', icon: homePicture('sync-read'), route: '/pkgStudy/pages/extra/index' },
    ],
  },
]
