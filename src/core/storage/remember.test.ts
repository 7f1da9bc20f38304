/*
 * Checks which answers the device keeps when requests overtake one another, and when a kept one
 * stands in for a missing network. Most loads hand out their resolvers, so a test settles requests
 * in the order it wants. The request numbers belong to the module, not to a device, so only the
 * order of calls counts.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { storage } from '@/core/services'
import { amendCopy, askUnlessAway, forgetAnswer, remember, rememberForAway } from './remember'
import { StorageService } from './service'

const HOUR = 3_600_000

// Fake timers left behind would also hold up the `setImmediate` that `answer` awaits further down.
afterEach(() => void vi.useRealTimers())

test('an answer that was on its way when it was forgotten is neither kept nor given to whoever asks afterwards', async () => {
  let answer = (_: string) => {}
  const ask = () => remember(storage, 'newest', 60_000, () => new Promise<string>((resolve) => { answer = resolve }))
  const early = ask()
  const answerEarly = answer
  // Forgetting takes a later number than the early request, so that answer isn't kept. It also
  // changes the key under which requests are shared, so `late` starts its own.
  forgetAnswer(storage, 'newest')
  const late = ask()
  answer('after the change')
  answerEarly('before it')
  expect(await Promise.all([early, late, ask()])).toEqual(['before it', 'after the change', 'after the change'])
})

test.each([
  ['an answer that holds for an hour', (load: () => Promise<string>, device: StorageService) => rememberForAway(device, 'chapters', HOUR, load)],
  ['one that is asked for each time', (load: () => Promise<string>, device: StorageService) => askUnlessAway(device, 'poem', load)],
])('without a network the last of %s serves for a month, and only there', async (_, load) => {
  const noNetwork = () => Promise.reject({ errMsg: 'request:fail Failed to fetch' })
  const refused = () => Promise.reject(new ApiError('没有找到', 404))
  const wantsLogin = () => Promise.reject(new ApiError('请求失败', 0, '<html>'))
  vi.useFakeTimers({ now: 0 })
  const device = new StorageService()
  const ask = (answer: () => Promise<string>) => load(answer, device)
  await ask(async () => 'from the evening')
  vi.setSystemTime(11 * HOUR)
  expect(await ask(noNetwork)).toBe('from the evening')
  await expect(ask(refused)).rejects.toThrow('没有找到')
  expect(await ask(async () => 'from the morning')).toBe('from the morning')
  // The answer from 11 h held until 12 h, so this ask goes to the network again.
  vi.setSystemTime(13 * HOUR)
  expect(await ask(noNetwork)).toBe('from the morning')
  expect(await ask(wantsLogin)).toBe('from the morning')
  // The copy was last written at 11 h and holds for 720 h, until 731 h; 32 days are 768 h.
  vi.setSystemTime(32 * 24 * HOUR)
  await expect(ask(noNetwork)).rejects.toMatchObject({ errMsg: expect.stringContaining('fail') })
})

function createPlan() {
  const device = new StorageService()
  const answers: (() => void)[] = []
  const later = <Answer>(answer: Answer) => () => new Promise<Answer>(resolve => answers.push(() => resolve(answer)))
  return {
    list: (answer: string) => void askUnlessAway(device, 'plan', later([answer, answer])),
    first: (answer: string) => void amendCopy(device, 'plan', '1', later(answer), ([, second]: string[], first) => [first, second!]),
    second: (answer: string) => void amendCopy(device, 'plan', '2', later(answer), ([first]: string[], second) => [first!, second]),
    beginAnew: () => forgetAnswer(device, 'plan'),
    hearElsewhere(answer: string) {
      // This write takes no number. The event does, through `onStorageOvertaken`, and so outdates
      // the list still on its way.
      device.setCache('away:plan', [answer, answer], HOUR)
      vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true)
      dispatchEvent(new StorageEvent('storage', { key: 'voxbell:away:plan' }))
    },
    async answer(order: 'first' | 'last') {
      while (answers.length) {
        // Takes the oldest request at index 0 or the newest at -1. The pause after it lets the
        // answer be stored before the next one arrives.
        answers.splice(order === 'first' ? 0 : -1, 1)[0]!()
        await new Promise(setImmediate)
      }
    },
    get copy() {
      return device.getCache<string[]>('away:plan')
    },
  }
}

// In the first case, with the part answered first, [old, old] becomes [new, old]; the list then
// arrives with a lower number and is dropped.
test.each<[string, (plan: ReturnType<typeof createPlan>) => void, string[] | null]>([
  ['its first part is asked for after it', (plan) => { plan.list('old'); plan.first('new') }, ['new', 'old']],
  ['it is asked for after its first part', (plan) => { plan.first('old'); plan.list('new') }, ['new', 'new']],
  ['two parts are asked for', (plan) => { plan.first('new'); plan.second('new') }, ['new', 'new']],
  ['the pupil has gone on in another window', (plan) => { plan.list('old'); plan.hearElsewhere('new') }, ['new', 'new']],
  ['it is begun anew', (plan) => { plan.list('old'); plan.beginAnew() }, null],
])('a list has one copy, which is never older than what the device has heard, whichever answer comes first: %s', async (_, ask, kept) => {
  for (const order of ['first', 'last'] as const) {
    const plan = createPlan()
    // `amendCopy` changes only a list that is already kept, so each round starts with one.
    plan.list('old')
    await plan.answer('first')
    ask(plan)
    await plan.answer(order)
    expect(plan.copy).toEqual(kept)
  }
})
