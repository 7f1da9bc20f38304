import type { ReportOwnerCard } from '../../src/reading/report/records.ts'
import { PUPIL } from '../accounts.ts'
import { findText } from '../content/articles.ts'
import { materialRead } from '../content/materials.ts'
import { readingsOf } from '../content/readings.ts'
import { isHanzi, type Text } from '../content/texts.ts'
import { twisters } from '../content/twisters.ts'
import { shapeOf } from '../content/vocabulary.ts'
import type { Whole } from '../family.ts'
import { remembered } from '../remembered.ts'
import type { ReadingKind, ReadingRecord } from './record.ts'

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

/** Pupils of other classes, who are met in contests only. */
const strangers = [...'雨晴宇航欣悦涵梓轩若溪思佳宁浩诗琪嘉树乐安夏秋冬云帆舟杉柚莓果桃'].flatMap((character, i) =>
  [`小${character}`, `阿${character}`].map((nickname, j) => classmate(nickname, 40 * ((7 * i + 31 * j) % 60), (i + j) % 20, [10 + i, 20 + 2 * i, i])))
const contestants = [...classmates, ...strangers]

export const findClassmate = (userid: number): Classmate | undefined => contestants[userid - FIRST_USERID]

export type PublicCard = Whole<Omit<ReportOwnerCard, 'summary'>> & { userid: number }

/** What others see of a classmate. */
export function classmateCard(userid: number, origin: string): PublicCard {
  const { nickname, flowers, frame, title } = findClassmate(userid)!
  const costume = (name?: string) => name ? `${origin}${COSTUMES}${name}.png` : ''
  return {
    userid,
    nickname,
    avatar: `${origin}${FACES}${(userid - FIRST_USERID) % classmates.length + 1}.png`,
    avatar_frame_img: costume(frame),
    honor_title_img: costume(title),
    user_flower: flowers,
  }
}

const strokesOf = (character: string) => shapeOf(character).strokes

/** The characters that a text teaches, the most intricate ones first: these trip up many pupils. */
const trapsIn = (text: string, { know, write } = { know: '', write: '' }) =>
  [...know, ...write].filter(character => text.includes(character)).sort((one, other) => strokesOf(other) - strokesOf(one))

/** Nobody trips up the first pupil, and the first trap all the others. */
const isMisread = (trap: number, place: number) => place > ([0, 1, 3][trap] ?? Infinity)

// The id of a made-up reading holds the article, the level or RECITED, and the place among the classmates.
const RECITED = 0
const PLACES = 10

/** After them comes 班级学生, who has handed in readings already, too. */
const useridAt = (place: number) => place < classmates.length ? FIRST_USERID + place : PUPIL

type Subject = Pick<ReadingRecord, 'title' | 'group' | 'source'> & { id: number, words: string, traps: string[], audio?: string }

const ofTextbook = remembered((text: Text): Subject => {
  const words = text.paragraphs.map(([words]) => words).join('')
  return { id: text.id, title: text.title[0], group: 'primary-textbook', words, traps: trapsIn(words, text.words), audio: readingsOf(text)[0]?.audio }
})

/** The first to read this one is a real pupil. */
const UNREAD = twisters.at(-1)!.id

function findSubject(articleId: number, titleThen?: string): Subject | undefined {
  const found = findText(articleId)
  if (found) return ofTextbook(found.text)
  const material = articleId === UNREAD ? undefined : materialRead(articleId, titleThen)
  if (!material) return undefined
  const { id, title, full_text, audio } = material.article
  return { id, title, audio, group: 'material', source: material.kind, words: full_text.join(''), traps: [] }
}

function reading({ id, title, group, source, words, traps, audio }: Subject, level: number, place: number, score = 96 - 4 * (place % classmates.length) - id % 4): ReadingRecord {
  const characters = [...words].filter(isHanzi)
  return {
    id: (id * PLACES + level) * PLACES + place,
    kind: level === RECITED ? 'recite' : 'read',
    userid: useridAt(place),
    articleId: id,
    title,
    group,
    source,
    level: level || 1,
    paragraphs: [],
    sections: [{
      index: 0,
      score,
      accuracy: score,
      fluency: score / 100,
      completion: 1,
      duration: characters.length,
      words: characters.map((Word, i) => ({ Word, SuggestedScore: isMisread(traps.indexOf(Word), place) ? 45 : score + (i * 7 + place) % 9 - 4 })),
    }],
    sound: audio && `/cos${audio}`,
    complete: true,
    at: Date.UTC(2026, 8, 1 + place),
  }
}

export function classmatesReadings(articleId: number, level: number, titleThen?: string) {
  const subject = findSubject(articleId, titleThen)
  return subject ? classmates.map((_, place) => reading(subject, level, place)) : []
}

// Readings for a contest have longer ids, in which only the article and the place stand.
const CONTEST_PLACES = 1000

function contestReading(text: Text, place: number): ReadingRecord {
  const record = reading(ofTextbook(text), 1, place, 99 - Math.round((23 * place + 7 * text.id) % 59 * 0.65))
  const [section] = record.sections
  const duration = Math.round(section!.duration * (0.8 + place % 7 / 10))
  return { ...record, id: text.id * CONTEST_PLACES + place, userid: FIRST_USERID + place, sections: [{ ...section!, duration }] }
}

/** With so many others a pupil competes for the best reading of a text. */
export function contestReadings(articleId: number, rivals: number) {
  const found = findText(articleId)
  return found ? contestants.slice(0, rivals).map((_, place) => contestReading(found.text, place)) : []
}

export function classmatesReading(id: number) {
  const contestText = findText(Math.floor(id / CONTEST_PLACES))?.text
  if (contestText && id % CONTEST_PLACES < contestants.length) return contestReading(contestText, id % CONTEST_PLACES)
  const [articleId, level, place] = [Math.floor(id / PLACES ** 2), Math.floor(id / PLACES) % PLACES, id % PLACES]
  const subject = findSubject(articleId)
  return subject && level <= 3 && place <= classmates.length ? reading(subject, level, place) : undefined
}

/** What a pupil of the class read or recited for its homework. */
export const homeworkReading = (kind: ReadingKind, articleId: number, userid: number) =>
  classmatesReading((articleId * PLACES + (kind === 'recite' ? RECITED : 1)) * PLACES + (findClassmate(userid) ? userid - FIRST_USERID : classmates.length))
