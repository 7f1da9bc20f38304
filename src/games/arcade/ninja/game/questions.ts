import { shuffleList } from '../../../shared/shuffleList'
import type { GameWord } from '../../words/gameWords'
import { isOther } from '../../words/wordQueue'

/** What is asked: the pinyin of a word, or the word itself. The plaques show the other side. */
export interface NinjaQuestion extends GameWord { prompt: 'pinyin' | 'word' }

const filler = (word: string, pinyin: string): GameWord => ({ id: '', word, pinyin, phonetic: '' })

/** For lessons with too few words of their own. */
export const fillerWords: readonly GameWord[] = [
  filler('春风', 'chūn fēng'),
  filler('白云', 'bái yún'),
  filler('山谷', 'shān gǔ'),
  filler('雨点', 'yǔ diǎn'),
  filler('星光', 'xīng guāng'),
  filler('花朵', 'huā duǒ'),
  filler('竹林', 'zhú lín'),
  filler('溪水', 'xī shuǐ'),
  filler('晚霞', 'wǎn xiá'),
  filler('月牙', 'yuè yá'),
]

export const plaqueText = ({ word, pinyin }: GameWord, prompt: NinjaQuestion['prompt']): string => prompt === 'word' ? pinyin || word : word

/** The lesson's own words come before the fillers. */
export const distractorsFor = (answer: GameWord, words: readonly GameWord[], count: number, random: () => number): GameWord[] =>
  [...shuffleList(words.filter(isOther(answer)), random), ...shuffleList(fillerWords.filter(isOther(answer)), random)].slice(0, count)
