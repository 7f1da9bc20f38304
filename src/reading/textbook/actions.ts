import type { CatalogEntry } from '@/study/lessons/catalog'

const PRIMARY_SCHOOL = 1

const labels = { listen: '听示范', read: '去朗读', recite: '去背诵', practice: '去练习', ebook: '点读' }

export type ChapterAction = keyof typeof labels

/** Where each of them leads. */
export const studyPages: Record<ChapterAction, string> = {
  listen: '/pkgReading/pages/newDetail/index',
  read: '/pkgReading/pages/newRead/index',
  recite: '/pkgReading/pages/recite/index',
  practice: '/pkgDoc/pages/chapters/index',
  ebook: '/pkgReading/pages/textbook_reading/index',
}

interface Offer {
  /** Of the textbook; 0 for one that isn't known. */
  stage: number
  /** Whether the pupil may go to what stands beside the text. */
  isOpen: boolean
}

/** What a pupil can do with a lesson, in the order of the bar. */
export function actionsFor(entries: readonly Pick<CatalogEntry, 'type'>[], { stage, isOpen }: Offer): { name: ChapterAction, label: string }[] {
  const names: ChapterAction[] = entries.filter(({ type }) => type === 'articles').map(() => 'listen')
  if (names.length) names.push('read', 'recite')
  if (isOpen && stage === PRIMARY_SCHOOL) names.push('practice')
  if (isOpen) names.push('ebook')
  return names.map(name => ({ name, label: labels[name] }))
}
