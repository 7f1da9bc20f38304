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

/**
 * The tasks of summer plans, and the homework that each is like: it has the same picture, and mostly the same page and the same proof.
 * The server offers no task that is missing here.
 */
export const levelTasks = {
  'word-xxl': 'new-word-xxl',
  'wrong-consolidation': 'yw-word-paper',
  'word-learn': 'new-word-read',
  'game-mole': 'yw-game-mole',
  'game-balloon': 'yw-game-balloon',
  'game-ninja': 'yw-game-ninja',
  'textbook-recite': 'recite',
  'textbook-read': 'read',
} as const satisfies Record<string, HomeworkTaskKind>

export type LevelTaskAction = keyof typeof levelTasks

export const isLevelTaskAction = (action: string): action is LevelTaskAction => Object.hasOwn(levelTasks, action)

/** These are done with word cards, which are only looked at and leave no record. */
export const isWithCards = (action: LevelTaskAction): boolean => action === 'wrong-consolidation' || action === 'word-learn'
