import { findText } from '../content/articles.ts'
import { readingsOf } from '../content/readings.ts'
import { isHanzi, type Text } from '../content/texts.ts'
import type { ReadingRecord } from './record.ts'

const FACES = '/assets/vxbl/images/pupil-'
const COSTUMES = '/cos/yw-static/images/costumes/'

interface Classmate {
  nickname: string
  /** Points, and red flowers. */
  points: number
  flowers: number
  summary: { study_days: number, read_count: number, recite_count: number }
  /** What the pupil wears around the avatar, and below it. */
  frame?: string
  title?: string
}

const classmate = (nickname: string, points: number, flowers: number, [study_days, read_count, recite_count]: [number, number, number], costume = {}): Classmate =>
  ({ nickname, points, flowers, summary: { study_days, read_count, recite_count }, ...costume })

// Pupils who have read every text at every level already, so that the first real reader has somebody to compete with.
// Their readings are made up when somebody asks for them; the id says of whom, what and how.
const classmates = [
  classmate('小满', 2360, 46, [128, 203, 87], { frame: 'frame-garland', title: 'title-reader' }),
  classmate('阿禾', 1480, 31, [96, 141, 52]),
  classmate('朵朵', 1725, 28, [84, 126, 61], { frame: 'frame-stars' }),
  classmate('知远', 960, 17, [63, 88, 24], { title: 'title-poet' }),
  classmate('星星', 540, 9, [37, 52, 15]),
]
const FIRST_USERID = 200_001

export const findClassmate = (userid: number): Classmate | undefined => classmates[userid - FIRST_USERID]

/** What others see of a classmate. */
export function classmateCard(userid: number, origin: string) {
  const { nickname, flowers, frame, title } = findClassmate(userid)!
  const costume = (name?: string) => name ? `${origin}${COSTUMES}${name}.png` : ''
  return {
    userid,
    nickname,
    avatar: `${origin}${FACES}${userid - FIRST_USERID + 1}.png`,
    avatar_frame_img: costume(frame),
    honor_title_img: costume(title),
    user_flower: flowers,
  }
}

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
  return found ? classmates.map((_, place) => reading(found.text, level, place)) : []
}

export function classmatesReading(id: number) {
  const [articleId, level, place] = [Math.floor(id / 100), Math.floor(id / 10) % 10, id % 10]
  return level >= 1 && level <= 3 ? classmatesReadings(articleId, level)[place] : undefined
}
