import type { ChaiziWordItem } from '../answers'

/** A stroke of the character, by its place in the order of writing. */
export interface StrokeCatalogEntry { code: number, name: string, index: number }

/** One way to build a hidden character. */
export interface ChaiziAnswer {
  char: string
  pinyin: string
  codes: number[]
  /** Address of the syllable's sound, where there is one. */
  sound: string
}

export interface ChaiziSlot {
  char: string
  pinyin: string
  found: boolean
  /** It was found, but hasn't come to its slot yet. */
  arriving?: boolean
}

export interface ChaiziPuzzle {
  id: number
  char: string
  catalog: StrokeCatalogEntry[]
  answers: ChaiziAnswer[]
  /** Every hidden character once. */
  slots: ChaiziSlot[]
}

const isCode = (code: unknown): code is number => Number.isFinite(code)

export function parseChaiziPuzzle({ id, word = '', strokes = [], answers: given = [], pinyin_spell_audio_prefix: prefix = '' }: ChaiziWordItem): ChaiziPuzzle {
  const char = word.trim()
  const catalog = strokes
    .map(({ code, name }, index) => ({ code: Number(code ?? NaN), name: name || `第${index + 1}笔`, index }))
    .filter(({ code }) => isCode(code))
  const answers = given.flatMap(({ char, pinyin = '', code_groups = [] }) => code_groups.flatMap((group) => {
    const codes = Array.isArray(group) ? group.map(Number).filter(isCode) : []
    return char && codes.length ? [{ char, pinyin, codes, sound: prefix && pinyin && `${prefix}${pinyin.trim()}.mp3` }] : []
  }))
  const slots = answers
    .filter(({ char }, index) => answers.findIndex(answer => answer.char === char) === index)
    .map(({ char, pinyin }) => ({ char, pinyin, found: false }))
  if (!Number(id) || !char || !catalog.length || !slots.length) throw new Error('拆字关卡数据不完整')
  return { id: Number(id), char, catalog, answers, slots }
}

/** The same for the same strokes in any order. */
const comboKey = (codes: readonly number[]) => [...codes].sort((a, b) => a - b).join()

const codeOf = ({ catalog }: ChaiziPuzzle, stroke: number) => catalog.find(({ index }) => index === stroke)?.code ?? stroke + 1

/** What the strokes build together. */
export function findAnswer(puzzle: ChaiziPuzzle, strokes: readonly number[]): ChaiziAnswer | undefined {
  const key = comboKey(strokes.map(stroke => codeOf(puzzle, stroke)))
  return puzzle.answers.find(({ codes }) => comboKey(codes) === key)
}

/** Such as "横 + 竖". */
export const nameStrokes = (puzzle: ChaiziPuzzle, strokes: readonly number[]): string => strokes
  .map(stroke => codeOf(puzzle, stroke))
  .sort((a, b) => a - b)
  .map(code => puzzle.catalog.find(entry => entry.code === code)?.name ?? '笔画')
  .join(' + ')

/** Each code takes a stroke of its own, also where two strokes share one. */
function strokesOf({ catalog }: ChaiziPuzzle, { codes }: ChaiziAnswer): number[] {
  const free = [...catalog]
  return codes.flatMap((wanted) => {
    const place = free.findIndex(({ code }) => code === wanted)
    return place < 0 ? [] : free.splice(place, 1)
  }).map(({ index }) => index).sort((a, b) => a - b)
}

/** The character that takes the fewest strokes among those still hidden. */
export function easiestAnswer(puzzle: ChaiziPuzzle, slots: readonly ChaiziSlot[]): { char: string, strokes: number[] } | undefined {
  return slots
    .filter(({ found }) => !found)
    .flatMap(({ char }) => puzzle.answers.filter(answer => answer.char === char))
    .map(answer => ({ char: answer.char, strokes: strokesOf(puzzle, answer) }))
    .filter(({ strokes }) => strokes.length)
    .sort((one, other) => one.strokes.length - other.strokes.length)[0]
}
