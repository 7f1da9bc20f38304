/*
 * Checks when HanziCanvas begins, ends and repeats a drawing, with the drawing class mocked and
 * the glyphs handed out by hand. `setup` holds each request open until `arrive` answers it, so a
 * test can change or remove the canvas in between. What was drawn is read from the mock's
 * constructor calls.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import type { GlyphLoader } from './glyphs'
import HanziCanvas from './HanziCanvas.vue'
import { CharacterDrawing } from './characterDrawing'

// Replaces the class with one whose methods do nothing but record their calls, so no real canvas
// is needed.
vi.mock('./characterDrawing')

const drawn = () => vi.mocked(CharacterDrawing).mock.calls.map(([, packet]) => packet.character)

function setup() {
  const answers: Record<string, () => void> = {}
  // Keeps one resolver for each character; a new request for the same one replaces it.
  const get = vi.fn((character: string) => new Promise((resolve) => { answers[character] = () => resolve({ strokes: [], medians: [] }) }))
  const canvas = mount(HanziCanvas, { props: { character: '光', active: true, size: 92, loader: { get } as unknown as GlyphLoader } })
  return {
    canvas,
    async arrive(character: string) {
      answers[character]!()
      await flushPromises()
    },
  }
}

// The mock is shared by the whole module, so without this the calls of earlier tests would be
// counted too.
beforeEach(() => vi.mocked(CharacterDrawing).mockClear())

test('only the character that is still wanted is drawn', async () => {
  const { canvas, arrive } = setup()
  await canvas.setProps({ character: '思' })
  // The glyph of the former character comes in after the switch and must be dropped.
  await arrive('光')
  expect(drawn()).toEqual([])
  await arrive('思')
  expect(drawn()).toEqual(['思'])
})

test.each([
  ['hidden', { active: false }],
  ['gone', null],
])('a character that arrives when its canvas is %s isn\'t drawn', async (_, props) => {
  const { canvas, arrive } = setup()
  if (props) await canvas.setProps(props)
  else canvas.unmount()
  await arrive('光')
  expect(drawn()).toEqual([])
})

test('a replay ends what ran and begins anew; another size doesn\'t', async () => {
  const { canvas, arrive } = setup()
  await arrive('光')
  await canvas.setProps({ size: 120 })
  expect(drawn()).toHaveLength(1)
  await canvas.setProps({ replay: 1 })
  expect(vi.mocked(CharacterDrawing).mock.instances[0]!.stop).toHaveBeenCalledOnce()
  // The replay asks the loader again, so it needs an answer of its own before the second drawing.
  await arrive('光')
  expect(drawn()).toHaveLength(2)
})

test.each([
  ['as soon as the network is back', () => dispatchEvent(new Event('online'))],
  ['by itself where nobody tells that the network is back', () => vi.advanceTimersByTimeAsync(5000)],
])('a character that couldn\'t be fetched comes %s, and the reason is told once', async (_, wait) => {
  vi.useFakeTimers()
  const noAnswer = { errMsg: 'request:fail timeout' }
  // Two failures, then a glyph: the request at mounting and the first retry fail, the second retry
  // succeeds.
  const get = vi.fn().mockRejectedValueOnce(noAnswer).mockRejectedValueOnce(noAnswer).mockResolvedValue({ strokes: [], medians: [] })
  const canvas = mount(HanziCanvas, { props: { character: '光', active: true, size: 92, loader: { get } as unknown as GlyphLoader } })
  await flushPromises()
  expect(canvas.emitted('failure')).toEqual([['网络不太好，请稍后再试']])
  // The third round goes one beyond what is needed, to show that retries end after success and
  // nothing is drawn twice.
  for (let tries = 0; tries < 3; tries++) {
    await wait()
    await flushPromises()
  }
  expect([drawn(), canvas.emitted('failure')]).toEqual([['光'], [['网络不太好，请稍后再试']]])
  vi.useRealTimers()
})
