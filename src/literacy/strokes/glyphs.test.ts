/*
 * Checks that GlyphLoader shares requests, limits what it keeps and doesn't keep failures. `host`
 * gives it a fetcher that answers by character and counts its calls, which shows whether a glyph
 * came from memory or was asked for anew.
 */
import { expect, test, vi } from 'vitest'
import { GlyphLoader } from './glyphs'

const glyph = { strokes: ['M 0 0'], medians: [[[0, 0]]] }

function host(answer: (character: string) => { statusCode: number, data: unknown }) {
  // Takes the character back out of the encoded address, so answers can depend on it.
  const get = vi.fn(async (address: string) => answer(decodeURIComponent(/fontdata\/(.+)\.json$/.exec(address)![1]!)))
  return { loader: new GlyphLoader({ get }), get }
}

test('canvases that ask for one character at the same time share one request', async () => {
  const { loader, get } = host(() => ({ statusCode: 200, data: glyph }))
  const [one, other] = await Promise.all([loader.get('光'), loader.get('光')])
  expect(one).toBe(other)
  expect(await loader.get('光')).toBe(one)
  expect(get).toHaveBeenCalledTimes(1)
})

test('the character that was loaded first leaves first, also when it was used a moment ago', async () => {
  const { loader, get } = host(() => ({ statusCode: 200, data: glyph }))
  // One more than the 64 that are kept, so the last one pushes another out.
  const characters = Array.from({ length: 65 }, (_, index) => String.fromCharCode(0x4E00 + index))
  for (const character of characters.slice(0, 64)) await loader.get(character)
  // Answered from memory, which doesn't move the character back in the order of leaving.
  await loader.get(characters[0]!)
  await loader.get(characters[64]!)
  get.mockClear()
  await loader.get(characters[1]!)
  expect(get).not.toHaveBeenCalled()
  await loader.get(characters[0]!)
  expect(get).toHaveBeenCalledTimes(1)
})

test('an answer without strokes is a failure and is asked for again', async () => {
  // The second answer has status 200 but no strokes, so the status alone isn't enough to accept
  // it.
  const answers = [{ statusCode: 404, data: 'Not found' }, { statusCode: 200, data: '<html>' }, { statusCode: 200, data: glyph }]
  const { loader } = host(() => answers.shift()!)
  await expect(loader.get('光')).rejects.toThrow('加载字体失败，请重新进入')
  await expect(loader.get('光')).rejects.toThrow('加载字体失败，请重新进入')
  await expect(loader.get('光')).resolves.toBe(glyph)
})
