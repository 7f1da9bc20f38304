import { wordsApi } from '@/literacy/words'
import type { WordItem } from '@/literacy/words/wordItem'
import { splitPinyin } from '@/study/text/tones'
import { gameWordService } from '../../words/gameWordService'
import { type GameWord, normalizeGameWords } from '../../words/gameWords'

/** What is typed for a syllable: no tone, and v for ü. */
export function lettersOf(pinyin: string): string {
  const { initial, final } = splitPinyin(pinyin)
  return initial + final
}

/** Only single characters that have a reading can be spelled. */
const spellableWords = (records: readonly WordItem[]): GameWord[] =>
  normalizeGameWords(records).filter(({ word, pinyin }) => Array.from(word).length === 1 && lettersOf(pinyin))

/** The characters of a lesson that is chosen on the road, and the way back for their report. */
export const catalogWordSource = {
  async words(catalog_id: string): Promise<{ title: string, words: GameWord[] }> {
    const { title = '', words = [] } = await wordsApi.query({ catalog_id, word_ids: [] })
    return { title, words: spellableWords(words) }
  },
  create: gameWordService.create.bind(gameWordService),
}
