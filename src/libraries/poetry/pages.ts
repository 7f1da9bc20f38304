import { navigate } from '@/core/router/router'
import type { PoemItem, PoemProgress } from './answers'

/** The screens that list poems, and what their address says about which ones. */
export const POETRY_PAGES = {
  textbook: { page: 'poetryTextbookRecit', field: 'book_id' },
  primary: { page: 'poetryPrimaryRecite', field: 'book_id' },
  three_hundred: { page: 'poetryThreeHundred', field: 'book_id' },
  author: { page: 'poetryAuthor', field: 'author_id' },
  theme: { page: 'poetryTheme', field: 'theme_id' },
} as const

export type PoetryKind = keyof typeof POETRY_PAGES

export const poetryPath = (name: string) => `/pkgStudy/pages/${name}/index`

export const kindOfPage = (route: string) =>
  (Object.keys(POETRY_PAGES) as PoetryKind[]).find(kind => poetryPath(POETRY_PAGES[kind].page).endsWith(route))!

export const openPoetryPage = (name: string, params: Record<string, number> = {}) => navigate('navigateTo', { url: poetryPath(name), params })

const collections: Record<number, PoetryKind> = { 88: 'three_hundred', 93: 'primary' }

export async function openPoemCollection({ book_id }: Pick<PoemProgress, 'book_id'>): Promise<void> {
  const kind = collections[book_id]
  if (kind) await openPoetryPage(POETRY_PAGES[kind].page, { book_id })
}

/** The id under which a poem is opened, and its stars are known: its own, or that of its lesson. */
export const textIdOf = ({ id, pv_chapter_id }: PoemItem) => id || pv_chapter_id

/** Opens a poem where it can be heard, read and recited. */
export async function openPoemArticle(poem: PoemItem, bookId?: number | ''): Promise<void> {
  const id = textIdOf(poem)
  if (!id) return
  await navigate('navigateTo', {
    url: '/pkgReading/pages/newDetail/index',
    params: { id, group: poem.id ? 'extra' : 'textbook', book_id: bookId || '', entrance: 'poetry' },
  })
}
