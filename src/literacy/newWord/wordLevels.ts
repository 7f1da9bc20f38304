import { isSummerPlan } from '@/study/plans/summerPlan'
import type { WordItem } from '../words/wordItem'
import type { NewWordGroupAnswer, NewWordLessonAnswer } from './answers'
import type { NewWordQuery } from './newWordQuery'

/** Characters to write, characters to recognise, and words. */
export type WordLevels = readonly [WordItem[], WordItem[], WordItem[]]

export const levelNames = ['写字表', '识字表', '词语表']

export const isSingle = ({ value }: Pick<WordItem, 'value'>): boolean => Array.from(value).length === 1

function sortIntoLevels(answer: NewWordLessonAnswer | NewWordGroupAnswer, isSummer: boolean): WordLevels {
  if (!('list' in answer)) {
    const { level_one = [], level_two = [], level_three = [] } = answer.new_words ?? {}
    return [level_one, level_two, level_three]
  }
  if (!isSummer) return [answer.list, [], []]
  return [answer.list.filter(isSingle), [], answer.list.filter(word => !isSingle(word))]
}

/** Sorts the words and finds the one that the pupil wants to see first. Levels count from 1; without any word it is 0. */
export function arrangeWords(answer: NewWordLessonAnswer | NewWordGroupAnswer, query: NewWordQuery): { groups: WordLevels, level: number, index: number } {
  const isLesson = !('list' in answer)
  const isSummer = isSummerPlan(query.from)
  const groups = sortIntoLevels(answer, isSummer)
  const hasValue = ({ value }: WordItem) => value === query.value

  let level = isLesson || isSummer ? query.level : 1
  // A word that stands in several tables is looked up as what it is in the last of them.
  if (!level && isLesson && query.value) level = [1, 2, 3].filter(table => groups[table - 1]!.some(hasValue)).at(-1) ?? 0
  if (!groups[level - 1]?.length) level = groups.findIndex(words => words.length) + 1

  // Shared cards name a word by its id only, some pages only by its text.
  const goesByValue = query.value && (level === 3 || !query.wordId)
  const isWanted = (word: WordItem) => goesByValue ? hasValue(word) : String(word.id) === query.wordId
  return { groups, level, index: Math.max(0, groups[level - 1]?.findIndex(isWanted) ?? 0) }
}
