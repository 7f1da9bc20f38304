// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { glyph } from '../content/glyphs.ts'
import { isHanzi } from '../content/texts.ts'
import { startTestServer, type TestServer } from '../testing.ts'
import { chaiziLevels, chaiziTutorial } from './chaiziLevels.ts'
import { polyphoneLevels } from './polyphoneLevels.ts'

/**
 * One server serves the whole file, so results stored in one test are still there in the next.
 * Tests that write do so under a pupil whose levels no other test counts.
 */
let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

/**
 * Signs in once and keeps the token, so that two pupils can play side by side in one test.
 */
async function as(name: string) {
  const { token } = await server.signIn(name)
  return (path: string, params: object = {}) => server.call(`/api/product/yw/${path}`, params, token)
}

interface LevelRow { id: number, is_done: number, word: { id: number, word: string } }
const levelsIn = (answer: { data: { list: { levels: LevelRow[] }[] } }) => answer.data.list.map(({ levels }) => levels)

test('every word has a syllable for each character, and one reading of the character that it is about', () => {
  for (const { character, readings, words } of polyphoneLevels) {
    for (const { word, pinyin } of words) {
      // Spreading the word gives whole characters, whose positions match those of the syllables.
      const sounds = [...word].flatMap((char, i) => char === character ? [pinyin[i]] : [])
      expect(readings, word).toEqual(expect.arrayContaining(sounds))
      // Size 1 also fails a word that lacks the character: its empty list would pass the check
      // above.
      expect(new Set(sounds).size, word).toBe(1)
      // Anything that isn't a Chinese character, such as a comma, must have an empty syllable in
      // its place.
      expect(pinyin.map(Boolean), word).toEqual([...word].map(isHanzi))
    }
  }
})

test('hidden characters are built from as many strokes as they have, and no strokes build two of them', () => {
  for (const { character, answers } of [chaiziTutorial, ...chaiziLevels]) {
    // A hidden character can have several stroke groups; each becomes an entry of its own, so that
    // groups are also compared within one character.
    const ways = answers.flatMap(({ char, code_groups }) => code_groups.map(codes => ({ char, codes })))
    for (const { char, codes } of ways) {
      expect(codes.length, `${char} in ${character}`).toBe(glyph(char).strokes.length)
      // The bound is inclusive: in a character of 8 strokes, code 8 passes and 9 fails.
      expect(Math.max(...codes)).toBeLessThanOrEqual(glyph(character).strokes.length)
    }
    expect(new Set(ways.map(({ codes }) => String(codes))).size, character).toBe(ways.length)
  }
})

test('a finished level stays finished for its pupil, and quick sorting earns more stars, but not by guessing', async () => {
  const [ask, other] = [await as('无班学生'), await as('班级学生')]
  const [first, second] = levelsIn(await ask('game/polyphonic/level/list'))[0]!
  const { words } = (await ask('polyphonic/word/item', { word_id: first!.word.id })).data
  // Pace is seconds for a word, multiplied by the number of words so that the expected stars don't
  // depend on the level's length.
  const finish = (entity_id: number, pace: number, error_count = 0) =>
    ask('game/report/create', { game_type: 'polyphonic_match', book_id: 0, article_id: 0, entity_id, duration: pace * words.length, list: [{ id: first!.word.id, error_count }] })

  expect((await finish(first!.id, 9)).data).toEqual({ id: expect.any(Number), duration: 9 * words.length, stars: 3 })
  expect((await finish(first!.id, 21)).data.stars).toBe(1)
  // One error costs a star only in a level of fewer than seven words, so the first level must stay
  // that short.
  expect((await finish(first!.id, 9, 1)).data.stars).toBe(2)
  expect((await finish(first!.id, 9, 3)).data.stars).toBe(1)
  // Level ids start above 100,000, so 1 names none.
  expect((await finish(1, 9)).code).toBe(404)
  // The last result earned a single star, yet the level remains finished, and no other has become
  // so.
  expect(levelsIn(await ask('game/polyphonic/level/list')).flat().filter(({ is_done }) => is_done).map(({ id }) => id)).toEqual([first!.id])
  expect(second!.is_done).toBe(0)
  // False means that at least one level of the chapter is open, not that all are.
  expect(levelsIn(await other('game/polyphonic/level/list')).map(levels => levels.every(({ is_done }) => is_done))).toEqual([true, false, false, false])
})

test('the strokes of a character have names, and every character that is found can be heard', async () => {
  const ask = await as('班级学生')
  const answer = await ask('game/chaizi/level/list')
  expect(levelsIn(answer)[0]!.map(({ is_done }) => is_done)).toEqual([1, 1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0])
  const heard = new Set<string>()
  // The tutorial comes beside the list of levels, so its id is added by hand.
  for (const word_id of [answer.data.tutorial.id, ...levelsIn(answer).flat().map(({ word }) => word.id)]) {
    const { word, strokes, answers, pinyin_spell_audio_prefix } = (await ask('chaizi/word/item', { word_id })).data
    expect(strokes, word).toHaveLength(glyph(word).strokes.length)
    // A set, because characters that sound alike share one recording, which is then fetched once.
    for (const { pinyin } of answers) heard.add(`${pinyin_spell_audio_prefix}${pinyin}.mp3`)
  }
  const statuses = await Promise.all([...heard].map(async address => (await fetch(address)).status))
  expect(statuses.filter(status => status !== 200)).toEqual([])
})
