import { readablePinyin, type WordItem } from '@/literacy/words/wordItem'
import { shuffleList } from '../../shared/shuffleList'

/** One card of the board. A word has two: its character, which has a text, and its pinyin. */
export interface EliminationCard {
  /** Of the word. */
  id: WordItem['id']
  text?: string
  sub: string
  /** Reads the character out. */
  audio?: string
  /** A pair blinks or shakes while it settles. */
  visible: 'display' | 'blink' | 'error' | 'hide'
  /** Seconds on the clock when the character was cleared. */
  complete_at: number
  /** Wrong pairs in which the character was chosen. */
  err_count: number
}

const WORDS_IN_ROUND = 9

function cardsOf({ id, value, py, audio }: WordItem): EliminationCard[] {
  const card = { id, sub: readablePinyin(py), visible: 'display', complete_at: 0, err_count: 0 } as const
  return [{ ...card, text: value, audio }, { ...card }]
}

/** Deals the words out, nine to a board. Of a character that comes twice only the first stays. */
export function buildEliminationRounds(words: readonly WordItem[], random: () => number): { list: WordItem[], rounds: EliminationCard[][] } {
  const distinct = words.filter(({ value }, index) => words.findIndex(word => word.value === value) === index)
  const list = shuffleList(distinct, random)
  const rounds: EliminationCard[][] = []
  for (let start = 0; start < list.length; start += WORDS_IN_ROUND) {
    rounds.push(shuffleList(list.slice(start, start + WORDS_IN_ROUND).flatMap(cardsOf), random))
  }
  return { list, rounds }
}
