import { practiceModes } from '../../practice/modes'
import type { ReportKind } from '../records'

interface KindTraits {
  word: string
  page: string
  /** Where others see the report. */
  sharedPage: string
  practicePage: string
  /** Under this key the practice finds which paragraphs are wanted. */
  handOverKey: string
  /** What the server calls a liked record of this kind. */
  likedAs: string
  /** How the practice names itself when it opens the report. */
  openedFresh: string
  flowerLimit: number
  /** The points task that a fresh report completes, by where the practice was entered. */
  pointsTasks: Record<string, string | undefined>
}

/** Practice and report open each other, and hand things over under the same names. */
function sharedWithPractice(kind: ReportKind) {
  const { word, page, handOverKey, reportFrom, reportPath, pointsTasks } = practiceModes[kind]
  return { word, handOverKey, pointsTasks, openedFresh: reportFrom, practicePage: `/${page}`, page: reportPath.slice(1) }
}

/** What reports of readings and recitations say and open differently. */
export const reportKinds: Record<ReportKind, KindTraits> = {
  read: {
    ...sharedWithPractice('read'),
    sharedPage: 'pkgReading/pages/scoreShare/index',
    likedAs: 'textbook_read',
    flowerLimit: 90,
  },
  recite: {
    ...sharedWithPractice('recite'),
    sharedPage: 'pkgReading/pages/reciteScoreShare/index',
    likedAs: 'textbook_recite',
    flowerLimit: 80,
  },
}

export const isRecordId = (text: string): boolean => /^\d*[1-9]\d*$/.test(text)

/** The practice page knows textbook texts by another group than the records do. */
export const practiceGroup = (group: string): string => group === 'primary-textbook' ? 'textbook' : group
