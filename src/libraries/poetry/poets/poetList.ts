import { computed, shallowReactive } from 'vue'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageShareSpec } from '@/core/share/builder'
import { openPoetryPage, POETRY_PAGES, poetryPath } from '../pages'
import { type PoemApi, poemApi } from '../poemApi'
import type { PoetItem } from '../answers'

const ALL = '全部'
const DYNASTY_ORDER = [ALL, '唐', '宋', '元', '明', '清', '先秦', '隋', '汉', '南北朝', '魏晋', '近现代', '金', '三国', '五代']

/** So long a list that was sent to a letter passes others, which mustn't be marked. */
const GLIDING = 500

const letterOf = ({ first_letter = '' }: PoetItem) => first_letter
const dynastyOf = ({ age, author_age }: PoetItem) => age || author_age || ''

function inOrder(dynasties: string[]): string[] {
  const place = (name: string) => DYNASTY_ORDER.includes(name) ? DYNASTY_ORDER.indexOf(name) : DYNASTY_ORDER.length
  return [...new Set(dynasties)].sort((one, other) => place(one) - place(other))
}

/** The last of the rising numbers that is at most `value`; 0 without one. */
function lastUpTo(value: number, rising: number[]): number {
  let [from, to] = [0, rising.length]
  while (from < to) {
    const middle = (from + to) >> 1
    if (rising[middle]! <= value) from = middle + 1
    else to = middle
  }
  return Math.max(0, from - 1)
}

/** All poets by dynasty and letter. */
export function createPoetListModel(api: Pick<PoemApi, 'authors'> = poemApi) {
  // Poets are the same for every pupil.
  const session = new PageSession(() => null)
  const state = shallowReactive({
    recommended: [] as PoetItem[],
    authors: [] as PoetItem[],
    dynasty: ALL,
    /** The group that is marked at the side. */
    letter: 0,
    /** The id of the element that the list moves to. */
    into: '',
    /** How far below the first group each one begins. */
    tops: [] as number[],
    loading: false,
    loaded: false,
    failure: '',
  })
  let mutedUntil = 0

  const dynasties = computed(() => inOrder([ALL, ...state.authors.map(dynastyOf).filter(Boolean)]))
  const authors = computed(() => state.dynasty === ALL ? state.authors : state.authors.filter(poet => dynastyOf(poet) === state.dynasty))
  const groups = computed(() => {
    const letters = [...new Set(authors.value.map(letterOf))].sort((one, other) => one.localeCompare(other))
    return letters.map(letter => ({ letter, items: authors.value.filter(poet => letterOf(poet) === letter) }))
  })

  function moveTo(letter: number): void {
    Object.assign(state, { letter, into: `zm-${letter}` })
    mutedUntil = Date.now() + GLIDING
  }

  return withSession(session, {
    state,
    get dynasties() { return dynasties.value },
    get authors() { return authors.value },
    get groups() { return groups.value },
    /** The tab before the chosen one stands at the start, so that there is always a way back. */
    get dynastyTarget() { return `d-${Math.max(0, dynasties.value.indexOf(state.dynasty) - 1)}` },

    async show(): Promise<void> {
      if (state.loaded) return
      await loadPage(state, session, async (isWanted) => {
        const { list = [], recommend = [] } = await api.authors()
        if (isWanted()) Object.assign(state, { authors: list, recommended: recommend, loaded: true })
      }, '加载失败，请重试')
    },
    hide(): void {
      mutedUntil = 0
    },
    selectDynasty(dynasty: string): void {
      // The same groups aren't measured again.
      if (dynasty !== state.dynasty) Object.assign(state, { dynasty, tops: [] })
      moveTo(0)
    },
    selectLetter: moveTo,
    scroll(top: number): void {
      // The same letter can be chosen again.
      state.into = ''
      if (Date.now() >= mutedUntil) state.letter = lastUpTo(top, state.tops)
    },
    open: (poetId: number) => openPoetryPage(POETRY_PAGES.author.page, { author_id: poetId }),
    share: (): PageShareSpec => ({ title: '作者分类古诗库，背诗积累超高效！', path: poetryPath('poetryAuthorList') }),
  })
}
