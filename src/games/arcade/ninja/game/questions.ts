import { shuffleList } from '../../../shared/shuffleList'
import type { GameWord } from '../../words/gameWords'
import { isOther } from '../../words/wordQueue'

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

export const plaqueText = ({ word, chinese }: GameWord, prompt: NinjaQuestion['prompt']): string => prompt === 'word' ? chinese || word : word

/** The lesson's own words come before the fillers. */
export const distractorsFor = (answer: GameWord, words: readonly GameWord[], count: number, random: () => number): GameWord[] =>
  [...shuffleList(words.filter(isOther(answer)), random), ...shuffleList(fillerWords.filter(isOther(answer)), random)].slice(0, count)
