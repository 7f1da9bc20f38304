import { beforeEach, expect, test, vi } from 'vitest'
import { type ShareRuntime, ShareService } from './service'

type Answer = Parameters<ShareRuntime['open']>[1]

const target = { id: 'gh_abc1', webUrl: 'https://voxbell.example/', cover: '/icon.png' }
const share = { title: '一起读', path: '/pages/index/index?puid=u', imageUrl: '/cover.png' }
const yes = () => true
const never = () => new Promise<never>(() => {})

let runtime: { [Name in keyof ShareRuntime]: ReturnType<typeof vi.fn<ShareRuntime[Name]>> }
let service: ShareService
let answers: Answer[]

beforeEach(() => {
  vi.useFakeTimers()
  answers = []
  runtime = {
    check: vi.fn(async () => {}),
    open: vi.fn((_, answer) => void answers.push(answer)),
    image: vi.fn(async source => `local:${source}`),
    loading: vi.fn(),
    feedback: vi.fn(),
  }
  service = new ShareService(runtime, target)
})

const settle = () => vi.advanceTimersByTimeAsync(0)

test('a second tap changes nothing, and the card is handed over once', async () => {
  const done = service.open(() => share, yes)
  void service.open(() => share, yes)
  await settle()
  void service.open(() => share, yes)
  await settle()
  expect(runtime.open).toHaveBeenCalledExactlyOnceWith({
    provider: 'weixin', scene: 'WXSceneSession', type: 5, title: '一起读', imageUrl: 'local:/cover.png',
    miniProgram: { id: 'gh_abc1', path: 'pages/index/index?puid=u', type: 0, webUrl: 'https://voxbell.example/' },
  }, expect.anything())
  answers[0]!('accepted')
  await done
  expect([runtime.feedback.mock.calls, runtime.loading.mock.calls]).toEqual([[], [[true], [false]]])
})

test('coming back ends a hand-off that is never answered, but a refusal may follow the pupil', async () => {
  for (const isCancelled of [false, true]) {
    const done = service.openImage('/poster.png', yes)
    await settle()
    service.setAppVisible(true)
    service.setAppVisible(false)
    service.setAppVisible(true)
    if (isCancelled) answers.at(-1)!('cancelled')
    await vi.runAllTimersAsync()
    expect(await done).toBe(!isCancelled)
  }
  expect(runtime.open.mock.lastCall![0]).toMatchObject({ type: 2, imageUrl: 'local:/poster.png' })
  expect(runtime.feedback).not.toHaveBeenCalled()
})

test.each([['accepted', true], ['cancelled', false]] as const)('whoever looks for the right chat for a minute is awaited: %s', async (answer, isSent) => {
  const done = service.open(() => share, yes)
  await settle()
  service.setAppVisible(false)
  await vi.advanceTimersByTimeAsync(60_000)
  answers[0]!(answer)
  expect(await done).toBe(isSent)
})

test('a share whose page went away makes room for the next one', async () => {
  let open = true
  void service.open(() => share, () => open)
  await settle()
  open = false
  void service.openImage('/poster.png', yes)
  await settle()
  expect(runtime.open).toHaveBeenCalledTimes(2)
})

test('a page that is left while the share is prepared hands nothing over', async () => {
  let open = true
  runtime.check.mockImplementation(async () => { open = false })
  const build = vi.fn(() => share)
  await service.open(build, () => open)
  expect([build, runtime.open, runtime.feedback].some(step => step.mock.calls.length)).toBe(false)
})

test('what is still being prepared for a page that was left keeps nobody from sharing the next one', async () => {
  let arrive = () => {}
  runtime.check.mockReturnValueOnce(new Promise((resolve) => { arrive = resolve }))
  const left = service.open(() => share, yes)
  service.pageLeft()
  expect(await left).toBe(false)
  runtime.check.mockImplementationOnce(never)
  void service.openImage('/poster.png', yes)
  // What comes of it late leaves the notice of the next one alone.
  arrive()
  await settle()
  expect([runtime.loading.mock.calls, runtime.open.mock.calls]).toEqual([[[true], [false], [true]], []])
})

const unreadable = async () => ''

test.each<[string, () => void, typeof share, string]>([
  ['no messaging app', () => runtime.check.mockRejectedValue(new Error('请先安装微信后再分享')), share, '请先安装微信后再分享'],
  ['a check that hangs', () => runtime.check.mockImplementation(never), share, '分享准备超时，请重试'],
  ['no answer', () => {}, share, '微信未响应，请重试'],
  ['a refusal', () => runtime.open.mockImplementation((_, answer) => answer('error', '网络异常')), share, '网络异常'],
  ['a refusal without words', () => runtime.open.mockImplementation((_, answer) => answer('error')), share, '分享失败，请重试'],
  ['no title', () => {}, { ...share, title: '' }, '分享内容尚未就绪'],
  ['no picture at all', () => runtime.image.mockImplementation(unreadable), share, '分享封面读取失败，请重试'],
])('%s is told once, and the next share can start', async (_, prepare, offered, text) => {
  prepare()
  const done = service.open(() => offered, yes)
  await vi.advanceTimersByTimeAsync(15_000)
  await done
  expect(runtime.feedback.mock.calls).toEqual([[text]])
  expect(runtime.loading).toHaveBeenLastCalledWith(false)
  runtime.check.mockClear()
  void service.open(() => share, yes)
  expect(runtime.check).toHaveBeenCalledOnce()
})

test('a picture that can\'t be read is replaced by the cover', async () => {
  runtime.image.mockImplementation(async source => source === target.cover ? 'local:cover' : '')
  void service.open(() => share, yes)
  await settle()
  expect(runtime.open.mock.lastCall![0].imageUrl).toBe('local:cover')
})
