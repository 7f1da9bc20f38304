/*
 * Checks how syllables are laid over the text of a challenge, and how the result page plays its
 * sound, picks the score to share and reports a missing result. The page gets a fake user, player
 * and fetch, and each test drives it through `load` and `show` as the app would.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPkResult } from './challengeReport'
import { buildChallengeText } from './challengeText'

/**
 * Writes each row as text with its syllable attached, so that 春 with chūn reads "春chūn".
 */
const shown = (article: Parameters<typeof buildChallengeText>[0]) => buildChallengeText(article).map(row => row.map(({ text, py }) => text + py).join(' '))

test('syllables run through the whole text, also through what isn\'t shown', () => {
  const full_text = ['春眠，', '不觉\n晓a']
  // Section 2 is the second entry, whose line break makes two rows. The hidden first entry still
  // uses up chūn and mián. The repeated 2, the 0 and the x add nothing.
  expect(shown({ full_text, text_py: ['chūn mián', 'bù,jué xiǎo'], read_sections: '2,2,0,x' })).toEqual(['不bù 觉jué', '晓xiǎo a'])
  // Four syllables for five characters leave the last one bare; with three, as below, none is
  // shown.
  expect(shown({ full_text, text_py: 'chūn mián bù jué' })).toEqual(['春chūn 眠mián ，', '不bù 觉jué', '晓 a'])
  expect(shown({ full_text, text_py: 'chūn mián bù' })).toEqual(['春 眠 ，', '不 觉', '晓 a'])
})

const side = (userid: number, score: number) => ({ userid, score, accuracy: 90, fluency: 90, completion: 90, record_id: userid })
const players: { src: string }[] = []
let userid = 7

beforeEach(() => {
  players.length = 0
  userid = 7
})

async function openResult(result: object | null = {}) {
  // A null result is passed on as null; otherwise the given fields replace the defaults.
  const fetchResult = vi.fn(async () => result && { record_type: 'read', status: 0, challenger: side(7, 90), sharer: side(8, 80), ...result })
  const createPlayer = () => {
    const player = { src: '', on() {}, onError() {}, play() {}, stop() {}, destroy() {} }
    players.push(player)
    return player as never
  }
  const page = createPkResult({ user: () => ({ userid }), createPlayer, fetchResult: fetchResult as never })
  page.load({ pkId: '3' })
  await page.show()
  return page
}

test('the end of a challenge is heard once by each pupil', async () => {
  const page = await openResult({ status: 1 })
  page.hide()
  await page.show()
  expect(players.map(({ src }) => src.split('/').pop())).toEqual(['win.mp3'])
  userid = 9
  page.hide()
  // Forgetting drops the result and lets the sound play again.
  page.forget()
  await page.show()
  expect(players).toHaveLength(2)
})

// Pupil 7 is the challenger and 8 the sharer; 9 only looks on and gets the challenger's 90.
test.each([[7, 90], [8, 80], [9, 90]])('pupil %i shares the score %i', async (viewer, score) => {
  userid = viewer
  const page = await openResult()
  expect(page.share().title).toContain(`我得分${score}`)
})

test('a child shares its own score, not that of the parent who read on its device', async () => {
  const page = await openResult({ challenger: side(7, 40), sharer: side(7, 95) })
  expect(page.share().title).toContain('我得分95')
})

test('a result that didn\'t come is asked for again', async () => {
  const page = await openResult(null)
  expect(page.state).toMatchObject({ failure: '获取结果失败', loading: false })
})
