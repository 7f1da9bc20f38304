/*
 * Keeps the pupil's choice of words between the lesson and its practice. `load` reads the address,
 * then `show` fetches the lesson, or moves on if the address names a word group instead. Ticks are
 * kept as keys of group and position, and are turned into word ids only when a practice starts.
 */
import { computed, shallowReactive } from 'vue'
import { ApiError } from '@/core/api/errors'
import { openFeedback } from '@/core/feedback/openFeedback'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import { showModal, showToast } from '@/platform/dialogs'
import { catalogCache } from '@/study/lessons'
import type { Catalog } from '@/study/lessons/catalog'
import type { CatalogCache } from '@/study/lessons/catalogCache'
import { type WordSelectGroup, wordGroups } from './wordGroups'

const PAGE = '/pkgLiteracy/pages/wordSelect/index'

const practices = {
  read: '/pkgLiteracy/pages/wordRead/index',
  paper_write: '/pkgLiteracy/pages/dictationOffline/index',
  online_write: '/pkgLiteracy/pages/dictationOnline/index',
}
export type WordPractice = keyof typeof practices

interface Parts {
  mayReport(): boolean
  catalogs?: Pick<CatalogCache, 'get'>
}

/**
 * The position, not the id, tells items apart: a character in two tables has keys such as "one:0"
 * and "two:4", ticked separately.
 */
const keyOf = (group: WordSelectGroup, index: number) => `${group.key}:${index}`
const keysOf = (group: WordSelectGroup) => group.items.map((_, index) => keyOf(group, index))

/** The pupil chooses which words of a lesson to practise; at first it is all of them. */
export function createWordSelect({ mayReport, catalogs = catalogCache }: Parts) {
  const state = shallowReactive({
    id: 0,
    loading: false,
    /** Why the lesson isn't there. */
    failure: '',
    /** "read", or else a dictation. */
    type: 'read',
    article: null as Catalog | null,
    groups: [] as WordSelectGroup[],
    ticked: new Set<string>() as ReadonlySet<string>,
  })
  // A lesson is the same for everybody.
  const session = new PageSession(() => null)
  /** The task of a study plan that the practice fulfils. */
  let vacationPlan = ''
  // Counts only when the address has no lesson id and asks for reading.
  let wordGroup = ''
  let isAsking = false

  // Ids follow the order of the tables, not that of ticking, and one ticked in two tables comes
  // twice.
  const selectedIds = computed(() => state.groups.flatMap(group => group.items.filter((_, index) => state.ticked.has(keyOf(group, index))).map(({ id }) => id)))

  // The flag keeps a second dialog from opening over the first. Once it is closed, the page goes
  // back only if it is still the visible one.
  async function lessonMissing(): Promise<void> {
    if (isAsking) return
    isAsking = true
    await showModal({ content: '未找到课文，请重新选择', showCancel: false })
    isAsking = false
    if (session.visible) await goBack()
  }

  /** Cards of the mistake book name words that stand in no lesson. */
  async function openWordGroup(): Promise<void> {
    // Redirecting replaces this page, so that going back from the practice doesn't return to an
    // empty choice.
    const { status } = await navigate('redirectTo', { url: practices.read, params: { word_group_id: wordGroup } })
    if (status === 'failed') await lessonMissing()
  }

  /** Null if there is no such lesson. */
  function explain(error: unknown): null {
    // Only API errors are reworded, keeping their code and response; anything else is passed on
    // untouched.
    if (!(error instanceof ApiError)) throw error
    if (error.code === 404) return null
    throw new ApiError(`请求失败 ${error.message}`, error.code, error.response)
  }

  async function loadLesson(): Promise<void> {
    await loadPage(state, session, async (isWanted) => {
      const article = await catalogs.get(state.id).catch(explain)
      // Once the answer is no longer wanted, neither the lesson nor the dialog may appear.
      if (!isWanted()) return
      // Not awaited, so this load can end while the dialog is still open.
      if (!article) return void lessonMissing()
      const groups = wordGroups(article.catalogs_arr, state.type)
      // Groups and ticks change together, since keys are only valid for the groups they were made
      // from.
      Object.assign(state, { article, groups, ticked: new Set(groups.flatMap(keysOf)) })
    })
  }

  const isChecked = (group: WordSelectGroup, index: number) => state.ticked.has(keyOf(group, index))
  const allChecked = (group: WordSelectGroup) => keysOf(group).every(key => state.ticked.has(key))

  function tick(keys: string[], isTicked: boolean): void {
    if (!session.visible) return
    // The state is shallow: changing the set in place would go unnoticed, so a copy is changed and
    // put in its place.
    const ticked = new Set(state.ticked)
    for (const key of keys) {
      if (isTicked) ticked.add(key)
      else ticked.delete(key)
    }
    state.ticked = ticked
  }

  return withSession(session, {
    state,
    selectedIds,
    isChecked,
    allChecked,

    load(query: Record<string, string>): void {
      // A missing or unreadable id becomes 0, which `show` takes for no lesson.
      state.id = Number.parseInt(query.catalog_id ?? '', 10) || 0
      state.type = query.study_type ?? 'read'
      vacationPlan = query.vacation_plan ?? ''
      wordGroup = query.word_group_id ?? ''
    },

    /** The lesson waits on the device when the app has started. */
    prepare(): void {
      // A failure is dropped here because `show` asks again and reports its own.
      if (state.id) catalogs.get(state.id).catch(() => {})
    },

    async show(): Promise<void> {
      // Coming back to a lesson that is already there loads nothing, which keeps the pupil's
      // ticks.
      if (!state.id) await (wordGroup && state.type === 'read' ? openWordGroup() : lessonMissing())
      else if (!state.article) await loadLesson()
    },

    fallback: '请求失败',

    toggle: (group: WordSelectGroup, index: number) => tick([keyOf(group, index)], !isChecked(group, index)),
    // With three of five ticked this ticks all five; only a full group is cleared.
    toggleAll: (group: WordSelectGroup) => tick(keysOf(group), !allChecked(group)),

    // The ids travel in the address joined by commas, and an empty choice stops here with a toast.
    start(kind: WordPractice): void {
      if (!session.visible || !state.article) return
      if (!selectedIds.value.length) return showToast({ title: '请先选择字词', icon: 'error' })
      void navigate('navigateTo', {
        url: practices[kind],
        params: { catalog_id: state.id, word_ids: selectedIds.value.join(','), vacation_plan: vacationPlan },
      })
    },

    feedback(): void {
      // Without a lesson there is no title, and so nothing to give feedback on.
      const { title, book_id } = state.article ?? {}
      if (session.visible && title && mayReport()) void openFeedback(book_id, title, '生字学习')
    },

    share: () => ({
      title: `《${state.article?.title ?? ''}》生字词列表，点击一起学习吧～`,
      path: PAGE,
      params: { catalog_id: state.id, study_type: state.type },
    }),
  }) satisfies PageModel & Record<string, unknown>
}
