import { fileURLToPath } from 'node:url'
import { dayOf } from '../accounts.ts'
import { findText } from '../content/articles.ts'
import { poemsIn } from '../content/poems.ts'
import { type Call, defineFamily } from '../family.ts'
import { publicCard } from '../reading/report.ts'
import { standingsOf } from './contest.ts'

const PICTURES = '/assets/vxbl/images/'
const PORTRAITS = '/assets/vxbl/article/author/'
const DAY = 24 * 60 * 60 * 1000
const SENIOR = 3
const SHOWN = 3

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const isDate = (text: unknown): text is string => /^\d{4}-\d\d-\d\d$/.test(String(text)) && !Number.isNaN(Date.parse(String(text)))

/** A story for pupils who have grown out of short poems. */
const LONG_TEXT = { grade: 5, id: 500_112 }

/** The poems of a grade take turns, one for each day. */
export function poemOf(grade: number, date: string) {
  // The collections of poems belong to no term.
  const poems = poemsIn(({ grade_id, stage_id, term }) => grade_id === grade && term > 0 && stage_id !== SENIOR)
  if (grade === LONG_TEXT.grade) poems.push(findText(LONG_TEXT.id)!.text)
  return poems[Math.floor(Date.parse(date) / DAY) % poems.length]
}

/** The poem that all pupils of a grade read on the same day. */
function challenge({ params, world }: Pick<Call, 'params' | 'world'>) {
  const date = isDate(params.date) ? params.date : dayOf(Date.now())
  const poem = poemOf(Number(params.grade_id), date)
  if (!poem) return null
  const entries = standingsOf(world, poem.id, date)
  return {
    id: poem.id,
    title: poem.title[0],
    /** Its first sentence. */
    content: /^[^。！？]*[。！？]?/.exec(poem.paragraphs.map(([words]) => words).join(''))![0],
    total: entries.length,
    users: entries.slice(0, SHOWN).map(({ userid }) => ({ avatar: publicCard(userid, world).avatar })),
  }
}

/** The text of the daily reading contest, as the home page announces it. */
export const family = defineFamily({
  anyone: { '/api/product/yw/poem/challenge': challenge },
  folders: { [PICTURES]: here('../assets/images'), [PORTRAITS]: here('../assets/poets') },
})
