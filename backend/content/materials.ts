import type { MaterialArticle, TextbookArticle } from '../../src/study/lessons/article.ts'
import { remembered } from '../remembered.ts'
import { article } from './articles.ts'
import { readJson } from './json.ts'
import { cells, type Text, texts } from './texts.ts'
import { twisters } from './twisters.ts'

/** What is read aloud outside the textbooks. Its ids have a range of their own, 4xxxxx: the grade, then the place among its texts. */
export type MaterialKind = 'MorningReading' | 'TongueTwister'

/** What a grade reads in one week, or in several: a line for each kind of writing. Texts that stand below one another are read on the same morning. */
interface MorningTexts { theme: string, weeks?: number, texts: string[][] }

/** By grade. Ids follow from a text's place, so weeks are only added, and at the end; a text may make room for another one. */
const mornings = readJson('mornings.json') as Record<string, MorningTexts[]>

const FIRST = 400_000
const GRADE = 1000

function twisterArticle({ id, title, lines }: typeof twisters[number]) {
  const { reading_level } = article(texts[0]!)
  return {
    id, title, title_py: [], author: '', author_py: [], author_age: '', author_age_py: [], category: '绕口令', style: 'center',
    is_short_article: 1, full_text: lines.map(([words]) => words), text_py: lines.flatMap(cells).map(({ py }) => py), pinyin_text: [], reading_level, audio: '', krc: [], readers: [], catalogs: [],
  } satisfies TextbookArticle
}

export interface Material {
  kind: MaterialKind
  grade: number
  article: MaterialArticle & Required<Pick<MaterialArticle, 'from' | 'text_py' | 'pinyin_text' | 'reading_level'>>
  text: Pick<Text, 'kind' | 'plain' | 'paragraphs' | 'earlier'>
}

/** Nobody has noted yet when its characters are read. */
const UNTIMED = 'zao-shang-hao'

const textNames = (grade: number) => (mornings[grade] ?? []).flatMap(({ texts }) => texts.flat())

/** The texts of a grade, 1 to 6. */
export const morningTexts = (grade: number) => textNames(grade).map((_, index) => FIRST + GRADE * grade + index)

/** The same week by week, in lines. */
export const morningWeeks = remembered((grade: number) => {
  const ids = morningTexts(grade)
  return mornings[grade]!.flatMap(({ weeks = 1, texts }) => Array<number[][]>(weeks).fill(texts.map(line => ids.splice(0, line.length))))
})

function morningMaterial(id: number, text: Text): Material {
  const grade = Math.floor((id - FIRST) / GRADE)
  const whole = article(text)
  return { kind: 'MorningReading', grade, article: { ...whole, krc: text.name === UNTIMED ? [] : whole.krc, id, grade_id: grade, from: 'MorningReading' }, text }
}

export const findMaterial = remembered((id: number): Material | undefined => {
  const twister = twisters.find(one => one.id === id)
  if (twister) return { kind: 'TongueTwister', grade: 0, article: { ...twisterArticle(twister), from: 'TongueTwister' }, text: { kind: 'rhyme', paragraphs: twister.lines, earlier: twister.earlier } }
  const wanted = textNames(Math.floor((id - FIRST) / GRADE))[id % GRADE]
  const text = texts.find(({ name }) => name === wanted)
  return text && morningMaterial(id, text)
})

/** What somebody has read there, who knows its title: since then it may have made room for another text. */
export function materialRead(id: number, title: unknown): Material | undefined {
  const material = findMaterial(id)
  const isFormer = material?.kind === 'MorningReading' && material.article.title !== title
  const former = isFormer && texts.find(text => text.title[0] === title)
  return former ? morningMaterial(id, former) : material
}
