import { existsSync } from 'node:fs'
import type { ReaderEntry } from '../../src/study/lessons/article.ts'
import type { Whole } from '../family.ts'
import { readJson } from './json.ts'
import { cells, texts, type Text } from './texts.ts'

interface Reader { name: string, title: string, featured: boolean }
interface Reading { length: number, starts: number[][] }

const readers = readJson('readers.json') as Reader[]

/** A text that was just added may not have been read yet. */
function timingOf({ name }: Text): Record<string, Reading> {
  const file = `readings/${name}.json`
  return existsSync(new URL(file, import.meta.url)) ? readJson(file) : {}
}

const timings = new Map(texts.map(text => [text.name, timingOf(text)]))

/** How each reader reads a text: the address of the sound, and when each character begins. */
export function readingsOf(text: Text): (Whole<Omit<ReaderEntry, 'desc'>> & { length: number })[] {
  const timed = timings.get(text.name) ?? {}
  return readers.filter(reader => timed[reader.name]).map(reader => ({
    name: reader.title,
    avatar: `/yw-static/images/readers/${reader.name}.png`,
    audio: `/yw-static/readings/${text.name}/${reader.name}.mp3`,
    length: timed[reader.name].length,
    is_vip: reader.featured ? 1 : 0,
    krc: text.paragraphs.map((line, paragraph) => cells(line).map((cell, i) => ({ text: cell.text, start: timed[reader.name].starts[paragraph][i] }))),
  }))
}
