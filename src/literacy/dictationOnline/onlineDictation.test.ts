/*
 * Plays a pupil who writes three characters on the screen, and checks what is heard, counted,
 * stored and opened. `open` brings the page to its tips, `readyGo` begins, and each character
 * takes a `complete` and a `next`, the last `next` handing the dictation in. Most of the cases
 * then disturb that handing in: a report that fails to open, an error, no network, a hidden page
 * or another account. They check that a finished dictation is stored once for its writer, and that
 * the report opens only for a pupil who is there.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, navigate } from '@/core/router/router'
import { dictationParts, mingYue, seconds, si } from '../dictation/testing'
import { createOnlineDictation } from './onlineDictation'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))

const REPORT = '/pkgLiteracy/pages/dictationOnlineReport/index'
/**
 * The answer of the router; a failed move is told by `status`, not by a rejection.
 */
const moved = (status: 'success' | 'failed') => ({ status, url: REPORT })

beforeEach(() => {
  vi.useFakeTimers()
  // The reset also drops answers queued with `Once` that an earlier test left unused.
  vi.mocked(navigate).mockReset().mockResolvedValue(moved('success'))
  vi.mocked(goBack).mockReset().mockResolvedValue(moved('success'))
})

async function open(query: Record<string, string> = { catalog_id: '600101', word_ids: '24605,5' }, words = [si, mingYue]) {
  const around = dictationParts(words)
  const page = createOnlineDictation(around.parts)
  page.load(query)
  await page.show()
  return { page, state: page.state, ...around, ...around.parts }
}

async function writeAll({ page }: Pick<Awaited<ReturnType<typeof open>>, 'page'>) {
  // Three rounds, for 思, 明 and 月. The last `next` has no character to go to, so it settles only
  // when the handing in has.
  for (let left = 3; left > 0; left--) {
    page.complete()
    await page.next()
  }
}

test('a wrong stroke is forgiven when the character gets written, a skipped one counts', async () => {
  const { page, state, api, heard } = await open({ catalog_id: '600101', word_ids: '24605,5', vacation_plan: 'word-write:9:0' })
  expect([state.stage, state.tips, heard]).toEqual([1, true, ['ready_online.mp3']])
  // Before `readyGo` this must leave no message behind.
  page.correct()
  expect(state.message).toBe('')
  page.readyGo()
  await seconds(65)
  // Two mistakes on 思, with a fresh start between them, are both wiped out by `complete`: its
  // error count stays 0.
  page.mistake()
  page.restart()
  page.mistake()
  page.complete()
  await page.next()
  // 明 is left without `complete`, so its mistake stays and counts for the word and for the whole
  // dictation.
  page.mistake()
  await page.next()
  // The error mark doesn't follow the pupil to 月, the second character of the second word.
  expect([state.index, state.letter, state.error, page.isLast.value]).toEqual([1, 1, false, true])
  page.complete()
  await page.next()

  // The second word is heard twice, once for each of its characters.
  expect(heard).toEqual(['ready_online.mp3', 'si.mp3', 'correct.mp3', 'ming-yue-slow.mp3', 'ming-yue-slow.mp3', 'correct.mp3'])
  // The two mistakes on 思 make a single entry in the mistake book, the single one on 明 makes none.
  expect(api.mistake.mock.calls).toEqual([[24605]])
  expect(api.store.mock.lastCall![0]).toEqual({
    userid: 7, catalog_id: 600101, title: '静夜思', duration: 65, type: 1, error_count: 1, word_group_id: '',
    words: [
      { id: 24605, error_count: 0, value: '思', py: ['sī'], words: [{ error_count: 0, value: '思', py: 'sī' }] },
      { id: 5, error_count: 1, value: '明月', py: ['míng', 'yuè'], words: [{ error_count: 1, value: '明', py: 'míng' }, { error_count: 0, value: '月', py: 'yuè' }] },
    ],
  })
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: REPORT, params: { record_id: '1', from: 'dictationOnline' } })
  // The study task travels with the delivery as its errand and is no part of the record.
  expect([api.store.mock.lastCall![1]!.errand, api.statistic.mock.calls]).toEqual([{ task: 'word-write:9:0' }, [[7]]])
})

test('coming back from the report begins anew, without tips', async () => {
  const dictation = await open()
  dictation.page.readyGo()
  await seconds(3)
  await writeAll(dictation)
  dictation.page.hide()
  await dictation.page.show()
  // The clock starts at 0 here, while the dictation on paper starts at 1.
  expect(dictation.state).toMatchObject({ index: 0, letter: 0, duration: 0, tips: false })
  expect(dictation.heard.at(-1)).toBe('si.mp3')
  await seconds(2)
  expect(dictation.page.clockText.value).toBe('00:02')
  await writeAll(dictation)
  expect(dictation.api.store).toHaveBeenCalledTimes(2)
})

test('a report that doesn\'t open keeps the dictation, also when the app is left', async () => {
  const dictation = await open()
  const { page, state, toast, api } = dictation
  // Fails only the first opening; later ones succeed again.
  vi.mocked(navigate).mockResolvedValueOnce(moved('failed'))
  page.readyGo()
  await writeAll(dictation)
  expect(toast()).toBe('打开报告失败，请重试')
  page.hide()
  await page.show()
  expect([state.index, state.letter]).toEqual([1, 1])
  await page.next()
  // The api spy numbers its records, so a second storing would show here as '2'.
  expect(vi.mocked(navigate).mock.lastCall?.[1].params).toEqual({ record_id: '1', from: 'dictationOnline' })
  expect(api.store).toHaveBeenCalledOnce()
})

test('what fails to be stored can be handed in again', async () => {
  const dictation = await open()
  const { page, api, toast } = dictation
  // First a rejection, then an answer without a record. Both must leave the way open for a third
  // try, which gets the spy's usual answer.
  api.store.mockRejectedValueOnce(new Error('服务器忙')).mockResolvedValueOnce(null)
  page.readyGo()
  await writeAll(dictation)
  expect([toast(), page.delivery.saving]).toEqual(['服务器忙', false])
  await page.next()
  expect(toast()).toBe('生成失败')
  await page.next()
  expect(navigate).toHaveBeenCalledOnce()
})

test('without a network the report waits, and opens once the dictation has arrived', async () => {
  const dictation = await open()
  const { page, api } = dictation
  const retry = vi.fn()
  let arrive = () => {}
  api.store.mockImplementationOnce((_, delivery) => new Promise((resolve) => {
    arrive = () => resolve({ record_id: 31 })
    // Tells the page after half a second that the record is being held, while the promise of
    // `store` stays open.
    setTimeout(() => delivery!.page!.held(retry), 500)
  }))
  page.readyGo()
  // Not awaited, as it can't settle before `arrive` is called.
  void writeAll(dictation)
  await seconds(1)
  expect([page.delivery.held, page.delivery.saving]).toEqual([true, false])
  // Handing in again while the record is held only asks for a retry; a second `store` would make
  // two records of one dictation.
  void page.finish()
  expect([retry.mock.calls.length, page.delivery.saving]).toEqual([1, true])
  arrive()
  await seconds(0)
  expect([api.store.mock.calls.length, vi.mocked(navigate).mock.calls.length]).toEqual([1, 1])
})

test('a dictation waits for its pupil to sign in again, another pupil begins with the first word', async () => {
  const dictation = await open()
  const { page, state, api } = dictation
  expect(page.outlivesSession).toBe('restorable')
  page.readyGo()
  await page.next()
  // Once begun, the dictation must outlive the session, since the written characters would be lost
  // with it.
  expect(page.outlivesSession).toBe(true)
  page.hide()
  // Forgetting empties the words as well, so the next `show` asks for them again: hence two
  // queries.
  page.forget()
  await page.show()
  expect(state).toMatchObject({ index: 0, started: false, tips: true, stage: 1 })
  expect(api.query).toHaveBeenCalledTimes(2)
  page.readyGo()
  await writeAll(dictation)
  expect(page.outlivesSession).toBe('restorable')
})

test('a phone that locks while the dictation is being stored opens the report afterwards', async () => {
  const dictation = await open()
  const { page, api } = dictation
  let answer = (_: { record_id: number }) => {}
  api.store.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  page.readyGo()
  void writeAll(dictation)
  await seconds(0)
  page.hide()
  answer({ record_id: 31 })
  await seconds(0)
  // The record has arrived, but nobody is looking, so the report waits for the next `show`.
  expect(navigate).not.toHaveBeenCalled()
  await page.show()
  expect([api.store.mock.calls.length, api.statistic.mock.calls.length]).toEqual([1, 1])
  expect(vi.mocked(navigate).mock.lastCall?.[1].params).toMatchObject({ record_id: '31' })
})

test.each([['its pupil', 7, 1], ['a sister', 8, 0]])('a dictation that lacks only the last tap is stored for its writer when %s has signed in and the page is hidden', async (_, userid, reports) => {
  const { page, account, api } = await open()
  page.readyGo()
  for (const isLast of [false, false, true]) {
    page.complete()
    // The last character is written but not followed by `next`, so only hiding the page can hand
    // it in.
    if (!isLast) await page.next()
  }
  // Changed before the page hides, so a record that took its user only now would belong to the
  // sister.
  account.user = { userid }
  page.hide()
  if (userid !== 7) page.forget()
  await seconds(1)
  // Record, delivery and count all name 7, whoever is signed in by now.
  expect([api.store.mock.calls, api.statistic.mock.calls]).toEqual([[[expect.objectContaining({ userid: 7 }), expect.objectContaining({ userid: 7 })]], [[7]]])
  expect(navigate).not.toHaveBeenCalled()
  await page.show()
  // The sister gets no report, because `forget` has dropped the delivery.
  expect(navigate).toHaveBeenCalledTimes(reports)
})

test('who is known only after the first word is the writer', async () => {
  const around = dictationParts()
  around.account.user = null
  const page = createOnlineDictation(around.parts)
  await page.show()
  page.readyGo()
  page.hide()
  around.account.user = { userid: 7 }
  // Without a known writer nothing could be handed in, so the second `show` has to pick up the
  // user although the dictation has begun.
  await page.show()
  await writeAll({ page })
  expect(around.parts.api.store.mock.lastCall![0]).toMatchObject({ userid: 7 })
})

test('closing the panel leaves the page at the start, and the example later', async () => {
  const { page, state } = await open()
  vi.mocked(goBack).mockResolvedValueOnce(moved('failed'))
  page.dismissTips()
  await seconds(0)
  // The way back failed, so the tips return instead of leaving the pupil on a page that can't
  // begin.
  expect([vi.mocked(goBack).mock.calls.length, state.tips]).toEqual([1, true])
  page.readyGo()
  expect(state.stage).toBe(1)
  // The stage changes a moment after `readyGo`, not with it.
  await seconds(0.3)
  expect(state.stage).toBe(2)
  // Refused, as no mistake has been made on this character yet.
  page.openExample()
  expect(state.tips).toBe(false)
  page.mistake()
  page.openExample()
  expect(state.tips).toBe(true)
  page.dismissTips()
  // Still one call of `goBack`: closing the example stays on the page.
  expect([vi.mocked(goBack).mock.calls.length, state.tips]).toEqual([1, false])
})

test.each([
  ['nothing to write', async () => ({ title: '', words: [] }), '暂无听写字词'],
  ['a word without characters', async () => ({ title: '', words: [{ ...si, words: undefined }] }), '暂无听写字词'],
  ['no answer', async () => Promise.reject({ errMsg: 'request:fail' }), '网络不太好，请稍后再试'],
])('%s is told and can be tried again', async (_, answer, message) => {
  // Only the first query gets the bad answer; the second `show` loads the usual words and clears
  // the failure.
  const { parts, toast } = dictationParts()
  parts.api.query.mockImplementationOnce(answer as typeof parts.api.query)
  const page = createOnlineDictation(parts)
  await page.show()
  expect([page.state.failure, toast(), page.state.loading]).toEqual([message, message, false])
  await page.show()
  expect(page.state).toMatchObject({ failure: '', tips: true, title: '静夜思' })
})

test('the card of a word group', async () => {
  const { page } = await open({ word_group_id: '12' })
  // Without a `catalog_id` in the query the card carries 0, and the group tells which words are
  // meant.
  expect(page.share()).toMatchObject({ title: '我在用Voxbell听写生字，太好用了！', params: { catalog_id: 0, word_group_id: '12' } })
})
