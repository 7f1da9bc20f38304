/*
 * Keeps the leaderboard of one text: rows, the pupil's own row, level and load status live in one
 * state that the page draws. load fills it from the link and has to come before show, since
 * refresh gives up without an article id. Requests run through loadPage, which tells by isWanted
 * whether an answer may still be written. changeLevel leaves the old rows standing until the new
 * board is there or has failed. The ways to other pages pass through go and need a visible
 * session.
 */
import { shallowReactive } from 'vue'
import { urlBases } from '@/core/config/settings'
import { dropLoad, loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { avatarOrDefault } from '@/core/profile/avatar'
import { goBack, navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import { showToast } from '@/platform/dialogs'
import { practiceModes } from '../practice/modes'
import type { ReadingApi } from '../report/readingApi'
import { readingApi } from '../report/tools'
import type { RankedPupil } from './rows'

const PAGE = '/pkgReading/pages/rank/index'
const HARDEST = 3
const BACK_DELAY = 2000

/** Where the texts of the pages that lead here come from. */
const sources: Record<string, string> = { newRead: 'textbook', sync_reading: 'textbook', morningReading: 'material', rapRank: 'material' }

const isLevel = (level: number) => [1, 2, 3].includes(level)
const withAvatar = (row: RankedPupil) => ({ ...row, avatar: avatarOrDefault(row.avatar) })

/**
 * The starting values of everything that depends on the board or the pupil. Object.assign copies
 * them into the state both in forget and after a failed change of level, so this object itself
 * must stay unchanged.
 */
const nothing = {
  rows: [] as readonly RankedPupil[],
  /** The pupil's own row. */
  self: null as RankedPupil | null,
  loaded: false,
  /** The rows are still those of the board that was open before. */
  changing: false,
}

/** The best readings of a text, for each level of difficulty. */
export function createReadingRank(
  user = currentUser,
  readings: Pick<ReadingApi, 'rank'> = readingApi,
) {
  // shallowReactive tracks the top-level fields alone, so rows and self have to be replaced as a
  // whole; a change inside a row would not be drawn.
  const state = shallowReactive({
    /** Opens the practice; `articleId` is what the readings belong to. */
    id: 0,
    articleId: 0,
    group: '',
    from: '',
    chapterName: '',
    level: HARDEST,
    ...nothing,
    loading: false,
    failure: '',
    /** The rules are open. */
    rule: false,
  })
  const session = new PageSession(user)

  async function refresh(): Promise<void> {
    // Taken before the request, so that a later change of level or pupil can't alter what this one
    // asks for.
    const { articleId, level } = state
    const userid = user()?.userid
    if (!userid || !articleId) return
    await loadPage(state, session, async (isWanted) => {
      const { list, oneself_record, chapter_name } = await readings.rank({ article_id: articleId, level, userid, from: sources[state.from] ?? '' })
      // Without this check a slow answer could overwrite a newer board, or show one pupil the own
      // row of another.
      if (!isWanted()) return
      // A missing list counts as no rows, and the chapter name from the link stays when the answer
      // brings none.
      Object.assign(state, {
        rows: (list ?? []).map(withAvatar),
        self: oneself_record ? withAvatar(oneself_record) : null,
        chapterName: chapter_name || state.chapterName,
        loaded: true,
        changing: false,
      })
    }, '加载失败')
    // If changing is still set after a failure, the rows belong to the former level and must go.
    // On a plain refresh it is false, and the rows stay.
    if (state.failure && state.changing) Object.assign(state, nothing)
  }

  const go = (url: string, params?: QueryValues) => session.visible ? navigate('navigateTo', { url, params }) : undefined
  const isMaterial = () => state.group === 'material'
  // The group decides before the source: 'material' with sync_reading is still material, while
  // 'sync' with sync_reading leads to the pages of synchronous reading.
  const isSyncReading = () => !isMaterial() && state.from === 'sync_reading'

  return withSession(session, {
    state,
    refresh,

    load(query: Record<string, string>): void {
      const level = Number(query.levelIndex)
      Object.assign(state, {
        id: Number(query.id) || 0,
        articleId: Number(query.article_id) || 0,
        group: query.group ?? '',
        from: query.from ?? '',
        chapterName: query.chapter_name ?? '',
        level: isLevel(level) ? level : HARDEST,
      })
      // Without an article id no board can be asked for: the pupil sees a message and is taken
      // back after 2000 ms, unless the page is hidden before.
      if (state.articleId) return
      session.show()
      showToast({ title: '无效的文章id' })
      session.later(() => void goBack(), BACK_DELAY)
    },

    /** The challenge below the board can be taken up before anybody is known. */
    prepare: () => session.show(),

    show(): Promise<void> {
      return refresh()
    },

    hide(): void {
      state.rule = false
    },

    // Text and level are kept, so the next show asks for the same board on behalf of whoever is
    // the user then.
    forget(): void {
      Object.assign(state, nothing)
    },

    changeLevel(level: number): void {
      if (!isLevel(level) || level === state.level) return
      // The request under way is for the old level and has to be given up before the new one
      // starts. Rows count as changing only if some were loaded; otherwise there is nothing old to
      // keep on the screen.
      dropLoad(state)
      // An empty page between two boards would flicker.
      Object.assign(state, { level, changing: state.loaded })
      void refresh()
    },

    open(row?: RankedPupil | null) {
      // A row without a record has no report to open.
      if (!row?.record_id) return
      const scoreid = row.record_id
      if (isSyncReading()) return go('/pkgSyncRead/pages/scoreShare/index', { scoreid })
      return go(`/${isMaterial() ? 'pkgLiteracy' : 'pkgReading'}/pages/scoreShare/index`, { scoreid, chapter_id: row.chapter_id, level: row.level || 1 })
    },

    /** Opens the practice for the same text at this level. */
    challenge() {
      // Checked before the storage is written, so that a page already left hands nothing over.
      if (!session.visible) return
      // The level is not among the parameters of the address, so it must be stored before the
      // practice opens.
      storage.setRaw(practiceModes.read.handOverKey, { level: state.level, read_sections: [] })
      const { id, group } = state
      if (isMaterial()) return go('/pkgLiteracy/pages/reading/index', { id })
      return isSyncReading() ? go('/pkgSyncRead/pages/reading/index', { id }) : go('/pkgReading/pages/newRead/index', { id, group })
    },

    mall: () => go('/pkgRewards/pages/mirelMall/index'),
    avatar: () => go('/pkgStudy/pages/avatar/index'),

    share() {
      const { id, articleId, chapterName, level, group, from } = state
      // The parameters bear the names that load reads, so a shared link opens the same text at the
      // same level.
      return {
        title: '语文朗读榜！竞争读课文，孩子主动学（无需下载）',
        path: PAGE,
        imageUrl: `${urlBases.static}/assets/vxbl/images/share/page-rank-index-share-01.png`,
        params: { id, article_id: articleId, chapter_name: chapterName, levelIndex: level, group, from },
      }
    },
  }) satisfies PageModel & Record<string, unknown>
}
