import { shuffleList } from '../../../shared/shuffleList'
import type { GameWord } from '../../words/gameWords'
import { createKeyboard, type LetterKey } from './keyboard'
import { lettersOf } from './lessonWords'

export interface Question {
  id: number
  word: GameWord
  answer: string
  keys: LetterKey[]
  /** How many letters stand there. */
  typed: number
  /** How many taps were wrong. */
  wrong: number
  /** The answer was shown. */
  hinted: boolean
}

/** So many wrong letters end a question. */
const MOST_WRONG = 3
/** A missed word comes again after so many others. */
const REST = 3

type TapResult = 'right' | 'wrong' | 'spelled' | 'missed'

/** Asks the words of a lesson again and again, and counts how that goes. */
export function createSpelling(words: readonly GameWord[], keys: number, random: () => number = Math.random) {
  const upcoming: GameWord[] = []
  const tally = new Map(words.map(word => [word, { asked: 0, errors: 0 }]))
  let question: Question | undefined

  function nextWord(): GameWord {
    if (upcoming.length <= REST) upcoming.push(...shuffleList(words, random))
    const other = upcoming.findIndex(word => word !== question?.word)
    return upcoming.splice(Math.max(0, other), 1)[0]!
  }

  /** However much went wrong with a question, it counts as one error. */
  function close({ word, hinted }: Question, isRight: boolean): void {
    const counts = tally.get(word)!
    counts.asked++
    if (!isRight || hinted) counts.errors++
    if (!isRight) upcoming.splice(REST, 0, word)
  }

  return {
    tally,

    ask(): Question {
      const word = nextWord()
      const answer = lettersOf(word.pinyin)
      question = { id: (question?.id ?? 0) + 1, word, answer, keys: createKeyboard(answer, (word.others ?? []).map(lettersOf), keys, random), typed: 0, wrong: 0, hinted: false }
      return question
    },

    tap(keyId: number): TapResult | undefined {
      const key = question?.keys[keyId]
      if (!question || !key || key.used || key.wrong) return
      if (key.letter !== question.answer[question.typed]) {
        key.wrong = true
        if (++question.wrong < MOST_WRONG) return 'wrong'
        close(question, false)
        return 'missed'
      }
      key.used = true
      // What was wrong here may be right at the next place.
      question.keys.forEach((other) => { other.wrong = false })
      if (++question.typed < question.answer.length) return 'right'
      close(question, true)
      return 'spelled'
    },

    /** Time has run out. */
    miss(): void {
      if (question) close(question, false)
    },
  }
}

export type Spelling = ReturnType<typeof createSpelling>
