import { computed, shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { whileBusy } from '@/core/ui/whileBusy'
import { showToast } from '@/platform/dialogs'
import { mistakeBook } from '.'
import { mergeMistakePages } from './mergeMistakePages'
import type { MistakeBookClient } from './mistakeBookClient'
import type { MistakeGroup } from './answers'
import { type MistakePractice, mistakePracticeTargets } from './mistakePracticeTargets'

type Id = number | string

interface Parts {
  client?: Pick<MistakeBookClient, 'list' | 'remove' | 'group'>
  user?: () => Pick<UserRecord, 'userid'> | null
  scrollToTop(): void
}

const start = { groups: [] as MistakeGroup[], page: 1, last: 0, loaded: false }
const idle = { loading: false, failure: '', confirming: false, actionBusy: false }

const FAILURE = '请求失败，请重试'

/** The words that the pupil got wrong, day by day, to be practised again. */
export function createMistakeBook({ client = mistakeBook, user = currentUser, scrollToTop }: Parts) {
  const state = shallowReactive({
    ...start,
    ...idle,
    /** Where the last load began; it matters when that has failed. */
    failedPage: 1,
    /** The entry that is being removed. */
    deleting: '' as Id,
  })
  /** Ids of the ticked entries, as text. Each row looks up its own, so that a tick draws nothing but its row anew. */
  const selected = shallowReactive(new Set<string>())
  const session = new PageSession(user)
  const userid = () => user()?.userid

  let removal: Promise<unknown> | null = null
  /** Each removal moves the entries of the server's later pages up: what is there has to come again before the next page. */
  let removals = 0
  let knownRemovals = 0
  let group: { key: string, id: Id } | null = null

  const rows = computed(() => state.groups.flatMap(({ words }) => words))
  const isAllSelected = computed(() => rows.value.length > 0 && selected.size === rows.value.length)
  const isChecked = ({ words }: MistakeGroup) => words.length > 0 && words.every(({ id }) => selected.has(String(id)))

  const isUsable = () => session.visible && !!userid()

  function tick(ids: Id[], isTicked: boolean): void {
    group = null
    for (const id of ids) {
      if (isTicked) selected.add(String(id))
      else selected.delete(String(id))
    }
  }

  /** Loads the pages from one to another. Whoever comes back to the book finds the ticks as they were; new entries of a full selection are ticked, too. */
  async function load(from: number, to = from, isReturning = false): Promise<void> {
    if (!userid() || state.loading) return
    state.failedPage = from
    await loadPage(state, session, async (isWanted) => {
      const removalsBefore = removals
      const isOutdated = () => !isWanted() || removals !== removalsBefore
      let answer = await client.list(from)
      let { list } = answer
      while (!isOutdated() && answer.current_page < Math.min(to, answer.last_page)) {
        answer = await client.list(answer.current_page + 1)
        list = mergeMistakePages(list, answer.list)
      }
      if (isOutdated()) return
      const wasAllSelected = !isReturning && isAllSelected.value
      state.groups = mergeMistakePages(from === 1 ? [] : state.groups, list)
      Object.assign(state, { page: answer.current_page, last: answer.last_page, loaded: true })
      if (from === 1) knownRemovals = removalsBefore
      const present = new Set(rows.value.map(({ id }) => String(id)))
      if (wasAllSelected) tick([...present], true)
      for (const id of selected) if (!present.has(id)) selected.delete(id)
    }, FAILURE)
  }

  /** All pages that are there come anew. What is removed meanwhile makes their answer worthless. */
  async function refresh(): Promise<void> {
    const removalsBefore = removals
    await load(1, state.page, state.loaded)
    if (removals !== removalsBefore) await refresh()
  }

  async function remove(id: Id): Promise<void> {
    if (!isUsable() || state.deleting) return
    const view = session.capture()
    const operation = session.captureOperation()
    state.deleting = id
    const request = removal = client.remove(id)
    try {
      await request
      if (!session.valid(view)) return
      removals++
      state.groups = state.groups.map(group => ({ ...group, words: group.words.filter(word => word.id !== id) })).filter(({ words }) => words.length)
      tick([id], false)
      if (!state.groups.length) void page.more()
    }
    catch (error) {
      if (session.valid(view)) showToast({ title: messageOf(error, FAILURE) })
    }
    finally {
      if (session.validOperation(operation)) state.deleting = ''
      if (removal === request) removal = null
    }
  }

  const page = withSession(session, {
    state,
    selected,
    rows,
    isAllSelected,
    isChecked,

    async show(): Promise<void> {
      if (!userid()) return
      const view = session.capture()
      await removal?.catch(() => {})
      if (!session.valid(view)) return
      Object.assign(state, idle)
      group = null
      if (!state.loaded) scrollToTop()
      await refresh()
    },

    /** A word that has just gone wrong may arrive after its list. */
    refresh,

    hide(): void {
      Object.assign(state, idle)
    },

    forget(): void {
      session.reset()
      Object.assign(state, start, { deleting: '' })
      selected.clear()
      removal = null
    },

    /** The end of the list comes into view. */
    async more(): Promise<void> {
      if (state.loading || state.page >= state.last) return
      if (removals !== knownRemovals) await load(1, state.page)
      if (removals === knownRemovals && state.page < state.last) await load(state.page + 1)
    },

    loadAgain: () => state.failedPage === 1 ? refresh() : page.more(),

    toggle(id: Id): void {
      if (isUsable() && !state.deleting && !state.actionBusy) tick([id], !selected.has(String(id)))
    },

    column(index: number): void {
      const group = state.groups[index]
      if (group && isUsable() && !state.deleting && !state.actionBusy) tick(group.words.map(({ id }) => id), !isChecked(group))
    },

    all(): void {
      if (isUsable() && !state.deleting) tick(rows.value.map(({ id }) => id), !isAllSelected.value)
    },

    async confirm(id: Id): Promise<void> {
      if (!isUsable() || state.confirming || state.deleting) return
      state.confirming = true
      const isSure = await session.ask({ title: '正在移除错字请确认' })
      state.confirming = false
      if (isSure) await remove(id)
    },

    /** Opens a practice with the ticked words. */
    async run(type: MistakePractice): Promise<void> {
      const target = mistakePracticeTargets.find(target => target.type === type)
      if (!target || !isUsable() || state.actionBusy || state.deleting) return
      const wordIds = rows.value.filter(({ id }) => selected.has(String(id))).map(({ word_id }) => word_id)
      if (!wordIds.length) return showToast({ title: '请选择错词' })
      const key = JSON.stringify(wordIds)
      await whileBusy(state, 'actionBusy', session, async (isWanted) => {
        const id = group?.key === key ? group.id : await client.group(wordIds)
        if (!isWanted()) return
        group = { key, id }
        await navigate('navigateTo', { url: target.route, params: { word_group_id: id } })
      }, FAILURE)
    },
  }) satisfies PageModel & Record<string, unknown>
  return page
}
