import { fileURLToPath } from 'node:url'
import { asDateTime } from '../accounts.ts'
import { poemsIn } from '../content/poems.ts'
import { type Call, defineFamily } from '../family.ts'
import type { World } from '../world.ts'
import { classmatesReadings } from '../reading/classmates.ts'
import { publicCard } from '../reading/report.ts'
import { allReadings } from '../reading/store.ts'

const PICTURES = '/assets/vxbl/images/'
const PORTRAITS = '/assets/vxbl/article/author/'
const DAY = 24 * 60 * 60 * 1000
const SENIOR = 3
const SHOWN = 3

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const dayOf = (time: number) => asDateTime(time).slice(0, 10)
const isDate = (text: unknown): text is string => /^\d{4}-\d\d-\d\d$/.test(String(text)) && !Number.isNaN(Date.parse(String(text)))

/** The poems of a grade take turns, one for each day. */
export function poemOf(grade: number, date: string) {
  const poems = poemsIn(({ grade_id, stage_id }) => grade_id === grade && stage_id !== SENIOR)
  return poems[Math.floor(Date.parse(date) / DAY) % poems.length]
}

/** Whoever reads the day's poem aloud on that day takes part, and so do the classmates who read everything. */
function participants(articleId: number, date: string, world: World): number[] {
  const today = allReadings(world).filter(record => record.kind === 'read' && record.complete && record.articleId === articleId && dayOf(record.at) === date)
  return [...new Set([...today, ...classmatesReadings(articleId, 1)].map(({ userid }) => userid))]
}

/** The poem that all pupils of a grade read on the same day. */
function challenge({ params, world }: Pick<Call, 'params' | 'world'>) {
  const date = isDate(params.date) ? params.date : dayOf(Date.now())
  const poem = poemOf(Number(params.grade_id), date)
  if (!poem) return null
  const users = participants(poem.id, date, world)
  return {
    id: poem.id,
    title: poem.title[0],
    /** Its first sentence. */
    content: /^[^。！？]*[。！？]?/.exec(poem.paragraphs.map(([words]) => words).join(''))![0],
    total: users.length,
    users: users.slice(0, SHOWN).map(userid => ({ avatar: publicCard(userid, world).avatar })),
  }
}

/** The daily reading contest. */
export const family = defineFamily({
  anyone: { '/api/product/yw/poem/challenge': challenge },
  folders: { [PICTURES]: here('../assets/images'), [PORTRAITS]: here('../assets/poets') },
})
