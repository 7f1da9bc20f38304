/*
 * Lists the practices that ticked words can go to; the model's run() finds an entry by its type
 * and opens its route with the new group's id.
 */
import { homePicture } from '@/artwork/homePicture'
import elimination from './elimination.svg?no-inline'

/** What can be done with the words of the mistake book. */
export const mistakePracticeTargets = [
  { type: 'study', label: '生字学习', icon: homePicture('xsz'), route: '/pkgLiteracy/pages/newWord/index' },
  { type: 'read', label: '生字跟读', icon: homePicture('szgd_2'), route: '/pkgLiteracy/pages/wordRead/index' },
  { type: 'dictation', label: '生字听写', icon: homePicture('zctx'), route: '/pkgLiteracy/pages/dictationOnline/index' },
  { type: 'elimination', label: '消消乐', icon: elimination, route: '/pkgLiteracy/pages/wordXxl/index' },
] as const

/**
 * Follows the list by itself, because as const keeps each type literal.
 */
export type MistakePractice = typeof mistakePracticeTargets[number]['type']
