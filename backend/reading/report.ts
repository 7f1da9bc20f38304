/*
 * Turns a stored reading into a report of its scores, in one shape for readings and another for
 * recitations. Both start from a ReadingRecord: totals gives the scores, textOf the text and
 * reader the card of the pupil who made it. The viewer's id goes only to likesOf; everything else
 * hangs on the record. The card and address helpers also serve the lists of records and the study
 * report.
 */
import type { PoemRhythm, ReadReport, Recitation, ReciteReport, ReportedSection, ReportOwnerCard } from '../../src/reading/report/records.ts'
import { withAddresses } from '../content/addresses.ts'
import { asRead } from '../content/readable.ts'
import { statisticsOf } from '../core/statistics.ts'
import { flowersOf, studyDays } from '../study/practice-log.ts'
import type { Whole } from '../family.ts'
import type { World } from '../world.ts'
import { classmateCard, findClassmate, type PublicCard } from './classmates.ts'
import { likesOf } from './likes.ts'
import { mean, progress, reachedWords, type ReadingRecord, totals, wordsOf } from './record.ts'
import { previousReading } from './store.ts'

/** In the words that were read, or their characters would be looked for in others. */
export function textOf(record: ReadingRecord, world: World) {
  const { articleId, title, paragraphs } = record
  const text = asRead(articleId, title, wordsOf(record), paragraphs)
  // If asRead gives no text, the report still stands: id and title come from the record, and the
  // empty reading_level makes readReport fall back to a level without title or description.
  return text ? withAddresses(text, world.origin) : { id: articleId, title, author: '', author_age: '', full_text: [], text_py: [], reading_level: [] }
}

/** What others see of a pupil. */
export function publicCard(userid: number, world: World): PublicCard {
  if (findClassmate(userid)) return classmateCard(userid, world.origin)
  const { nickname = '', avatar = '', avatar_frame_img = '', honor_title_img = '' } = world.accounts.find(userid) ?? {}
  return { userid, nickname, avatar, avatar_frame_img, honor_title_img, user_flower: flowersOf(world, userid) }
}

/**
 * Adds up the daily counters; a day without the counter counts as 0, so 2, nothing and 3 give 5.
 */
function studied(userid: number, world: World): Whole<ReportOwnerCard>['summary'] {
  const days = Object.values(statisticsOf(world, userid))
  const count = (name: string) => days.reduce((sum, counters) => sum + (counters[name] ?? 0), 0)
  return { study_days: studyDays(world, userid), read_count: count('read_count'), recite_count: count('recite_count') }
}

/**
 * A classmate's own summary goes first; the counting in studied is for everyone else.
 */
const reader = ({ userid }: ReadingRecord, world: World): Whole<ReportOwnerCard> => ({ ...publicCard(userid, world), summary: findClassmate(userid)?.summary ?? studied(userid, world) })

/**
 * Without a sound the address stays empty; the bare origin would look like a recording.
 */
export const address = (sound: string | undefined, { origin }: World) => sound ? origin + sound : ''

/** Half a poem may be read fluently, but nobody has heard the pauses of the rest. */
function rhythm(record: ReadingRecord): Whole<PoemRhythm> | undefined {
  // Words without a tone score stay out of the mean, while a score of 0 counts: 80, 90 and 0 give
  // 57. If no word has one, there is no rhythm.
  const tones = wordsOf(record).map(({ toneScore }) => toneScore).filter(score => typeof score === 'number')
  const { fluency, completion } = totals(record)
  return tones.length ? { tone: Math.round(mean(tones)), sense: Math.min(fluency, completion) } : undefined
}

export function readReport(record: ReadingRecord, viewer: number, world: World): Whole<Omit<ReadReport, 'flower_score_limit'>, 'progress' | 'rhythm'> {
  const { score, accuracy, fluency, completion } = totals(record)
  const chapter = textOf(record, world)
  const previous = previousReading(world, record)
  // Words are compared by identity, so reachedWords must hand out the very objects of wordsOf;
  // copies would all be marked as unreached.
  const reached = new Set(reachedWords(record))
  return {
    _id: record.id,
    SuggestedScore: score,
    PronAccuracy: accuracy,
    PronFluency: fluency,
    PronCompletion: completion,
    progress: previous && progress(record, previous),
    chapter_id: record.articleId,
    chapter_name: record.title,
    group: record.group,
    audio_url: address(record.sound, world),
    read_sections: record.paragraphs,
    is_complete: record.complete,
    ...likesOf(world, record.id, viewer),
    level_info: chapter.reading_level.find(({ level }: { level: number }) => level === record.level) ?? { level: record.level, title: '', desc: '' },
    chapter,
    wordscore: wordsOf(record).map(word => reached.has(word) ? word : { ...word, isUnreached: true }),
    rhythm: rhythm(record),
    user: reader(record, world),
  }
}

/**
 * The scores of totals are spread first, so a later field of the same name would win. The
 * share_key is left to the caller, as the return type tells.
 */
export function reciteReport(record: ReadingRecord, viewer: number, world: World): Whole<Omit<ReciteReport, 'share_key'>> {
  const recite_record: Whole<Recitation> = {
    ...totals(record),
    art_id: record.articleId,
    title: record.title,
    group: record.group,
    audio_url: address(record.sound, world),
    read_sections: record.paragraphs,
    is_complete: record.complete,
    ...likesOf(world, record.id, viewer),
    sections: record.sections.map(({ words, sound }): Whole<ReportedSection> => ({ wordscore: words, audio_url: address(sound, world) })),
  }
  return {
    _id: record.id,
    recite_record,
    recite_user: reader(record, world),
    article: textOf(record, world),
  }
}
