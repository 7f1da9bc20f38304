import { findText } from '../../backend/content/articles.ts'
import { texts } from '../../backend/content/texts.ts'
import { bests } from '../../backend/reading/bests.ts'
import { notePractice } from '../../backend/study/practice-log.ts'
import { startTestServer } from '../../backend/testing.ts'
import type { World } from '../../backend/world.ts'

// How long the server takes for a call when a school has used it for a year, beside the same call in an empty store.

const PUPILS = 300
const PRACTICES = 200_000
const DAY = 24 * 60 * 60 * 1000
const WARM_UP = 10
const TURNS = 30
const PUPIL = 100_001
const POEM = 500_101

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

/** Every pupil does the same, the one who asks afterwards, too. */
function fill(world: World): void {
  const begun = Date.now() - 365 * DAY
  const articles = texts.filter(({ id }) => findText(id))
  world.store.together(() => {
    for (let id = 1; id <= PRACTICES; id++) {
      const userid = id % PUPILS ? 300_000 + id % PUPILS : PUPIL
      const { id: articleId, title: [title] } = articles[Math.floor(id / PUPILS) % articles.length]!
      const at = begun + id * 365 * DAY / PRACTICES
      const [score, level] = [60 + id % 40, 1 + id % 3]
      notePractice(world, { id, userid, action: 'read', from: 'textbook', title, at, complete: true, score, duration: 40, error_count: 2, chapter_id: articleId, group: 'primary-textbook', level, read_sections: [] })
      bests(world).put(['read', articleId, level, userid].join('-'), { id, kind: 'read', userid, articleId, title, group: 'primary-textbook', level, paragraphs: [], at, score })
    }
  })
}

async function measureCalls(prepare?: (world: World) => void) {
  const server = await startTestServer({ prepare })
  const { token } = await server.signIn()
  const sound = await server.control('hear', { userid: PUPIL, score: 90 })
  const today = new Date().toLocaleDateString('sv')
  const reading = { chapter_id: POEM, chapter_name: '静夜思', sentence_index: 0, isend: 1, level: 1, scoreinfo: { SuggestedScore: 90, tmp_audio_url: sound } }
  const { data: { record_id } } = await server.call('/api/product/yw/read/record/store', reading, token)
  const calls: [string, object][] = [
    ['/api/product/yw/user/action/record/query', { userid: PUPIL, date: today }],
    ['/api/product/yw/user/learning/date/query', { userid: PUPIL, start_date: today.slice(0, 8) + '01', end_date: today }],
    ['/api/product/yw/read/record/store', reading],
    ['/api/product/yw/read/record/query', { record_id }],
    ['/api/product/yw/read/rank', { article_id: POEM, level: 1 }],
    ['/api/product/user/info/get', {}],
    ['/api/product/user/point/info', {}],
    ['/api/teach/homework/rank', { homework_id: 8151 }],
  ]
  const times = new Map<string, number>()
  for (const [path, params] of calls) {
    for (let turn = 0; turn < WARM_UP; turn++) await server.call(path, params, token)
    const taken: number[] = []
    for (let turn = 0; turn < TURNS; turn++) {
      const start = performance.now()
      await server.call(path, params, token)
      taken.push(performance.now() - start)
    }
    times.set(path, median(taken))
  }
  await server.close()
  return times
}

/** Milliseconds of the call in the middle and of the slowest, and how many times as long as in an empty store a call takes at worst. */
export async function measureSchoolYear() {
  const empty = await measureCalls()
  const full = await measureCalls(fill)
  const slowest = [...full].sort(([, a], [, b]) => b - a)[0]!
  const growth = Math.max(...[...full].map(([path, time]) => time / empty.get(path)!))
  return { middle: median([...full.values()]), worst: slowest[1], growth }
}
