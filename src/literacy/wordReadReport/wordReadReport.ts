import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { defaultAvatar, normalizeAvatar } from '@/core/profile/avatar'
import { goBack, navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { storage } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { reportLinkCopier } from '@/core/share/instances'
import { whileBusy } from '@/core/ui/whileBusy'
import { showToast } from '@/platform/dialogs'
import { safeDecode } from '@/study/text/queryLists'
import { CHOSEN_WORDS } from '../wordRead/wordReadSession'
import type { WordReadReportClient } from './wordReadReportClient'
import type { ReadWord, WordReadReportRecord } from './answers'

interface Parts {
  /** Somebody else's report, opened by a card. */
  shared: boolean
  client: Pick<WordReadReportClient, 'detail' | 'homework' | 'user'>
  links: Pick<typeof reportLinkCopier, 'copyStudentReportLink'>
  user?: () => Pick<UserRecord, 'userid'> | null
  /** A partner pays for the viewer, who gets no flowers. */
  isPartner(): boolean
  /** Path of the page below this one. */
  pageBelow(): string | undefined
  /** Tells `done` when the clip ends, fails or is stopped. */
  play(address: string, done: () => void): void
  stop(): void
}

const PRACTICE = 'pkgLiteracy/pages/wordRead/index'
const HOMEWORK_PRACTICE = '/pkgHomework/pages/wordWinterRead/index'
const HOMEWORK_REPORT = '/pkgHomework/pages/wordWinterReadScore/index'
const FLOWER_FROM = 90

/** How a list of words was read aloud: one's own reading, a friend's, or homework. */
export function createWordReadReport({ shared, client, links, user = currentUser, isPartner, pageBelow, play, stop }: Parts) {
  const state = shallowReactive({
    loading: false,
    /** Why the report didn't come; it may be asked for again. */
    failure: '',
    record: null as WordReadReportRecord | null,
    avatar: defaultAvatar,
    recordId: '',
    /** Who opened it: "wordRead" is the practice itself, "twk" the teachers' app. */
    from: '',
    homework: false,
    homeworkId: '',
    memberId: '',
    /** The homework's lowest score for a word, where the address tells it. */
    minimum: undefined as number | undefined,
    /** The homework's report was opened by a card. */
    sharedHomework: false,
    copying: false,
    /** "word_audio_" or "word_read_audio_" and the word's id. */
    playing: '',
    flowerModal: false,
    received: false,
  })
  const session = new PageSession(user)
  let playback = 0
  let isAvatarLoaded = false

  const flower = computed(() => !shared && state.from === 'wordRead' && !state.received && !isPartner())

  function stopPlayback(): void {
    playback++
    stop()
    state.playing = ''
  }

  function keepWords({ words }: WordReadReportRecord): void {
    storage.setRaw(CHOSEN_WORDS, words.map(({ id }) => id))
  }

  async function loadAvatar({ userid }: WordReadReportRecord): Promise<void> {
    const view = session.capture()
    const known = await client.user(userid).catch(() => undefined)
    if (!session.valid(view)) return
    isAvatarLoaded = true
    state.avatar = normalizeAvatar(known)
  }

  const loadRecord = () => loadPage(state, session, async (isWanted) => {
    if (!state.recordId) throw new DeadEnd('报告参数缺失')
    const record = await (state.homework ? client.homework(state.recordId) : client.detail(state.recordId))
    if (!isWanted()) return
    state.record = record
    if (state.homework) keepWords(record)
    void loadAvatar(record)
  })

  const open = (url: string, params: QueryValues) => void navigate('redirectTo', { url, params })
  const minimum = () => state.minimum === undefined ? {} : { submit_score: state.minimum }

  /** The practice of a homework has made way for its report, so that going back leaves both. */
  const isAbovePractice = () => !shared && state.from === 'wordRead' && (state.homework || pageBelow() === PRACTICE)

  const page = withSession(session, {
    shared,
    state,
    flower,

    load(query: Record<string, string>): void {
      const homework = query.report_context === 'homework'
      Object.assign(state, {
        homework,
        recordId: safeDecode(homework ? query.scoreid : query.record_id),
        from: query.from ?? '',
        homeworkId: safeDecode(query.homework_id),
        memberId: safeDecode(query.memberid),
        minimum: query.submit_score === undefined ? undefined : Number(query.submit_score) || 0,
        sharedHomework: !!query.share,
      })
    },

    async show(): Promise<void> {
      if (state.record) {
        if (!isAvatarLoaded) void loadAvatar(state.record)
        return
      }
      await loadRecord()
    },

    fallback: '请求失败',

    hide(): void {
      stopPlayback()
      state.flowerModal = false
    },

    forget(): void {
      isAvatarLoaded = false
      Object.assign(state, { record: null, avatar: defaultAvatar, received: false })
    },

    /** The sound of a word as it should be, or the pupil's own. */
    play({ id, audio, read_audio }: ReadWord, own: boolean): void {
      if (!session.visible) return
      const address = own ? read_audio : audio
      if (!address) return showToast({ title: '音频不可用' })
      stopPlayback()
      const mine = playback
      state.playing = `${own ? 'word_read_audio_' : 'word_audio_'}${id}`
      play(address, () => {
        if (mine === playback) state.playing = ''
      })
    },

    /** The same words once more. */
    challenge(): void {
      const { record, homeworkId, memberId, recordId } = state
      if (!session.visible || !record) return
      stopPlayback()
      state.flowerModal = false
      if (isAbovePractice()) void goBack()
      else if (state.homework) open(HOMEWORK_PRACTICE, { homework_id: homeworkId, memberid: memberId, scoreid: recordId, ...minimum() })
      else if (record.word_group_id) open(`/${PRACTICE}`, { word_group_id: record.word_group_id })
      else open('/pkgLiteracy/pages/wordSelect/index', { catalog_id: record.catalog_id, study_type: 'read' })
    },

    /** Whoever sees another's homework may read its words, but not hand them in. */
    ordinaryChallenge(): void {
      if (!session.visible || !state.homework || !state.record) return
      stopPlayback()
      // Another report may have left its own words there since.
      keepWords(state.record)
      // In the address, too: a sibling may read other words in another window.
      open(`/${PRACTICE}`, { article_id: state.record.article_id, word_ids: state.record.words.map(({ id }) => id).join(',') })
    },

    receive(): void {
      if (!session.visible || !state.record || !flower.value) return
      if (state.record.score < FLOWER_FROM) {
        state.flowerModal = !state.flowerModal
        return
      }
      Object.assign(state, { received: true, flowerModal: false })
      showToast({ title: '小红花+1' })
    },

    closeFlower(): void {
      state.flowerModal = false
    },

    /** For the group of the class, where the teacher pastes it. */
    async copy(): Promise<void> {
      const { record, recordId, homeworkId } = state
      if (!record || !state.homework || state.from !== 'twk') return
      await whileBusy(state, 'copying', session, isActive => links.copyStudentReportLink({
        path: HOMEWORK_REPORT,
        params: { scoreid: recordId, homework_id: homeworkId },
        title: record.title,
        behaviorLabel: '生字跟读',
        isActive,
      }), '复制失败，请重试')
    },

    stopPlayback,

    share() {
      const { title = '', words = [], word_group_id } = state.record ?? {}
      const { recordId, homeworkId, memberId } = state
      const ofLesson = `我完成了《${title}》${words.length}个字词跟读，大家快来一起练习吧～`
      if (state.homework) {
        return { title: ofLesson, path: HOMEWORK_REPORT, params: { scoreid: recordId, homework_id: homeworkId, memberid: memberId, share: 'share', ...minimum() } }
      }
      return {
        title: word_group_id ? `我完成了${words.length}个字词的跟读练习，大家快来一起练习吧~` : ofLesson,
        path: '/pkgLiteracy/pages/wordReadScoreShare/index',
        params: { record_id: recordId },
      }
    },
  }) satisfies PageModel & Record<string, unknown>
  return page
}

export type WordReadReportModel = ReturnType<typeof createWordReadReport>
