/*
 * Checks how taps find strokes, and how the proxy passes commands and events between game and
 * view. The proxy tests play the view themselves: they send events through the proxy under its
 * current revision and read its packet. They share the refs, the loader and the list of news,
 * which are reset before each test, except for the character.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick, shallowRef } from 'vue'
import type { GlyphData } from '@/literacy/strokes/glyphs'
import type { ChaiziMessage } from './chaiziPacket'
import { type ChaiziViewNews, createChaiziViewProxy } from './chaiziViewProxy'
import { createStrokeFinder, strokeAt } from './strokeAt'

const line = (y: number) => ({ points: [{ x: 0, y }, { x: 100, y }] })

it('takes the stroke under the finger, but rather one that isn\'t selected yet', () => {
  const tracks = [line(0), line(30)]
  // Beyond the end of a line the distance counts from its last point: 22 pixels still hit, 23
  // don't.
  expect([22, 23].map(x => strokeAt({ x: 100 + x, y: 0 }, [line(0)], []))).toEqual([0, -1])
  expect(strokeAt({ x: 50, y: 10 }, tracks, [])).toBe(0)
  // The tap is 10 from the first line and 20 from the second, both within reach, so the selection
  // decides.
  expect(strokeAt({ x: 50, y: 10 }, tracks, [0])).toBe(1)
  expect(strokeAt({ x: 50, y: 10 }, tracks, [0, 1])).toBe(0)
  expect(strokeAt({ x: 50, y: -20 }, tracks, [0])).toBe(0)
})

it('takes a double tap for one, whatever lies beside its stroke, but every quick tap on another one', () => {
  const find = createStrokeFinder()
  let selected: number[] = []
  const tap = (y: number, time: number) => {
    const stroke = find({ x: 50, y }, [line(0), line(30), line(60)], selected, time)
    // Toggles the stroke, so that each tap meets the selection the one before has left.
    if (stroke !== undefined) selected = selected.includes(stroke) ? selected.filter(other => other !== stroke) : [...selected, stroke]
    return stroke
  }
  // The taps at 250 and 500 each follow within 300 of the one before, even an ignored one. At 900
  // the pause is long enough, and stroke 1 wins because 0 is selected by now.
  expect([tap(10, 0), tap(10, 250), tap(10, 500), tap(10, 900)]).toEqual([0, undefined, undefined, 1])
  // Quick taps on other strokes count: 2 is selected, then 0 is taken back, and only its
  // repetition is ignored.
  expect([tap(60, 1000), tap(10, 1100), tap(10, 1250)]).toEqual([2, 0, undefined])
  expect(selected).toEqual([1, 2])
})

const glyph: GlyphData = { strokes: ['M0 0Z'], medians: [[[0, 0]]] }
const paused = shallowRef(false)
const character = shallowRef('大')
const news: ChaiziViewNews[] = []
const load = vi.fn(async () => glyph)
let lastEvent = 0
let view: ReturnType<typeof createChaiziViewProxy>

/**
 * The watcher and the promise of the glyph need a turn each before the packet is up to date.
 */
async function settle() {
  await nextTick()
  await nextTick()
}
/**
 * Ids have to rise, as the proxy drops an event whose id isn't above the last. Another revision
 * can be passed to play a late event.
 */
const receive = (message: ChaiziMessage, revision = view.packet.value.revision) => view.receive({ ...message, revision, id: ++lastEvent })

beforeEach(async () => {
  paused.value = false
  news.length = lastEvent = 0
  load.mockReset().mockResolvedValue(glyph)
  view = createChaiziViewProxy({ paused: paused as never }, { get: load })
  view.connect({ character: () => character.value, key: () => '1', selected: () => [2], hints: () => [], hear: event => void news.push(event) })
  await settle()
})

it('takes the character down with every pause, and puts it up again with its selected strokes', async () => {
  const before = view.packet.value
  expect(before).toMatchObject({ active: true, character: '大', selected: [2] })
  const written = view.animate(0)
  paused.value = true
  await settle()
  // Would hang if the pause didn't settle the strokes that are still being written.
  await written
  expect(view.packet.value).toMatchObject({ active: false, commands: [] })
  // During a pause this resolves at once and leaves no command behind.
  await view.animate(0)
  expect(view.packet.value.commands).toEqual([])
  paused.value = false
  await settle()
  expect(view.packet.value).toMatchObject({ active: true, selected: [2] })
  expect(view.packet.value.revision).toBeGreaterThan(before.revision)

  news.length = 0
  // The event carries the revision from before the pause, so the game must not hear of it.
  receive({ type: 'hit', index: 1 }, before.revision)
  expect(news).toEqual([])
})

it('writes stroke by stroke', async () => {
  const done: number[] = []
  void view.animate(4).then(() => done.push(4))
  void view.animate(1).then(() => done.push(1))
  // This is the id of the first command, which writes stroke 4, not the number of a stroke.
  receive({ type: 'animated', command: 1 })
  await settle()
  expect([done, view.packet.value.commands]).toEqual([[4], [{ id: 2, action: 'write', index: 1 }]])
})

it('tells that a character can\'t be had', async () => {
  load.mockRejectedValue(new Error('x'))
  character.value = '小'
  await settle()
  await settle()
  expect(news.at(-1)).toEqual({ type: 'failure' })
  // The ref outlives the test, and the setup doesn't reset it.
  character.value = '大'
})
