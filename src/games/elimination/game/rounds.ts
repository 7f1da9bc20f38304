import type { WordItem } from '@/literacy/words/wordItem'

/** One card of the board. A word has two: its character, which has a text, and its pinyin. */
export interface XxlCard {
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

/** A shuffled copy. `random` gives numbers from 0 to below 1. */
export function shuffleList<Item>(items: readonly Item[], random: () => number): Item[] {
  const list = [...items]
  for (let i = list.length - 1; i > 0; i--) {
    const j = Math.floor(random() * (i + 1));
    [list[i], list[j]] = [list[j]!, list[i]!]
  }
  return list
}

function cardsOf({ id, value, py, audio }: WordItem): XxlCard[] {
  const card = { id, sub: py, visible: 'display', complete_at: 0, err_count: 0 } as const
  return [{ ...card, text: value, audio }, { ...card }]
}

/** Deals the words out, nine to a board. Of a character that comes twice only the first stays. */
export function buildXxlRounds(words: readonly WordItem[], random: () => number): { list: WordItem[], rounds: XxlCard[][] } {
  const distinct = words.filter(({ value }, index) => words.findIndex(word => word.value === value) === index)
  const list = shuffleList(distinct, random)
  const rounds: XxlCard[][] = []
  for (let start = 0; start < list.length; start += WORDS_IN_ROUND) {
    rounds.push(shuffleList(list.slice(start, start + WORDS_IN_ROUND).flatMap(cardsOf), random))
  }
  return { list, rounds }
}
