/*
 * Checks which word ids are sent for the sections of a homework, and the message with which each
 * failure ends. Both tests go through practiceOf, whose client is one function that tells the two
 * requests apart by their path.
 */
import { expect, test, vi } from 'vitest'
import { HomeworkWordPractice } from './homeworkWordPractice'

const word = { id: 24605, value: '思', py: 'sī' }

/**
 * An answer left undefined falls back to the one word, while null goes through as an answer
 * without data. The failures below need both.
 */
function practiceOf(sections: unknown, words: unknown = { words: [word] }) {
  const request = vi.fn(async (path: string) => ({ code: 200, msg: '', data: path.endsWith('sections') ? { sections } : words }))
  return { request, practice: new HomeworkWordPractice({ request } as never) }
}

test.each([
  ['records', [{ id: 24605 }, { id: '5' }]],
  ['bare ids', [24605, '5']],
])('the teacher\'s words come as %s', async (_, sections) => {
  // The answer is JSON text here, so it has to be decoded as well.
  const { practice, request } = practiceOf(sections, JSON.stringify({ words: [word], title: '静夜思' }))
  expect(await practice.query(3, '7001')).toEqual({ words: [word], title: '静夜思' })
  expect(request).toHaveBeenLastCalledWith('/api/product/yw/words/get/by/id', { word_ids: [24605, 5] })
})

test.each([
  ['', [], undefined, '班级练习参数缺失，请从作业重新进入'],
  [3, [{ id: '12a' }], undefined, '字词参数无效，请重新选择'],
  [3, [{ name: '思' }], undefined, '字词参数无效，请重新选择'],
  [3, undefined, undefined, '班级练习暂无字词'],
  [3, [5], null, '班级练习字词加载失败'],
  [3, [5], { words: [] }, '班级练习暂无字词'],
])('homework %j with %j and the answer %j: %s', async (id, sections, words, message) => {
  await expect(practiceOf(sections, words).practice.query(id, '7001')).rejects.toThrow(message)
})
