import { shuffleList } from '../../shared/shuffleList'
import type { GameWord } from './gameWords'

export const keyOf = ({ id, word }: GameWord): string => String(id || word).toLowerCase()

const canSound = ({ pinyin, others = [] }: GameWord, reading: string) => pinyin === reading || others.includes(reading)

/** A word that can be read like the answer would be just as right, and so would the pinyin of one whose sound the answer can have. */
export const isOther = (answer: GameWord) => (word: GameWord) =>
  word.word !== answer.word && !(answer.pinyin && (canSound(word, answer.pinyin) || canSound(answer, word.pinyin)))

export type Answer = 'perfect' | 'failed' | 'untouched'

/** Which word comes next. A word is over once it was answered perfectly or has failed twice. */
export function createWordQueue(words: readonly GameWord[], random: () => number) {
  const all = words.filter((word, index) => index === words.findIndex(other => keyOf(other) === keyOf(word)))
  const coming = shuffleList(all, random)
  /** Keys of words that are to come back. */
  const again = new Set<string>()
  const retired = new Set<string>()
  const failed = new Set<string>()
  const isOpen = (word: GameWord) => !retired.has(keyOf(word))
  const retires = (word: GameWord, answer: Answer) => answer === 'perfect' || (answer === 'failed' && failed.has(keyOf(word)))
  const any = (from: readonly GameWord[]) => from[Math.floor(random() * from.length)]

  return {
    /** Every word once. */
    all,
    next: (): GameWord | undefined => coming.shift() ?? any(all.filter(word => again.has(keyOf(word)))) ?? any(all.filter(isOpen)),
    open: () => all.filter(isOpen),
    isDone: () => retired.size === all.length,
    /** Whether nothing would be left to ask after this answer. */
    isEndedBy: (word: GameWord, answer: Answer) => retires(word, answer) && all.every(other => !isOpen(other) || keyOf(other) === keyOf(word)),
    record(word: GameWord, answer: Answer): void {
      const key = keyOf(word)
      if (retires(word, answer)) retired.add(key)
      if (answer === 'failed') failed.add(key)
      if (retired.has(key)) again.delete(key)
      else again.add(key)
    },
  }
}

export type WordQueue = ReturnType<typeof createWordQueue>
