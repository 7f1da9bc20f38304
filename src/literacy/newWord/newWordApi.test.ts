/*
 * Checks that lesson answers are kept per catalog id: after the request fails, 600101 still gives
 * its earlier answer, while 600102, which was never loaded, rejects.
 */
import { expect, test, vi } from 'vitest'
import { api } from '@/core/services'
import { newWordApi } from './newWordApi'

test('without a network the characters of a lesson are those that were learnt last', async () => {
  const answer = { new_words: { level_one: [{ id: 1, value: '思' }] } }
  vi.spyOn(api, 'request').mockResolvedValueOnce({ code: 200, data: answer }).mockRejectedValue({ errMsg: 'request:fail' })
  await newWordApi.lesson(600101)
  expect(await newWordApi.lesson(600101)).toEqual(answer)
  await expect(newWordApi.lesson(600102)).rejects.toBeTruthy()
})
