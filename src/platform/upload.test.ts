import { expect, test, vi } from 'vitest'
import { uploadFile } from './upload'

const answerWith = (...answers: (Response | Error)[]) => vi.spyOn(globalThis, 'fetch').mockImplementation(async () => {
  const answer = answers.shift()!
  if (answer instanceof Error) throw answer
  return answer
})

test('posts the fields before the file and tells the status', async () => {
  const fetching = answerWith(new Response('picture'), new Response(null, { status: 403 }))
  const answer = await uploadFile({ url: 'https://store/', filePath: 'blob:1', name: 'file', formData: { key: 'a', success_action_status: 200 } })
  expect(answer).toEqual({ statusCode: 403 })
  const form = fetching.mock.calls[1]![1]!.body as FormData
  expect([...form.keys()]).toEqual(['key', 'success_action_status', 'file'])
  expect(form.get('success_action_status')).toBe('200')
  expect(await (form.get('file') as File).text()).toBe('picture')
})

test.each<[string, (Response | Error)[]]>([
  ['the file is gone', [new Response(null, { status: 404 })]],
  ['nobody answers', [new Response('picture'), new DOMException('', 'TimeoutError') as Error]],
])('fails with a text when %s', async (_, answers) => {
  answerWith(...answers)
  await expect(uploadFile({ url: 'https://store/', filePath: 'blob:1', name: 'file' })).rejects.toMatchObject({ errMsg: expect.stringMatching(/^uploadFile:fail (?:timeout|file not found)$/) })
})
