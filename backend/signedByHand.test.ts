// @vitest-environment node
import { execFile } from 'node:child_process'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { afterAll, expect, test } from 'vitest'
import type { Params } from './family.ts'
import { pupils } from './homework/classes.ts'
import { readAloud } from './speech/testing.ts'
import { startTestServer } from './testing.ts'
import type { World } from './world.ts'

// What somebody who signs calls by hand could do to other pupils: lead their ranks, write on their pages, fill the disk.

const [XIAOYU, BROTHER] = [5001, 5900]
/**
 * The last test expects this file to be gone once the family's account is forgotten.
 */
const PHOTO = 'private/vxbl/100001/1.png'
/**
 * Set in prepare, so that the tests can reach the store and the blobs without a call. Until the
 * server has started it is undefined.
 */
let world: World
/**
 * One server for the whole file: what a test stores is still there for the tests after it. The
 * last one deletes the family's account, so it has to stay last.
 */
const server = await startTestServer({
  prepare(own) {
    world = own
    // A second child of the same family: all but ID and name is copied from XIAOYU, the accounts
    // included. His memberId is 7900, with the same step of 2000 that leads from 5001 to 7001.
    pupils(world).put(BROTHER, { ...pupils(world).get(XIAOYU)!, id: BROTHER, memberId: BROTHER + 2000, name: '小言' })
    world.blobs.put(PHOTO, Buffer.from('photo'))
  },
})
afterAll(() => server.close())

const family = await server.signIn('班级学生')
const stranger = await server.signIn('无班学生')
const POEM = 500_101

/**
 * Calls come from the stranger unless a test passes another user.
 */
const call = (path: string, params: Params, { token } = stranger) => server.call(path, params, token)

test('neither a single syllable nor beeps lead a rank, whatever the speech service is told about them', async () => {
  const [syllable, beeps] = ['hao3', 'beeps'].map(name => readFileSync(new URL(`speech/fixtures/${name}.mp3`, import.meta.url))) as [Buffer, Buffer]
  const poem = '床前明月光疑是地上霜举头望明月低头思故乡'
  // Three claims about one recorded syllable: that it is the poem by phonemes, the poem by words,
  // or a chapter in which each character is said to sound like that syllable, as in
  // 床(hao3)前(hao3).
  for (const [mode, refText] of [['phoneme', poem], ['word', poem], ['chapter', poem.replace(/./g, '$&(hao3)')]] as const) {
    const { data: speech } = await call('/api/product/zy/tk/create', {})
    const [{ payload }] = await readAloud(server, speech.token, syllable, refText, { mode })
    // The call itself claims 100 points. Whether the server believed it shows only in the rank at
    // the end.
    await call('/api/product/yw/read/record/store', { chapter_id: POEM, isend: 1, level: 3, scoreinfo: { SuggestedScore: 100, tmp_audio_url: payload!.audioUrl } })
  }

  const read = async (text: string, recording: Buffer) => {
    const [{ payload }] = await readAloud(server, (await call('/api/product/zy/tk/create', {})).data.token, recording, text)
    return { SuggestedScore: 100, tmp_audio_url: payload!.audioUrl }
  }
  // Of five characters the service can't tell who reads them, or what.
  let record_id: number | undefined
  // Cuts the 20 characters into four verses of five. The first call has no record_id; the later
  // ones pass on the ID that came back, so that the verses go into one record.
  for (const [sentence_index, verse] of poem.match(/.{5}/g)!.entries()) {
    record_id = (await call('/api/product/yw/read/record/store', { chapter_id: POEM, record_id, sentence_index, isend: 1, level: 3, scoreinfo: await read(verse, beeps) })).data.record_id
  }
  const { list, oneself_record } = (await call('/api/product/yw/read/rank', { article_id: POEM, level: 3 })).data
  // Last place: the three records and the four verses all claimed 100, and still nobody in the
  // list stands behind the stranger.
  expect(oneself_record).toMatchObject({ rank: list.length, userid: stranger.userid })
})

test('nothing that a pupil\'s calls say is written on a page that other families read', async () => {
  const INSULT = '臭鸡蛋'
  // THINK is the code point of 思, 24605, which serves as the ID of this character. The test about
  // the disk writes the same number out.
  const [POEM_READ, WORDS_READ, TEACHERS_TEXT, THINK] = [8101, 8111, 8131, '思'.codePointAt(0)!]
  // Stands in for reading aloud: gives the address of a recording scored 95 for this user, which
  // the records below then name.
  const heard = await server.control('hear', { userid: family.userid, score: 95 })
  const store = async (path: string, params: Params) => {
    const { code, msg, data } = await call(path, params, family)
    // Path and message are part of the comparison so that a failure shows which call was refused,
    // and why.
    expect([path, code, msg]).toEqual([path, 200, expect.any(String)])
    return data
  }
  // The insult in every text field of a score, nested ones too. The entries below add an ID or a
  // character to it.
  const wrote = { refText: INSULT, readText: INSULT, ReadText: INSULT, type: INSULT, pinyin: INSULT, rawPinyin: INSULT, py: INSULT, value: INSULT, audio: INSULT, phonemes: [{ phoneme: INSULT }], words: [{ value: INSULT, py: INSULT }] }
  // Of these only 床 is a single character of the poem: 我 isn't in it, and 床前明月光 is a whole verse.
  // So the analysis at the end must list 床 and nothing else. The pinyin gou3 is false for all of
  // them and must not come through either.
  const wordscore = ['床', '我', INSULT, '床前明月光'].map(Word => ({ ...wrote, Word, SuggestedScore: 10, tonePinyin: 'gou3' }))
  const scoreinfo = { SuggestedScore: 95, tmp_audio_url: heard, readtext: INSULT }

  const reading = await store('/api/product/yw/read/record/store', { chapter_id: POEM, chapter_name: INSULT, group: 'material', isend: 1, level: 3, scoreinfo, wordscore })
  await store('/api/teach/homework/submit/yw', { memberid: 7001, homework_id: POEM_READ, record_id: reading.record_id })
  const ownText = await store('/api/teach/homework/submit/yw', { memberid: 7001, homework_id: TEACHERS_TEXT, sections: [{ audio_url: heard, scoreinfo, wordscore, title: INSULT }] })
  // The word IDs come from the homework itself, so that each entry below answers a section that
  // exists.
  const { sections } = (await call('/api/teach/homework/sections', { homework_id: WORDS_READ }, family)).data
  const words = await store('/api/teach/homework/submit/yw', { memberid: 7001, homework_id: WORDS_READ, wordscore: sections.map(({ id }: Params) => ({ ...wrote, id, overall: 95, audioUrl: heard })) })
  const practice = { title: INSULT, word_group_id: INSULT, article_id: INSULT, words: [{ ...wrote, id: THINK }] }
  const readWords = await store('/api/product/yw/word/read/record/store', practice)
  const dictation = await store('/api/product/yw/word/write/record/store', practice)
  const game = await store('/api/product/yw/game/xxl/create', { catalog_name: INSULT, word_group_id: INSULT, word_detail: [{ ...wrote, id: THINK, err_count: 1 }] })
  await store('/api/product/yw/learning/store', { action: 'listen', article_id: POEM, title: INSULT })

  // The other side of the duel: a record of the same poem by the stranger, without the insult.
  const rival = await call('/api/product/yw/read/record/store', { chapter_id: POEM, isend: 1, scoreinfo: { SuggestedScore: 90, tmp_audio_url: await server.control('hear', { userid: stranger.userid, score: 90 }) } })
  const duel = await store('/api/product/yw/record/pk/submit', { challenger_record_id: reading.record_id, sharer_record_id: rival.data.record_id, record_type: INSULT })

  const now = new Date()
  // The pages that could show what was stored above, each with the ID that leads to it. Where a
  // store call answered with IDs, its whole answer serves as the parameters.
  const pages: [string, Params][] = [
    ['/api/product/yw/read/record/query', reading],
    ['/api/product/yw/record/pk/result', duel],
    ...['textbook', 'material'].map((from): [string, Params] => ['/api/product/yw/read/rank', { article_id: POEM, level: 3, from }]),
    ...[POEM_READ, WORDS_READ, TEACHERS_TEXT].map((homework_id): [string, Params] => ['/api/teach/homework/analyse', { homework_id }]),
    ['/api/teach/classroom/weekly/report', { id: 6001 }],
    ['/api/teach/homework/record/item', ownText],
    ['/api/teach/homework/record/item', words],
    ['/api/product/yw/word/read/record/detail', readWords],
    ['/api/product/yw/word/write/record/detail', dictation],
    ['/api/product/yw/game/xxl/detail', game],
    ['/api/product/user/statistic/date', { userid: family.userid, date: now.toLocaleDateString('sv'), share_key: await server.control('share-key', { userid: family.userid }) }],
  ]
  for (const [path, params] of pages) {
    // Asked as the stranger, who is not of this family. The code has to be 200 as well, since an
    // error would lack the insult, too.
    const answer = await call(path, params)
    expect([path, answer.code, JSON.stringify(answer.data).includes(INSULT)]).toEqual([path, 200, false])
  }
  expect((await call('/api/teach/homework/analyse', { homework_id: POEM_READ })).data.analyse.errors['80%']).toEqual(['床'])
  // A report writes the pinyin over the characters.
  expect(JSON.stringify((await call('/api/product/yw/read/record/query', reading)).data.wordscore)).not.toContain('gou3')
})

test('nobody fills the disk with what no page of the app sends', async () => {
  const long = 'x'.repeat(20_000)
  // The address is that of the photo stored at the start. The name alone is 9000 characters long,
  // so a thousand such files make nine million.
  const file = { url: PHOTO, name: 'x'.repeat(9000) }
  const [WORKSHEET, MINE] = [8117, { memberid: 7001 }]
  // Each call puts its bulk in another place: one long name, many files, a value, the name of a
  // field, a list where scores belong, and a repeat_key that is a long text or a list of 100 texts
  // with 500,000 characters together.
  const calls: [string, Params][] = [
    ['/api/teach/homework/submit/yw', { ...MINE, homework_id: WORKSHEET, sections: [{ files: [{ ...file, name: long }] }] }],
    ['/api/teach/homework/submit/yw', { ...MINE, homework_id: WORKSHEET, sections: [{ files: Array(1000).fill(file) }] }],
    ['/api/product/yw/game/xxl/create', { word_detail: [{ id: 24_605, value: long }] }],
    ['/api/product/yw/word/read/record/store', { words: [{ id: 24_605, phonemes: [{ [long]: 1 }] }] }],
    ['/api/product/yw/word/write/record/store', { words: [{ id: 24_605, phonemes: { words: Array(1_000_000).fill(1) } }] }],
    ['/api/product/yw/enter', { repeat_key: long }],
    ['/api/product/yw/enter', { repeat_key: Array(100).fill('x'.repeat(5000)) }],
  ]
  for (const [path, params] of calls) expect([path, (await call(path, params, family)).code]).toEqual([path, 413])
})

test('a reading or a game does the homework of one child', async () => {
  const [POEM_READ, WORDS_READ, TEACHERS_TEXT, WAY] = [8101, 8111, 8131, 8802]
  const tmp_audio_url = await server.control('hear', { userid: family.userid, score: 95 })
  const scoreinfo = { SuggestedScore: 95, tmp_audio_url }
  const { record_id } = (await call('/api/product/yw/read/record/store', { chapter_id: POEM, isend: 1, scoreinfo }, family)).data
  const { sections } = (await call('/api/teach/homework/sections', { homework_id: WORDS_READ }, family)).data
  // Takes the first task of the first group in the plan.
  const [{ list: [task] }] = (await call('/api/teach/student/level/task/list', { plan_id: WAY, student_id: XIAOYU }, family)).data.list
  // The game has exactly the words that the task asks for, so that it can count as that task.
  const game = (await call('/api/product/yw/game/xxl/create', { word_detail: task.sections.map((id: number) => ({ id })) }, family)).data

  const submit = '/api/teach/homework/submit/yw'
  const work: [string, Params][] = [
    [submit, { homework_id: POEM_READ, record_id }],
    [submit, { homework_id: WORDS_READ, wordscore: sections.map(({ id }: Params) => ({ id, overall: 95, audioUrl: tmp_audio_url })) }],
    [submit, { homework_id: TEACHERS_TEXT, sections: [{ audio_url: tmp_audio_url, scoreinfo, wordscore: [{ Word: '我', SuggestedScore: 95 }] }] }],
    ['/api/teach/student/level/task/submit', { task_id: task.id, record_id: game.id }],
  ]
  for (const [path, params] of work) {
    // Sends both IDs of a pupil: 5001 goes with 7001, and 5900 with 7900.
    const hand = async (student_id: number) => (await call(path, { ...params, student_id, memberid: student_id + 2000 }, family)).code
    // The order matters. XIAOYU hands the work in first and may repeat the call, with 200 both
    // times; by then it is used up, and BROTHER gets 400 for it.
    expect([path, params.homework_id, await hand(XIAOYU), await hand(XIAOYU), await hand(BROTHER)]).toEqual([path, params.homework_id, 200, 200, 400])
  }

  // The same recording under another record is still the same reading; one of his own counts.
  for (const [sound, code] of [[tmp_audio_url, 400], [await server.control('hear', { userid: family.userid, score: 95 }), 200]]) {
    // No record_id is passed, so this is a new record both times. Only the sound differs between
    // the 400 and the 200.
    const again = (await call('/api/product/yw/read/record/store', { chapter_id: POEM, isend: 1, scoreinfo: { ...scoreinfo, tmp_audio_url: sound } }, family)).data
    expect((await call(submit, { homework_id: POEM_READ, memberid: BROTHER + 2000, record_id: again.record_id }, family)).code).toBe(code)
  }
})

test('a recording earns one reward, however often it is stored or heard', async () => {
  const sound = readFileSync(new URL('speech/fixtures/two-lines.mp3', import.meta.url))
  // Has the same file heard once more under a new token, and gives the address that comes of it.
  const hear = async () => (await readAloud(server, (await call('/api/product/zy/tk/create', {})).data.token, sound, '床前明月光疑是地上霜举头望明月低头思故乡'))[0].payload!.audioUrl
  // Stores a record with this recording, then claims the reward for it; true if the claim was
  // given a record. The kind picks the path, for reading or for reciting.
  const earn = async (task_slug: string, tmp_audio_url: string, kind = 'read') => {
    const { data } = await call(`/api/product/yw/${kind}/record/store`, { chapter_id: POEM, isend: 1, scoreinfo: { SuggestedScore: 40, tmp_audio_url } })
    return !!(await call('/api/product/user/point/task/complete', { task_slug, record_id: data.record_id })).data.record_id
  }
  const [first, again] = [await hear(), await hear()]
  // One after another, since each result depends on what was rewarded before. After the first
  // reward the same recording earns nothing for another task, nothing as a recitation, and nothing
  // when the file was heard a second time. Only the last one, another recording, earns again.
  expect([
    await earn('yw_ai_reading_test', first), await earn('yw_sync_read', first), await earn('yw_ai_recitation_test', first, 'recite'), await earn('yw_sync_read', again),
    await earn('yw_sync_read', await server.control('hear', { userid: stranger.userid, score: 90 })),
  ]).toEqual([true, false, false, false, true])
})

test('what a class or a rival was given stays as it was, and who reads on does so in a record of its own', async () => {
  const read = async (score: number, more: Params = {}) => {
    const scoreinfo = { SuggestedScore: score, tmp_audio_url: await server.control('hear', { userid: family.userid, score }) }
    return (await call('/api/product/yw/read/record/store', { chapter_id: POEM, isend: 1, scoreinfo, ...more }, family)).data
  }
  const hand = async (record_id: number) => (await call('/api/teach/homework/submit/yw', { homework_id: 8101, memberid: 7001, record_id }, family)).data.record_id
  const first = await read(85)
  // Not handed in yet, so the new reading replaces the old one: 85 becomes 86 under the same ID.
  expect(await read(86, { record_id: first.record_id })).toMatchObject({ record_id: first.record_id, score: 86 })
  const given = await hand(first.record_id)
  // The same record_id as before, but by now the class has that record. The 99 must go into a new
  // one.
  const better = await read(99, { record_id: first.record_id })
  expect((await call('/api/product/yw/read/record/query', first)).data.SuggestedScore).toBe(86)
  // The better reading can be handed in as well, and gets a homework record other than the first.
  expect([better.score, better.record_id === first.record_id, await hand(better.record_id) === given]).toEqual([99, false, false])
})

/** What this account has done, but for the likes that it gave. */
const rowsOf = ({ userid }: { userid: number }) => [...world.store.collections.keys()].filter(name => name !== 'likes').flatMap(name =>
  world.store.database.prepare(`SELECT '${name}', key, document FROM "${name}" WHERE document ->> '$.userid' = ?1 OR key = ?1`).raw().all(userid))

test('who did all this is forgotten while the server runs, and leaves no trace; everybody else keeps everything', async () => {
  const child = pupils(world).get(BROTHER)!
  // Both accounts now belong to this pupil, so his homework holds work of each, and forgetting one
  // has to leave that of the other.
  pupils(world).put(BROTHER, { ...child, accounts: [family.userid, stranger.userid] })
  const read = async (user: typeof family, score: number) => {
    const scoreinfo = { SuggestedScore: score, tmp_audio_url: await server.control('hear', { userid: user.userid, score }) }
    const { record_id } = (await call('/api/product/yw/read/record/store', { chapter_id: POEM, isend: 1, scoreinfo }, user)).data
    // With a repeat_key the server keeps its answer. That is one more place with the user's ID,
    // and the look at repeatable-answers below finds it by the word "once".
    return (await call('/api/teach/homework/submit/yw', { homework_id: 8101, memberid: child.memberId, record_id, repeat_key: 'once' }, user)).code
  }
  // Two scores for one homework. When the family is gone, the 81 has to be what the pupil's record
  // shows.
  expect([await read(stranger, 81), await read(family, 99)]).toEqual([200, 200])
  const LETTER = '我们家的记录都删掉吧！'
  // Has the digits of the family's ID inside a longer number. That is not the account, so this
  // message must outlast it.
  const ORDER = `订单号 d${family.userid}-4c1e`
  // LETTER names no account, so a search for the ID can't find it. It is sent twice, to have
  // several keys for one command.
  for (const text of [`请删除id${family.userid}`, ORDER, LETTER, LETTER]) await fetch(`${server.url}/web/feedback.html`, { method: 'POST', body: new URLSearchParams({ text }) })

  const newcomer = await server.signIn(world.accounts.add('小雨').nickname)
  await call('/api/product/invite/report', { invite_activity: 6, inviter_unionid: stranger.unionid }, newcomer)
  // Spends the draw that the newcomer's invitation brought. Once the newcomer is forgotten, the
  // stranger's counts must both be 0, not one less for the draw already made.
  expect((await call('/api/product/invite/activity/draw', {}, stranger)).code).toBe(200)

  // One file in the folder of each user. The family's feedback will name both, the stranger's only
  // its own, so deleting the family's feedback must not take the stranger's file along.
  const screenshots = [family, stranger].map(({ userid }) => `private/vxbl/${userid}/feedback/20261231/1.png`)
  for (const key of screenshots) world.blobs.put(key, Buffer.from('screenshot'))
  const MISTAKE = '第二行少了一个字'
  // A call can name the screenshots of others, too.
  for (const [user, keys] of [[family, screenshots], [stranger, screenshots.slice(1)]] as const) {
    const image_urls = keys.map(key => `${server.url}/cos/${key}`)
    expect((await call('/api/product/feedback', { type: 2, description: MISTAKE, image_urls }, user)).code).toBe(200)
  }

  const sound = new URL(await server.control('hear', { userid: family.userid, score: 90 })).pathname
  // To be compared at the end. It is taken after the stranger's last call that stores something,
  // or the new rows would look like a difference.
  const others = rowsOf(stranger)
  const run = async (command: string, answer = '') => {
    const [name, ...rest] = command.split(' ')
    // A process of its own works on the data folder while the server goes on running in this one.
    // The time zone is far from the pupils', so a time printed by the local clock would be hours
    // off.
    const running = promisify(execFile)(process.execPath, ['--import', 'tsx', fileURLToPath(new URL(`${name}.ts`, import.meta.url)), ...rest], { env: { ...process.env, TZ: 'America/New_York', VOXBELL_DATA: server.data } })
    // Like a terminal, which stays open.
    running.child.stdin!.write(answer)
    // The input is never closed, so a command that waited for its end would hang here. One that
    // ends with an error code makes this throw.
    return (await running).stdout
  }
  // After a no everything has to stay: the family's token still works below.
  const question = await run(`forget ${family.userid}`, 'no\n')
  // The question names the account and the message with its ID, but not LETTER, which it can't
  // connect with anybody.
  expect(['班级学生', `请删除id${family.userid}`, LETTER].map(words => question.includes(words))).toEqual([true, true, false])
  expect((await call('/api/product/user/info/get', {}, family)).code).toBe(200)
  // The command prints a row per line with the key in front, and the key is all that is kept of
  // it.
  const keysIn = async (collection: string, words: string) => (await run(`look ${collection}`)).split('\n').filter(line => line.includes(words)).map(line => line.split(' ')[0])
  const done = [...await keysIn('messages', LETTER), ...await keysIn('feedback', `"userid":${family.userid}`)]
  // Two copies of LETTER and the one feedback of the family.
  expect(done).toHaveLength(3)
  const shown = await run(`forget letter ${done.join(' ')}`, 'yes\n')
  // Collects what the command did not show; the empty list means that both texts were in its
  // output.
  expect([LETTER, MISTAKE].filter(words => !shown.includes(words))).toEqual([])
  // Both letters are gone. Of the two feedbacks with the same words one is left, that of the
  // stranger.
  expect([await keysIn('messages', LETTER), await keysIn('feedback', MISTAKE)]).toEqual([[], [expect.any(String)]])
  expect(screenshots.map(key => world.blobs.has(key))).toEqual([false, true])
  // Deleting letters leaves the rest of the account alone: its homework and its kept answer are
  // still there.
  expect(await run(`look homework-records ${family.userid}`)).toContain('"score":99')
  expect(await run(`look repeatable-answers ${family.userid}`)).toContain('once')
  // The beginning of an ID is nobody.
  expect(await run('look repeatable-answers 1000')).toBe('There is nothing.\n')
  for (const { userid } of [newcomer, family]) await run(`forget ${userid}`, 'yes\n')

  expect(world.accounts.list().map(({ nickname }) => nickname)).not.toContain('小雨')
  // The token is the one from the start. The server has to refuse it without having been
  // restarted.
  expect((await call('/api/product/user/info/get', {}, family)).code).toBe(601)
  const letters = await run('look messages')
  expect(letters).toContain(ORDER)
  // The pupils' time, wherever this machine stands.
  expect(Date.parse(`${/"at":"(.+?)"/.exec(letters)![1]}+08:00`)).toBeGreaterThan(Date.now() - 60 * 60 * 1000)
  expect(rowsOf(stranger)).toEqual(others)
  expect((await call('/api/product/invite/activity/home', {}, stranger)).data).toMatchObject({ valid_invite_count: 0, draw_available: 0 })
  const { list } = (await call('/api/teach/homework/for/student/query', { student_id: BROTHER, classroom_id: 61001, homework_ids: [8101] })).data
  expect(list[0].done_record.score).toBe(81)
  // All files, not only the rows: SQLite can leave deleted content in its files until the space is
  // used again.
  const files = readdirSync(server.data, { recursive: true, withFileTypes: true }).filter(file => file.isFile()).map(file => join(file.parentPath, file.name))
  // Matches an ID that stands as a number of its own. Digits before it rule that out, and so does
  // a run of hex digits at the start of a word: the d in ORDER is one, the d of "id" is not, as
  // its word starts with i. A digit or hex letter after the ID rules it out, too.
  const trace = new RegExp(`(?<!\\d|\\b[\\da-f]+)(${family.userid}|${newcomer.userid})(?![\\da-f])`)
  // Read as latin1 each byte becomes one character, so that binary files can be searched for plain
  // digits as well.
  expect(files.filter(file => trace.test(readFileSync(file, 'latin1')))).toEqual([])
  expect([PHOTO, sound].map(key => world.blobs.has(key))).toEqual([false, false])
})
