/*
 * Tests the report model against a stubbed API, sound and router. `open` builds a page, loads the
 * query and shows it, and the tests then look at its state, the calls made and the navigation
 * recorded. They cover which ids are accepted, when the record is fetched, where the buttons lead
 * and what is shared.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import { createDictationReport } from './dictationReport'

// The rest of the router stays real; only these two are replaced, so their calls can be counted
// without leaving the page.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))
beforeEach(() => vi.clearAllMocks())

const word = { id: 24605, value: '思', py: ['sī'], error_count: 0, words: [] }
const record = { title: '静夜思', duration: 11, catalog_id: 600101, words: [word], word_group_id: '' }

interface Setting { kind?: 'Online' | 'Offline', shared?: boolean, query?: Record<string, string>, stored?: object, below?: string }

/**
 * `load` has to come before `show`, which fetches by the id stored there. The cast on `stored`
 * lets a test send an answer without words.
 */
async function open({ kind = 'Online', shared = false, query = { record_id: '31' }, stored = record, below }: Setting = {}) {
  const api = { detail: vi.fn(async () => stored as typeof record) }
  const sound = { play: vi.fn(), stop: vi.fn() }
  const page = createDictationReport({ kind, shared, api, user: () => ({ userid: 7 }), ...sound, event: vi.fn(), pageBelow: () => below })
  page.load(query)
  await page.show()
  return { page, state: page.state, api, ...sound }
}

/**
 * Reduces each navigation to its type, page name and parameters:
 * "/pkgLiteracy/pages/wordList/index" gives "wordList".
 */
const opened = () => vi.mocked(navigate).mock.calls.map(([type, { url, params }]) => [type, url.split('/').at(-2), params])

// Offline ids must be whole numbers without leading zeros, so "012" fails. Online ids may be any
// text except an empty one or "undefined", as "a7f" in the next test shows.
test.each([
  ['Offline', 'abc', '记录已失效'],
  ['Offline', '012', '记录已失效'],
  ['Offline', 'NaN', '记录已失效'],
  ['Offline', '', '记录已失效'],
  ['Online', '', '报告参数缺失'],
  ['Online', 'undefined', '报告参数缺失'],
] as const)('an %s report can\'t have the id "%s"', async (kind, record_id, message) => {
  const { api, page } = await open({ kind, query: { record_id } })
  expect([dialogs.toast?.title, page.state.failure, page.canRepeat.value]).toEqual([message, message, false])
  expect(api.detail).not.toHaveBeenCalled()
})

test('it loads and sounds once; other people\'s stay silent', async () => {
  const { page, api, play } = await open({ query: { record_id: 'a7f' } })
  // Hiding keeps the record, so the second `show` has nothing to fetch and no reason to sound.
  page.hide()
  await page.show()
  expect([api.detail.mock.calls, play.mock.calls.length]).toEqual([[['a7f']], 1])
  expect((await open({ shared: true })).play).not.toHaveBeenCalled()
})

test('a record that didn\'t come can be asked for again', async () => {
  // An answer without a `words` array counts as a failure. Nothing is known to repeat then, and
  // `again` must not navigate.
  const { page, state } = await open({ stored: {} })
  expect([state.failure, page.canRepeat.value]).toEqual(['请求失败', false])
  page.again()
  expect(navigate).not.toHaveBeenCalled()
})

test('"again" goes back to the dictation it came from, else to its words', async () => {
  const from = 'dictationOnline'
  const fromDictation = await open({ query: { record_id: '31', from }, below: 'pkgLiteracy/pages/dictationOnline/index' })
  fromDictation.page.again()
  expect([vi.mocked(goBack).mock.calls.length, opened()]).toEqual([1, []])

  // The address still names the dictation, but no page lies below, so going back can't reach it
  // and the word list opens instead.
  const reloaded = await open({ query: { record_id: '31', from } })
  reloaded.page.again()
  // Only online reports use the group. The offline one falls back to its catalogue id, here 0.
  const group = { ...record, catalog_id: 0, word_group_id: '12' }
  ;(await open({ stored: group })).page.again()
  ;(await open({ kind: 'Offline', stored: group })).page.again()
  ;(await open({ shared: true, stored: group })).page.challenge()
  expect(opened()).toEqual([
    ['redirectTo', 'wordList', { catalog_id: 600101 }],
    ['redirectTo', 'dictationOnline', { word_group_id: '12' }],
    ['redirectTo', 'wordList', { catalog_id: 0 }],
    ['navigateTo', 'dictationOnline', { word_group_id: '12' }],
  ])
})

test('a word opens its card', async () => {
  const { page, stop } = await open()
  page.learn(word)
  // A copy with equal fields isn't the record's own object, so this call opens nothing and one
  // navigation remains.
  page.learn({ ...word })
  expect(opened()).toEqual([['navigateTo', 'newWord', { catalog_id: 600101, word_id: 24605, word_value: '思', word_group_id: '' }]])
  expect(stop).toHaveBeenCalledOnce()
})

test('what its card says', async () => {
  expect((await open({ kind: 'Offline' })).page.share()).toEqual({
    title: '我完成了《静夜思》1个字词听写，大家快来一起练习吧～', path: '/pkgLiteracy/pages/dictationOfflineShare/index', params: { record_id: '31' },
  })
  // An online group's report leaves the title out and gives only the number of words.
  expect((await open({ stored: { ...record, word_group_id: '12' } })).page.share().title).toBe('我完成了1个字词的听写，大家快来一起练习吧~')
})
