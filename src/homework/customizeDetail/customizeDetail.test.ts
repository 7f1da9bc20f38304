/*
 * Tests the page of a free task with a silent player and mocked file functions in place of the
 * platform's. open loads the task, shows the page and hands out its two sounds and its document.
 * The tests then tap on these and look at the state, the player and the calls that reached the
 * mocks.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { createSilentPlayer, type SilentPlayer } from '@/study/audio/testing'
import { readContent } from './content'
import { createCustomizeDetailModel, type CustomizeDetailParts } from './customizeDetail'

/**
 * Both full_text and desc are filled to show that the first line of full_text wins. The document
 * has no name, so it must be taken from its address, decoded and without the query.
 */
const task = {
  title: '我的周末', full_text: ['写一写', '画一画'], desc: '没有用', submit_format: 3,
  sections: [
    { type: 'audio', files: [{ name: '一', url: '1.mp3' }, { name: '二', url: '2.mp3' }] },
    { type: 'pdf', files: [{ name: '', url: 'https://a/%E5%8D%A1.pdf?x=1' }] },
  ],
}
/**
 * Set when the model asks the runtime for its player.
 */
let player: SilentPlayer
const files = { download: vi.fn(), open: vi.fn(async () => {}), share: vi.fn(async () => {}), release: vi.fn() }

async function open() {
  const page = createCustomizeDetailModel({
    get: async () => task,
    runtime: { ...files, audio: () => (player = createSilentPlayer()), images: vi.fn(), video: vi.fn() } as unknown as CustomizeDetailParts['runtime'],
  })
  page.load({ homework_id: '1' })
  await page.show()
  const [one, two, card] = page.state.content!.media
  return { page, one: one!, two: two!, card: card! }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
  // The toast is shared by the whole module and would otherwise last into the next test.
  dialogs.toast = null
})

// Known formats become numbers even when they come as text; what isn't in the table falls back to
// 0, which allows all forms.
test.each([['3', 3], ['7', 0], ['x', 0], [undefined, 0]])('the format %o is read as %i', (submit_format, format) => {
  expect(readContent({ submit_format } as never).format).toBe(format)
})

test('a task reads as its teacher wrote it', async () => {
  const { page, card } = await open()
  expect([page.state.content!.desc, card.name, card.tip]).toEqual(['写一写', '卡.pdf', '点击预览文件'])
})

test('one sound at a time: the next begins at its start, in its own speed', async () => {
  const { page, one, two } = await open()
  // One tap on the speed takes this sound from 1 to 1.25. The other one keeps 1, as seen below.
  page.speed(one)
  page.play(one)
  // Five of ten seconds, hence 50 percent.
  player.hear([5], 10)
  expect([page.sounds.state.time, page.sounds.state.percent, player.playbackRate]).toEqual(['00:05', 50, 1.25])
  page.play(two)
  expect([page.sounds.state.time, page.sounds.state.active, player.playbackRate, player.src]).toEqual(['00:00', '2.mp3', 1, '2.mp3'])
  page.hide()
  expect(player.paused).toBe(true)
})

test('a document is fetched once, whether it is opened or forwarded', async () => {
  let arrive = (_: string) => {}
  files.download.mockReturnValue({ promise: new Promise((resolve) => { arrive = resolve }), abort: vi.fn() })
  const { page, card } = await open()
  // Two taps to forward and one to open, all before the download has arrived.
  const taps = [page.media(card, true), page.media(card, true), page.media(card)]
  // The repeated forwarding isn't counted, but opening the same document is a task of its own.
  expect(page.state.busy).toBe(2)
  arrive('blob:1')
  await Promise.all(taps)
  await page.media(card)
  // One download serves both uses. The document was forwarded once, and opened twice: by the third
  // tap and by the one after the arrival.
  expect([files.download.mock.calls.length, files.share.mock.calls.length, files.open.mock.calls.length, page.state.busy]).toEqual([1, 1, 2, 0])
  page.dispose()
  // The fetched file is kept for further taps until the page is disposed of.
  expect(files.release).toHaveBeenCalledWith('blob:1')
})

test('a download that fails says so', async () => {
  files.download.mockReturnValue({ promise: Promise.reject(new Error('404')), abort: vi.fn() })
  const { page, card } = await open()
  // The tap itself doesn't reject; the failure shows in the toast, and busy returns to 0.
  await page.media(card)
  expect([dialogs.toast?.title, page.state.busy]).toEqual(['下载失败', 0])
})
