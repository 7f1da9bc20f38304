/*
 * Shows how a challenge ended, plays the matching sound and offers another round or a card to
 * share. `load` takes the ids from the query, `show` fetches the result if there is none yet, and
 * the first result to arrive sets off the sound. Rows, title and shared score are read from that
 * one result. `forget` clears both the result and the note that the sound was heard, so the next
 * `show` starts over.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { urlBases } from '@/core/config/settings'
import { loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import { createAudioContext } from '@/platform/audio'
import { showToast } from '@/platform/dialogs'
import { createClipPlayer } from '@/study/audio/clipPlayer'
import { fetchPkResult, isPerson, pkStatus } from './challengeApi'
import type { PkResult } from './answers'

/**
 * A draw and every unknown status have no entry here and get the "draw" sound in `playSound`.
 */
const sounds: Record<number, string> = { [pkStatus.won]: 'win', [pkStatus.lost]: 'lose' }

/** The ways of a challenge, by what the result calls them. */
const modes: Record<string, string> = { read: 'article-read', recite: 'article-recite', material: 'material-read' }

/**
 * `as const` keeps the field names exact, so that `rows` can use them as keys of a side.
 */
const dimensions = [
  { label: '发音', field: 'accuracy' },
  { label: '流畅度', field: 'fluency' },
  { label: '完整度', field: 'completion' },
] as const

/** Two readings of one text side by side. */
export function createPkResult({
  user = currentUser,
  createPlayer = createAudioContext,
  fetchResult = fetchPkResult,
} = {}) {
  const state = shallowReactive({
    id: '',
    /** A parent read on the pupil's device, and the way back leads there. */
    isParent: false,
    loading: false,
    failure: '',
    result: null as PkResult | null,
  })
  const session = new PageSession(user)
  const player = createClipPlayer(() => {}, createPlayer)
  // Outlives hiding, so that coming back to the page doesn't repeat the sound; `forget` resets it.
  let isHeard = false
  let shareKey: string | undefined

  const isRecited = computed(() => !!state.result?.record_type.includes('recite'))
  const title = computed(() => state.result ? `${isRecited.value ? '背诵' : '朗读'}PK` : '在线PK')
  // The challenger stands left, the sharer right; until the result is there, both show 0.
  const rows = computed(() => dimensions.map(({ label, field }) =>
    ({ label, left: state.result?.challenger[field] ?? 0, right: state.result?.sharer[field] ?? 0 })))

  function playSound(status: number): void {
    if (isHeard) return
    isHeard = true
    player.play(`${urlBases.static}/assets/vxbl/pk/${sounds[status] ?? 'draw'}.mp3`)
  }

  async function fetch(): Promise<void> {
    if (!session.visible || !user() || !state.id) return
    await loadPage(state, session, async (isWanted) => {
      const result = await fetchResult(state.id, shareKey)
      // An answer that comes too late must neither fill the page nor sound.
      if (!isWanted()) return
      if (!result) throw new DeadEnd('获取结果失败')
      state.result = result
      playSound(result.status)
    }, '获取结果失败')
  }

  /** The viewer's own score, not that of a parent who read on the same device; those who only look on share the challenger's. */
  function sharedScore(): number {
    const { challenger, sharer } = state.result ?? {}
    // The sharer is asked first. When a parent read on the child's device, both sides carry the
    // same id, and the child is the sharer: with 40 for the challenger and 95 for the sharer, 95
    // is shared.
    if (sharer && isPerson(sharer, user())) return sharer.score
    return challenger?.score ?? 0
  }

  return withSession(session, {
    state,
    title,
    rows,

    load({ pkId = '', isParent, share_key }: Record<string, string>): void {
      shareKey = share_key
      // Queries carry text, so only "1" means a parent; "0" or "true" doesn't.
      Object.assign(state, { id: pkId, isParent: isParent === '1' })
      // Without an id `fetch` would return without a word, so the failure is noted here.
      if (pkId) return
      noteFailure(state, new DeadEnd('参数错误'))
      showToast({ title: state.failure })
    },

    async show(): Promise<void> {
      // A result once fetched is kept; after a failure it is still null and is asked for again.
      if (!state.result) await fetch()
    },

    hide(): void {
      player.destroy()
    },

    forget(): void {
      isHeard = false
      Object.assign(state, { result: null, failure: '' })
    },

    /** Another round: back to the practice next to the parent, else to the challenge. */
    rematch(): void {
      const { result, isParent } = state
      if (!session.visible || !result) return
      player.stop()
      // The parent's round needs no record id, so this comes before the check for one.
      if (isParent) return void goBack()
      // The sharer's reading is the one to beat again, not the challenger's.
      const { sharer: { record_id }, record_type } = result
      if (!record_id) return showToast({ title: '参数错误' })
      // A result says "material" where the landing page expects "material-read"; a type that isn't
      // in `modes` goes along unchanged.
      void navigate('redirectTo', {
        url: '/pkgLiteracy/pages/challengeLanding/index',
        params: { targetRecordId: record_id, mode: modes[record_type] ?? record_type },
      })
    },

    share() {
      // An empty chapter name gives way to the article's, and without either the card says 课文.
      const { chapter_name, article_name } = state.result ?? {}
      return {
        title: `语文${isRecited.value ? '背诵' : '朗读'}赛《${chapter_name || article_name || '课文'}》我得分${sharedScore()}，你敢应战吗！`,
        path: '/pkgLiteracy/pages/challengeReport/index',
        params: { pkId: state.id, share_key: state.result?.share_key },
      }
    },
  }) satisfies PageModel & Record<string, unknown>
}
