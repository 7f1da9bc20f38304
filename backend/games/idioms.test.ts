// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'
import { askSet, idiomQuestions, idiomSets } from './idiomQuestions.ts'

/**
 * The server and its contests last for the whole file. The tests that play therefore use different
 * grades, 3, 5, 2 and 4, so that no test meets the rivals of another.
 */
let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

/**
 * Gives back the data alone; where the code of a refusal matters, `server.call` is used directly.
 */
const idiom = async (path: string, params: object, token: string) => (await server.call(`/api/product/yw/idiom/${path}`, params, token)).data

interface Question { id: number, idiom: string, question: string, options: { option: number, word: string, is_correct: number }[] }

/** Plays a contest and answers the first questions rightly. */
async function play(token: string, rights: number, grade_id = 3, duration = 2000) {
  const { questions, share_record } = await idiom('pk/loading', { grade_id }, token)
  const choose = ({ options }: Question, is_correct: number) => options.find(option => option.is_correct === is_correct)!.option
  // Every answer claims to be correct, and the body below claims 100 points, whatever was chosen.
  // Only select_option tells the truth, so the expected scores hold only if the server judges for
  // itself.
  const pk_detail = questions.map((question: Question, i: number) => ({ id: question.id, is_correct: 1, select_option: choose(question, Number(i < rights)), duration }))
  const body = { grade_id, score: 100, share_record_id: share_record.id, pk_detail }
  const { id } = await idiom('pk/record/create', body, token)
  return { id, body, rival: share_record.id, report: await idiom('pk/record/detail', { id }, token) }
}

test('every idiom is asked for once, has one right option among four, and is explained', () => {
  const questions = [...idiomQuestions.values()]
  // Holds across all grades, not just within one.
  expect(new Set(questions.map(question => question.idiom)).size).toBe(questions.length)
  for (const { idiom, question, type, options, desc } of questions) {
    expect(new Set(options.map(({ word }) => word)).size, idiom).toBe(4)
    // Exactly one option is right: taking out the first must leave none.
    const [right, ...others] = options.filter(({ is_correct }) => is_correct)
    expect(others).toEqual([])
    // With a gap, filling in the right word must restore the idiom. Otherwise the question and its
    // right answer together must contain it.
    expect(type === 2 ? question.replace('（　）', right!.word) : `${question}${right!.word}`).toContain(idiom)
    expect(desc.length).toBeGreaterThan(5)
  }
})

test('a question that comes again in another set has its answers in other places', () => {
  expect([...idiomSets.keys()].sort()).toEqual([1, 2, 3, 4, 5, 6])
  const right = ({ options }: Question) => options.findIndex(({ is_correct }) => is_correct)
  for (const sets of idiomSets.values()) {
    const asked = sets.flatMap(askSet)
    // Keeps each question whose id has already come up earlier in the same grade.
    const again = asked.filter((question, place) => asked.findIndex(({ id }) => id === question.id) < place)
    const moved = again.filter(question => right(question) !== right(asked.find(({ id }) => id === question.id)!))
    // Some may land in their old place by chance, about one in four with four options, so only
    // more than half must have moved.
    expect(moved.length).toBeGreaterThan(again.length / 2)
  }
})

test('no set shows an idiom before it asks what is missing in it', () => {
  const asked = [...idiomSets.values()].flat().map(askSet)
  // Looks only at earlier questions of the same set: an option there that spells out the whole
  // idiom would give away the missing part.
  const told = asked.flatMap(questions => questions.filter(({ type, idiom }, place) =>
    type === 2 && questions.slice(0, place).some(({ options }) => options.some(({ word }) => word === idiom))))
  expect(told.map(({ idiom }) => idiom)).toEqual([])
})

test('a pupil meets every rival of the grade before one comes again, and can win, lose or draw', async () => {
  const { token } = await server.signIn('无班学生')
  const results = [await play(token, 7), await play(token, 1), await play(token, 7)]
  // Each row holds the number of questions, the pupil's score, the rival's score and the result,
  // where 1 is won, 2 lost and 3 drawn. Four of seven right gives 57.
  expect(results.map(({ report }) => [report.pk_detail.length, report.score, report.share_score, report.pk_result]))
    .toEqual([[7, 100, 57, 1], [10, 10, 70, 2], [7, 100, 100, 3]])
  const sets = idiomSets.get(3)!
  // The three contests above count too, so the pupil ends with as many contests as the grade has
  // sets, each against a different rival.
  while (results.length < sets.length) results.push(await play(token, 0))
  expect(new Set(results.map(({ rival }) => rival)).size).toBe(sets.length)
  // No questions exist for grade 7, which gives an empty list and no rival.
  expect(await idiom('pk/loading', { grade_id: 7 }, token)).toEqual({ questions: [] })
})

test('a contest becomes a rival for others, is stored once however often it is told, and judged by the server', async () => {
  const [one, other] = [await server.signIn('班级学生'), await server.signIn('两天新生')]
  const { id, body, report } = await play(one.token, 2, 5)
  // Two of seven are right, 28.57 percent, and the score is rounded down.
  expect(report.score).toBe(28)
  // Telling the same contest again brings back its first id.
  expect(await idiom('pk/record/create', body, one.token)).toEqual({ id })
  const match = await idiom('pk/loading', { grade_id: 5 }, other.token)
  // Seven answers of 2000 each add up to the duration of 14000.
  expect(match).toMatchObject({ share_nickname: '班级学生', share_record: { id, score: 28, duration: 14_000 } })
  expect(await idiom('pk/record/detail', { id }, other.token)).toEqual(report)
  expect((await server.call('/api/product/yw/idiom/pk/record/create', { ...body, pk_detail: [] }, one.token)).code).toBe(400)
  const [first, second] = match.questions
  // The idioms come in the order in which they were asked for, and the unknown id 0 is skipped.
  expect((await idiom('query', { ids: [second.id, 0, first.id] }, other.token)).idioms.map((found: Question) => found.idiom)).toEqual([second.idiom, first.idiom])

  await play(other.token, 1, 5)
  const next = await idiom('pk/loading', { grade_id: 5 }, other.token)
  // Once the contest has been played, the next one must bring other questions.
  expect(next.questions.map(({ id }: Question) => id)).not.toEqual(match.questions.map(({ id }: Question) => id))
})

test('an eager pupil is met no more often than others, and one who answers before looking never', async () => {
  const [eager, hasty, next] = [await server.signIn('班级学生'), await server.signIn('两天新生'), await server.signIn('无班学生')]
  const contests: number[] = []
  for (let i = 0; i < 5; i++) contests.push((await play(eager.token, i, 2)).id)
  // All answers are right, but each took a duration of just 1.
  await play(hasty.token, 7, 2, 1)

  const met: number[] = []
  for (let i = 0; i < 5; i++) met.push((await play(next.token, i, 2)).rival)
  // Positions in the eager pupil's contests: the latest comes first, then three rivals that aren't
  // hers or his, shown as -1, and only then the one before the latest.
  expect(met.map(id => contests.indexOf(id))).toEqual([4, -1, -1, -1, 3])
})

test('two pupils who play in turn are asked nothing twice while there is something new', async () => {
  const pair = [await server.signIn('班级学生'), await server.signIn('两天新生')]
  const asked: number[][] = [[], []]
  // The pupils alternate for eleven rounds, so each may meet what the other has just played. The
  // number of right answers changes between 0, 1 and 2.
  for (let i = 0; i < 11; i++) {
    for (const [index, { token }] of pair.entries()) asked[index]!.push(...(await play(token, i % 3, 4)).report.pk_detail.map(({ id }: Question) => id))
  }
  // Each pupil is checked alone; both may well be asked the same question.
  for (const questions of asked) expect(new Set(questions).size).toBe(questions.length)
})
