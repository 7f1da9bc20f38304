import { findText } from '../content/articles.ts'
import { readingsOf } from '../content/readings.ts'
import { isHanzi, type Text } from '../content/texts.ts'
import type { ReadingRecord } from './reading-record.ts'

// Pupils who have read every text at every level already, so that the first real reader has somebody to compete with.
// Their readings are made up when somebody asks for them; the id says of whom, what and how.
const names = ['小满', '朵朵', '阿禾', '知远', '星星']
const FIRST_USERID = 200_001

export const classmateName = (userid: number) => names[userid - FIRST_USERID]

function reading(text: Text, level: number, place: number): ReadingRecord {
  const score = 96 - 4 * place - text.id % 4
  const characters = text.paragraphs.flatMap(([words]) => [...words]).filter(isHanzi)
  const [{ audio = '' } = {}] = readingsOf(text)
  return {
    id: text.id * 100 + level * 10 + place,
    kind: 'read',
    userid: FIRST_USERID + place,
    articleId: text.id,
    title: text.title[0],
    group: 'primary-textbook',
    level,
    paragraphs: [],
    sections: [{
      index: 0,
      score,
      accuracy: score,
      fluency: score / 100,
      completion: 1,
      duration: characters.length,
      words: characters.map((Word, i) => ({ Word, SuggestedScore: score + (i * 7 + place) % 9 - 4 })),
    }],
    sound: audio && `/cos${audio}`,
    complete: true,
    at: Date.UTC(2026, 8, 1 + place),
  }
}

export function classmatesReadings(articleId: number, level: number) {
  const found = findText(articleId)
  return found ? names.map((_, place) => reading(found.text, level, place)) : []
}

export function classmatesReading(id: number) {
  const [articleId, level, place] = [Math.floor(id / 100), Math.floor(id / 10) % 10, id % 10]
  return level >= 1 && level <= 3 ? classmatesReadings(articleId, level)[place] : undefined
}
