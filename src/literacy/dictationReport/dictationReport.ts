/*
 * Drives the report on one stored dictation, online or offline, for its owner or for somebody it
 * was shared with. `load` notes the id from the address and `show` fetches the record unless it is
 * already there. The buttons then use that record to go back to the dictation, start a practice or
 * open a word. Sound, events and the page below are supplied by the caller, and leaving through a
 * button stops the sound first.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { urlBases } from '@/core/config/settings'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { api } from '@/core/services'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { DictatedWord, DictationRecord } from '../dictation/answers'

export type DictationKind = 'Online' | 'Offline'

type StoredDictation = Pick<DictationRecord, 'title' | 'duration' | 'catalog_id' | 'word_group_id' | 'words'>

const dictationRecordApi = {
  async detail(record_id: string): Promise<StoredDictation | null> {
    return (await api.request('/api/product/yw/word/write/record/detail', { record_id })).data
  },
}

interface Parts {
  kind: DictationKind
  /** Somebody else looks at it. */
  shared: boolean
  api?: typeof dictationRecordApi
  user?: () => Pick<UserRecord, 'userid'> | null
  /** The report's own sound. */
  play(address: string): void
  stop(): void
  event(name: string, data: Record<string, string>): void
  /** Path of the page below this one. */
  pageBelow(): string | undefined
}

/** What an address carries where a link was made without an id. */
const UNSET = 'undefined'
/**
 * Accepts "0" and "31", but not "", "012", "1.5" or "NaN".
 */
const WHOLE_NUMBER = /^(?:0|[1-9]\d*)$/

/** One stored dictation: how long it took, and every word; online also what went wrong. */
export function createDictationReport({ kind, shared, api = dictationRecordApi, user = currentUser, play, stop, event, pageBelow }: Parts) {
  const state = shallowReactive({
    loading: false,
    /** Why the record didn't come; it may be asked for again. */
    failure: '',
    recordId: '',
    from: '',
    record: null as StoredDictation | null,
  })
  const session = new PageSession(user)
  const isOnline = kind === 'Online'

  // Both conditions are needed: `from` is part of the address and survives a reload, while the
  // page below may be gone by then.
  const isAboveDictation = () => state.from === `dictation${kind}` && pageBelow() === `pkgLiteracy/pages/dictation${kind}/index`

  async function loadRecord(): Promise<void> {
    const { recordId } = state
    const isPossible = recordId && recordId !== UNSET && (isOnline || WHOLE_NUMBER.test(recordId))
    await loadPage(state, session, async (isWanted) => {
      // Thrown inside the loader so that an impossible id ends in `state.failure` like other
      // failures, but before any request is sent.
      if (!isPossible) throw new DeadEnd(isOnline ? '报告参数缺失' : '记录已失效')
      const record = await api.detail(recordId)
      if (!isWanted()) return
      // Also catches a null answer. Without this check a broken record would be stored, and `show`
      // wouldn't fetch again.
      if (!Array.isArray(record?.words)) throw new Error('请求失败')
      state.record = record
      // Comes after the record is accepted, so a failed load stays silent, and a later `show` that
      // finds the record doesn't repeat the sound.
      if (!shared) play(`${urlBases.cos}/yw-static/mp3/finished.mp3`)
    })
  }

  function open(type: 'navigateTo' | 'redirectTo', url: string, params: QueryValues): void {
    stop()
    void navigate(type, { url, params })
  }

  // The group id counts only online; an offline report leads to the word list of its catalogue
  // even if the record has a group.
  function practise(type: 'navigateTo' | 'redirectTo', { catalog_id, word_group_id }: StoredDictation): void {
    if (isOnline && word_group_id) open(type, '/pkgLiteracy/pages/dictationOnline/index', { word_group_id })
    else open(type, '/pkgLiteracy/pages/wordList/index', { catalog_id })
  }

  const page = withSession(session, {
    kind,
    shared,
    state,
    duration: computed(() => `${state.record?.duration ?? 0}秒`),
    /** Without a record only the dictation page knows what to repeat. */
    canRepeat: computed(() => !!state.record || isAboveDictation()),

    load(query: Record<string, string>): void {
      // Dropping the old record is what makes the next `show` fetch the one with the new id.
      Object.assign(state, { record: null, recordId: query.record_id ?? '', from: query.from ?? '' })
    },

    async show(): Promise<void> {
      if (!state.record) await loadRecord()
    },

    fallback: '请求失败',

    hide(): void {
      stop()
    },

    forget(): void {
      // The id stays, so the next `show` loads the same report again.
      state.record = null
    },

    again(): void {
      // Checked before the record, because going back works even when the record failed to load.
      // Otherwise the practice replaces the report instead of opening above it.
      if (isAboveDictation()) {
        stop()
        void goBack()
      }
      else if (state.record) practise('redirectTo', state.record)
    },

    /** A viewer wants to do it, too. */
    challenge(): void {
      if (!state.record) return
      event('sharepage_click', { sharepage_key: 'pk' })
      // Opens above the report, so the viewer can return to it.
      practise('navigateTo', state.record)
    },

    learn(word: DictatedWord): void {
      const { words, catalog_id, word_group_id } = state.record ?? {}
      // Compares by identity: the word must be the very object from `state.record.words`, and a
      // copy is ignored. Without a record nothing opens.
      if (!words?.includes(word)) return
      open('navigateTo', '/pkgLiteracy/pages/newWord/index', {
        catalog_id,
        word_id: word.id,
        word_value: word.value,
        ...(isOnline && { word_group_id: word_group_id || '' }),
      })
    },

    share() {
      // Works without a record too, with an empty title and 0 words; the link needs just the id
      // from the address.
      const { title = '', words = [], word_group_id } = state.record ?? {}
      return {
        title: isOnline && word_group_id
          ? `我完成了${words.length}个字词的听写，大家快来一起练习吧~`
          : `我完成了《${title}》${words.length}个字词听写，大家快来一起练习吧～`,
        path: `/pkgLiteracy/pages/dictation${kind}Share/index`,
        params: { record_id: state.recordId },
      }
    },
  }) satisfies PageModel & Record<string, unknown>
  return page
}

export type DictationReportModel = ReturnType<typeof createDictationReport>
