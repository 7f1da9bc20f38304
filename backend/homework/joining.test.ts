// @vitest-environment node
import { afterAll, beforeEach, expect, test } from 'vitest'
import type { Params } from '../family.ts'
import { startTestServer } from '../testing.ts'

const server = await startTestServer()
afterAll(() => server.close())

const AT_ONCE = { class_id: 6003, code: '481930' }
const REVIEWED = { class_id: 6004, code: '700316' }

let parent: string
// The tests share one server. Without the reset, the 乐乐 who joins 6003 in one test would still be
// there when a later test applies under the same name.
beforeEach(async () => {
  await server.reset()
  parent = (await server.signIn('无班学生')).token
})

const ask = (path: string, params: Params = {}, token = parent) => server.call(`/api/teach/${path}`, params, token)
/**
 * The query has to come first: an application is refused with 404 unless this same account has
 * looked up the class's code within the last day.
 */
async function join({ class_id, code }: Params, nickname: string, token = parent) {
  await ask('classroom/query', { code }, token)
  return ask('classroom/join/apply', { class_id, nickname }, token)
}
/**
 * An application that is no longer pending is left as it is, so a second decision on the same id
 * changes nothing.
 */
const decide = (id: number, agreed: boolean) => fetch(`${server.url}/phone/classes/applications`, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify({ id, agreed }) })
const children = async (params: Params = {}, token = parent) => (await ask('students/get', params, token)).data

test('a child joins by the code of its class, once, and under a name of its own', async () => {
  expect((await ask('classroom/query', { code: '481930' })).data).toMatchObject({ class_id: 6003, name: '二年级（1）班', teacher_name: '林老师' })
  expect(await ask('classroom/query', { code: '000000' })).toMatchObject({ code: 404, msg: expect.stringContaining('口令') })

  expect((await join(AT_ONCE, ' 乐乐 ')).data).toEqual({ is_join_review: 0 })
  expect((await join(AT_ONCE, '乐乐')).code).toBe(1002)
  // 小满 is already in the class under another account, hence 1001 and not 1002. Invisible
  // characters, a blank-looking Braille sign or a radical in place of 小 must not make the name
  // count as a different one.
  for (const name of ['小满', '小\u200b满', '\u3164小满\u2060', '⼩满', '小满\u2800']) expect((await join(AT_ONCE, name)).code).toBe(1001)
  expect((await ask('classroom/student/info', { class_id: 6003, nickname: '小满' })).data).toMatchObject({ nickname: '小满', user: { id: 200001, avatar: expect.stringContaining('pupil-1') } })
  expect((await children()).list).toMatchObject([{ nickname: '乐乐', classrooms: [{ class_id: 6003, can_exit: 1 }] }])
})

test('an account looks after a family, and not after a made-up school', async () => {
  const codes: number[] = []
  // Even numbers apply to the reviewed class and odd ones join at once, so ten children wait and
  // ten are in. Both sorts count towards the limit of 20, which refuses the last two.
  for (let n = 0; n < 22; n++) codes.push((await join(n % 2 ? AT_ONCE : REVIEWED, `孩子${n}`)).code)
  expect(codes).toEqual([...Array(20).fill(200), 403, 403])
  // 孩子0 already has an id from its waiting application, so the full family doesn't matter. It
  // enters under that id and still counts once: 11 pupils and 9 others waiting make 20.
  expect((await join(AT_ONCE, '孩子0')).code).toBe(200)

  // Children of one name are still several.
  for (const { memberid, classrooms: [room] } of (await children()).list) {
    // Leaving comes before renaming, because a new name is compared with those of the other pupils
    // in the child's classes. Two called 孩子 in one class would give 1001.
    await ask('student/drop/out/classroom', { class_id: room.class_id, memberid })
    await ask('student/rename', { memberid, nickname: '孩子' })
  }
  // Counted by name there would be 10 children left, 孩子 and nine who wait. Counted by id there are
  // still 20.
  expect((await join(AT_ONCE, '又一个')).code).toBe(403)
})

test('a child stands in a class once, though both parents applied or its name was corrected meanwhile', async () => {
  const other = (await server.signIn('五天新生')).token
  // Neither child is in the class yet, so both applications are accepted. The clash shows up when
  // the teacher decides.
  const [mine, theirs] = [await join(REVIEWED, '乐乐'), await join(REVIEWED, '乐乐', other)].map(({ data }) => data.apply_record.id)
  await decide(mine, true)
  // Agreed to, yet it ends as rejected: by now the class has a 乐乐 whose accounts don't include
  // this one.
  await decide(theirs, true)
  expect((await ask('classroom/join/apply/record/item', { record_id: theirs }, other)).data.detail.status).toBe('rejected')
  expect((await children({}, other)).list).toEqual([])

  await join(AT_ONCE, 'Tiantian')
  // The names differ in case alone, so the application gets the id of the child already in 6003.
  // That id lets the approval find the child after its renaming and add 6004 to it, instead of
  // creating a second child.
  const { id } = (await join(REVIEWED, 'tiantian')).data.apply_record
  const { memberid } = (await children()).list.find(({ nickname }: Params) => nickname === 'Tiantian')
  await ask('student/rename', { memberid, nickname: '甜甜' })
  await decide(id, true)
  expect((await children()).list).toMatchObject([{ nickname: '乐乐' }, { nickname: '甜甜', classrooms: [{ class_id: 6003 }, { class_id: 6004 }] }])
})

test('a teacher decides on an application; afterwards the child may leave and come again', async () => {
  const { data: { is_join_review, apply_record } } = await join(REVIEWED, '乐乐')
  expect(is_join_review).toBe(1)
  // While an application is pending, applying again for the same child and class returns that one.
  expect((await join(REVIEWED, '乐乐')).data.apply_record.id).toBe(apply_record.id)
  const waiting = async () => (await children({ class_code: REVIEWED.code })).apply_records
  expect(await waiting()).toEqual([{ id: apply_record.id, class_id: 6004, status: 'pending' }])
  // Without a class code, applications are listed only as long as no child of the account is in a
  // class.
  expect((await children()).apply_records).toEqual(await waiting())
  expect((await children({ class_code: AT_ONCE.code })).apply_records).toEqual([])

  const detail = async (token = parent) => (await ask('classroom/join/apply/record/item', { record_id: apply_record.id }, token)).data.detail
  expect(await detail()).toMatchObject({ status: 'pending', code: REVIEWED.code, created_at: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d$/) })
  expect(await detail((await server.signIn()).token)).toBeUndefined()

  await decide(apply_record.id, false)
  expect(await waiting()).toMatchObject([{ id: apply_record.id, status: 'rejected' }])
  const again = (await join(REVIEWED, '乐乐')).data.apply_record
  await decide(again.id, true)
  // Applications are read from the newest back to the latest approval. The approved one comes
  // first here, so neither it nor the older refusal is shown.
  expect(await waiting()).toEqual([])

  // Nothing may stand in the way of the homework, whatever becomes of a sibling's application.
  expect(await children()).not.toHaveProperty('apply_records')
  const [{ memberid, classrooms }] = (await children()).list
  expect(classrooms).toMatchObject([{ class_id: 6004 }])
  await ask('student/drop/out/classroom', { class_id: 6004, memberid })
  // Leaving removes the class from the child; the child itself stays with the account.
  expect((await children()).list).toMatchObject([{ classrooms: [] }])
  expect(await waiting()).toEqual([])
})

test('only those who look after a child rename it or take it out of a class', async () => {
  const { token } = await server.signIn()
  const [{ memberid, classrooms }] = (await ask('students/get', {}, token)).data.list
  expect(classrooms).toMatchObject([{ can_exit: 0 }, { can_exit: 1 }])
  expect((await ask('student/rename', { memberid, nickname: '乐乐' })).code).toBe(404)
  expect((await ask('student/rename', { memberid, nickname: '一二三四五六七八九十一' }, token)).code).toBe(400)
  expect((await ask('student/rename', { memberid, nickname: '小满' }, token)).code).toBe(1001)
  expect((await ask('student/rename', { memberid, nickname: '小语儿' }, token)).code).toBe(200)
  expect((await ask('student/drop/out/classroom', { class_id: 6001, memberid }, token)).code).toBe(403)
  // The empty objects check the number of classes: the refused exit from 6001 has left both in
  // place.
  expect((await ask('students/get', {}, token)).data.list[0]).toMatchObject({ nickname: '小语儿', classrooms: [{}, {}] })
})

test('a card with homework tells the child\'s real name only to its family, its class and the teacher', async () => {
  const [POEM, POEM_READ] = [500_101, 8301]
  const [classmate, outsider, teacher] = await Promise.all(['两天新生', '五天新生', '班级老师'].map(async name => (await server.signIn(name)).token))
  await join(AT_ONCE, '乐乐')
  await join(AT_ONCE, '朵朵', classmate)
  const { userid } = await server.signIn('无班学生')
  const scoreinfo = { SuggestedScore: 95, tmp_audio_url: await server.control('hear', { userid, score: 95 }) }
  const reading = (await server.call('/api/product/yw/read/record/store', { chapter_id: POEM, isend: 1, scoreinfo }, parent)).data
  const { data: card } = await ask('homework/submit/yw', { homework_id: POEM_READ, record_id: reading.record_id })

  const namesFor = (tokens: string[]) => Promise.all(tokens.map(async token => (await ask('homework/record/item', card, token)).data.nickname))
  // The outsider shares no class with the child and gets the account's nickname instead.
  expect(await namesFor([parent, classmate, teacher!, outsider!])).toEqual(['乐乐', '乐乐', '乐乐', '无班学生'])
  // Both children leave 6003. The family still reads the real name afterwards, while the former
  // classmate is told the account's nickname.
  for (const token of [parent, classmate]) await ask('student/drop/out/classroom', { class_id: AT_ONCE.class_id, memberid: (await children({}, token)).list[0].memberid }, token)
  expect(await namesFor([parent, classmate])).toEqual(['乐乐', '无班学生'])
})
