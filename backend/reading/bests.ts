import { findText } from '../content/articles.ts'
import { heardScore } from '../speech/keptRecordings.ts'
import { defineCollection } from '../store.ts'
import { type Practice, practicesOfText } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { type ReadingRecord, totals, UNIT } from './record.ts'

/** A pupil's best reading or recitation of a text at one level, so that boards needn't go through all records. Only readings are compared with those of others. */
export type Best = Pick<ReadingRecord, 'id' | 'kind' | 'userid' | 'articleId' | 'title' | 'group' | 'level' | 'paragraphs' | 'sound' | 'at'> & { score: number }

export const bests = defineCollection<Best>('best-readings', [['articleId', 'kind', 'level'], ['userid', 'kind']], { mayMissRows: true })

export const bestFrom = (record: ReadingRecord): Best => {
  const { id, kind, userid, articleId, title, group, level, paragraphs, sound, at } = record
  return { id, kind, userid, articleId, title, group, level, paragraphs, sound, at, score: totals(record).score }
}

/** The higher score first; of equals the earlier one. */
export const compareBests = (one: Pick<Best, 'score' | 'at'>, other: Pick<Best, 'score' | 'at'>) => other.score - one.score || one.at - other.at

/** So much of the text has to be read for a place beside others. */
export const ENOUGH_READ = 0.6

function isEnough(articleId: number, paragraphs: number[]): boolean {
  const lengths = findText(articleId)?.text.paragraphs.map(([text]) => text.length)
  if (!paragraphs.length || !lengths) return true
  const sum = (parts: number[]) => parts.reduce((total, length) => total + length, 0)
  return sum(paragraphs.map(order => lengths[order - 1] ?? 0)) >= ENOUGH_READ * sum(lengths)
}

type Board = Pick<Best, 'userid' | 'articleId' | 'title' | 'kind' | 'level'>
type Lookup = (id: number) => ReadingRecord | undefined

/** What the service heard, where that is known: from a unit's book even half a text has a good score, and would stand above whole ones. */
function comparedScore(world: World, record: ReadingRecord | undefined): number {
  // Its row may be left without it.
  if (!record) return 0
  const sections = record.sections.map(section => ({ ...section, score: heardScore(world, section.sound) ?? section.score }))
  return totals({ ...record, sections }).score
}

/** The pupil's best finished one that fits. What was recited is compared with nobody's. */
export function findBest(world: World, board: Board, recordOf: Lookup, fits: (row: Practice) => boolean = () => true): Best | undefined {
  const { kind, level } = board
  const rows = practicesOfText(world, board)
    .filter(row => row.action === kind && row.complete && row.level === level && (kind === 'recite' || !row.is_unheard && fits(row)))
    .map(({ id, at, score = 0, group }) => ({ id, at, score: group === UNIT ? comparedScore(world, recordOf(id)) : score })).sort(compareBests)
  for (const { id, score } of rows) {
    const record = recordOf(id)
    if (record) return { ...bestFrom(record), score }
  }
}

/** Looks for the pupil's best again: a part that is read anew may help a record from a unit's book, and still put it behind another one here. */
export function noteBest(world: World, board: Board, recordOf: Lookup): void {
  const best = findBest(world, board, recordOf, row => isEnough(row.chapter_id!, row.read_sections ?? []))
  if (best) bests(world).put([best.kind, best.articleId, best.level, best.userid].join('-'), best)
}
