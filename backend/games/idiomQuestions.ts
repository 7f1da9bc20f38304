import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import type { IdiomPkOption } from '../../src/games/idiom/answers.ts'
import type { Whole } from '../family.ts'

/** A question as it is written down: it asks for what is missing in the idiom, for the whole idiom, or for something about it. */
type WrittenQuestion = { idiom: string, desc: string, wrong: string | string[] } & ({ gap: string } | { ask: string, answer?: string })

export interface IdiomQuestion {
  id: number
  idiom: string
  /** What the idiom means. */
  desc: string
  question: string
  /** 2 for the few large characters of an idiom with a gap. */
  type: 1 | 2
  /** Stored answers name an option by its number, wherever it stood. */
  options: (Whole<Omit<IdiomPkOption, 'idiom'>> & { option: number, is_correct: 0 | 1 })[]
}

const FOLDER = new URL('idioms/', import.meta.url)

function build(written: WrittenQuestion, id: number): IdiomQuestion {
  const { idiom, desc, wrong } = written
  const [right, question, type] = 'gap' in written
    ? [written.gap, idiom.replace(written.gap, '（　）'), 2 as const]
    : [written.answer ?? idiom, written.ask, 1 as const]
  const words = [...wrong]
  const place = (idiom.codePointAt(0)! + id) % (words.length + 1)
  words.splice(place, 0, right)
  return { id, idiom, desc, question, type, options: words.map((word, option) => ({ option, word, is_correct: option === place ? 1 : 0 })) }
}

/** Always the same order on the same occasion, and another one on every other. */
function mixed<Item>(items: readonly Item[], occasion: string): Item[] {
  const lots = items.map((item, place) => ({ item, lot: createHash('md5').update(`${occasion} ${place}`).digest('hex') }))
  return lots.sort((one, other) => one.lot < other.lot ? -1 : 1).map(({ item }) => item)
}

/** Every grade's questions, in the lists in which they are written down. New ones come at a list's end: stored contests name questions by their places. */
const written = new Map(readdirSync(FOLDER).map((file): [grade: number, lists: IdiomQuestion[][]] => {
  const grade = Number(/\d+/.exec(file))
  const lists: WrittenQuestion[][] = JSON.parse(readFileSync(new URL(file, FOLDER), 'utf8'))
  return [grade, lists.map((questions, list) => questions.map((question, place) => build(question, 1000 * grade + 100 * list + place + 1)))]
}))

export const idiomQuestions = new Map([...written.values()].flat(2).map(question => [question.id, question]))

const FIRST_SETS = 3
const SET_SIZE = 10

/** A round asks each question once, in sets that no other round has. */
function drawSets(questions: IdiomQuestion[], round: string): IdiomQuestion[][] {
  const drawn = mixed(questions, round)
  return Array.from({ length: Math.floor(drawn.length / SET_SIZE) }, (_, set) => drawn.slice(set * SET_SIZE, (set + 1) * SET_SIZE))
}

/** The sets of questions from which each grade's contests begin: the first lists as they are, all that is new in the others, and then everything twice more. */
export const idiomSets = new Map([...written].map(([grade, lists]): [grade: number, sets: number[][]] => {
  const [first, others] = [lists.slice(0, FIRST_SETS), lists.slice(FIRST_SETS)]
  const sets = [...first, ...drawSets(others.flat(), 'new'), ...drawSets(lists.flat(), 'again'), ...drawSets(lists.flat(), 'once more')]
  return [grade, sets.map(questions => questions.map(({ id }) => id))]
}))

/** A set as it is shown. Its answers stand in the same places for everybody who gets it, and in others than in another set. */
export const askSet = (set: number[]): IdiomQuestion[] => set.map((id) => {
  const question = idiomQuestions.get(id)!
  return { ...question, options: mixed(question.options, `${id} of ${set}`) }
})
