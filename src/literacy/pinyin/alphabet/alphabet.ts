import { computed, shallowReactive } from 'vue'
import { fetchJson } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'
import { isNoAnswer } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { pinyinShareCard } from '../shareCard'
import type { AlphabetFile, GroupFile, Letter } from './answers'

export interface AlphabetGroup extends GroupFile {
  /** Its letters are whole syllables. */
  isBigCell: boolean
  vowel?: AlphabetGroup[]
}

const LONG_SYLLABLES = ['整体认读', '后鼻韵母']

const measured = (group: GroupFile): AlphabetGroup => ({
  ...group,
  isBigCell: LONG_SYLLABLES.includes(group.name),
  vowel: group.vowel?.map(measured),
})

export async function loadAlphabet(fetchFile: typeof fetchJson = fetchJson): Promise<AlphabetGroup[]> {
  const file = await fetchFile<Partial<AlphabetFile> | null>(`${urlBases.static}/qz-config/vxbl/alphabet.json`)
  if (!Array.isArray(file?.alphabet)) throw new Error('拼音字母表格式错误')
  return file.alphabet.map(measured)
}

/** The tables of initials, finals and whole syllables. */
export function createAlphabet({ fetchAlphabet = loadAlphabet } = {}) {
  const state = shallowReactive({
    loading: false,
    failure: '',
    groups: [] as AlphabetGroup[],
    selected: 0,
  })
  // The tables are the same for everybody.
  const session = new PageSession(() => null)
  let index = '0'
  let asked: Promise<AlphabetGroup[]> | undefined

  /** Asked once, also when the page is hidden meanwhile; anew after a failure. */
  function ask(): Promise<AlphabetGroup[]> {
    asked ??= fetchAlphabet().catch((error) => {
      asked = undefined
      throw isNoAnswer(error) ? error : new Error('加载失败')
    })
    return asked
  }

  const page = withSession(session, {
    state,
    group: computed(() => state.groups[state.selected]),

    load(query: Record<string, string>): void {
      index = query.index ?? '0'
    },

    prepare(): void {
      ask().catch(() => {})
    },

    async show(): Promise<void> {
      if (state.groups.length) return
      await loadPage(state, session, async (isWanted) => {
        const groups = await ask()
        if (!isWanted()) return
        const wanted = /^\d+$/.test(index) ? Number(index) : 0
        Object.assign(state, { groups, selected: wanted < groups.length ? wanted : 0 })
      }, '加载失败', 'error')
    },

    select(selected: number): void {
      state.selected = selected
    },

    /** The next page steps through the letters of the same list. */
    open({ zm }: Letter, list: readonly Letter[], list_name: string): void {
      void navigate('navigateTo', { url: '/pkgPinyin/pages/detail/index', params: { list_name, ids: list.map(({ id }) => id).join(','), zm } })
    },

    share: () => ({ ...pinyinShareCard, path: '/pkgPinyin/pages/index/index', params: { index } }),
  }) satisfies PageModel & Record<string, unknown>
  return page
}
