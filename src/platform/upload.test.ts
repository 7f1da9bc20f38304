/*
 * Runs the upload against a mocked `fetch`. PostByFetch stands in for XMLHttpRequest and posts
 * through `fetch` as well, so a complete upload makes two calls: the first reads the local file,
 * the second posts the form. Each test queues its answers in that order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PostByFetch } from './testing'
import { uploadFile } from './upload'

/**
 * Hands out the answers in the order of the calls; an Error in the list makes its call reject.
 */
const answerWith = (...answers: (Response | Error)[]) => vi.spyOn(globalThis, 'fetch').mockImplementation(async () => {
  const answer = answers.shift()!
  if (answer instanceof Error) throw answer
  return answer
})
const file = { url: 'https://store/', filePath: 'blob:1', name: 'file' }

// Set anew each time, because the test of silence puts its own class there.
beforeEach(() => void vi.stubGlobal('XMLHttpRequest', PostByFetch))
afterEach(() => void vi.useRealTimers())

test('posts the fields before the file and tells the status', async () => {
  const fetching = answerWith(new Response('picture'), new Response(null, { status: 403 }))
  const answer = await uploadFile({ ...file, formData: { key: 'a', success_action_status: 200 } })
  expect(answer).toEqual({ statusCode: 403 })
  // Call 0 read the file, so the form is in call 1.
  const form = fetching.mock.calls[1]![1]!.body as FormData
  expect([...form.keys()]).toEqual(['key', 'success_action_status', 'file'])
  expect(form.get('success_action_status')).toBe('200')
  expect(await (form.get('file') as File).text()).toBe('picture')
})

test.each<[string, (Response | Error)[]]>([
  ['the file is gone', [new Response(null, { status: 404 })]],
  ['nobody answers', [new Response('picture'), new TypeError('offline')]],
])('fails with a text when %s', async (_, answers) => {
  answerWith(...answers)
  await expect(uploadFile(file)).rejects.toMatchObject({ errMsg: expect.stringMatching(/^uploadFile:fail (?:network error|file not found)$/) })
})

test('an upload takes the time it needs, and ends when nothing has moved for two minutes, or before it began', async () => {
  vi.useFakeTimers()
  let move = () => {}
  const abort = vi.fn()
  vi.stubGlobal('XMLHttpRequest', class extends PostByFetch {
    override abort = abort
    /**
     * Never answers, so that only silence can end this upload; `move` reports progress by hand.
     */
    override send() { move = () => this.upload.onprogress!.call(null as never, { loaded: 1, total: 9 } as ProgressEvent<XMLHttpRequestEventTarget>) }
  })
  answerWith(new Response('film'))
  const ended = vi.fn()
  uploadFile(file).catch(ended)
  // Thirty steps of 60 s stay below the limit of 120 s, as each `move` starts it afresh.
  for (let minute = 0; minute < 30; minute++) {
    await vi.advanceTimersByTimeAsync(60_000)
    move()
  }
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(120_000)
  expect([abort.mock.calls.length, ended.mock.lastCall]).toEqual([1, [{ errMsg: 'uploadFile:fail timeout' }]])
  // Its abort event is already over, so a listener alone would miss it.
  const stopped = new AbortController()
  stopped.abort()
  await expect(uploadFile({ ...file, signal: stopped.signal })).rejects.toHaveProperty('errMsg')
})
