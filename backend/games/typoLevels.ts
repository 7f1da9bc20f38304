import { readdirSync, readFileSync } from 'node:fs'
import type { PlacedCharacter, TypoArticle } from '../../src/games/typo/answers.ts'
import { ORDINARY_TIME } from '../../src/games/typo/rules.ts'
import type { TypoChar } from '../../src/games/typo/typoItem.ts'
import type { Whole } from '../family.ts'
import { typoHint } from '../rewards/hints.ts'

/** A level as it is written down: "[大太]阳" shows 大 where 太 is right, and each of these places has its explanation. */
interface WrittenLevel { title: string, /** Where its place tells the wrong half of the year. */ term?: number, paragraphs: string[], analysis: string[], seconds?: number, hints?: false }

export interface TypoLevel {
  id: number
  grade: number
  number: number
  term?: number
  seconds: number
  article: Whole<Omit<TypoArticle, 'detail' | 'typo_chars'>, 'mirel_goods'> & {
    detail: { type: 'title' | 'body', chars: Whole<PlacedCharacter>[] }[]
    typo_chars: Whole<TypoChar>[]
  }
}

const FOLDER = new URL('typos/', import.meta.url)

function build({ title, term, paragraphs, analysis, seconds = ORDINARY_TIME, hints }: WrittenLevel, grade: number, number: number): TypoLevel {
  const id = grade * 100 + number
  const typos: Whole<TypoChar>[] = []
  let index = 0
  const section = (type: 'title' | 'body', text: string) => ({
    type,
    chars: [...text.matchAll(/\[(.)(.)\]|./gu)].map(([character, typo, correct]) => {
      if (typo && correct) typos.push({ index, typo, correct, analysis: analysis[typos.length] ?? '' })
      return { index: index++, text: correct ?? character }
    }),
  })
  const detail = [section('title', title), ...paragraphs.map(text => section('body', text))]
  const mirel_goods: TypoArticle['mirel_goods'] = hints === false ? undefined : { id: typoHint.id, user_point_num: typoHint.vip_point_num }
  return { id, grade, number, term, seconds, article: { id, detail, typo_chars: typos, limit_duration: seconds, mirel_goods } }
}

/** The levels of the typo hunt, grade by grade. New ones come at the end: stored results name levels by their numbers. */
export const typoLevels: TypoLevel[] = readdirSync(FOLDER).sort().flatMap((file) => {
  const written: WrittenLevel[] = JSON.parse(readFileSync(new URL(file, FOLDER), 'utf8'))
  return written.map((level, place) => build(level, Number(/\d+/.exec(file)), place + 1))
})
