import { beforeEach, expect, test } from 'vitest'
import { storage } from '../services'
import { choices } from './pupilStore'

const signIn = (userid: number) => Object.entries({ userInfo: { userid }, token: `of ${userid}` }).forEach(([key, value]) => storage.setRaw(key, value))

beforeEach(() => {
  localStorage.clear()
  storage.forget()
})

test('what an earlier version left for everybody goes to the first pupil who comes, and to nobody else', () => {
  storage.setRaw('rule-score', 100)
  storage.setMark('plan-book', 5, 1000)
  const chosen = () => [choices.getRaw('rule-score'), choices.getCache('plan-book')]
  signIn(7)
  expect(chosen()).toEqual([100, 5])
  signIn(8)
  expect(chosen()).toEqual([null, null])
  signIn(7)
  expect(chosen()).toEqual([100, 5])
})
