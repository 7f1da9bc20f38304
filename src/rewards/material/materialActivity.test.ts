/*
 * Checks the one-tap download with a fake user, drawing, album and clipboard. openPage builds a
 * shown page, and saved gathers the files that the fake album receives, so its order and length
 * tell which images a run handled. The cases cover a full run, resuming after a failure at each
 * stage, and leaving the page or changing the user in between.
 */
import { expect, test, vi } from 'vitest'
import { SaveCancelledError } from '@/core/poster/steps'
import { dialogs } from '@/platform/dialogs'
import { createMaterialActivity } from './materialActivity'

async function openPage() {
  let user: { userid: number } | null = { userid: 7 }
  const saved: string[] = []
  const parts = {
    user: () => user,
    drawMarkedImage: vi.fn(async (image: string) => `marked-${image}`),
    api: { detail: async () => ({ intro: '每天读一课', image_urls: ['a', 'b', 'c'] }) },
    media: { save: vi.fn(async (files: string | string[]) => void saved.push(...[files].flat())) },
    write: vi.fn(async (text: string | Promise<string>) => void await text),
  }
  const model = createMaterialActivity(parts)
  await model.show()
  // Cleared so that told reports nothing but what the test itself brings about.
  dialogs.toast = null
  // The user changes between hide and forget, so the page is shown again for the new one with its
  // progress cleared.
  const signIn = (userid: number) => {
    model.hide()
    user = { userid }
    model.forget()
    return model.show()
  }
  return { ...parts, model, saved, signIn }
}
const told = () => dialogs.toast?.title

test('one tap saves every image with a mark of its own, then copies the text', async () => {
  const { model, saved, drawMarkedImage, write } = await openPage()
  // The second call finds downloading set already and returns, otherwise six files would be saved.
  await Promise.all([model.download(), model.download()])
  expect(saved).toEqual(['marked-a', 'marked-b', 'marked-c'])
  expect(drawMarkedImage.mock.calls[0]).toEqual(['a', expect.stringMatching(/^7-\d+$/), expect.anything()])
  expect(await write.mock.calls[0]![0]).toBe('每天读一课')
  expect(told()).toBe('文案复制成功，图片下载成功')
  // A finished run sets the index back to 0, so another tap saves all three again: 3 + 3 = 6.
  await model.download()
  expect(saved).toHaveLength(6)
})

// The last column lists what the second tap saves. A failed drawing comes before anything is
// saved, so all three remain; a failure at the second save leaves b and c; after a failed copy
// only the text is left to do.
test.each([
  ['drawing', '图片下载失败，请稍后再试', ['a', 'b', 'c']],
  ['saving', '保存图片失败，请重试', ['b', 'c']],
  ['asking for the album', undefined, ['b', 'c']],
  ['copying', '文案复制失败，请重试', []],
])('after a failure of %s the next tap goes on where it stopped', async (step, complaint, rest) => {
  const { model, saved, drawMarkedImage, media, write } = await openPage()
  const failure = new Error('no')
  if (step === 'drawing') drawMarkedImage.mockResolvedValueOnce('marked-a').mockRejectedValueOnce(failure)
  if (step === 'copying') write.mockImplementationOnce(async (text) => {
    await text
    // The text is awaited first, so the copy fails after the images have been saved.
    throw failure
  })
  else if (step !== 'drawing') media.save.mockImplementationOnce(async () => {}).mockRejectedValueOnce(step === 'saving' ? failure : new SaveCancelledError())
  await model.download()
  expect(told()).toBe(complaint)
  saved.length = 0
  await model.download()
  expect(saved).toEqual(rest.map(image => `marked-${image}`))
  expect(told()).toBe('文案复制成功，图片下载成功')
})

test('leaving ends the run without a word; who comes back goes on, and another pupil begins anew', async () => {
  const { model, saved, media, signIn } = await openPage()
  // The first save succeeds without adding to saved, which moves the index to 1. The second hides
  // the page and is cancelled.
  media.save.mockImplementationOnce(async () => {}).mockImplementationOnce(async () => {
    model.hide()
    throw new SaveCancelledError()
  })
  await model.download()
  expect([told(), model.state.downloading, saved]).toEqual([undefined, false, []])
  await model.show()
  // The run resumes at b and fails there, so the index is still 1. Only the forget in signIn can
  // then explain why a is saved again.
  media.save.mockImplementationOnce(async () => { throw new Error('full') })
  await model.download()
  await signIn(8)
  await model.download()
  expect(saved).toEqual(['marked-a', 'marked-b', 'marked-c'])
})
