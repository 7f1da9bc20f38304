import { expect, test } from 'vitest'
import { storage } from '@/core/services'
import { forgetAnswer, remember } from './remember'

test('an answer that was on its way when it was forgotten is neither kept nor given to whoever asks afterwards', async () => {
  let answer = (_: string) => {}
  const ask = () => remember(storage, 'newest', 60_000, () => new Promise<string>((resolve) => { answer = resolve }))
  const early = ask()
  const answerEarly = answer
  forgetAnswer(storage, 'newest')
  const late = ask()
  answer('after the change')
  answerEarly('before it')
  expect(await Promise.all([early, late, ask()])).toEqual(['before it', 'after the change', 'after the change'])
})
