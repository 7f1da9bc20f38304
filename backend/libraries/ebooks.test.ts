// @vitest-environment node
import { existsSync } from 'node:fs'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { MPEGDecoder } from 'mpg123-decoder'
import { regionScheme, unscrambleRegionCoordinate } from '../../src/libraries/reader/regionScheme.ts'
import { books, stages } from '../content/books.ts'
import { illustrations } from '../content/illustrations/index.ts'
import { sceneOf } from '../content/poemPictures.ts'
import { poemsOfBook } from '../content/poems.ts'
import { textNamed } from '../content/texts.ts'
import { startTestServer, type TestServer } from '../testing.ts'
import { printedBook } from './textbook/book.ts'
import { scramble } from './textbook/scramble.ts'
import { HEIGHT, WIDTH } from './textbook/sheet.ts'
import { wordSheet } from './textbook/wordSheets.ts'

/**
 * One server and one signed-in pupil serve all tests here.
 */
let server: TestServer
let token: string

beforeAll(async () => {
  server = await startTestServer()
  token = (await server.signIn()).token
})
afterAll(() => server.close())

/**
 * The answer's `data` holds the `rid` and `token` of one book, and goes to `page` as it is.
 */
const access = async (book_id: number) => (await server.call('/api/product/ebook/query', { book_id }, token)).data

/**
 * This `token` is the book's and hides the pupil's outside. The `code` that the tests check is the
 * one in the JSON, not the HTTP status.
 */
async function page({ rid, token }: { rid: string, token: string }, pageNo: number) {
  const answer = await fetch(`${server.url}/api/reader/getPageInfo?resId=${rid}&pageNo=${pageNo}&userId=yw100001`, { headers: { token } })
  return await answer.json() as { code: number, msg: string, data: { pageImgUrl: string, pc: { zurl: string, zc: string }[] } }
}

test('what is scrambled comes back, whatever the sign of its key', () => {
  expect(regionScheme.factor).toBeLessThan(regionScheme.divisor)
  // Zero, positive and negative keys, each with the coordinates 0, 7, 14 and so on up to 1694.
  for (const key of [0, 1, 7919, 60_001, -1, -15_838]) {
    for (let coordinate = 0; coordinate < 1700; coordinate += 7) expect(unscrambleRegionCoordinate(scramble(coordinate, key), key)).toBe(coordinate)
  }
})

test('every primary and junior textbook is printed, with nothing to tap beyond the edges', () => {
  for (const { book_id } of stages.slice(0, 2).flatMap(stage => stage.books)) {
    const { sheets, chapters } = printedBook(book_id)!
    expect(chapters.length).toBeGreaterThan(1)
    // Touching an edge is allowed. Regions without width or height, or with swapped corners, are
    // caught as well.
    const outside = sheets.flatMap(sheet => sheet.regions).filter(({ x1, x2, y1, y2 }) => x1 < 0 || y1 < 0 || x2 > WIDTH || y2 > HEIGHT || x1 >= x2 || y1 >= y2)
    expect(outside, String(book_id)).toEqual([])
  }
})

test('the contents of a textbook name the page of every lesson', () => {
  for (const { book_id } of stages.slice(0, 2).flatMap(stage => stage.books)) {
    const { sheets, chapters: [front, ...chapters] } = printedBook(book_id)!
    // The first chapter is the front matter, and its `pne` is its last page. With a `pne` of 4,
    // the sheets at index 1 to 3 are searched, which leaves out the very first.
    const listed = sheets.slice(1, Number(front!.pne)).map(({ drawing }) => drawing).join('')
    // A chapter without children is a lesson itself.
    const lessons = chapters.flatMap(chapter => chapter.children ?? [chapter])
    // The page number must be the whole of the text right after the name: the closing `<` keeps
    // page 12 from matching 123. What is left over are the lessons that the contents lack, so a
    // failure shows them.
    expect(lessons.filter(({ catalogName, pns }) => !new RegExp(`>${catalogName}</text>\\s*<text[^>]*>${pns}<`).test(listed))).toEqual([])
  }
})

test('textbooks have all that their pupils recite, and every word on a page can be heard', () => {
  for (const { book_id } of stages[0]!.books) {
    const spoken = new Set(printedBook(book_id)!.sheets.flatMap(({ clips }) => clips).map(({ zc }) => zc))
    const recited = poemsOfBook(book_id).map(({ title }) => title[0])
    expect(recited.length, String(book_id)).toBeGreaterThan(4)
    expect(recited.filter(title => !spoken.has(title)), String(book_id)).toEqual([])
  }
  expect(printedBook(160576)!.chapters.at(-1)!.children!.length).toBeGreaterThan(50)
  const clips = stages.slice(0, 2).flatMap(stage => stage.books).flatMap(({ book_id }) => printedBook(book_id)!.sheets).flatMap(sheet => sheet.clips)
  // Pictures make no sound, and clips under `/ebook/` are not looked up as files. The others need
  // a file in the content folder. `zurl` is checked first because an empty one would give the path
  // of the folder itself.
  const isSilent = ({ zurl, zc }: { zurl: string, zc: string }) =>
    zc !== '插图' && !zurl.includes('/ebook/') && !(zurl && existsSync(new URL(`../content/files${zurl}`, import.meta.url)))
  expect(clips.filter(isSilent)).toEqual([])
})

test('the page behind a poem has no character that the poem reads otherwise', () => {
  // 少 is learned here as shǎo but missing from the expected characters, because the poem reads it
  // otherwise. The text's own `words` are taken away, so that they play no part in the result.
  const learned = Object.entries({ 回: 'huí', 少: 'shǎo', 老: 'lǎo', 来: 'lái', 儿: 'ér' }).map(([value, py], id) => ({ id, value, syllables: [py] }))
  const sheet = wordSheet({ ...textNamed('hui-xiang-ou-shu'), words: undefined }, new Map(learned.map(word => [word.value, word])))!
  expect(sheet.clips.slice(1).map(({ zc }) => zc).sort()).toEqual([...'回老来儿'].sort())
})

test('every picture that was drawn for a text stands on one of its pages', () => {
  const primary = books.filter(({ stage_id }) => stage_id === 1)
  const printed = primary.flatMap(({ book_id }) => printedBook(book_id)!.sheets).map(({ drawing }) => drawing).join('')
  // Looks for each drawing as an exact piece of the printed sheets, so a book must take it over
  // unaltered. What is missing is listed as name/paragraph.
  const missing = [...illustrations].flatMap(([{ name }, drawings]) => [...drawings].filter(([, drawing]) => !printed.includes(drawing)).map(([paragraph]) => `${name}/${paragraph}`))
  expect(missing).toEqual([])
})

test('a picture stands right below the words that it belongs to', () => {
  const pages = books.filter(({ stage_id }) => stage_id < 3).flatMap(({ book_id }) => printedBook(book_id)!.sheets)
  // Clips and regions share their index, so the clip 插图 leads to the region of the picture. On a
  // page without one the index is -1, the region is undefined, and the empty list drops out of
  // `flatMap`. If the lowest words end at 600 and the picture begins at 620, the distance is 20.
  const distances = pages.flatMap(({ clips, regions }) => {
    const picture = regions[clips.findIndex(({ zc }) => zc === '插图')]
    return picture ? picture.y1 - Math.max(...regions.filter(region => region !== picture).map(({ y2 }) => y2)) : []
  })
  // Without enough pictures, the check of the distances would say little.
  expect(distances.length).toBeGreaterThan(100)
  // If the smallest and the largest distance are within the limits, so are all between.
  expect([Math.min(...distances), Math.max(...distances)].map(distance => distance >= 0 && distance < 100)).toEqual([true, true])
})

test('a text has a picture of its theme only if it speaks of what the picture shows', () => {
  const scenes = {
    'wan-chun': 'spring', 'wang-yue': 'mountains', 'bu-suan-zi-yong-mei': 'winter', 'shui-diao-ge-tou': 'home', 'shi-zhi-sai-shang': 'frontier', 'chun-wang': 'country',
    'chou-le-tian-yang-zhou-chu-feng-xi-shang-jian-zeng': 'farewell', 'chi-bi': undefined, 'ding-feng-bo': undefined, 'ye-yu-ji-bei': undefined,
  }
  // `undefined` stands for a text that must get no picture, so any scene found for it fails the
  // test.
  expect(Object.fromEntries(Object.keys(scenes).map(name => [name, sceneOf(textNamed(name))]))).toEqual(scenes)
})

test('a page has a picture, and each of its lines a sound of its own', async () => {
  // The page after the front matter.
  const firstLesson = Number(printedBook(132948)!.chapters[0]!.pne) + 1
  const { code, data } = await page(await access(132948), firstLesson)
  expect(code).toBe(0)
  const picture = await fetch(data.pageImgUrl)
  expect([picture.status, picture.headers.get('content-type')]).toEqual([200, 'image/png'])

  const decoder = new MPEGDecoder()
  await decoder.ready
  // One decoder serves all clips, so it is reset after each: nothing of one sound may reach into
  // the next.
  for (const { zurl, zc } of data.pc.filter(clip => clip.zurl)) {
    const { channelData: [sound], sampleRate } = decoder.decode(new Uint8Array(await (await fetch(zurl)).arrayBuffer()))
    await decoder.reset()
    // Samples divided by samples per second give seconds: 48,000 at a rate of 24,000 are 2.
    expect(sound!.length / sampleRate, zc).toBeGreaterThan(1.5)
    expect(sound!.length / sampleRate, zc).toBeLessThan(7)
    // The highest peak of a stretch, whichever its sign. Full volume is 1.
    const loudest = (from: number, to: number) => Math.max(...sound!.slice(from, to).map(Math.abs))
    expect(loudest(0, sound!.length), zc).toBeGreaterThan(0.2)
    // Neither the last syllable of the line before nor the first of the next one.
    expect(loudest(0, sampleRate * 0.04), zc).toBeLessThan(0.06)
    // The last 0.04 seconds, which are 960 samples at a rate of 24,000, must be nearly silent.
    expect(loudest(sound!.length - sampleRate * 0.04, sound!.length), zc).toBeLessThan(0.06)
  }
  decoder.free()
})

test('the publisher asks for the token of the book, and senior pupils have no such book', async () => {
  const one = await access(132948)
  const other = await access(119480)
  // The pupil has access to both books, so it is only the mismatch of `rid` and `token` that is
  // refused.
  expect(await page({ ...one, token: other.token }, 3)).toMatchObject({ code: 401, data: null })
  // Here the token fits, but the book has no such page.
  expect(await page(one, 999)).toMatchObject({ code: 404, data: null })
  expect((await server.call('/api/product/ebook/query', { book_id: 3000389 }, token)).code).toBe(404)
  // From here the reader's address answers with this error, and its code and message must arrive
  // unchanged.
  await server.answer('/api/reader/getPageInfo', 500, '系统维护')
  expect(await page(one, 3)).toEqual({ code: 500, msg: '系统维护', data: null })
})
