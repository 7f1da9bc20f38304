// @vitest-environment node
import { readFileSync } from 'node:fs'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { judgedIn } from '../../src/study/classes/homeworkKinds.ts'
import type { Params } from '../family.ts'
import { countsFrom } from '../workDates.ts'
import { orderReadings, readAloud } from '../speech/testing.ts'
import { startTestServer } from '../testing.ts'
import { kinds } from './kinds.ts'
import { hasEnded, type Homework, homeworks } from './tasks.ts'
import { garden } from './texts.ts'

/**
 * The same recording is sent for each reading, so score and text come from what a test orders, not
 * from the sound.
 */
const twoLines = readFileSync(new URL('../speech/fixtures/two-lines.mp3', import.meta.url))

const [PHOTO, OTHER_PHOTO] = ['private/vxbl/100001/1.png', 'private/vxbl/100001/2.png'] as const
const server = await startTestServer({ prepare: ({ blobs }) => [PHOTO, OTHER_PHOTO].forEach(photo => blobs.put(photo, Buffer.from(photo))) })
afterAll(() => server.close())

/**
 * The lists know a class by its `roomId`: 61001 is the class with the id 6001.
 */
const CHILD = { student_id: 5001, classroom_id: 61001 }
/**
 * A member id is the pupil's id plus 2000, so this is child 5001 again.
 */
const MEMBER = 7001

let family: string
let stranger: string
// `family` has to be an account that looks after child 5001, and `stranger` one that doesn't: many
// refusals below rest on that difference.
beforeEach(async () => {
  await server.reset()
  family = (await server.signIn()).token
  stranger = (await server.signIn('无班学生')).token
})

/** In the seconds of a device's clock. */
const daysAgo = (days: number) => Math.floor(Date.now() / 1000) - days * 24 * 60 * 60

const ask = (path: string, params: Params = {}, token = family) => server.call(`/api/teach/${path}`, params, token)
const task = async (id: number) => (await ask('homework/for/student/query', { ...CHILD, homework_ids: [id] })).data.list[0]
/**
 * `body` is spread last, so a test can replace the task or the member.
 */
const submit = (homework_id: number, body: Params, token = family) => ask('homework/submit/yw', { homework_id, memberid: MEMBER, ...body }, token)

test('the list has every kind of task, open and done, and comes page by page', async () => {
  const first = (await ask('homework/for/student/v2', { ...CHILD, page: 1, rows: 30 })).data
  const rest = [2, 3].map(async page => (await ask('homework/for/student/v2', { ...CHILD, page, rows: 30 })).data)
  const all = [first, ...await Promise.all(rest)]
  // Page 2 ends at row 60 and still has more, page 3 ends at row 90 and has not. So the class
  // needs 61 to 90 tasks for this to hold.
  expect(all.map(({ list, has_more }) => [list.length, has_more])).toEqual([[30, true], [30, true], [expect.any(Number), false]])
  const tasks = all.flatMap(({ list }) => list)
  // A new kind of homework needs a task in this class, or the two sets differ.
  expect(new Set(tasks.map(({ behavior }) => behavior))).toEqual(new Set(Object.keys(kinds)))
  // Fails if a task turns up on two pages.
  expect(new Set(tasks.map(({ id }) => id)).size).toBe(tasks.length)
  expect(new Set(tasks.map(({ is_done, time_status_id, is_late_submit }) => `${is_done}${time_status_id}${is_late_submit}`)).size).toBeGreaterThan(4)
  expect((await ask('homework/for/student/v2', CHILD, stranger)).code).toBe(404)
  // Child 5002 belongs to the family's account but is in no class, so here the class check in
  // `tasksOf` refuses. The stranger above already fails in `ownPupil`.
  expect((await ask('homework/for/student/v2', { ...CHILD, student_id: 5002 })).code).toBe(404)
})

test('what was done since before the beginning has a report', async () => {
  const done = (await Promise.all([1, 2, 3].map(page => ask('homework/for/student/v2', { ...CHILD, page, rows: 30 })))).flatMap(({ data }) => data.list).filter(({ is_done }) => is_done)
  expect(done.length).toBeGreaterThan(30)
  for (const { behavior, done_record } of done) {
    // This is the id from `reportId`: that of the practice record if the hand-in has one,
    // otherwise that of the homework record.
    const id = done_record.record_id
    // Functions, so that only the call that fits the behavior is made. The stranger asks, because
    // these reports open for everybody who has the id.
    const reports: Record<string, () => ReturnType<typeof server.call>> = {
      'read': () => server.call('/api/product/yw/read/record/query', { record_id: id }, stranger),
      'recite': () => server.call('/api/product/yw/recite/record/query', { record_id: id }, stranger),
      'new-word-xxl': () => server.call('/api/product/yw/game/xxl/detail', { id }, stranger),
    }
    const item = () => ask('homework/record/item', { record_id: id }, stranger)
    // Uploads such as photos are refused to a stranger with 403, though the record exists. The
    // behavior is passed as the message, so a failure names the kind.
    expect((await (reports[behavior] ?? item)()).code, behavior).toBe(judgedIn(behavior) === 'upload' ? 403 : 200)
    // The next id must not belong to a record, so seeded ids can't be neighbours.
    expect((await ask('homework/record/item', { record_id: id + 1 }, stranger)).code).toBe(404)
  }
})

/**
 * A key and its record, ready to be spread into `put`. There is one record per task for a single
 * member, so the task's id can serve as the record's id as well.
 */
const handedIn = (id: number) => [id, { id, homeworkId: id, memberId: MEMBER, at: id, duration: 0, sections: [], missed: [], errorCount: 0 }] as const

test('who has done a part of a practice is still among those for whom the home page announces it', async () => {
  const [firstOfTwo] = homeworks().filter(({ notice }) => notice === '读读背背')
  // Needs a server of its own, since the record must be there from the start: 小语 has done the
  // first task of the practice, but not the rest.
  const home = await startTestServer({ prepare: ({ store }) => store.collection('homework-records').put(...handedIn(firstOfTwo!.id)) })
  const { token } = await home.signIn()
  await home.call('/api/teach/classroom/query', { code: '318206' }, token)
  await home.call('/api/teach/classroom/join/apply', { class_id: 6001, nickname: '小文' }, token)
  // 小文 has done nothing, so the first task is still the newest that somebody lacks. 小语 is named
  // too, because another task with the same class, notice and day is open for her.
  expect((await home.call('/api/teach/latest/homework', {}, token)).data.homework).toEqual({ class_id: 6001, notice: '读读背背', title: firstOfTwo!.title, nickname: '小语、小文' })
  await home.close()
})

test('the home page announces the newest task that a child still has to do, under the name by which the class finds it', async () => {
  const [DICTATION, CLASSES] = [8117, [6001, 6002]]
  // 小语 is in both classes, so open tasks of either would be announced before or instead of the
  // dictation.
  const others = homeworks().filter(({ id, classId }) => id !== DICTATION && CLASSES.includes(classId))
  const home = await startTestServer({
    prepare({ store, blobs }) {
      blobs.put(PHOTO, Buffer.from('photo'))
      // What has ended without a hand-in isn't announced, either.
      for (const { id } of others.filter(task => !hasEnded(task))) store.collection('homework-records').put(...handedIn(id))
    },
  })
  const { token } = await home.signIn()
  const latest = async () => (await home.call('/api/teach/latest/homework', {}, token)).data
  // With the others handed in or over, the dictation is the only task left for 小语.
  expect(await latest()).toEqual({ is_student: true, homework: { class_id: 6001, notice: '生字词大闯关', title: '听写《静夜思》的生字', nickname: '小语' } })
  await home.call('/api/teach/homework/submit/yw', { homework_id: DICTATION, memberid: MEMBER, sections: [{ image: PHOTO }] }, token)
  // `latest` returns `homework: undefined` here, which `toEqual` treats like a missing property.
  expect(await latest()).toEqual({ is_student: true })

  await home.call('/api/teach/classroom/query', { code: '318206' }, token)
  const join = (nickname: string) => home.call('/api/teach/classroom/join/apply', { class_id: 6001, nickname }, token)
  await join('小文')
  const forSibling = await latest()
  // 小语 has nothing left to do, so only the new sibling is named, and for a newer practice than the
  // dictation.
  expect(forSibling.homework).toMatchObject({ notice: '读读背背', nickname: '小文' })
  await join('小武')
  // A second sibling with the same open tasks changes the names and nothing else.
  expect((await latest()).homework).toEqual({ ...forSibling.homework, nickname: '小文、小武' })
  await home.close()
})

test('a text of the teacher is handed in with own recordings of all of it, from the pass mark on, and only once', async () => {
  const [first, second] = [garden.lines.slice(0, 2).join(''), garden.lines[2]!]
  // Makes a section as the app would send it: orders the score, gets a speech token, reads the
  // text aloud and takes the audio address from the first answer with a payload. The score is
  // ordered for the whole server, so sections have to be made one after the other.
  const section = async (score: number, text: string, token = family) => {
    await orderReadings(server, { overall: score })
    const { data: speech } = await server.call('/api/product/zy/tk/create', {}, token)
    const answers = await readAloud(server, speech.token, twoLines, text)
    return { audio_url: answers.find(({ payload }) => payload)!.payload!.audioUrl, scoreinfo: { SuggestedScore: score }, wordscore: [{ Word: '外', SuggestedScore: score }] }
  }
  // 79 and 80 average 79.5 and are refused. Further down, 80 and 81 average 80.5, which is
  // accepted and shown as the score.
  const weak = [await section(79, first), await section(80, second)]
  expect(await submit(8131, { sections: weak })).toMatchObject({ code: 503 })
  // The score is high enough and the text complete, but the recording was made by another account.
  expect(await submit(8131, { sections: [await section(90, first + second, stranger)] })).toMatchObject({ code: 400 })
  // An own recording with a high score doesn't help if its words aren't those of the text.
  expect(await submit(8131, { sections: [await section(97, '好')] })).toMatchObject({ code: 400 })

  const good = [await section(80, first), await section(81, second)]
  const { data } = await submit(8131, { sections: good, duration: 12 })
  // Sending the same hand-in again yields the same record id, so a repeated call does no harm.
  expect((await submit(8131, { sections: good, duration: 12 })).data).toEqual(data)
  expect(await task(8131)).toMatchObject({ is_done: 1, done_record: { id: data.record_id, record_id: data.record_id, score: 80.5 } })
  const report = (await ask('homework/record/item', data)).data
  expect(report).toMatchObject({ nickname: '小语', title: '我的小菜园', behavior_cn: '朗读', score: 80.5, sections: [{}, {}] })
  expect((await fetch(report.audio_url)).status).toBe(200)
})

test('whoever fetches a task for a child hears before the first word what the class would say at the hand-in', async () => {
  const join = async (nickname: string, token: string) => {
    await ask('classroom/query', { code: '318206' }, token)
    await ask('classroom/join/apply', { class_id: 6001, nickname }, token)
    // Relies on the child that has just joined being the last in the list.
    return (await ask('students/get', {}, token)).data.list.at(-1).memberid
  }
  const teacher = (await server.signIn('班级老师')).token
  const trial = (await ask('teacher/homeworks', {}, teacher)).data.ty_memberid
  const heard = async (token: string, memberid?: unknown) => {
    const params = { homework_id: 8131, memberid, sections: [] }
    // The same params go to all three calls. `Promise.all` keeps their order, so the codes read as
    // sections, full text, hand-in.
    const answers = ['sections', 'full/text', 'submit/yw'].map(path => ask(`homework/${path}`, params, token))
    return (await Promise.all(answers)).map(({ code }) => code)
  }
  // Nothing was read yet, which is the only thing that the class has against it.
  const [WELCOME, UNKNOWN, UNNAMED, EARLIER_APP] = [[200, 200, 400], [404, 404, 404], [403, 403, 403], [200, 200, 403]]

  // Has to come before the joins: with one child in the class, a missing or empty name is clear
  // enough.
  expect([await heard(family, ''), await heard(family)]).toEqual([WELCOME, WELCOME])
  const [brother, classmate] = [await join('小文', family), await join('小美', stranger)]
  // With two children in the class, an empty name is refused everywhere. Without any name
  // `contentOf` doesn't look for the member, so the task still opens and only the hand-in is
  // refused.
  expect([await heard(family, MEMBER), await heard(family, brother), await heard(family, ''), await heard(family)]).toEqual([WELCOME, WELCOME, UNNAMED, EARLIER_APP])
  // The stranger now has one child in the class and needs no name, but can't name 小语.
  expect([await heard(stranger, classmate), await heard(stranger, MEMBER), await heard(stranger, '')]).toEqual([WELCOME, UNKNOWN, WELCOME])
  expect([await heard(teacher, trial), await heard(teacher, MEMBER)]).toEqual([WELCOME, UNKNOWN])
})

test('everything that a teacher added to a free task can be opened', async () => {
  const { sections, submit_format } = (await ask('homework/sections', { homework_id: 8141 })).data
  expect([submit_format, sections.map(({ type }: Params) => type)]).toEqual([0, ['image', 'audio', 'video', 'pdf', 'doc', 'excel']])
  // The address is passed as the message, so a failure tells which file is missing.
  for (const { url } of sections.flatMap(({ files }: Params) => files)) expect((await fetch(url)).status, url).toBe(200)
})

test('photos are enough for a dictation, but not too late and not for somebody else\'s child', async () => {
  // The photo is given by its full address here and by its bare path in other tests; the hand-in
  // takes both.
  const photos = { sections: [{ image: `${server.url}/cos/${PHOTO}`, is_read: 0 }], duration: 60 }
  // The two refused attempts come first, because after an accepted one the class would take no
  // other photos.
  expect(await submit(8117, { sections: [] })).toMatchObject({ code: 400 })
  expect(await submit(8117, photos, stranger)).toMatchObject({ code: 404 })
  expect(await submit(8117, photos)).toMatchObject({ code: 200 })
  expect(await task(8117)).toMatchObject({ is_done: 1 })
  expect(await submit(8163, photos)).toMatchObject({ code: 200 })
  expect(await submit(8173, photos)).toMatchObject({ code: 403, msg: expect.stringContaining('截止') })
})

// Each row has a name, how many days ago the work was begun, further params, and whether it is in
// time. The deadline lies between four days and one day back: a photo from yesterday is too late,
// one from four days ago counts. A negative number gives a date in the future.
test.each([
  ['nothing', undefined, {}, false],
  ['a first photo since yesterday', 1, {}, false],
  ['a first photo in time', 4, {}, true],
  ['a first photo in time, and the tap without a network', 4, { made_at: daysAgo(1) }, true],
  ['all of it handed in in time, without a network for weeks', 20, { made_at: daysAgo(20) }, true],
  ['a photo by a clock that was a year ahead', -365, {}, true],
  ['a photo by a clock that was a year behind', 365, {}, true],
])('after the deadline the lists and the class say the same of %s', async (_, begun, more, isInTime) => {
  const DICTATION = 8173
  const since = begun && daysAgo(begun)
  const photos = { sections: [{ image: `${server.url}/cos/${PHOTO}`, is_read: 0 }], counts_from: since }
  // The lists take the dates by task id, the hand-in above takes a single one. `v2` needs the 100
  // rows to show the whole class on one page, while `query` goes by the ids.
  const asked = { ...CHILD, ...more, counts_from: { [DICTATION]: since }, homework_ids: [DICTATION], rows: 100 }
  const lists = await Promise.all(['v2', 'query'].map(list => ask(`homework/for/student/${list}`, asked)))
  const statuses = lists.map(({ data }) => data.list.find(({ id }: Params) => id === DICTATION).time_status)
  // Two statuses and one code must agree: a task shown as open has to be accepted, and one shown
  // as over refused.
  expect([...statuses, (await submit(DICTATION, { ...photos, ...more })).code]).toEqual(isInTime ? ['进行中', '进行中', 200] : ['已截止', '已截止', 403])
})

test('what was ready in time may be handed in for a week, by whatever clock', () => {
  // Work begun 8 or 365 days ago precedes both deadlines, so only their age decides: 6.9 days is
  // within the week, 7.1 is not.
  const isOver = (ended: number, since: number) => hasEnded({ endAt: 1000 * daysAgo(ended) } as Homework, countsFrom({ timestamp: daysAgo(0) }, daysAgo(since)))
  expect([isOver(6.9, 8), isOver(7.1, 8), isOver(6.9, 365), isOver(7.1, 365)]).toEqual([false, true, false, true])
})

test('older apps date photos under other names, and half-read texts, which are over all the same', async () => {
  const [TEXT, DICTATION] = [8171, 8173]
  const asked = { ...CHILD, homework_ids: [TEXT, DICTATION], begun: { [TEXT]: daysAgo(4), [DICTATION]: daysAgo(4) } }
  const { data } = await ask('homework/for/student/query', asked)
  // Both were begun four days ago, but `earlierDate` heeds `begun` only for uploads, so the text
  // is over and the dictation is open.
  expect(data.list.map(({ time_status }: Params) => time_status)).toEqual(['已截止', '进行中'])
  expect(await submit(DICTATION, { sections: [{ image: PHOTO }], finished_at: daysAgo(4) })).toMatchObject({ code: 200 })
})

test('a class takes photos and files once: what lies on another device doesn\'t replace them', async () => {
  const withPhoto = (photo: string) => ({ sections: [{ image: `${server.url}/cos/${photo}`, is_read: 0 }] })
  const [DICTATION, FREE, LATE, DONE_FROM_THE_START] = [8117, 8141, 8173, 8155]
  // Entries without a second element leave `more` undefined, and spreading that adds nothing.
  for (const [id, more] of [[DICTATION], [FREE], [LATE, { made_at: daysAgo(4) }]] as const) {
    const { data: { record_id } } = await submit(id, { ...withPhoto(PHOTO), ...more })
    // This attempt carries no `made_at`, yet the late task answers 409 and not 403: what the class
    // already has matters before the deadline does.
    expect(await submit(id, withPhoto(OTHER_PHOTO)), String(id)).toMatchObject({ code: 409, msg: '班级已经收到这份练习，不用再交了' })
    // Its answer may have been lost.
    expect((await submit(id, withPhoto(PHOTO))).data).toEqual({ record_id })
    // After three attempts the record still holds the one photo of the first.
    expect((await ask('homework/record/item', { record_id })).data.sections).toHaveLength(1)
  }
  // This task was already done in the seeded data, so even the first photo from here is refused.
  expect(await submit(DONE_FROM_THE_START, withPhoto(PHOTO))).toMatchObject({ code: 409 })
})
