import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import type { ReaderEntry } from '../../src/study/lessons/article.ts'
import type { Whole } from '../family.ts'
import { remembered } from '../remembered.ts'
import { readJson } from './json.ts'
import { cells, type Text } from './texts.ts'

interface Reader { name: string, title: string, featured: boolean }
interface Reading { length: number, starts: number[][] }

const readers = readJson('readers.json') as Reader[]

const fileOf = ({ name }: Text) => `readings/${name}.json`

/** A text that was just added may not have been read yet. */
export const isRead = (text: Text): boolean => existsSync(new URL(fileOf(text), import.meta.url))

/** The start needn't wait for all of them. */
const timingOf = remembered((text: Text): Record<string, Reading> => isRead(text) ? readJson(fileOf(text)) : {})

/** Browsers and devices keep a sound under its address. Once it reads other words, it needs another one. */
const editionOf = remembered((file: string) => createHash('sha256').update(readFileSync(new URL(`files${file}`, import.meta.url))).digest('hex').slice(0, 8))

/** `file` is the place of the sound among the content's files, and `edition` changes with it. */
type Spoken = Whole<Omit<ReaderEntry, 'desc'>> & { file: string, edition: string, length: number }

/** How each reader reads a text: the address of the sound, and when each character begins. */
export function readingsOf(text: Text): Spoken[] {
  const timed = timingOf(text)
  return readers.filter(reader => timed[reader.name]).map((reader) => {
    const place = `${text.name}/${reader.name}.mp3`
    const file = `/yw-static/readings/${place}`
    const edition = editionOf(file)
    return {
      name: reader.title,
      avatar: `/yw-static/images/readers/${reader.name}.png`,
      audio: `/yw-static/editions/${edition}/${place}`,
      file,
      edition,
      length: timed[reader.name].length,
      is_vip: reader.featured ? 1 : 0,
      krc: text.paragraphs.map((line, paragraph) => cells(line).map((cell, i) => ({ text: cell.text, start: timed[reader.name].starts[paragraph][i] }))),
    }
  })
}
