/*
 * Checks the report page from its address to its exits: how scores are summed up, where each kind
 * of report leads, which words are stored for practice and when the flower is given. Each page is
 * built by `open` with a faked client and player, while navigation is mocked and storage and
 * dialogs are the real shared ones.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { dialogs } from '@/platform/dialogs'
import { soundAddress } from '@/study/audio/soundAddress'
import { summarizeReport } from './summary'
import { createWordReadReport } from './wordReadReport'

// The rest of the router stays real; only the two calls that would leave the page are replaced, so
// that tests can read what they were given.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))
beforeEach(() => {
  // Call counts and the last toast are shared by all tests here, and would otherwise leak from one
  // into the next.
  vi.clearAllMocks()
  dialogs.toast = null
})

/**
 * Unless told otherwise a word's id is its score, which is why the ids expected further down are
 * 85 and 60.
 */
const read = (refText: string, score: number, id = score) => ({ id, refText, score, py: '', audio: 'a.mp3', read_audio: '' })
const record = { userid: 7, catalog_id: 600101, article_id: 500101, title: '静夜思', score: 89, word_group_id: '', words: [read('思', 85), read('前', 60)] }

/**
 * Follows the page's own order: `load` must set the record id before `show` asks for the record.
 * Fields in `stored` override those of the sample record.
 */
async function open(query: Record<string, string>, { shared = false, below = '', stored = {} } = {}) {
  const client = { detail: vi.fn(async () => ({ ...record, ...stored })), homework: vi.fn(async () => ({ ...record, ...stored })), user: vi.fn(async () => undefined) }
  const page = createWordReadReport({
    shared, client, links: { copyStudentReportLink: vi.fn() }, user: () => ({ userid: 7 }), isPartner: () => false, pageBelow: () => below, play: vi.fn(), stop: vi.fn(),
  })
  page.load(query)
  await page.show()
  return { page, state: page.state, client }
}

test.each([
  ['the earliest of the lowest is the weakest', [70, 65, 65], { total: 3, passed: 0, passedWordsText: '', weakest: { id: 1 } }],
  ['points are cut, and a word without its text is counted only', [80, 99.9, -1], { total: 2, passed: 2, passedWordsText: '达标生字：B（99分）', weakest: undefined }],
])('%s', (_, scores, expected) => {
  // Ids are positions here. A score of 80 gets no text, so it counts as passed but isn't named,
  // while 99.9 at position 1 becomes "B（99分）".
  expect(summarizeReport(scores.map((score, i) => read(score === 80 ? '' : 'ABC'[i]!, score, i)))).toMatchObject(expected)
})

test('sounds get full addresses once', () => {
  const [one, two] = ['a.mp3', '/a.mp3'].map(soundAddress)
  expect(one).toMatch(/\/a\.mp3$/)
  expect(two).toBe(one)
  expect(['https://x/a.mp3', 'wxfile:a', ''].map(soundAddress)).toEqual(['https://x/a.mp3', 'wxfile:a', ''])
})

const HOMEWORK = { report_context: 'homework', scoreid: '4', homework_id: '8111', memberid: '7001', submit_score: '80' }
const BELOW = 'pkgLiteracy/pages/wordRead/index'

// The reloaded case comes from the practice but has nothing below it, so it must open a page where
// it could otherwise go back.
test.each<[string, Record<string, string>, Parameters<typeof open>[1], string, object]>([
  ['of a lesson', { record_id: '3' }, {}, 'wordSelect', { catalog_id: 600101, study_type: 'read' }],
  ['of a group', { record_id: '3' }, { stored: { word_group_id: '9' } }, 'wordRead', { word_group_id: '9' }],
  ['reloaded', { record_id: '3', from: 'wordRead' }, {}, 'wordSelect', { catalog_id: 600101, study_type: 'read' }],
  ['of homework', HOMEWORK, {}, 'wordWinterRead', { homework_id: '8111', memberid: '7001', scoreid: '4', submit_score: 80 }],
])('a report %s leads to its words again', async (_, query, setting, path, params) => {
  const { page } = await open(query, setting)
  page.challenge()
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: expect.stringContaining(`/${path}/`), params })
})

test('above its practice it makes way for it', async () => {
  const { page } = await open({ record_id: '3', from: 'wordRead' }, { below: BELOW })
  page.challenge()
  expect(goBack).toHaveBeenCalledOnce()
})

test('a visitor of a homework practises its words, whatever else was looked at', async () => {
  const { page } = await open({ ...HOMEWORK, share: 'share' })
  // Opening the homework has already stored its ids; overwriting them proves that the practice
  // stores them again.
  storage.setRaw('word_ids', [1])
  page.ordinaryChallenge()
  expect(storage.getRaw('word_ids')).toEqual([85, 60])
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: `/${BELOW}`, params: { article_id: 500101, word_ids: '85,60' } })
})

test('the flower waits for 90 points', async () => {
  // The sample's 89 points are one short, so the modal opens and the flower stays unreceived.
  const below = await open({ record_id: '3', from: 'wordRead' })
  below.page.receive()
  expect(below.state).toMatchObject({ flowerModal: true, received: false })
  const { page, state } = await open({ record_id: '3', from: 'wordRead' }, { stored: { score: 90 } })
  page.receive()
  expect([state.received, page.flower.value, dialogs.toast?.title]).toEqual([true, false, '小红花+1'])
})

// The missing id must be noticed before the client is called, not after a failed answer.
test('without an id nothing is asked for', async () => {
  const { state, client } = await open({})
  expect([state.failure, client.detail.mock.calls]).toEqual(['报告参数缺失', []])
})
