/*
 * Checks the words and the daily limit of diplomas against a storage, a date and a file of texts
 * that are all made up. `create` fixes the random draw just below 1, so the last fresh text and
 * the highest count come out each time, and sets the landing time to 0 so that awards come at
 * once.
 */
import { expect, test, vi } from 'vitest'
import { type AwardCopyFile, AwardCopywriter, fallbackAwardCopy } from './awardCopywriter'

const texts = (count: number) => ({
  awardNames: Array.from({ length: count }, (_, i) => `字词大王${i}`),
  popupText: Array.from({ length: count }, () => '超过{XX}人，xx'),
  shareText: Array.from({ length: count }, () => '字词超过XX人'),
})

/**
 * The file has no "star3", so three stars are given the texts of "star1".
 */
function create(file: AwardCopyFile | undefined = { game: 'words', gameReport: { star1: texts(25), star2: texts(3) } }) {
  const kept = new Map<string, unknown>()
  const clock = { now: new Date(2025, 2, 7) }
  const fetchFile = vi.fn(async () => file as AwardCopyFile | undefined)
  const storage = { getRaw: <T>(key: string) => (kept.get(key) ?? null) as T | null, setRaw: (key: string, value: unknown) => void kept.set(key, value) }
  return { writer: new AwardCopywriter({ storage, random: () => 0.9999, now: () => clock.now, fetchFile, landing: 0 }), kept, clock, fetchFile }
}

test('a diploma is shown once a day to each pupil for each game, and a classmate\'s takes none away', () => {
  const { writer, kept, clock } = create()
  // Without a user id nothing is marked, and nothing is shown either.
  writer.mark(undefined, 'word_xxl')
  writer.mark(7, 'word_xxl', 8)
  expect([writer.shouldShow(undefined, 'word_xxl'), writer.shouldShow(7, 'word_xxl', 8), writer.shouldShow(7, 'word_xxl')]).toEqual([false, false, true])
  // The player comes as a string here and still counts as the pupil, since ids are compared as
  // strings. Months count from 0 in `Date`, so 2 is March.
  writer.mark(7, 'word_xxl', '7')
  expect(kept.get('report_popup_7_word_xxl')).toBe('2025-3-7')
  expect([writer.shouldShow(7, 'word_xxl'), writer.shouldShow(8, 'word_xxl'), writer.shouldShow(7, 'mole')]).toEqual([false, true, true])
  clock.now = new Date(2025, 2, 8)
  expect(writer.shouldShow(7, 'word_xxl')).toBe(true)
})

test('no text comes back before all have been used', async () => {
  const { writer, kept, fetchFile } = create()
  const names = []
  for (let i = 0; i < 4; i++) names.push((await writer.award(2)).awardName)
  // The draws take places 2, 1 and 0. The fourth finds none fresh, empties the history and takes 2
  // again, which is why only that one is kept.
  expect(new Set(names.slice(0, 3)).size).toBe(3)
  expect(kept.get('game_award_history_words_star2')).toEqual([2])
  for (let i = 0; i < 25; i++) await writer.award(1)
  // There are 25 texts, but only the last 20 places are remembered.
  expect(kept.get('game_award_history_words_star1')).toHaveLength(20)
  expect(fetchFile).toHaveBeenCalledOnce()
})

test.each([
  [3, {}, 1300], [2, {}, 60], [1, {}, 20], [3, { errorRate: 0.5, avgTime: 30 }, 20], [3, { errorRate: 0.5, avgTime: 29 }, 1300],
])('%i stars with %j beat at most %i pupils', async (star, options, most) => {
  const { popupText, shareText, beatCount } = await create().writer.award(star, { ...options, exerciseType: '生字练习' })
  // For three stars the range is 10 to 1300: 10 + floor(0.9999 × 1291) = 1300. Many errors lower
  // it to 20 only together with 30 seconds or more a question.
  expect(beatCount).toBe(most)
  // The small `xx` stays, as it is replaced only within braces.
  expect(popupText).toBe(`超过<span style="color: #ff0000;">${most}</span>人，xx`)
  expect(shareText).toBe(`生字超过${most}人`)
})

test('without texts there is a plain diploma, and the next one asks again', async () => {
  const { writer, fetchFile } = create()
  fetchFile.mockResolvedValueOnce(undefined)
  // Both awards wait for the same request. Its empty result isn't kept, so the next award makes
  // the second one.
  expect(await Promise.all([writer.award(3), writer.award(3)])).toEqual([fallbackAwardCopy, fallbackAwardCopy])
  expect((await writer.award(2)).sealText).toBe('练习精通')
  expect(fetchFile).toHaveBeenCalledTimes(2)
})
