/**
 * Every kind of homework, and what is judged in it. A new one begins with a row here:
 * then `npm run types` names the tables of the app and of the server that lack it.
 */
const kinds = {
  'read': 'reading',
  'recite': 'recital',
  /** Texts that the teacher wrote. */
  'custom-read': 'reading',
  'custom-recite': 'recital',
  'new-word-read': 'words',
  'new-word-xxl': 'game',
  'yw-game-balloon': 'game',
  'yw-game-mole': 'game',
  'yw-game-ninja': 'game',
  /** A dictation on paper, and a free task: photos and files, which only the teacher judges. */
  'yw-word-paper': 'upload',
  'yw-custom': 'upload',
} as const

export type HomeworkTaskKind = keyof typeof kinds

/** The app may meet a server that knows more of them. */
export const isHomeworkKind = (kind: string): kind is HomeworkTaskKind => Object.hasOwn(kinds, kind)

export const judgedIn = (kind = '') => isHomeworkKind(kind) ? kinds[kind] : undefined
