import { computed, shallowReactive } from 'vue'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { safeDecode, splitIds } from '@/study/text/queryLists'
import { pinyinShareCard } from '../shareCard'
import { type phonemeApi, WORDS_PER_GROUP } from './phonemeApi'
import type { Phoneme, PhonemeList, SpellingWord } from './answers'
import type { SequentialClipPlayer } from './sequentialClipPlayer'

interface Parts {
  api: Pick<typeof phonemeApi, 'list' | 'loadPhonemeWords'>
  player: Pick<SequentialClipPlayer, 'play' | 'stop' | 'destroy'>
}

export const clipType = {
  phoneme: 'info-sound',
  tones: 'tone-letter',
  tone: (id: number | string) => `tone-letter-${id}`,
  word: (id: number | string) => `word-info-cn-${id}`,
}

const ignore = () => {}

/** One letter of pinyin after the other: how it sounds, is written and joins others to syllables. */
export function createPhonemeDetail({ api, player }: Parts) {
  const state = shallowReactive({
    loading: false,
    failure: '',
    name: '',
    phonemes: [] as Phoneme[],
    /** As the menu writes them. */
    symbols: [] as string[],
    selected: 0,
    /** The page of the grids. */
    group: 0,
    wordIndex: 0,
    /** The panel with the spelling words. */
    opened: false,
  })
  // Letters are the same for everybody.
  const session = new PageSession(() => null)
  let options = { list_name: '', ids: '', zm: '' }
  let asked: Promise<PhonemeList> | undefined
  const wordsUnderWay = new Set<Phoneme['id']>()

  const phoneme = computed(() => state.phonemes[state.selected])
  const words = computed(() => phoneme.value?.words ?? [])

  function ask(): Promise<PhonemeList> {
    asked ??= api.list(options.list_name, splitIds(options.ids)).then((list) => {
      if (!Array.isArray(list?.phonemes)) throw new Error('请求错误')
      return list
    }).catch((error) => {
      asked = undefined
      throw error
    })
    return asked
  }

  /** Without them the page does without spelling; choosing the letter again asks again. */
  async function loadWords(): Promise<void> {
    const id = phoneme.value?.id
    if (id === undefined || phoneme.value!.words || wordsUnderWay.has(id)) return
    wordsUnderWay.add(id)
    const found = await api.loadPhonemeWords(id).catch(ignore)
    wordsUnderWay.delete(id)
    if (found) state.phonemes = state.phonemes.map(phoneme => phoneme.id === id ? { ...phoneme, ...found } : phoneme)
  }

  const playWord = ({ id, audio_srcs }: SpellingWord) => player.play(audio_srcs, clipType.word(id))

  const page = withSession(session, {
    state,
    phoneme,
    words,
    word: computed(() => words.value[state.wordIndex]),

    load(query: Record<string, string>): void {
      const { list_name = '', ids = '', zm = '' } = query
      options = { list_name, ids, zm }
    },

    prepare(): void {
      ask().catch(ignore)
    },

    async show(): Promise<void> {
      if (!state.phonemes.length) {
        await loadPage(state, session, async (isWanted) => {
          const { name = '', phonemes, symbol } = await ask()
          if (!isWanted()) return
          const chosen = phonemes.findIndex(({ symbol }) => symbol === options.zm)
          Object.assign(state, { name: safeDecode(name), phonemes, symbols: symbol, selected: Math.max(0, chosen) })
        }, '请求错误', 'error')
      }
      await loadWords()
    },

    hide(): void {
      player.stop()
    },

    dispose(): void {
      player.destroy()
    },

    select(selected: number): void {
      if (!state.phonemes[selected]) return
      Object.assign(state, { selected, group: 0, wordIndex: 0, opened: false })
      void loadWords()
    },

    playPhoneme: () => player.play([phoneme.value?.audio], clipType.phoneme),
    playTones: () => player.play(phoneme.value?.tones.map(({ audio }) => audio) ?? [], clipType.tones),
    playTone: ({ id, audio }: Phoneme['tones'][number]) => player.play([audio], clipType.tone(id)),
    playWord,

    selectWord(wordIndex: number, open = false): void {
      const word = words.value[wordIndex]
      if (!word) return
      Object.assign(state, { wordIndex, group: Math.floor(wordIndex / WORDS_PER_GROUP), opened: state.opened || open })
      playWord(word)
    },

    openWord(id: SpellingWord['id']): void {
      page.selectWord(words.value.findIndex(word => word.id === id), true)
    },

    turnTo(group: number): void {
      state.group = group
    },

    close(): void {
      state.opened = false
    },

    share: () => ({ ...pinyinShareCard, path: '/pkgPinyin/pages/detail/index', params: options }),
  }) satisfies PageModel & Record<string, unknown>
  return page
}
