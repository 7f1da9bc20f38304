import { readablePinyin } from '@/literacy/words/wordItem'

/** One word of a game. */
export interface GameWord {
  id: number | string
  /** What the pupil sees and answers with; never empty. */
  word: string
  /** The other side of the word. Lists that were handed over may have its meaning instead. */
  pinyin: string
  /** How a single character can be read, too; older servers don't tell. */
  others?: readonly string[]
  phonetic: string
  audio?: string
}

/** A word as the different sources have it. */
export interface RawGameWord {
  id?: number | string
  word_id?: number | string
  value?: unknown
  word?: unknown
  py?: unknown
  other_py?: string[]
  chinese?: unknown
  cn?: unknown
  phonetic?: string
  ipa_us?: string
  ipa_uk?: string
  audio?: unknown
}

/** A note in front of a meaning, such as "(古)", is left out where anything follows it. */
function meaningOf({ chinese, cn }: RawGameWord): string {
  const meaning = String(chinese || cn || '').trim()
  return /^(?:\([^)]*\)|（[^）]*）)\s*(.+)$/s.exec(meaning)?.[1]?.trim() ?? meaning
}

/** Every text once, in the order in which they came. `stored` says that the list was handed over on the device. */
export function normalizeGameWords(records: readonly RawGameWord[], stored = false): GameWord[] {
  const words = new Map<string, GameWord>()
  for (const record of records) {
    const word = String((stored ? record.word : record.value) ?? '').trim()
    if (!word || words.has(word)) continue
    words.set(word, {
      id: record.id ?? record.word_id ?? '',
      word,
      pinyin: stored ? meaningOf(record) : readablePinyin(record.py),
      others: record.other_py,
      phonetic: record.phonetic || record.ipa_us || record.ipa_uk || '',
      audio: typeof record.audio === 'string' ? record.audio : undefined,
    })
  }
  return [...words.values()]
}
