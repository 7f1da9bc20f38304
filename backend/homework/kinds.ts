import type { HomeworkTaskKind } from '../../src/study/classes/homeworkKinds.ts'
import { findText } from '../content/articles.ts'
import { readable } from '../content/readable.ts'
import { wordItem } from '../content/vocabulary.ts'
import { type Call, lost, type Params, Refusal } from '../family.ts'
import { type PlayedWord, playedWords, wordsPlayedIn } from '../games/arcadeReports.ts'
import { eliminationRecord } from '../games/elimination.ts'
import { classmatesGame, classmatesGameId, type HomeworkGame } from '../games/firstArcadeGames.ts'
import { wordsForClass } from '../literacy/wordRecords.ts'
import { amount, listOf } from '../params.ts'
import { ENOUGH_READ } from '../reading/bests.ts'
import { homeworkReading } from '../reading/classmates.ts'
import { isHeard, isOfUnit, isWrong, mean, type ReadingKind, type ReadingRecord, totals, wordsOf } from '../reading/record.ts'
import { finishedReading, lostReading, sealReading } from '../reading/store.ts'
import { isLostRecording, mostFor, ownRecording, shareRead } from '../speech/keptRecordings.ts'
import { ownFile } from '../storage/rights.ts'
import { practiceLog } from '../study/practice-log.ts'
import { checkSize } from '../study/size.ts'
import { assessedWords, isAssessed, withoutWriting } from '../study/withoutWriting.ts'
import type { Homework } from './tasks.ts'

/** What a pupil handed in, as the class keeps it. */
export interface Result {
  /** The practice record behind it. Where the hand-in itself is the record, there is none. */
  recordId?: number
  /** 0 to 100; of games the share of words without an error. Work that only the teacher judges has none. */
  score?: number
  /** Where every word has to reach the pass mark: the score of the weakest one. */
  weakest?: number
  /** Seconds. */
  duration: number
  level?: number
  audioUrl?: string
  /** What the report shows: one entry for each section or word. */
  sections: Params[]
  /** How many words were practised, and which of them went wrong, so far as the practice tells. */
  total: number
  errorCount: number
  missed: string[]
}

interface Kind {
  /** What pupils and teachers call it. */
  label: string
  /** Results below the task's pass mark are sent back. */
  hasMark?: boolean
  /** Reads the result from what the practice page hands in; refuses what can't be the pupil's own work. */
  take(call: Call, homework: Pick<Homework, 'article' | 'paragraphs' | 'words' | 'text'>): Result
  /** What the pupil's other pages want to know of it, once it is taken. */
  note?(call: Call, homework: Homework, result: Result): void
  /** What the made-up pupils of a class handed in; `place` counts them. */
  madeUp(homework: Homework, userid: number, place: number): Result
}

const incomplete = () => new Refusal(400, '评测记录不完整，请重新练习')
const unfit = () => new Refusal(400, '这条记录不能用于这份作业')
const twoDecimals = (value: number) => Math.round(100 * value) / 100
const share = (right: number, total: number) => total ? Math.round(100 * right / total) : 0

function ofReading(record: ReadingRecord): Result {
  const { score, duration } = totals(record)
  const text = readable(record.articleId)?.words ?? ''
  // Readings of former versions may name others.
  const missed = wordsOf(record).filter(isWrong).map(({ Word }) => Word).filter(word => isAssessed(word, text))
  return { recordId: record.id, score, duration, level: record.level, audioUrl: record.sound, sections: [], total: wordsOf(record).length, errorCount: missed.length, missed }
}

/** A text of the textbook. The record knows its score; what the caller says of it doesn't count. */
const textbook = (kind: ReadingKind, label: string): Kind => ({
  label,
  hasMark: true,
  take(call, { article, paragraphs }) {
    const record = finishedReading(call, call.params.record_id)
    // Since the teacher chose, the text may have lost a paragraph.
    const asked = findText(article!)!.text.paragraphs.map((_, i) => i + 1).filter(order => !paragraphs || paragraphs.includes(order))
    // Of a text that was read to its end no paragraphs are named.
    const isAllRead = !record.paragraphs.length || asked.every(order => record.paragraphs.includes(order))
    if (record.kind !== kind || record.articleId !== article || !isAllRead || isOfUnit(record)) throw unfit()
    if (!isHeard(record)) throw incomplete()
    return ofReading(record)
  },
  note: ({ world }, _, { recordId }) => sealReading(world, recordId!),
  madeUp: ({ article }, userid) => ofReading(homeworkReading(kind, article!, userid)!),
})

function ofSections(sections: Params[], duration: number): Result {
  const words = sections.flatMap(({ wordscore }) => listOf(wordscore))
  const missed = words.filter(isWrong).map(({ Word }) => String(Word))
  const score = twoDecimals(mean(sections.map(({ scoreinfo }) => amount(scoreinfo?.SuggestedScore, 100))))
  return { score, duration, audioUrl: sections[0]?.audio_url, sections, total: words.length, errorCount: missed.length, missed }
}

/** A text that the teacher wrote, read or recited section by section. */
const teachersText = (label: string): Kind => ({
  label,
  hasMark: true,
  take({ params, user, world }, { text }) {
    const written = text!.lines.join('')
    const told = listOf(params.sections)
    if (told.some(({ audio_url }) => isLostRecording(world, user.userid, audio_url))) throw lostReading()
    const sections = told.map(({ scoreinfo, wordscore, audio_url }): Params => {
      const score = amount(scoreinfo?.SuggestedScore, mostFor(world, user.userid, audio_url) ?? 0)
      return {
        scoreinfo: { ...withoutWriting(scoreinfo, written), SuggestedScore: score },
        wordscore: assessedWords(wordscore, written),
        audio_url: ownRecording(world, user.userid, audio_url),
      }
    })
    if (!sections.length || !sections.every(({ audio_url, wordscore }) => audio_url && wordscore.length)) throw incomplete()
    if (shareRead(world, sections.map(({ audio_url }) => audio_url), text!.lines) < ENOUGH_READ) throw incomplete()
    return ofSections(sections, amount(params.duration))
  },
  madeUp({ text }, _, place) {
    const characters = [...text!.lines.join('')].filter(char => /\p{Script=Han}/u.test(char))
    const score = 95 - 3 * place
    const wordscore = characters.map(Word => ({ Word, SuggestedScore: score, PronAccuracy: score, PronFluency: 0.9, toneScore: score }))
    return ofSections([{ audio_url: '', scoreinfo: { SuggestedScore: score }, wordscore }], characters.length)
  },
})

export function ofWords(words: Params[], duration: number): Result {
  const missed = words.filter(({ overall }) => isWrong({ SuggestedScore: overall })).map(({ value }) => String(value))
  const scores = words.map(({ overall }) => amount(overall, 100))
  return { score: twoDecimals(mean(scores)), weakest: Math.min(...scores), duration, sections: words, total: words.length, errorCount: missed.length, missed }
}

const wordReading: Kind = {
  label: '生字跟读',
  hasMark: true,
  take(call, { words = [] }) {
    const { params, user, world } = call
    const gone = listOf(params.wordscore).filter(({ audioUrl }) => isLostRecording(world, user.userid, audioUrl))
    if (gone.length) throw lost('有的字词录音找不到了，请再读一遍', gone.map(({ id }) => id))
    const read = wordsForClass(call, words.map(({ id }) => id))
    if (!read.every(({ overall }) => overall > 0)) throw new Refusal(400, '请先完成全部字词跟读')
    return ofWords(read, amount(params.duration))
  },
  madeUp({ words = [] }, _, place) {
    const read = words.map((word, i) => {
      const { id, value, py, audio } = wordItem(word)
      const overall = (i + place) % 7 ? 96 - 3 * place : 55
      return { id, value, refText: value, py, overall, phone: overall, tone: overall, audio: `cos${audio}`, read_audio: audio.slice(1) }
    })
    return ofWords(read, 3 * read.length)
  },
}

const elimination: Kind = {
  label: '汉字消消乐',
  take({ params, user, world }, { words = [] }) {
    const { id, userid, word_detail: cleared, duration } = eliminationRecord(world, params.record_id)
    if (userid !== user.userid || !words.every(word => cleared.some(({ id }) => id === word.id))) throw unfit()
    const missed = cleared.filter(({ err_count }) => err_count).map(({ value }) => value)
    return { recordId: id, score: share(cleared.length - missed.length, cleared.length), duration, sections: cleared, total: cleared.length, errorCount: missed.length, missed }
  },
  /** Classmates never played, so there is no report to open. */
  madeUp({ words = [] }, _, place) {
    const missed = words.filter((_, i) => (i + place) % 5 === 4).map(({ value }) => value)
    return { recordId: 0, score: share(words.length - missed.length, words.length), duration: 40 + 7 * place, sections: [], total: words.length, errorCount: missed.length, missed }
  },
}

function ofArcadeGame({ id, duration = 0 }: { id: number, duration?: number }, words: PlayedWord[]): Result {
  const missed = words.filter(({ error_count }) => error_count).map(({ word }) => word)
  return { recordId: id, score: share(words.length - missed.length, words.length), duration, sections: [], total: words.length, errorCount: missed.length, missed }
}

/** The arcade games hand in nothing but the id of their report. */
const arcade = (label: string, gameType: HomeworkGame): Kind => ({
  label,
  take({ params, user, world }, { words = [] }) {
    const game = practiceLog(world).get(String(params.record_id))
    if (game?.action !== 'game' || game.from !== gameType || game.userid !== user.userid) throw unfit()
    const played = wordsPlayedIn(world, game.id)
    // Games leave out a word that can't be told from another one.
    if (2 * words.filter(({ id }) => played.some(word => word.id === id)).length < words.length) throw unfit()
    return ofArcadeGame(game, played)
  },
  madeUp({ article }, _, place) {
    const game = classmatesGame(classmatesGameId(gameType, article!, place))!
    return ofArcadeGame(game, playedWords(game))
  },
})

/** No device gives a file a longer one. */
const LONGEST_NAME = 255

/** Only files that the pupil has uploaded: a section comes before the teacher's eyes as it stands. Those that are `gone` are noted. */
function uploadedSection({ user, world }: Call, { type, files, image, is_read }: Params, gone: string[]): Params {
  const checked = (address: unknown) => {
    const key = ownFile(user.userid, address)
    if (!key) throw new Refusal(400, '文件地址无效，请重新上传')
    if (!world.blobs.has(key)) gone.push(String(address))
    return String(address)
  }
  if (image) return { image: checked(image), is_read: amount(is_read) }
  return { type: String(type ?? ''), files: listOf(files).map(({ name, url }) => ({ name: String(name ?? '').slice(0, LONGEST_NAME), url: checked(url) })) }
}

/** Some hundred files. */
const LARGEST_HAND_IN = 100_000

/** Photos, recordings and files, which the teacher looks at. */
const uploads = (label: string): Kind => ({
  label,
  take(call) {
    const { params } = call
    // Before the disk is asked for each of them.
    checkSize(params.sections ?? [], LARGEST_HAND_IN)
    const gone: string[] = []
    const sections = listOf(params.sections).map(section => uploadedSection(call, section, gone))
    if (gone.length) throw lost('有文件需要重新上传，传完请再交一次', gone)
    if (!sections.length) throw new Refusal(400, '请先添加要提交的作业')
    return { duration: amount(params.duration), sections, total: 0, errorCount: 0, missed: [] }
  },
  madeUp: () => ({ duration: 0, sections: [], total: 0, errorCount: 0, missed: [] }),
})

/**
 * How each kind of homework is taken. A practice page hands in through `/api/teach/homework/submit/yw`;
 * arcade games note themselves in the practice log first.
 */
export const kinds: Readonly<Record<HomeworkTaskKind, Kind>> = {
  'read': textbook('read', '课文朗读'),
  'recite': textbook('recite', '课文背诵'),
  'custom-read': teachersText('朗读'),
  'custom-recite': teachersText('背诵'),
  'new-word-read': wordReading,
  'new-word-xxl': elimination,
  'yw-game-balloon': arcade('气球大战', 'balloon'),
  'yw-game-mole': arcade('打地鼠', 'whack_a_mole'),
  'yw-game-ninja': arcade('生字忍者', 'ninja'),
  'yw-word-paper': uploads('生字听写'),
  'yw-custom': uploads('自定义练习'),
}

export const isArcade = (behavior: HomeworkTaskKind) => behavior.startsWith('yw-game-')

export const kindOf = ({ behavior }: Homework): Kind => kinds[behavior]
