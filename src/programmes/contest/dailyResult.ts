/*
 * Holds one reading of a contest, found by the id of its record. load notes that id with grade and
 * day, and show fetches the record once; coming back doesn't ask again until forget has emptied
 * it. From the viewer's own record the marked text is computed. Liking it and reading the same
 * text need a record and a visible page. The state is shallow, so a changed record has to be put
 * in as a new object.
 */
import { computed, shallowReactive } from 'vue'
import type { BannerTarget } from '@/core/adverts/targets'
import { DeadEnd } from '@/core/api/errors'
import { showWeChatError } from '@/core/external/dialogs'
import { ExternalOpener } from '@/core/external/opener'
import { messageOf } from '@/core/messageOf'
import { today } from '@/core/page/calendar'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { ShareDetail } from '@/core/share/answers'
import { showToast } from '@/platform/dialogs'
import type { ReadingApi } from '@/reading/report/readingApi'
import type { ReadReport } from '@/reading/report/records'
import { readingApi } from '@/reading/report/tools'
import { contestCard, loadContestCard } from './dailyRanking'
import { buildScoredArticle, markScoredMarkup, type ScoredArticle } from './scoredArticle'

/** Older records tell the words of each sentence, and which paragraphs were read. */
type ContestRecord = Omit<ReadReport, 'chapter'> & {
  sentences?: Pick<ReadReport, 'wordscore'>[]
  read_full_text?: string[]
  chapter?: Partial<NonNullable<ReadReport['chapter']>> & { content?: string }
}

/**
 * In these groups the chapter is taken as a text in paragraphs; in others its `content` is taken
 * as markup.
 */
const GROUPS_WITH_TEXT = ['extra', 'primary-textbook']

/**
 * Words listed by sentence win over the flat list, and an empty list of sentences falls back to
 * it. For the text, the paragraphs noted as read come first, then the chapter, then its markup.
 * Without any of them an empty markup is left.
 */
function analyse({ sentences, wordscore, read_full_text, chapter_name, chapter, group }: ContestRecord): ScoredArticle {
  const words = sentences?.length ? sentences.flatMap(sentence => sentence.wordscore ?? []) : wordscore ?? []
  if (read_full_text?.length) return buildScoredArticle({ title: chapter_name, full_text: read_full_text }, words)
  if (chapter && GROUPS_WITH_TEXT.includes(group)) return buildScoredArticle(chapter, words)
  return markScoredMarkup(chapter?.content ?? '', words)
}

/** One reading of a contest, the viewer's own or a rival's. */
export function createDailyResult({
  user = currentUser,
  api = readingApi as Pick<ReadingApi, 'readReport' | 'like'>,
  loadShareTexts = loadContestCard,
} = {}) {
  const state = shallowReactive({
    id: '',
    loading: false,
    failure: '',
    record: null as ContestRecord | null,
    liking: false,
    shareInfo: null as ShareDetail | null,
  })
  const session = new PageSession(user)
  /** Which contest it was. */
  let contest = { grade_id: '', day: '' }

  // Ids may be numbers or text, so 7 and '7' have to count as the same pupil.
  const own = computed(() => !!state.record && String(state.record.user?.userid) === String(user()?.userid))
  // For a rival's record this is null, so the page gets no marked text.
  const analysis = computed(() => state.record && own.value ? analyse(state.record) : null)

  async function loadShareInfo(): Promise<void> {
    const view = session.captureOperation()
    const details = await loadShareTexts().catch(() => null)
    if (session.validOperation(view)) state.shareInfo = details
  }

  // The share texts are asked for before the check of the record, so they get another try on
  // coming back even if the record is already there.
  async function show(): Promise<void> {
    session.show()
    const viewer = user()
    if (!viewer) return
    if (!state.shareInfo) void loadShareInfo()
    if (state.record) return
    await loadPage(state, session, async (isWanted) => {
      // What an unset value turns into on its way through an address.
      if (!state.id || state.id === 'undefined') throw new DeadEnd('参数缺失')
      const record = await api.readReport({ record_id: state.id, from_user_id: viewer.userid }) as ContestRecord | null
      if (!isWanted()) return
      // `own` and like rely on these two fields, so a record without them counts as a failed load
      // and doesn't reach the state.
      if (!record?.user || !record._id) throw new Error('报告数据缺失')
      state.record = record
    })
  }

  return {
    state,
    own,
    analysis,
    show,
    hide: () => session.hide(),

    // The day is settled here and not in challenge. If the page stands open past midnight, reading
    // the text still belongs to the day on which it was opened.
    load({ scoreid = '', grade_id = '', day = today() }: Record<string, string>): void {
      state.id = scoreid
      contest = { grade_id, day }
    },

    dispose: () => session.dispose(),

    // like doesn't free `liking` when its operation is no longer valid, so it is freed here. The
    // id stays, and the next show fetches the record anew.
    forget(): void {
      session.reset()
      Object.assign(state, { record: null, failure: '', liking: false })
    },

    async like(): Promise<void> {
      const { record } = state
      const userid = user()?.userid
      // `liking` keeps a second tap from sending another heart while the first is on its way.
      if (!session.visible || !record || record.is_like || state.liking || !userid) return
      // A heart that was given stays, also if the viewer has looked away meanwhile.
      const gift = session.captureOperation()
      // The message about a failure hangs on this token and not on the one above, as it is of use
      // just to somebody who is still looking.
      const view = session.capture()
      state.liking = true
      try {
        await api.like({ record_id: record._id, userid, from: 'textbook_read' })
        // The count goes up here without asking again: 3 becomes 4, and a missing count becomes 1.
        if (session.validOperation(gift)) state.record = { ...record, is_like: true, like_count: (record.like_count ?? 0) + 1 }
      }
      catch (error) {
        if (session.valid(view)) showToast({ title: messageOf(error, '点赞失败') })
      }
      finally {
        if (session.validOperation(gift)) state.liking = false
      }
    },

    /** Reads the same text to do better. */
    challenge(): void {
      if (!session.visible || !state.record) return
      // The text's id is the record's `chapter_id`, not the id of the record; `contest` adds the
      // grade and day from load.
      void navigate('navigateTo', { url: '/pkgActivity/pages/dailyReading/index', params: { id: state.record.chapter_id, group: 'extra', ...contest } })
    },
    back: () => void goBack(),

    // A path that has a query already, such as `a?b=1`, is continued with `&`, a plain one with
    // `?`. Without an app id nothing opens.
    banner({ path = '', appid }: BannerTarget): void {
      if (!appid) return
      ExternalOpener.openMiniProgram({ appId: appid, path: `${path}${path.includes('?') ? '&' : '?'}grade_id=47&stage_id=1`, allowFullScreen: false }).catch(showWeChatError)
    },

    // The card invites to the contest and names neither the record nor its day.
    share: () => ({ ...contestCard(state.shareInfo), params: {} }),
  } satisfies PageModel & Record<string, unknown>
}
