import { existsSync, readFileSync } from 'node:fs'
import { cells, type Text } from './texts.ts'

interface Reader { name: string, title: string, featured: boolean }
interface Reading { length: number, starts: number[][] }

const read = (file: string) => JSON.parse(readFileSync(new URL(file, import.meta.url), 'utf8'))
const readers = read('readers.json') as Reader[]

/** How each reader reads a text: the address of the sound, and when each character begins. */
export function readingsOf(text: Text) {
  const file = `readings/${text.name}.json`
  if (!existsSync(new URL(file, import.meta.url))) return []
  const readings = read(file) as Record<string, Reading>
  return readers.filter(reader => readings[reader.name]).map(reader => ({
    name: reader.title,
    avatar: `/yw-static/images/readers/${reader.name}.png`,
    audio: `/yw-static/readings/${text.name}/${reader.name}.mp3`,
    length: readings[reader.name].length,
    is_vip: reader.featured ? 1 : 0,
    krc: text.paragraphs.map((line, paragraph) => cells(line).map((cell, i) => ({ text: cell.text, start: readings[reader.name].starts[paragraph][i] }))),
  }))
}
