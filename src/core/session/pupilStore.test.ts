/*
 * Checks that values stored under a key without a pupil's id end up with a single pupil: the one
 * who signs in first, or the one whose own key exists already.
 */
import { beforeEach, expect, test } from 'vitest'
import { storage } from '../services'
import { choices } from './pupilStore'

/**
 * Swaps the pupil by writing record and token directly, with no sign-out in between.
 */
const signIn = (userid: number) => Object.entries({ userInfo: { userid }, token: `of ${userid}` }).forEach(([key, value]) => storage.setRaw(key, value))

beforeEach(() => {
  localStorage.clear()
  storage.forget()
})

test.each([
  ['goes to the first pupil who comes', {}],
  ['stays with the pupil who has taken it over', { 'rule-score:7': 100 }],
])('what an earlier version left for everybody %s, and goes to nobody else', (_, taken) => {
  for (const [key, value] of Object.entries({ 'rule-score': 100, ...taken })) storage.setRaw(key, value)
  storage.setMark('plan-book', 5, 1000)
  const chosen = () => [choices.getRaw('rule-score'), choices.getCache('plan-book')]
  signIn(7)
  expect(chosen()).toEqual([100, 5])
  signIn(8)
  expect(chosen()).toEqual([null, null])
  // Coming back must find the same values: what pupil 8 was refused is still there for pupil 7.
  signIn(7)
  expect(chosen()).toEqual([100, 5])
})
