/*
 * Mounts the sound composables in small components whose play bars write each command into a list,
 * then compares that list with the expected order. A reactive page object stands for the model: a
 * test changes its address or visibility and awaits `nextTick`, because the watchers run after the
 * render. Fake timers drive the delays around the tip.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, nextTick, reactive } from 'vue'
import { createReportState } from './model/state'
import { useReportSounds, useSharedRecording } from './sounds'

/** A play bar that only notes what it is told. */
const createBar = (heard: string[], name: string) => defineComponent((_, { expose }) => {
  const note = (text: string) => void heard.push(`${name} ${text}`)
  // `isPlaying` answers false throughout, so the tip is not skipped and the recording may be
  // started after it.
  expose({ getAudioUrl: note, togglePlay: () => note('plays'), audioPause: () => note('pauses'), isPlaying: () => false })
  return () => null
})

function openReport() {
  // The clock is replaced before mounting, so that timers started by the watchers can be advanced
  // by hand.
  vi.useFakeTimers()
  const heard: string[] = []
  const page = reactive({ visible: true, state: createReportState('read') })
  let sounds!: ReturnType<typeof useReportSounds>
  const [Player, Tips] = [createBar(heard, 'recording'), createBar(heard, 'tip')]
  mount(defineComponent(() => {
    sounds = useReportSounds(page)
    return () => [h(Player, { ref: 'player' }), h(Tips, { ref: 'tips' })]
  }))
  // `splice(0)` empties the list while returning it, so each call of `heard` shows what has
  // happened since the previous one.
  return { page, state: page.state, sounds, heard: () => heard.splice(0) }
}

test('the recording waits while the tip is spoken', async () => {
  const { state, sounds, heard } = openReport()
  Object.assign(state, { audioUrl: 'a.mp3', tipUrl: 'tip.mp3' })
  await nextTick()
  expect(heard()).toEqual(['recording a.mp3', 'tip tip.mp3'])
  expect(sounds.isTipDue.value).toBe(true)
  vi.advanceTimersByTime(500)
  expect(heard()).toEqual(['tip plays'])
  // A length above 0 stops the timer that waits 3000 ms for a tip that doesn't load; hence 4000 ms
  // pass in silence.
  sounds.tipMoved({ duration: 4 })
  vi.advanceTimersByTime(4000)
  expect(heard()).toEqual([])
  sounds.tipMoved({ duration: 0 })
  expect(heard()).toEqual(['recording plays'])
})

test('whoever comes back finds the recording where it was; another pupil\'s begins anew', async () => {
  const { page, state, heard } = openReport()
  state.audioUrl = 'a.mp3'
  for (const visible of [true, false, true]) {
    page.visible = visible
    await nextTick()
  }
  expect(heard()).toEqual(['recording a.mp3'])
  // The empty address makes the composable forget what it loaded, so the same `a.mp3` is loaded a
  // second time.
  for (const audioUrl of ['', 'a.mp3']) {
    state.audioUrl = audioUrl
    await nextTick()
  }
  expect(heard()).toEqual(['recording a.mp3'])
})

test('a shared recording begins anew for whoever comes back', async () => {
  const heard: string[] = []
  const page = reactive({ visible: true, state: { audioUrl: 'a.mp3' } })
  const Player = createBar(heard, 'recording')
  mount(defineComponent(() => {
    useSharedRecording(page)
    return () => h(Player, { ref: 'player' })
  }))
  for (const visible of [true, false, true]) {
    page.visible = visible
    await nextTick()
  }
  expect(heard).toEqual(['recording a.mp3', 'recording a.mp3'])
})
