/*
 * Builds the state and actions of a page that offers games. load settles textbook, grade and term
 * from the page's parameters or the reading history, and both the list and open filter by suits on
 * that grade. open then reports the click and asks entrance for an address. state.visible starts
 * false, and open does nothing until the page sets it.
 */
import { computed, shallowReactive } from 'vue'
import { readBookHistory } from '@/core/books/history'
import { sharedPictures } from '@/core/config/settings'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { analytics } from '@/core/services'
import { showToast } from '@/platform/dialogs'

export const hallPicture = (name: string): string => `${sharedPictures}games/hall-${name}.png`

/** For cards that lead to the hall. */
export const hallSharePicture = `${sharedPictures}games/share.png`

/** Every game in the order of the hall. Tiles of one style look alike. */
export const gameHallGames = [
  { id: 'demolition', name: '拆字挑战', description: '字里藏乾坤，巧记汉字', style: 'cztz' },
  { id: 'typo', name: '消灭错别字', description: '攻克易错字，越玩越会', style: 'typo' },
  { id: 'idiom', name: '成语PK', description: 'PK决高下，争当成语王', style: 'idiom' },
  { id: 'word', name: '生字消消乐', description: '消消乐闯关，轻松记生字', style: 'word' },
  { id: 'whackMole', name: '打地鼠', description: '欢乐打地鼠，边玩边练词', style: 'dds' },
  { id: 'balloonBattle', name: '气球大作战', description: '气球配配对，快乐学生字', style: 'qqdzz' },
  { id: 'wordNinja', name: '斩词忍者', description: '斩词大闯关，字词全巩固', style: 'zcrz' },
  { id: 'wordTowerDefense', name: '生字防守战', description: '拼音辨字，趣学生字', style: 'defense' },
  { id: 'polyphoneSort', name: '多音字分拣', description: '一字多音，轻松掌握', style: 'dds' },
] as const

/**
 * Follows from the list above, so a new game is a valid id at once. Without a case of its own in
 * entrance it goes to the chapter selection.
 */
type GameId = typeof gameHallGames[number]['id']

const TITLE = '把语文知识融入趣味闯关，快来挑战吧！'
const literacy = (page: string) => `/pkgLiteracy/pages/${page}/index`
const arcade = (page: string) => `/pkgGame/pages/${page}/index`

/** From here a pupil starts every game that suits the grade. */
export function createGameHall() {
  const state = shallowReactive({ bookId: '', gradeId: '', term: '', visible: false })
  // Built at each call, because load may change the ids after the hall was created.
  const query = () => ({ book_id: state.bookId, grade_id: state.gradeId, term: state.term })

  const isInPrimarySchool = () => ['1', '2', '3', '4', '5', '6'].includes(state.gradeId)
  // Grade '1' loses whackMole and wordNinja. With an unknown grade, '', the idiom game is missing
  // and the others stay.
  const suits = (id: GameId) => id === 'idiom' ? isInPrimarySchool() : !(state.gradeId === '1' && ['whackMole', 'wordNinja'].includes(id))

  /** Where the game begins; nothing when it needs a textbook and none is known. */
  function entrance(id: GameId): { url: string, params?: QueryValues } | undefined {
    switch (id) {
      case 'demolition': return { url: arcade('chaiziLanding') }
      case 'polyphoneSort': return { url: arcade('polyphoneSort'), params: query() }
      case 'typo': return { url: literacy('typoLevelList'), params: query() }
      case 'idiom': return { url: literacy('wordIdiomPk'), params: { grade_id: state.gradeId } }
      // Relies on the textbook in the state alone, while the games after the switch also fall back
      // on the history.
      case 'word': return state.bookId ? { url: literacy('wordXxlChapterList'), params: { book_id: state.bookId } } : undefined
    }
    // The history is read again here, so a book that was recorded after load still counts.
    const book_id = state.bookId || readBookHistory()?.book_id
    return book_id ? { url: arcade('chapterSelect'), params: { game: id, book_id } } : undefined
  }

  return {
    state,
    games: computed(() => gameHallGames.filter(({ id }) => suits(id))),

    load({ book_id = '', grade_id = '', term = '' }: Record<string, string>): void {
      // A missing term alone doesn't lead to the history: book '12' with grade '3' leaves the term
      // empty.
      const stored = book_id && grade_id ? null : readBookHistory()
      // An entry without a book is dropped whole, its grade and term included.
      const known = stored?.book_id ? stored : null
      state.bookId = book_id || String(known?.book_id ?? '')
      state.gradeId = grade_id || String(known?.grade_id ?? '')
      state.term = term || String(known?.term ?? '')
    },

    open(id: GameId): void {
      if (!state.visible || !suits(id)) return
      // Comes before the entrance is looked up, so a click that ends in the toast is counted, too.
      analytics.report('game_obby_click', { type: gameHallGames.find(game => game.id === id)?.name })
      const target = entrance(id)
      if (target) void navigate('navigateTo', target)
      else showToast({ title: '缺少课本信息' })
    },

    share: () => ({ title: TITLE, path: literacy('gameHall'), params: query() }),
    timeline: () => ({ title: TITLE, imageUrl: '/static/share-cover.png', params: query() }),
  }
}
