import { readdirSync, readFileSync } from 'node:fs'

/** A question as it is written down: it asks for a character that is missing in the idiom, or for the whole idiom. */
type WrittenQuestion = { idiom: string, desc: string, wrong: string | string[] } & ({ gap: string } | { ask: string })

export interface IdiomQuestion {
  id: number
  idiom: string
  /** What the idiom means. */
  desc: string
  question: string
  /** 2 for the few large characters of an idiom with a gap. */
  type: 1 | 2
  options: { word: string, is_correct: 0 | 1 }[]
}

const FOLDER = new URL('idioms/', import.meta.url)

function build(written: WrittenQuestion, id: number): IdiomQuestion {
  const { idiom, desc, wrong } = written
  const options: IdiomQuestion['options'] = [...wrong].map(word => ({ word, is_correct: 0 }))
  // Anywhere among the others, but always in the same place: stored answers name it.
  const place = (idiom.codePointAt(0)! + id) % (options.length + 1)
  options.splice(place, 0, { word: 'gap' in written ? written.gap : idiom, is_correct: 1 })
  return 'gap' in written
    ? { id, idiom, desc, question: idiom.replace(written.gap, '（　）'), type: 2, options }
    : { id, idiom, desc, question: written.ask, type: 1, options }
}

/** The sets of questions of each grade, from which a contest takes one as a whole. */
export const idiomSets = new Map(readdirSync(FOLDER).map((file): [grade: number, sets: IdiomQuestion[][]] => {
  const grade = Number(/\d+/.exec(file))
  const written: WrittenQuestion[][] = JSON.parse(readFileSync(new URL(file, FOLDER), 'utf8'))
  return [grade, written.map((questions, set) => questions.map((question, place) => build(question, 1000 * grade + 100 * set + place + 1)))]
}))

const questions = new Map([...idiomSets.values()].flat(2).map(question => [question.id, question]))

export const findIdiomQuestion = (id: number): IdiomQuestion | undefined => questions.get(id)
