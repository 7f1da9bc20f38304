// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

/**
 * One server serves nearly the whole file, so what a test stores is still there for the next. The
 * tests of the mistake book therefore sign in different pupils, or start a server of their own.
 */
let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

const BOOK = 132948
const LESSON = 600101
/**
 * A word's id is the code point of its character. The 7 used further down is an id that belongs to
 * no word.
 */
const [THINK, MOON, FRONT] = ['思', '月', '前'].map(character => character.codePointAt(0)!)

const yw = (path: string, params: object, token = '') => server.call(`/api/product/yw/${path}`, params, token)
const values = (words: { value: string }[]) => words.map(word => word.value).join('')

test('a guest opens the new words of a lesson, and finds them in its book', async () => {
  const { data } = await yw('new/words/get', { catalog_id: LESSON })
  expect(data).toMatchObject({ title: '静夜思', book_id: BOOK })
  // The three groups are compared in the order of the answer's keys: characters to write,
  // characters to recognise, and phrases, here 明月 and 故乡 run together.
  expect(Object.values(data.new_words as object).map(values)).toEqual(['思前光低故', '床疑霜举望', '明月故乡'])

  const { word_chapter } = (await yw('book/word/chapters/get', { book_id: BOOK })).data
  const lessons = word_chapter.flatMap((unit: { children: { id: number }[] }) => unit.children)
  expect(lessons).toContainEqual(expect.objectContaining({ id: LESSON, article_id: 500101, phrases: expect.arrayContaining(['明月', '故乡']) }))
  expect((await yw('catalog/get', { catalog_id: LESSON })).data.catalogs_arr[0]).toMatchObject({ type: 'new_words' })
  expect((await yw('catalog/get', { catalog_id: 699999 })).code).toBe(404)
})

test('words come in the order asked for, each once, with the lesson that teaches them all', async () => {
  const { token } = await server.signIn()
  const get = async (params: object) => (await yw('words/get', params, token)).data
  // `toMatchObject` wants arrays of equal length, so this also proves that the second 前 and the
  // unknown 7 are dropped.
  expect(await get({ word_ids: [FRONT, THINK, FRONT, 7] })).toMatchObject({ catalog_id: LESSON, title: '静夜思', words: [{ value: '前' }, { value: '思', py: 'sī' }] })
  // The lesson has 月 only inside the phrase 明月, not among its characters, so it doesn't teach both
  // words and isn't named.
  expect(await get({ word_ids: [MOON, THINK] })).not.toHaveProperty('catalog_id')
  expect(values((await get({ catalog_id: LESSON, word_ids: '' })).words)).toBe('思前光低故床疑霜举望')
  expect(values((await yw('words/multi/get', { word_ids: `${MOON},${THINK}` })).data)).toBe('月思')
})

test('a group can be read by others and wins over the lesson', async () => {
  const [owner, friend] = [await server.signIn('班级学生'), await server.signIn('无班学生')]
  const { id } = (await yw('word/group/store', { ids: [MOON, THINK] }, owner.token)).data
  // The lesson would give its ten characters. 月思, in the order in which the owner stored them,
  // shows that the group was used, and the friend's token that it isn't private.
  expect(values((await yw('words/get', { catalog_id: LESSON, word_group_id: String(id), word_ids: [] }, friend.token)).data.words)).toBe('月思')
  expect(values((await yw('words/details/by/group', { word_group_id: id }, friend.token)).data.list)).toBe('月思')
  expect((await yw('words/get', { word_group_id: 999 }, friend.token)).code).toBe(404)
  // Without the unknown id nothing is left to store, which is refused instead of making an empty
  // group.
  expect((await yw('word/group/store', { ids: [7] }, owner.token)).code).toBe(400)
})

test('stars are lit by studying, by a good reading and by a dictation, for the pupil alone', async () => {
  const [pupil, friend] = [await server.signIn('班级学生'), await server.signIn('无班学生')]
  const stars = async ({ token }: { token: string }) => (await yw('word/learning/query', { book_id: BOOK }, token)).data
  const words = [{ id: THINK, overall: 79, audio: 'cos/yw-static/mp3/syllables/si1.mp3', read_audio: 'private/vxbl/100001/1.mp3' }]

  // The request names the friend, but the star must go to the pupil whose token it carries; the
  // friend's empty stars below prove it.
  await yw('word/learning/store', { userid: friend.userid, catalog_id: LESSON, action: 'study' }, pupil.token)
  const reading = { catalog_id: LESSON, title: '静夜思', duration: 2, words }
  // A score of 79 is stored without lighting a star, while 80 below lights it, which pins the
  // limit from both sides.
  await yw('word/read/record/store', { ...reading, score: 79 }, pupil.token)
  const dictation = await yw('word/write/record/store', { catalog_id: LESSON, type: 1, words }, pupil.token)
  // Arrays are compared in order, so the stars have to come in the order in which they were
  // earned: `read` is last, as its first attempt failed.
  expect(await stars(pupil)).toEqual({ [LESSON]: ['study', 'write'] })
  const { record_id } = (await yw('word/read/record/store', { ...reading, score: 80 }, pupil.token)).data
  expect(await stars(pupil)).toEqual({ [LESSON]: ['study', 'write', 'read'] })
  expect(await stars(friend)).toEqual({})

  const seen = (await yw('word/read/record/detail', { record_id }, friend.token)).data
  // The 80 is the score of the whole reading, the 79 that of the word, sent as `overall`. Stored
  // paths come back as full addresses, and another pupil may open the record.
  expect(seen).toMatchObject({ userid: pupil.userid, score: 80, words: [{ score: 79, audio: expect.stringMatching(/^http.+\/cos\/yw-static/), read_audio: expect.stringMatching(/^http.+\/cos\/private/) }] })
  // The dictation's answer serves as the parameters of this call. The request held only the word's
  // id, so 思 must have been looked up.
  expect((await yw('word/write/record/detail', dictation.data, friend.token)).data).toMatchObject({ title: '静夜思', catalog_id: LESSON, word_group_id: '', words: [{ id: THINK, value: '思' }] })
  for (const nothing of [[], [null]]) expect((await yw('word/write/record/store', { words: nothing }, pupil.token)).code).toBe(400)
})

test('a word stands in the mistake book once for each day, with everything that went wrong, until it is removed', async () => {
  const { token } = await server.signIn('无班学生')
  const book = async (page = 1) => (await yw('word/mistake/query', { page, per_page: 50 }, token)).data
  // Even an empty book has one page, so `last_page` never falls to 0.
  expect(await book()).toMatchObject({ list: [], last_page: 1 })

  await yw('word/mistake/store', { word_ids: `${THINK},${MOON}`, error_type: 1 }, token)
  await yw('word/mistake/store', { word_id: THINK, error_type: 4 }, token)
  // The same mistake again must change nothing: the kinds of 思 go from 1 to 1 and 4, and stay so.
  await yw('word/mistake/store', { word_id: THINK, error_type: 4 }, token)
  const { list: [{ words }] } = await book()
  expect(words).toHaveLength(2)
  const think = words.find((entry: { word: string }) => entry.word === '思')
  expect(think.error_types).toEqual([{ value: 1, name: '跟读' }, { value: 4, name: '消消乐' }])

  // An entry's id joins the day and the word, so this takes 思 out of that day with both its kinds
  // and leaves 月.
  await yw('word/mistake/delete', { ids: [think.id] }, token)
  expect((await book()).list[0].words).toMatchObject([{ word: '月' }])
})

test('a reading brings its worst characters into the mistake book, if the lesson teaches them, and only for its reader', async () => {
  const [{ token }, stranger] = [await server.signIn('两天新生'), await server.signIn('无班学生')]
  // 是 is read worst, but the lesson doesn't teach it. It is left out before the worst five are
  // counted, so it costs no place: 光 20, 疑 30, 望 40, 低 50 and 思 60 remain, and 床 with 70 comes too
  // late.
  const scores = { 床: 70, 光: 20, 疑: 30, 是: 5, 霜: 79, 举: 80, 望: 40, 低: 50, 思: 60 }
  const store = async (read: object) => (await yw('read/record/store', {
    chapter_id: 500101, isend: 1, wordscore: Object.entries(read).map(([Word, SuggestedScore]) => ({ Word, SuggestedScore })),
  }, token)).data.record_id
  const book = async () => (await yw('word/mistake/query', {}, token)).data.list.map(({ words }: { words: { word: string }[] }) => words.map(({ word }) => word).join(''))
  // 是 isn't taught and 床 was read well, so no word is left, and not even an empty day may appear
  // in the book.
  await yw('word/mistake/store', { record_id: await store({ 是: 5, 床: 95 }), error_type: 1 }, token)
  expect(await book()).toEqual([])
  const record_id = await store(scores)
  expect((await yw('word/mistake/store', { record_id, error_type: 1 }, stranger.token)).code).toBe(403)
  await yw('word/mistake/store', { record_id, error_type: 1 }, token)
  expect(await book()).toEqual(['光疑望低思'])

  // Of what the child never reached, nothing is a mistake; what it left out is.
  await yw('word/mistake/store', { record_id: await store({ 床: 0, 前: 90, 明: 0, 举: 0 }), error_type: 1 }, token)
  // 前 is the last character with a score, so 床 before it was left out and 举 after it was never
  // reached. 床 goes in front of the words noted earlier that day.
  expect((await book())[0]).toBe('床光疑望低思')
})

test('the mistake book of a former version keeps its days, the latest first', async () => {
  // Whole days are counted back from noon, far enough from midnight that a clock change of an hour
  // doesn't shift the local date.
  const NOON = new Date().setHours(12, 0, 0, 0)
  const DAY = 24 * 60 * 60 * 1000
  // Each triple holds the word's id, the kind of practice and how many days ago it was. Words of
  // one day stand in the order in which the book showed them.
  const former = ([[THINK, 1, 3], [MOON, 1, 3], [FRONT, 2, 1], [THINK, 2, 1], [THINK, 4, 1]] as const).map(([wordId, kind, days]) => ({ wordId, kind, at: NOON - days * DAY }))
  const upgraded = await startTestServer({
    // Fills the old collection, in which a pupil's whole book was one list, before the first
    // request, so that the server has something to take over.
    prepare: ({ accounts, store }) => void store.collection('mistakes').put(accounts.list().find(({ nickname }) => nickname === '无班学生')!.userid, former),
  })
  const { token } = await upgraded.signIn('无班学生')
  const ask = (path: string, params = {}) => upgraded.call(`/api/product/yw/word/mistake/${path}`, params, token)
  await ask('store', { word_id: MOON, error_type: 1 })
  const book = async () => (await ask('query')).data.list.map(({ words }: { words: { word: string, error_types: object[] }[] }) => words.map(({ word, error_types }) => word + error_types.length))
  // Taking over adds the old entries from the back, and each addition goes to the front of its
  // day. Yesterday 思 is added with 4, then with 2, then 前 before it, which gives 前1 and 思2. The
  // mistake just stored opens a day of its own.
  expect(await book()).toEqual([['月1'], ['前1', '思2'], ['思1', '月1']])
  const [, { words: [front] }] = (await ask('query')).data.list
  await ask('delete', { ids: [front.id] })
  // Only yesterday's 前 is gone; 思 stays on both of its days.
  expect(await book()).toEqual([['月1'], ['思2'], ['思1', '月1']])
  await upgraded.close()
})

test('the filled mistake book has 120 entries on 6 days', async () => {
  const { token } = await server.signIn('班级学生')
  // 120 entries at 50 a page make pages of 50, 50 and 20.
  const pages = await Promise.all([1, 2, 3].map(async page => (await yw('word/mistake/query', { page, per_page: 50 }, token)).data))
  const groups = pages.flatMap(page => page.list)
  expect(pages[0].last_page).toBe(3)
  // With 20 words a day, the third day is split between the first two pages and comes in two
  // groups, so dates are counted and not groups.
  expect(new Set(groups.map(group => group.date)).size).toBe(6)
  expect(groups.flatMap(group => group.words)).toHaveLength(120)
})

test('the strokes of a character come in writing order', async () => {
  const glyph = async (character: string) => await (await fetch(`${server.url}/qz-config/vxbl/words/fontdata/${encodeURIComponent(character)}.json`)).json() as { medians: number[][][] }
  expect((await glyph('思')).medians).toHaveLength(9)
  // The fifth stroke of 盖 is the upright one.
  const [[left, top], , ...rest] = (await glyph('盖')).medians[4]!
  // The first point lies above the last, so y is counted upwards here. The stroke must fall more
  // than five times as far as it moves sideways, which a level stroke in this place would fail.
  expect(top! - rest.at(-1)![1]!).toBeGreaterThan(5 * Math.abs(left! - rest.at(-1)![0]!))
})

test('every letter of the pinyin tables opens its phoneme, and words are spelled step by step', async () => {
  const { alphabet } = await (await fetch(`${server.url}/qz-config/vxbl/alphabet.json`)).json() as { alphabet: { name: string, num: number, list?: object[], vowel?: { num: number }[] }[] }
  expect(alphabet.map(({ name, num }) => name + num)).toEqual(['声母表23', '韵母表24', '整体认读16'])
  // The finals are divided further, and these parts add up to the 24 above.
  expect(alphabet[1].vowel!.map(({ num }) => num)).toEqual([6, 9, 5, 4])

  // Letters stand either in a group's own list or in those of its parts, so both levels are
  // gathered.
  const letters = alphabet.flatMap(group => [group, ...group.vowel ?? []] as { list?: { id: number, zm: string }[] }[]).flatMap(group => group.list ?? [])
  const { data } = await yw('phonemes/ids', { name: '拼音', ids: letters.map(({ id }) => String(id)) })
  expect(data.symbol).toEqual(letters.map(({ zm }) => zm))

  const words = async (symbol: string) => (await yw('phonemes/words', { id: letters.find(({ zm }) => zm === symbol)!.id })).data[0].words
  expect(await words('a')).toHaveLength(23)
  // A letter without example words gives an empty list, not an error.
  expect(await words('er')).toEqual([])
  expect((await words('g')).find(({ symbol }: { symbol: string }) => symbol === 'guā')).toMatchObject({ title1: 'g', title2: 'u', title3: 'ā', words: ['瓜'] })
  // After q the written u is sounded ü, so the middle step shows ü though the syllable is spelled
  // quán. The tone mark stays with the last part.
  expect((await words('q')).find(({ symbol }: { symbol: string }) => symbol === 'quán')).toMatchObject({ title1: 'q', title2: 'ü', title3: 'án' })
})
