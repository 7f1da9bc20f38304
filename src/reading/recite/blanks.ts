import { oneSpaced } from '@/study/lessons/paragraphs'
import type { ReciteHintType } from './hintModes'

/** A character, or a word, of a text that is recited. */
export interface ReciteCell {
  /** Empty when it is hidden. */
  text: string
  hidden: boolean
  /** A gap follows. */
  space: boolean
}

interface Place {
  /** Its clause in the section, from 0. */
  clause: number
  /** Its place in the clause, from 0. */
  position: number
}

const CLAUSE_ENDS = '，。！？'
/** Nobody recites a quotation mark. */
const MARK = /[\p{Punctuation}\p{Symbol}]/u
const HIDDEN_PART = 0.3

const isShown: Record<ReciteHintType, (place: Place, random: () => number) => boolean> = {
  first_char: ({ position }) => position === 0,
  through_sentence: ({ clause }) => clause % 2 === 0,
  romdom: (_, random) => random() > HIDDEN_PART,
  no_look: () => false,
}

const toCell = (text: string, shown: boolean, space = false): ReciteCell => ({ text: shown ? text : '', hidden: !shown, space })

/** Of syllables and words that are recited one by one, only the very first is given. */
function hideWords(paragraphs: readonly string[]): ReciteCell[][] {
  return paragraphs.map((paragraph, row) => paragraph.split(/\s+/).filter(Boolean)
    .map((word, index, words) => toCell(word, row + index === 0, index < words.length - 1)))
}

function hideCharacters(paragraphs: readonly string[], type: ReciteHintType, random: () => number): ReciteCell[][] {
  let clause = -1
  return paragraphs.map((paragraph) => {
    let position = 0
    // An indent is nothing to recite.
    return Array.from(oneSpaced(paragraph.trim())).map((character) => {
      if (MARK.test(character)) {
        if (CLAUSE_ENDS.includes(character)) position = 0
        return toCell(character, true)
      }
      // Marks alone, such as what closes a quotation, are no clause.
      if (!position) clause++
      return toCell(character, isShown[type]({ clause, position: position++ }, random))
    })
  })
}

/** What a pupil sees of the paragraphs while reciting them. */
export const buildReciteBlanks = (paragraphs: readonly string[], type: ReciteHintType, wordMode: boolean, random = Math.random): ReciteCell[][] =>
  wordMode ? hideWords(paragraphs) : hideCharacters(paragraphs, type, random)
