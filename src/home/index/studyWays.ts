/*
 * Describes the study tiles of the home page as plain data, in three lists. Each entry has an
 * `open` function that gets the home object only when it is called, so the lists hold no state and
 * the book is the one of that moment.
 */
import type { useHome } from './useHome'

type Home = Pick<ReturnType<typeof useHome>, 'toStudy' | 'toEbook' | 'navigate' | 'ownBook'>

export interface Way {
  title: string
  /** Name of the home picture. */
  picture: string
  /**
   * `ownBook` is null for a guest, so entries that read it pass undefined or empty ids instead of
   * failing.
   */
  open(home: Home): void
  /** Colour of its tile. */
  tint?: 'sun' | 'sky' | 'grape' | 'green' | 'coral'
  /**
   * Only a mark: `open` does not look at it, so leaving the entry out is up to the code that shows
   * the list.
   */
  notForPartners?: boolean
}

/**
 * Three word tiles lead to the same chapter list and differ there only in `type`, such as 'write'
 * for dictation.
 */
const chapters = (title: string, picture: string, tint: Way['tint'], type: string): Way =>
  ({ title, picture, tint, open: ({ navigate, ownBook }) => navigate('/pkgLiteracy/pages/wordChapterList/index', { book_id: ownBook.value?.book_id, type }) })

/** What most pupils come for. */
export const mainWays: (Way & { note: string })[] = [
  { title: '读课文', note: 'AI智能打分', picture: 'ldcp', tint: 'sun', open: ({ toStudy }) => toStudy('read') },
  { title: '背课文', note: 'AI智能助背', picture: 'bscp', tint: 'sky', open: ({ toStudy }) => toStudy('recite') },
]

/** Ways into the texts of the textbook, besides reading and reciting. */
export const textWays: Way[] = [
  { title: '听课文', picture: 'tkw', open: ({ toStudy }) => toStudy('listen') },
  { title: '同步阅读', picture: 'sync-read', open: ({ navigate, ownBook: { value: book } }) => navigate('/pkgSyncRead/pages/index/index', { grade_id: book?.grade_id ?? '', term: book?.term ?? '' }) },
  { title: '必背课文', picture: 'bbkw', open: ({ navigate }) => navigate('/pkgLiteracy/pages/reviewClass/index') },
  { title: '期末复习', picture: 'qmfx', open: ({ navigate, ownBook: { value: book } }) => navigate('/pkgStudy/pages/finalReviewPlans/index', { book_id: book?.book_id }) },
  { title: '课本点读', picture: 'kbdd', open: ({ toEbook }) => toEbook(), notForPartners: true },
]

/** Ways to learn the words of a primary-school textbook. */
export const wordWays: Way[] = [
  chapters('字词学习', 'zcxx', 'coral', 'study'),
  chapters('字词听写', 'zctx', 'sun', 'write'),
  chapters('生字跟读', 'szgd_2', 'grape', 'read'),
  { title: '字词游戏', picture: 'zcyx', tint: 'green', open: ({ navigate, ownBook: { value: book } }) => navigate('/pkgLiteracy/pages/gameHall/index', { book_id: book?.book_id, grade_id: book?.grade_id, term: book?.term }) },
  { title: '错字本', picture: 'czb', tint: 'sky', open: ({ navigate }) => navigate('/pkgLiteracy/pages/mistakeBook/index') },
]
