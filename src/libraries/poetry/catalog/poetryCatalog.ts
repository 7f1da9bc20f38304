import { computed, shallowReactive } from 'vue'
import type { ArticleStars } from '@/core/learning/stars'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { PageShareSpec } from '@/core/share/builder'
import { POETRY_PAGES, type PoetryKind, poetryPath, textIdOf } from '../pages'
import { type PoemApi, poemApi } from '../poemApi'
import type { PoemItem, PoemTheme } from '../answers'
import { poemProgressPercent } from '../progress'

/** What stands above the poems; which parts there are depends on the kind. */
interface CatalogInfo {
  title?: string
  desc?: string
  book_id?: number | ''
  /** Poems to recite, and how many of them the pupil has recited. */
  total?: number
  current?: number
  cover?: string
}

const wholeNumber = (text?: string) => Number(text) || 0

interface Parts {
  user?(): UserRecord | null
  api?: Pick<PoemApi, keyof PoemApi>
}

/** The poems of a textbook, a collection, a poet or a theme, and how far the pupil has come with them. */
export function createPoetryCatalogModel(kind: PoetryKind, { user = currentUser, api = poemApi }: Parts = {}) {
  const { page, field } = POETRY_PAGES[kind]
  const session = new PageSession(user)
  const state = shallowReactive({
    id: 0,
    list: [] as PoemItem[],
    themes: [] as PoemTheme[],
    info: {} as CatalogInfo,
    /** Null while nobody knows them: dark stars look as if all were gone. */
    stars: null as ArticleStars | null,
    keyword: '',
    onlyUnrecited: false,
    /** The poet's introduction is shown in full. */
    intro: false,
    rule: false,
    picker: false,
    loading: false,
    loaded: false,
    failure: '',
    /** Every page of the theme has arrived. */
    all: false,
  })
  let nextPage = 1
  const beginStars = session.latest()
  /** The page was left while poems were on their way. */
  let isInterrupted = false
  /** The first poems, asked for while the page was built; nothing if they couldn't be fetched. */
  let ahead: Promise<Partial<typeof state> | undefined> | undefined

  /** How the poems are looked through: in long lists for a word, in short ones for what isn't known yet. */
  const filter = computed(() => {
    if (kind === 'textbook') return 'book'
    return kind === 'three_hundred' || (kind === 'theme' && state.id) ? 'search' : 'unrecited'
  })
  const starsOf = (poem: PoemItem) => state.stars && state.stars[textIdOf(poem) ?? '']
  const filtered = computed(() => state.list.filter((poem) => {
    if (state.keyword && ![poem.title, poem.author].some(text => text?.includes(state.keyword))) return false
    return !(state.onlyUnrecited && filter.value === 'unrecited' && starsOf(poem)?.recite)
  }))
  const hasMore = () => kind === 'theme' && !state.all

  async function fetchTheme(): Promise<Partial<typeof state>> {
    const [{ list = [] }, classes] = await Promise.all([api.theme(state.id, nextPage), state.themes.length ? null : api.classify()])
    const themes = classes ? classes.themes ?? [] : state.themes
    const theme = themes.find(({ id }) => id === state.id)
    const info: CatalogInfo = { book_id: '', cover: theme?.image_url, desc: theme?.intro }
    return list.length ? { themes, info, list: [...state.list, ...list] } : { themes, info, all: true }
  }

  async function fetchAuthor(): Promise<Partial<typeof state>> {
    const { list = [], author: { name = '', intro = '' } = {} } = await api.author(state.id)
    return { list, info: { title: name, desc: intro.replace(name, ''), book_id: '' } }
  }

  async function fetchBook(): Promise<Partial<typeof state>> {
    const { list = [], book_id, book_name, desc, total_count, recite_count } = await api.book(state.id)
    const isTextbook = kind === 'textbook'
    const info: CatalogInfo = {
      title: isTextbook ? '课本必背古诗' : book_name,
      desc: isTextbook ? book_name : desc,
      book_id,
      total: total_count,
      current: recite_count,
      cover: `/yw-static/images/${isTextbook ? 'book-images' : 'extra'}/${book_id}.png`,
    }
    return { list, info }
  }

  const fetchPoems = { textbook: fetchBook, primary: fetchBook, three_hundred: fetchBook, author: fetchAuthor, theme: fetchTheme }[kind]

  async function refresh(): Promise<void> {
    let hasCome = false
    await loadPage(state, session, async (isWanted) => {
      const coming = ahead
      ahead = undefined
      const arrived = await coming ?? await fetchPoems()
      if (!isWanted()) return
      Object.assign(state, arrived, { loaded: true })
      nextPage++
      hasCome = true
      void refreshStars()
    }, '加载失败，请重试')
    // What is looked for may stand on a later page.
    if (hasCome && state.keyword) void more()
  }

  const more = async (): Promise<void> => hasMore() ? refresh() : undefined

  async function refreshStars(): Promise<void> {
    const userid = user()?.userid
    if (!session.visible || !state.list.length) return
    if (!userid) {
      state.stars = {}
      return
    }
    const isWanted = beginStars()
    const ids = state.list.flatMap(poem => textIdOf(poem) || [])
    try {
      const stars = ids.length ? await api.stars(ids, userid) : {}
      if (isWanted()) state.stars = stars
    }
    catch {
      // The poems are there all the same, with the stars that are known.
    }
  }

  function forget(): void {
    session.reset()
    nextPage = 1
    ahead = undefined
    Object.assign(state, { loaded: false, all: false, failure: '', list: [], stars: null, info: {} })
  }

  function hide(): void {
    isInterrupted = state.loading
    session.hide()
  }

  const shareTitles: Record<PoetryKind, () => string> = {
    textbook: () => `${state.info.desc ?? ''}语文课文必背古诗词，快收藏!`,
    primary: () => '小学必背古诗文合集，新课标推荐！',
    three_hundred: () => '精选古诗三百首，培养文学素养，家长收藏必备！',
    author: () => `走进${state.info.title ?? ''}的诗词世界，带孩子深度解析经典诗篇！`,
    theme: () => '题分类古诗库，背诗积累超高效！',
  }

  return {
    kind,
    state,
    refresh,
    more,
    refreshStars,
    starsOf,
    hide,
    forget,
    get filtered() { return filtered.value },
    get filter() { return filter.value },
    /** Nothing more will come to the list. */
    get isComplete() { return !hasMore() },
    get themeIndex() { return Math.max(0, state.themes.findIndex(({ id }) => id === state.id)) },
    get progress() { return poemProgressPercent({ recite_count: state.info.current, total_count: state.info.total }) },

    load(query: Record<string, string>): void {
      state.id = wholeNumber(query[field])
    },
    prepare(): void {
      ahead = fetchPoems().catch(() => undefined)
    },
    async select(id: number): Promise<void> {
      if (id === state.id && state.loaded) return
      forget()
      Object.assign(state, { id, keyword: '' })
      await refresh()
    },
    show(): Promise<void> {
      session.show()
      // What was recited meanwhile counts at once.
      return state.loaded && field !== 'book_id' && !isInterrupted ? refreshStars() : refresh()
    },
    dispose(): void {
      hide()
      session.dispose()
    },
    share: (): PageShareSpec => ({ title: shareTitles[kind](), path: poetryPath(page), params: { [field]: state.id } }),
  }
}

export type PoetryCatalogModel = ReturnType<typeof createPoetryCatalogModel>
