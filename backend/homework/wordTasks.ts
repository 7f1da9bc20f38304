/*
 * Defines the homework that consists of words and turns a submission into a result. Once
 * isWordTask has told such a task from others, wordResult sends it to readWords or clearedWords,
 * which both answer with recordId, score and duration. wordsOfResult goes back from a recordId to
 * the words; it needs the matching task, because behavior decides where the record is looked up.
 */
import { wordId } from '../content/words.ts'
import { type Call, type Params, Refusal } from '../family.ts'
import { eliminationRecord } from '../games/elimination.ts'
import { readingOfWords, storeReading } from '../literacy/wordRecords.ts'
import { TEACHERS_GROUP, wordsInGroup, wordsWithIds } from '../literacy/wordSets.ts'
import { mean } from '../reading/record.ts'
import type { World } from '../world.ts'

export type WordTaskKind = 'new-word-read' | 'new-word-xxl'

interface WordTask { id: number, behavior: WordTaskKind, title: string, chapter_id: number, submit_score: number, sections: { id: number }[], group_id?: number }

/**
 * Each argument is one word: '明月' stays whole, while a string spread into the call gives one word
 * for each character.
 */
const words = (...values: string[]) => values.map(value => ({ id: wordId(value) }))

/** Words to read aloud, and words to clear in the elimination game. */
export const wordTasks: WordTask[] = [
  { id: 8111, behavior: 'new-word-read', title: '跟读《静夜思》的字词', chapter_id: 500101, submit_score: 80, sections: words('思', '前', '光', '明月', '故乡') },
  { id: 8112, behavior: 'new-word-xxl', title: '《咏鹅》生字消消乐', chapter_id: 500103, submit_score: 0, sections: words(...'天白水鹅曲项歌毛浮掌波') },
  { id: 8113, behavior: 'new-word-xxl', title: '认字消消乐', chapter_id: 0, submit_score: 0, sections: [], group_id: TEACHERS_GROUP },
]

export const isWordTask = (task: { behavior: string }): task is WordTask => task.behavior.startsWith('new-word-')

/**
 * For example, 81.6666 becomes 8166.66, then 8167, then 81.67.
 */
const twoDecimals = (value: number) => Math.round(value * 100) / 100

/** The words come with the submission, and the record is made of them. */
function readWords({ sections, submit_score, title }: WordTask, call: Call, isRepeat: boolean) {
  // If an id comes twice, the later entry counts; a wordscore that is no array counts as empty.
  const read = new Map((Array.isArray(call.params.wordscore) ? call.params.wordscore as Params[] : []).map(word => [Number(word.id), word]))
  // A word of the task that wasn't sent becomes NaN here.
  const scores = sections.map(({ id }) => Number(read.get(id)?.overall))
  // Written as a negation because NaN fails every comparison: asking for score <= 0 || score > 100
  // would let missing words through.
  if (scores.some(score => !(score > 0 && score <= 100))) throw new Refusal(400, '请先完成全部字词跟读')
  // Whoever has done it may practise on without the pass mark.
  if (!isRepeat && scores.some(score => score < submit_score)) throw new Refusal(503, '分数未达标')

  const score = twoDecimals(mean(scores))
  const { catalog_id } = wordsWithIds(sections.map(({ id }) => id))
  // The values worked out here come after the spread and so replace what the call brought under
  // the same names. Words that aren't part of the task are dropped, and the rest are in the order
  // of its sections.
  const reading = storeReading({ ...call, params: { ...call.params, title, catalog_id, score, words: sections.map(({ id }) => read.get(id)) } })
  return { recordId: reading.record_id, score, duration: Math.max(0, Number(call.params.duration) || 0) }
}

/** The score of a game is the share of characters without an error. */
function clearedWords({ sections, group_id }: WordTask, { user, world, params }: Call) {
  const { id, userid, word_detail, duration } = eliminationRecord(world, params.record_id)
  // The call names the record itself, so it must first prove to be the caller's own.
  if (userid !== user.userid) throw new Refusal(403, '这不是你的记录')
  const cleared = new Set(word_detail.map(word => word.id))
  // A group task has empty sections, and every() is true for an empty list, so without the group's
  // words any game would do.
  const wanted = group_id ? wordsInGroup(world, group_id).words : sections
  if (!wanted.every(word => cleared.has(word.id))) throw new Refusal(400, '这条记录不能用于这份作业')
  // Taken over all words of the game, including those beyond the wanted ones: 3 of 9 with errors
  // give 66.67, so 67.
  return { recordId: id, score: Math.round(100 * mean(word_detail.map(word => word.err_count ? 0 : 1))), duration }
}

/**
 * Only readings have a pass mark, so isRepeat matters to them alone.
 */
export const wordResult = (task: WordTask, call: Call, isRepeat: boolean) =>
  task.behavior === 'new-word-read' ? readWords(task, call, isRepeat) : clearedWords(task, call)

export const wordsOfResult = ({ behavior }: WordTask, recordId: number, world: World) =>
  behavior === 'new-word-read' ? readingOfWords(world, recordId).words : eliminationRecord(world, recordId).word_detail
