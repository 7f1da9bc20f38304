import { findText } from '../content/articles.ts'
import { defineCollection } from '../store.ts'
import { practiceLog } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { type ReadingRecord, totals } from './record.ts'

/** A pupil's best reading or recitation of a text at one level, so that boards needn't go through all records. Only readings are compared with those of others. */
export type Best = Pick<ReadingRecord, 'id' | 'kind' | 'userid' | 'articleId' | 'title' | 'group' | 'level' | 'paragraphs' | 'sound' | 'at'> & { score: number }

export const bests = defineCollection<Best>('best-readings', [['articleId', 'kind', 'level'], ['userid', 'kind']])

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

/** Looks for the pupil's best again, as a record may also have become worse: its parts can be read anew. */
export function noteBest(world: World, { userid, articleId, kind, level }: ReadingRecord, recordOf: (id: number) => ReadingRecord | undefined): void {
  const [best] = practiceLog(world).where({ userid, chapter_id: articleId })
    .filter(row => row.action === kind && row.complete && row.level === level && (kind === 'recite' || !row.is_unheard && isEnough(articleId, row.read_sections ?? [])))
    .map(({ id, at, score = 0 }) => ({ id, at, score })).sort(compareBests)
  const record = best && recordOf(best.id)
  if (record) bests(world).put([kind, articleId, level, userid].join('-'), bestFrom(record))
}
