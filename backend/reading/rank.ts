import type { ReadingRank, ReadingRankRow } from '../../src/study/lessons/rankRow.ts'
import { readable } from '../content/readable.ts'
import { type Call, defineFamily, type Whole } from '../family.ts'
import { readingsKeptFrom } from '../homework/privacy.ts'
import { usablePoints } from '../rewards/pointsAccounts.ts'
import type { World } from '../world.ts'
import { type Best, bestFrom, bests, compareBests, findBest } from './bests.ts'
import { classmatesReadings, findClassmate } from './classmates.ts'
import { address, publicCard } from './report.ts'
import { lookUpReading } from './store.ts'

const SHOWN = 50

export const pointsOf = (world: World, userid: number) => findClassmate(userid)?.points ?? usablePoints(world, userid)

/** Who has read only a small part of the text took part, but has no place. */
function withoutPlace(world: World, userid: number, articleId: number, title: string, level: number) {
  const best = findBest(world, { userid, articleId, title, kind: 'read', level }, id => lookUpReading(world, id))
  return best && { ...best, rank: 0 }
}

function board({ params: { article_id, level, from }, user, world }: Call): Whole<ReadingRank> {
  const isKept = readingsKeptFrom(world, user)
  const isMaterial = from === 'material'
  const chapter_name = readable(Number(article_id))?.title ?? ''
  const isAsked = ({ group, title }: Best) => isMaterial ? group === 'material' && title === chapter_name : group !== 'material'
  const stored = bests(world).where({ articleId: Number(article_id), kind: 'read', level: Number(level) }).filter(isAsked)
  const ranked = [...stored, ...classmatesReadings(Number(article_id), Number(level)).map(bestFrom)]
    .filter(best => !isKept(best)).sort(compareBests).map((best, i) => ({ ...best, rank: i + 1 }))

  const row = ({ rank, id, articleId, level, paragraphs, score, sound, userid }: typeof ranked[number]): Whole<ReadingRankRow> => ({
    rank,
    record_id: id,
    chapter_id: articleId,
    chapter_name,
    level,
    read_sections: paragraphs,
    score,
    audio_url: address(sound, world),
    point_num: pointsOf(world, userid),
    ...publicCard(userid, world),
  })
  const own = ranked.find(({ userid }) => userid === user.userid) ?? [withoutPlace(world, user.userid, Number(article_id), chapter_name, Number(level))].find(best => best && isAsked(best))
  return { list: ranked.slice(0, SHOWN).map(row), oneself_record: own ? row(own) : null, chapter_name }
}

/** The best readings of a text at one level. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/read/rank': board,
  },
})
