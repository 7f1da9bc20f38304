/*
 * Checks which buttons a reader is offered before, during and after reading a text. Each row plays
 * one reading from openPractice through start to read and takes a picture of the buttons at all
 * three stages. The order matters, since every stage follows from the one before.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { database } from '@/platform/database'
import { openPractice, poem, story } from '../practice/testing'
import { chooseActions, offersPinyin } from './actions'

vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

beforeEach(async () => {
  vi.useFakeTimers()
  await database.remove('')
})

test.each([
  ['a poem', poem, {}, ['开始朗读 朗读排行 拼音', '读完了 字体大小 拼音', '生成朗读报告 拼音']],
  ['a short story, which is recorded in one go', { ...story, full_text: ['从前', '后来'] }, {}, ['开始朗读 朗读排行', '读完了 字体大小', '生成朗读报告']],
  ['a long text', { ...story, text_py: ['yī'] }, {}, ['开始朗读 朗读排行', '本段读完了 字体大小 拼音', '朗读下一段 重读本段 拼音']],
  ['homework', poem, { homework_id: '5' }, ['开始朗读 朗读排行 拼音', '读完了 字体大小 拼音', '提交班级练习 重新朗读']],
])('%s always has one next step', async (_, article, query, expected) => {
  const { practice, start, read } = await openPractice({ article, query, profile: { manualReport: true } })
  // Joins main button, side button and pinyin switch into one string and drops what is missing, so
  // a row also proves that nothing further is offered.
  const shown = () => {
    const { main, side } = chooseActions(practice, () => {})
    return [main.text, side?.text, offersPinyin(practice) && '拼音'].filter(Boolean).join(' ')
  }
  const seen = [shown()]
  await start()
  seen.push(shown())
  await read()
  expect([...seen, shown()]).toEqual(expected)
})

test.each([[false, undefined], [true, '重读本段']])('before its report a long text offers its last part again where the page wants it: %s', async (repeatsLast, side) => {
  const { practice, start, read } = await openPractice({ article: story })
  await start()
  await read()
  // Jumps straight to the last part, because repeatsLast has no say in the earlier ones: there the
  // side button is offered anyway.
  practice.state.index = practice.sections.length - 1
  expect(chooseActions(practice, () => {}, { repeatsLast })).toMatchObject({ main: { text: '生成朗读报告' }, side: side && { text: side } })
})
