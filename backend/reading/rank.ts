import { findText } from '../content/articles.ts'
import { defineFamily, type Params } from '../family.ts'
import { usablePoints } from '../rewards/pointsAccounts.ts'
import type { World } from '../world.ts'
import { classmatesReadings, findClassmate } from './classmates.ts'
import { type ReadingRecord, totals } from './record.ts'
import { address, publicCard } from './report.ts'
import { allReadings } from './store.ts'

const SHOWN = 50

/** So much of the text has to be read for a place on the board. */
const ENOUGH = 0.6

function isEnough({ articleId, paragraphs }: ReadingRecord): boolean {
  const lengths = findText(articleId)?.text.paragraphs.map(([text]) => text.length)
  if (!paragraphs.length || !lengths) return true
  const sum = (parts: number[]) => parts.reduce((total, length) => total + length, 0)
  return sum(paragraphs.map(order => lengths[order - 1] ?? 0)) >= ENOUGH * sum(lengths)
}

export const pointsOf = (world: World, userid: number) => findClassmate(userid)?.points ?? usablePoints(world, userid)

/** Everybody's best reading, the best first; of equals the earlier one. */
function bestReadings(records: ReadingRecord[]) {
  const sorted = records.sort((a, b) => totals(b).score - totals(a).score || a.at - b.at)
  return sorted.filter(({ userid }, i) => sorted.findIndex(other => other.userid === userid) === i)
}

function board({ article_id, level, from }: Params, viewer: number, world: World) {
  const isMaterial = from === 'material'
  const stored = allReadings(world).filter(record => record.complete && record.kind === 'read'
    && record.articleId === Number(article_id) && record.level === Number(level) && (record.group === 'material') === isMaterial && isEnough(record))
  const rivals = classmatesReadings(Number(article_id), Number(level))

  const rows = bestReadings([...stored, ...rivals]).map((record, i) => ({
    rank: i + 1,
    record_id: record.id,
    chapter_id: record.articleId,
    chapter_name: record.title,
    level: record.level,
    read_sections: record.paragraphs,
    score: totals(record).score,
    audio_url: address(record.sound, world),
    point_num: pointsOf(world, record.userid),
    ...publicCard(record.userid, world),
  }))
  return { list: rows.slice(0, SHOWN), oneself_record: rows.find(row => row.userid === viewer) ?? null, chapter_name: rows[0]?.chapter_name ?? '' }
}

/** The best readings of a text at one level. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/read/rank': ({ params, user, world }) => board(params, user.userid, world),
  },
})
