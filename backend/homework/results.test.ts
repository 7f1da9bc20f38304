// @vitest-environment node
import { afterAll, beforeEach, expect, test } from 'vitest'
import { PUPIL } from '../accounts.ts'
import { stages } from '../content/books.ts'
import type { Params } from '../family.ts'
import { startTestServer } from '../testing.ts'

/**
 * A stored photo that a hand-in can name in its sections, as the teacher's dictation below does.
 * It is put there by prepare, before the server answers its first request.
 */
const PHOTO = 'private/vxbl/100007/a.png'
const server = await startTestServer({ prepare: ({ blobs }) => blobs.put(PHOTO, Buffer.from('photo')) })
afterAll(() => server.close())

let family: string
let stranger: string
let teacher: string
// The reset comes before the sign-ins, so the three tokens belong to the fresh state that the test
// then works on.
beforeEach(async () => {
  await server.reset()
  family = (await server.signIn()).token
  stranger = (await server.signIn('无班学生')).token
  teacher = (await server.signIn('班级老师')).token
})

/**
 * Paths that start with product go to /api/product/..., the others get teach/ in front:
 * homework/rank becomes /api/teach/homework/rank. Only the data of the answer comes back, so a
 * test that needs the code has to use server.call itself.
 */
const ask = async (path: string, params: Params = {}, token = family) => (await server.call(`/api/${path.startsWith('product') ? '' : 'teach/'}${path}`, params, token)).data

test('a rank shows the class in order, and an own row only to the child\'s family', async () => {
  const rank = await ask('homework/rank', { homework_id: 8151, memberid: 7001 })
  // Ranks run 1, 2, 3 by place in the list, so equal scores would still get different ranks.
  expect(rank.list.map((row: Params) => row.rank)).toEqual(rank.list.map((_: unknown, i: number) => i + 1))
  // The second map gives sort an array of its own. Sorting happens in place, so the order that was
  // sent stays untouched for the comparison.
  expect(rank.list.map((row: Params) => row.score)).toEqual(rank.list.map((row: Params) => row.score).sort((a: number, b: number) => b - a))
  expect(rank.list.some((row: Params) => row.is_privacy)).toBe(true)
  expect(rank.oneself_record).toMatchObject({ nickname: '小语', rank: expect.any(Number) })
  // Collecting the offending rows instead of testing with some() makes a failure print them.
  expect(rank.list.filter((row: Params) => row.is_privacy && row.record_id)).toEqual([])
  const seen = await ask('homework/rank', { homework_id: 8151 }, teacher)
  expect(seen.list.every((row: Params) => row.record_id)).toBe(true)
  expect([await ask('homework/rank', { homework_id: 8151, memberid: 7001 }, stranger), await ask('level/rank', { plan_id: 8801 }, stranger)]).toEqual([null, null])

  // Her report is open to the teacher, and to nobody else who learns its id.
  const { record_id } = seen.list.find((row: Params) => row.is_privacy)
  const open = async (token: string) => (await server.call('/api/product/yw/read/record/query', { record_id }, token)).code
  expect([await open(family), await open(stranger), await open(teacher)]).toEqual([403, 403, 200])

  // Ids are built from the practice: practice 811, fourth task, gives 811 * 10 + 3 + 1 = 8114, the
  // balloon game. 小语 is not in its doneBy, so her own row comes without a rank.
  const game = await ask('homework/rank', { homework_id: 8114, memberid: 7001 })
  expect(game.list[0].sections.length).toBeGreaterThan(game.list[0].error_words_count)
  expect(game.oneself_record).not.toHaveProperty('rank')
  expect((await ask('homework/rank', { homework_id: 8301 }, teacher)).list).toHaveLength(2)
})

test('a teacher tries tasks without a trace in ranks and reports', async () => {
  // toMatchObject compares the length of arrays, and an empty object matches any object: three
  // classes are required, but only the first is checked in detail.
  expect((await ask('classroom/for/teacher', {}, teacher)).list).toMatchObject([{ class_id: 6001, student_count: 6 }, {}, {}])
  expect((await ask('classroom/for/teacher')).list).toEqual([])
  const { list, ty_memberid } = await ask('teacher/homeworks', { page: 1, rows: 10 }, teacher)
  expect(list).toHaveLength(10)
  expect((await ask('homework/for/teacher', { class_id: 6002, page: 1, rows: 10 }, teacher)).list).toMatchObject([{ class_name: '晨光朗读社' }, {}])

  // The count comes from the analysis, where it is the number of standings. It is read before and
  // after the hand-ins, so the test needs no fixed number.
  const count = async () => (await ask('homework/analyse', { homework_id: 8117 })).analyse.submit_count
  const before = await count()
  const photos = { homework_id: 8117, memberid: ty_memberid, sections: [{ image: PHOTO, is_read: 0 }] }
  // The teacher's try is accepted and gets a record id, yet must not raise the count. The same
  // member id sent with a stranger's token gets null.
  expect(await ask('homework/submit/yw', photos, teacher)).toEqual({ record_id: expect.any(Number) })
  expect(await ask('homework/submit/yw', photos, stranger)).toBeNull()
  expect(await count()).toBe(before)
})

test('reports name what the class finds hard', async () => {
  for (const homework_id of [8151, 8121, 8113, 8122]) {
    const { analyse } = await ask('homework/analyse', { homework_id }, stranger)
    expect(analyse.submit_count).toBeGreaterThan(1)
    // The order of the keys is part of the check. The percent sign keeps them from being
    // integer-like keys, which JavaScript would list in ascending order, 20 first.
    expect(Object.keys(analyse.errors)).toEqual(['80%', '50%', '20%'])
    // error_count is the number of words listed in all bands, after each is cut to its maximum,
    // and not the number of mistakes. The second argument names the homework when the check fails.
    expect(analyse.error_count, String(homework_id)).toBeGreaterThan(0)
  }
  // Flattening keeps the order of the bands, and inside a band the most missed word comes first,
  // so the expected words stand from hardest to easiest.
  const missed = async (homework_id: number) => Object.values((await ask('homework/analyse', { homework_id }, stranger)).analyse.errors).flat()
  // 一, 不 and 有 stand in the first text, too, but it teaches others. The teacher's own one teaches none.
  expect([await missed(8151), await missed(8131)]).toEqual([['静', '照', '碰'], []])
  // The week ends one millisecond before today's midnight. Practice 810, published at that very
  // midnight, is therefore not part of it.
  const week = await ask('classroom/weekly/report', { id: '6001' }, stranger)
  expect(week).toMatchObject({ class_name: '二年级（3）班', week_start: expect.stringMatching(/^\d{4}-\d\d-\d\d$/) })
  // The product is above zero only if both bands hold at least one word.
  expect(week.word_analyses['80%'].length * week.word_analyses['50%'].length).toBeGreaterThan(0)
})

test('a summer plan knows how far each child is, and what to mend', async () => {
  const plans = (await ask('student/level/plan/list', { teach_product_id: 1, classroom_id: 61001, student_id: 5001 })).list
  expect(plans.map((plan: Params) => [plan.practice_days, plan.completed_levels, plan.is_done, plan.time_status_id])).toEqual([[10, 1, 0, 1], [8, 0, 0, 1], [6, 1, 0, 1], [3, 3, 1, 1], [4, 1, 0, 2]])
  const levels = async (student_id = '5001', plan_id = '8801') => (await ask('student/level/task/list', { plan_id, student_id })).list as Params[]
  const [, second] = await levels()
  // The game is already done, but nothing was missed in it, so the task for mending has no
  // sections yet.
  expect(second.list).toMatchObject([{ action: 'game-mole', is_done: 1 }, { action: 'wrong-consolidation', is_done: 0, sections: [] }, { action: 'textbook-recite', is_done: 0 }])
  expect((await levels())[6].list[0].type).toBe(2)

  const [game, cards, text] = second.list
  const finish = (task: Params, record_id?: number, error_items: number[] = []) => ask('student/level/task/submit', { task_id: task.id, student_id: 5001, record_id, error_items })
  const play = async (game_type: string) =>
    (await ask('product/yw/game/report/create', { game_type, duration: 40, list: game.sections.map((id: number) => ({ id, error_count: 0 })) })).id
  // A finished game may be handed in again. The one item reported as wrong here is what the
  // mending task must then contain.
  await finish(game, await play('whack_a_mole'), [game.sections[0]])
  expect((await levels())[1].list[1].sections).toEqual([game.sections[0]])
  await finish(cards)
  // Neither a missing record nor that of a balloon game may complete the recital, so the level has
  // to stay open although the other two tasks are done.
  for (const somethingElse of [undefined, await play('balloon')]) await finish(text, somethingElse)
  expect((await levels())[1].is_done).toBe(0)
  // The server has to have heard the recital first: this call returns the audio address that the
  // score below is stored with.
  const tmp_audio_url = await server.control('hear', { userid: PUPIL, score: 90 })
  const recited = await ask('product/yw/recite/record/store', { chapter_id: text.entity_id, isend: 1, scoreinfo: { SuggestedScore: 90, tmp_audio_url } })
  await finish(text, recited.record_id)
  expect((await levels())[1].is_done).toBe(1)
  // The same level asked for with student id 0 is still open, so progress belongs to the child and
  // not to the plan.
  expect((await levels('0'))[1].is_done).toBe(0)
  // A shared card names the child of whoever shared it.
  for (const student_id of [5001, 5002]) expect(await ask('level/rank', { plan_id: 8801, student_id })).toMatchObject({ my_rank: { nickname: '小语', completed_levels: 2 } })
  expect((await ask('student/level/task/list', { plan_id: 8803, student_id: 5001 })).is_daily_limit_reached).toBe(1)
  expect([await ask('student/level/plan/check'), await ask('student/level/plan/check', {}, stranger)]).toEqual([{ has_plan: 1, class_id: 6001 }, { has_plan: 0 }])
})

test('the camp has levels for every book that it offers', async () => {
  for (const { book_id } of stages.flatMap(stage => stage.books).filter(({ term }) => term === 2)) {
    const { plans, review_book } = await ask('product/yw/summer/challenge/progress', { book_id })
    expect(plans.length, review_book.book_name).toBeGreaterThan(5)
    expect(plans[0].list[0]).toMatchObject({ type: 1, sections: expect.arrayContaining([expect.any(Number)]) })
  }
  const { plans: [{ list: [task] }] } = await ask('product/yw/summer/challenge/progress', { book_id: 139442 })
  // A task can be marked as done without any record: both record id and score are 0 here.
  await ask('product/yw/pre/study/done', { plan_id: task.id, record_id: 0, score: 0 })
  const { plans: [{ list: [done] }], percentage } = await ask('product/yw/summer/challenge/progress', { book_id: 139442 })
  expect([done.is_done, percentage]).toEqual([1, 3])

  // Only the first word has mistakes. Its two errors must lead to one entry in the mending task,
  // and the second word, with none, must stay out.
  const game = { game_type: 'whack_a_mole', duration: 40, list: [{ id: task.sections[0], error_count: 2 }, { id: task.sections[1], error_count: 0 }] }
  const { id } = await ask('product/yw/game/report/create', game)
  await ask('product/yw/pre/study/done', { plan_id: task.id, record_id: id, score: 0 })
  const { plans: [{ list: [, toMend] }] } = await ask('product/yw/summer/challenge/progress', { book_id: 139442 })
  expect(toMend).toMatchObject({ action: 'wrong-consolidation', sections: [task.sections[0]] })
})

test('who is let into a family looks after the child, too', async () => {
  const request = { apply_id: '9601' }
  expect(await ask('student/share/info', request, stranger)).toEqual({})
  expect(await ask('student/share/info', request)).toMatchObject({ status: 'pending', user: { nickname: '无班学生' }, student: { name: '小语' } })
  // The applicant tries to approve the request alone. The answer is a refusal, which ask does not
  // raise, so the empty list of children on the next line is the proof.
  await ask('student/share/handle', { ...request, status: 'approved' }, stranger)
  expect((await ask('students/get', {}, stranger)).list).toEqual([])
  await ask('student/share/handle', { ...request, status: 'approved' })
  expect((await ask('students/get', {}, stranger)).list).toMatchObject([{ nickname: '小语' }])
  expect(await ask('student/share/info', request)).toMatchObject({ status: 'approved' })
})

test('what a former version stored counts in ranks and on the way, and what a pupil wrote in place of words is gone', async () => {
  // These names hide the imported PUPIL inside this test. The ids are written out because they
  // stand for data already stored.
  const [PUPIL, XIAOYU, MEMBER, TASK, WORDS, DICTATION, SECOND_LEVEL] = [100_001, 5001, 7001, 8101, 8111, 8117, 8_801_020]
  const [INSULT, THINK] = ['臭鸡蛋', '思'.codePointAt(0)!]
  const upgraded = await startTestServer({
    prepare({ store }) {
      const handIn = { memberId: MEMBER, homeworkId: TASK, userid: PUPIL, duration: 9, sections: [], total: 1, errorCount: 2, missed: ['床', INSULT] }
      // Three attempts at one task: the best, 99, must count, neither the first (81) nor the
      // latest (85).
      for (const [id, score] of [[1, 81], [2, 99], [3, 85]] as const) store.collection('homework-records').put(id, { ...handIn, id, score, at: id })
      // The section's id is the code point of 思, while its refText and py are wrong. The record
      // must come back with 思 and sī, so both have to be derived from the id.
      store.collection('homework-records').put(4, { ...handIn, homeworkId: WORDS, id: 4, score: 50, at: 4, missed: ['思', INSULT], sections: [{ id: THINK, value: '思', refText: INSULT, py: 'bèn' }] })
      store.collection('homework-records').put(5, { ...handIn, homeworkId: DICTATION, id: 5, at: 5, sections: [{ image: PHOTO, is_read: 0 }] })
      // Keys join child and task: 5001-8801020 to 5001-8801022 cover the whole second level, which
      // the rank further down must count as completed.
      for (const place of [0, 1, 2]) store.collection('level-tasks').put(`${XIAOYU}-${SECOND_LEVEL + place}`, { at: 1, recordId: 0, missed: [] })
      store.collection('points').put(PUPIL, { completions: [], movements: [{ id: 1, kind: 'gift', title: '', at: Date.now(), points: 500, held: 0 }] })
    },
  })
  const { token } = await upgraded.signIn()
  const ask = async (path: string, params: Params) => (await upgraded.call(`/api/teach/${path}`, params, token)).data
  expect((await ask('homework/rank', { homework_id: TASK })).oneself_record).toMatchObject({ score: 99, point_num: 500 })
  for (const [homework_id, word] of [[TASK, '床'], [WORDS, '思']]) {
    const { analyse } = await ask('homework/analyse', { homework_id })
    // Searching the whole answer as text finds the insult wherever it might appear, not just among
    // the missed words.
    expect([JSON.stringify(analyse).includes(word as string), JSON.stringify(analyse).includes(INSULT)]).toEqual([true, false])
  }
  expect((await ask('homework/record/item', { record_id: 4 })).sections).toMatchObject([{ refText: '思', py: 'sī' }])
  expect((await ask('homework/record/item', { record_id: 5 })).sections).toHaveLength(1)
  expect((await ask('level/rank', { plan_id: 8801 })).my_rank).toMatchObject({ completed_levels: 2 })
  // afterAll closes only the shared server, so this one is closed here.
  await upgraded.close()
})
