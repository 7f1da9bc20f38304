/*
 * Drives the page on which a viewer meets somebody's reading, may listen to it and goes on to read
 * the same text. `load` takes the record, mode and share key from the query, and `show` then
 * fetches the target unless it is already there. Title, text and wording are computed from the
 * state, so they follow as soon as the target is set. The session decides whether the page may
 * still act, and one player serves the recording.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { urlBases } from '@/core/config/settings'
import { loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import { analytics } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import { createAudioContext } from '@/platform/audio'
import { showToast } from '@/platform/dialogs'
import { createClipPlayer } from '@/study/audio/clipPlayer'
import { uniquePositiveIds } from '@/study/lessons/ids'
import { fetchPkTarget, isPerson } from './challengeApi'
import type { PkTarget } from './answers'
import { buildChallengeText } from './challengeText'

/**
 * Shared cards lead back to this page.
 */
const PAGE = '/pkgLiteracy/pages/challengeLanding/index'
const BACK_DELAY = 2000

/**
 * Modes that aren't listed, such as "material-read", fall back to the literacy reading page in
 * `practiceOf`.
 */
const pages: Record<string, string> = {
  'article-read': '/pkgReading/pages/newRead/index',
  'article-recite': '/pkgReading/pages/recite/index',
}

/** Where the text of such a challenge is read. */
export const practiceOf = (mode: string): string => pages[mode] ?? '/pkgLiteracy/pages/reading/index'

/** Somebody's reading, which calls the viewer to read the same text. */
export function createPkLanding({
  user = currentUser,
  createPlayer = createAudioContext,
  fetchTarget = fetchPkTarget,
} = {}) {
  // Only the fields themselves are watched, not what lies inside `target`; replace the target as a
  // whole, or the page won't follow.
  const state = shallowReactive({
    /** The record to be beaten. */
    id: '',
    /** How it came about: "article-read", "article-recite" or "material-read". */
    mode: 'article-read',
    loading: false,
    failure: '',
    playing: false,
    target: null as PkTarget | null,
  })
  const session = new PageSession(user)
  // Kept outside the state because nothing on the page shows it; each fetch sends it along.
  let shareKey: string | undefined
  const player = createClipPlayer(() => {
    // A recording that fails after the page was left shouldn't raise a message over another page.
    if (session.visible) showToast({ title: '播放失败' })
  }, createPlayer)

  const isRecited = computed(() => state.mode.includes('recite'))
  const action = computed(() => isRecited.value ? '背' : '读')
  const title = computed(() => isRecited.value ? '背诵挑战' : '朗读挑战')
  const text = computed(() => buildChallengeText(state.target?.article_info))
  /** The viewer is whose reading it is. */
  const self = computed(() => !!state.target && isPerson(state.target.sharer, user()))

  async function fetch(): Promise<void> {
    // Without a user or a record there is nothing to ask for, so `load` has to run before `show`.
    if (!session.visible || !user() || !state.id) return
    await loadPage(state, session, async (isWanted) => {
      const target = await fetchTarget(state.id, state.mode, shareKey)
      // The page may have moved on during the request; a late answer must not touch the state or
      // lead back.
      if (!isWanted()) return
      if (!target) {
        // Has to come before the throw, which ends this function. The failure can be read for two
        // seconds before the page goes back.
        session.later(() => void goBack(), BACK_DELAY)
        throw new DeadEnd('获取失败')
      }
      state.target = target
    }, '网络异常')
  }

  return withSession(session, {
    state,
    action,
    title,
    text,
    self,

    load(query: Record<string, string>): void {
      state.id = query.targetRecordId ?? ''
      // An empty mode counts as missing, too, which `??` would let through.
      state.mode = query.mode || 'article-read'
      shareKey = query.share_key
      if (state.id) return
      // `fetch` returns silently without an id, so the failure has to be noted here.
      noteFailure(state, new DeadEnd('参数错误'))
      showToast({ title: state.failure })
    },

    async show(): Promise<void> {
      // Coming back to the page keeps the target. After a failure it is still null, so the next
      // show asks again.
      if (!state.target) await fetch()
    },

    hide(): void {
      player.destroy()
    },

    forget(): void {
      // Id, mode and share key stay, so the next `show` can fetch the same record.
      Object.assign(state, { target: null, failure: '' })
    },

    /** Lets the viewer hear the reading, or stops it. */
    play(): void {
      if (!session.visible || !state.target) return
      const { audio_url } = state.target
      if (!audio_url) return showToast({ title: '此记录没有录音' })
      // The second tap stops. `playing` isn't cleared here but in the callback handed to `play`.
      if (state.playing) return player.stop()
      state.playing = true
      player.play(audio_url, () => { state.playing = false })
    },

    /** Opens the same paragraphs to be read, on this device. */
    challenge(): void {
      const { id, mode, target } = state
      if (!session.visible || !target) return
      // The recording would otherwise go on while the viewer reads.
      player.stop()
      analytics.report('shared_reading_v2', { type: '面对面点击' }, { reportCurrentPage: true, reportSourcePage: false })
      // Paragraphs 2 and 3 travel as "2,3". With none, the length 0 is spread, which adds nothing,
      // and `pk_sections` is left out: the whole text is read.
      const sections = uniquePositiveIds(target.article_info?.read_sections)
      void navigate('navigateTo', {
        url: practiceOf(mode),
        params: { id: target.chapter_id, pkMode: 1, targetRecordId: id, pkRecordType: mode, ...(sections.length && { pk_sections: sections.join() }) },
      })
    },

    /** The parent isn't here and gets the challenge as a card. */
    invite(): void {
      analytics.report('shared_reading_v2', { type: '微信邀请点击' }, { reportCurrentPage: true, reportSourcePage: false })
    },

    share() {
      const { id, mode, target } = state
      // Before the target has arrived, the card gets an empty title and 0 points.
      return {
        title: `《${target?.article_info?.title ?? ''}》我拿了 ${target?.score ?? 0} 分！邀请爸妈和我一起${action.value}，看看能得多少分！`,
        imageUrl: `${urlBases.static}/assets/vxbl/images/share/pk_${isRecited.value ? 'recite' : 'read'}_parent.png`,
        path: PAGE,
        params: { targetRecordId: id, mode, share_key: target?.share_key },
      }
    },
  }) satisfies PageModel & Record<string, unknown>
}
