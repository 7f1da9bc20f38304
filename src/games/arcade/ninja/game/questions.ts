import { shuffleList } from '../../../shared/shuffleList'
import type { GameWord } from '../../words/gameWords'

/** What is asked: the pinyin of a word, or the word itself. The plaques show the other side. */
export interface NinjaQuestion extends GameWord { prompt: 'pinyin' | 'word' }

const filler = (word: string, chinese: string): GameWord => ({ id: '', word, chinese, phonetic: '' })

/** For lessons with too few words of their own. */
export const fillerWords: readonly GameWord[] = [
  filler('春风', 'chun feng'),
  filler('白云', 'bai yun'),
  filler('山谷', 'shan gu'),
  filler('雨点', 'yu dian'),
  filler('星光', 'xing guang'),
  filler('花朵', 'hua duo'),
  filler('竹林', 'zhu lin'),
  filler('溪水', 'xi shui'),
  filler('晚霞', 'wan xia'),
  filler('月牙', 'yue ya'),
]

export const keyOf = ({ id, word }: GameWord): string => String(id || word).toLowerCase()

export const plaqueText = ({ word, chinese }: GameWord, prompt: NinjaQuestion['prompt']): string => prompt === 'word' ? chinese || word : word

/** A word that sounds like the answer would be just as right. */
const isOther = (answer: GameWord) => (word: GameWord) => word.word !== answer.word && (!answer.chinese || word.chinese !== answer.chinese)

/** The lesson's own words come before the fillers. */
export const distractorsFor = (answer: GameWord, words: readonly GameWord[], count: number, random: () => number): GameWord[] =>
  [...shuffleList(words.filter(isOther(answer)), random), ...shuffleList(fillerWords.filter(isOther(answer)), random)].slice(0, count)

/** Which word comes next. A word is over once it was answered perfectly or has failed twice. */
export function createWordQueue(words: readonly GameWord[], random: () => number) {
  const all = words.filter((word, index) => index === words.findIndex(other => keyOf(other) === keyOf(word)))
  const coming = shuffleList(all, random)
  let again: GameWord[] = []
  const retired = new Set<string>()
  const failures = new Map<string, number>()
  const isOpen = (word: GameWord) => !retired.has(keyOf(word))
  const any = (from: readonly GameWord[]) => from[Math.floor(random() * from.length)]

  return {
    next: (): GameWord | undefined => coming.shift() ?? any(again.filter(isOpen)) ?? any(all.filter(isOpen)),
    open: () => all.filter(isOpen),
    isDone: () => retired.size === all.length,
    record(word: GameWord, result: 'perfect' | 'failed' | 'untouched'): void {
      const key = keyOf(word)
      if (result === 'failed') failures.set(key, (failures.get(key) ?? 0) + 1)
      if (result === 'perfect' || failures.get(key)! >= 2) retired.add(key)
      else if (!again.includes(word)) again.push(word)
      again = again.filter(isOpen)
    },
  }
}

export type WordQueue = ReturnType<typeof createWordQueue>
