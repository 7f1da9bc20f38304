/*
 * Checks the summer plan from the level map up to the page model. The first tests call
 * buildLevelMap and campStages directly with small made-up plans. The later ones drive
 * createSummerPlanModel through load and show with a stubbed camp and storage, then read its state
 * and the calls to the mocked navigate. The camp stub is shared and changed along the way, so an
 * answer set in one test lasts into the next.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import type { LevelList } from '@/study/classes/teachRecords'
import { campStages } from './camp'
import { buildLevelMap } from './levelMap'
import { createSummerPlanModel } from './summerPlan'

// The rest of the router module stays real. navigate reports success unless a test queues another
// answer.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(async () => ({ status: 'success', url: '' })) }))

/**
 * Type 1 makes a review level and type 2 a preview level. levels([1, 1, 2], 1) gives levels 1 to
 * 3, of which just level 1 is done.
 */
const levels = (kinds: (1 | 2)[], done = 0) => kinds.map((type, i) => ({ level_no: i + 1, is_done: Number(i < done), list: [{ id: i + 1, type, desc: '' }] })) as unknown as LevelList['list']
const twoZones = levels([1, 1, 1, 1, 1, 1, 2, 2, 2, 2])
const look = (list: LevelList['list']) => buildLevelMap({ list }).levels.map(({ status, icon }) => `${status} ${icon}`)

test('each zone has one open level, and the path leads across the banner between them', () => {
  const { levels, first, tabs } = buildLevelMap({ list: twoZones })
  // Levels 1 to 6 are review and 7 to 10 preview. Nothing is done, so each zone opens at its own
  // beginning.
  expect([first, tabs, levels.filter(({ status }) => status === 'current').map(({ id }) => id)]).toEqual([7, true, [1, 7]])
  // Takes the first number out of each style text and rounds it, so units and float noise don't
  // matter.
  const path = (place: number) => Object.values(levels[place]!.lineStyle).map(text => Number(/-?[\d.]+/.exec(text)![0]).toFixed(2))
  expect([path(6), path(7)]).toEqual([['361.25', '4.76'], ['218.40', '15.95']])
})

test('only an open fifth level is a boss, and a daily limit closes what is not done', () => {
  expect(look(levels([1, 1, 1, 1, 1]))[4]).toBe('locked lock')
  expect(look(levels([1, 1, 1, 1, 1, 1], 4))[4]).toBe('current boss')
  expect(buildLevelMap({ list: twoZones, is_daily_limit_reached: 1 }).levels[0]!.tasks[0]!.status).toBe('locked')
  // In floating point 29 / 50 * 100 is 57.99999999999999, so cutting off the fraction would show
  // 57.
  expect(buildLevelMap({ list: levels(Array(50).fill(1), 29) }).percentage).toBe(58)
})

test('two editions of a grade can be told apart, all others have plain names', () => {
  const book = (book_id: number, book: string) => ({ book_id, book, term: 2 })
  // The book of term 1 is dropped. Grade two comes twice and keeps its mark of the edition; grade
  // three comes once and loses it.
  const [stage] = campStages([{ stage_id: 1, stage: '小学', books: [book(1, '二年级下册'), book(2, '二年级下册【新】'), book(3, '【新】三年级（下册）'), { ...book(4, '四年级上册'), term: 1 }] }])
  expect(stage!.books.map(({ book }) => book)).toEqual(['二年级', '二年级【新】', '三年级'])
})

/**
 * getRaw answers true, so the introduction counts as seen. getCache knows no earlier book, so the
 * first one is chosen.
 */
const storage = { getCache: vi.fn(() => null), setMark: vi.fn(), getRaw: vi.fn((): unknown => true), setRaw: vi.fn() }
const camp = {
  check: vi.fn(async () => ({ has_plan: 0, class_id: 7 })),
  books: async () => [{ stage_id: 1, stage: '小学', books: [{ book_id: 9, book: '一年级' }] }],
  progress: async () => ({ list: twoZones, percentage: 37 }),
  complete: vi.fn(),
}
const open = () => {
  const page = createSummerPlanModel({ api: {} as never, storage: storage as never, camp })
  page.load({})
  return page
}

beforeEach(() => {
  // Forgets the recorded calls but keeps what mockResolvedValue has set, so later tests have to
  // give camp.check its answer again.
  vi.clearAllMocks()
  setActivePinia(createPinia())
})

test('a pupil alone climbs with a book, and sees the progress that the server counts', async () => {
  const page = open()
  await page.show()
  expect([page.book.value.book_name, page.map.value.percentage]).toEqual(['一年级', 37])
  expect(navigate).not.toHaveBeenCalled()
})

test('whose class runs a plan is led there, and a way that fails can be tried again', async () => {
  camp.check.mockResolvedValue({ has_plan: 1, class_id: 7 })
  // The failed redirect leaves the class unknown, so the second show asks and redirects again.
  vi.mocked(navigate).mockResolvedValueOnce({ status: 'failed', url: '' } as never)
  const page = open()
  await page.show()
  expect([page.state.failure, page.state.plan]).toEqual(['页面打开失败，请重试', null])
  await page.show()
  expect(navigate).toHaveBeenLastCalledWith('redirectTo', { url: '/pkgHomework/pages/classHomework/index', params: { class_id: 7 } })
})

test('whose class couldn\'t be asked for climbs alone only until it answers, and is told so once', async () => {
  const offline = { errMsg: 'request:fail' }
  // The first failure shows the toast and chooses a book. The second finds that book and stays
  // quiet, and the third showing gets the answer.
  camp.check.mockRejectedValueOnce(offline).mockRejectedValueOnce(offline).mockResolvedValueOnce({ has_plan: 1, class_id: 7 })
  const page = open()
  await page.show()
  expect([page.map.value.percentage, dialogs.toast?.title]).toEqual([37, '班级计划查询失败，已显示自主练习'])
  dialogs.toast = null
  await page.show()
  expect(dialogs.toast).toBeNull()
  await page.show()
  expect(navigate).toHaveBeenCalledWith('redirectTo', expect.objectContaining({ params: { class_id: 7 } }))
})

test('the map goes on to the next level when one arrives late, unless the pupil looks around', async () => {
  vi.useFakeTimers()
  const page = open()
  camp.check.mockResolvedValue({ has_plan: 0, class_id: 7 })
  // Level n stands at 1000 - 100 * n in a window without height, so target.top equals the measured
  // top: 900 for level 1.
  page.setLayout(id => ({ top: 1000 - 100 * Number(/\d+/.exec(id)), height: 0, scrollTop: 0, windowHeight: 0 }))
  const lookAfter = async (done: number, fetch: () => Promise<void>) => {
    camp.progress = async () => ({ list: levels([1, 1, 1, 1], done), percentage: 0 })
    const fetched = fetch()
    // Read before the await, while the load is still running.
    const isCovered = page.state.loading
    await fetched
    // The map is located by a timer after the load, so the clock has to pass it.
    await vi.advanceTimersByTimeAsync(1000)
    return [page.state.active, page.state.target.top, isCovered]
  }
  expect([await lookAfter(0, page.show), await lookAfter(1, page.refresh)]).toEqual([[1, 900, true], [2, 800, false]])
  // From here the next open level would be 3, at 700, but the view stays where it is.
  page.hold()
  expect(await lookAfter(2, page.refresh)).toEqual([2, 800, false])
  vi.useRealTimers()
})

test('only the pupil\'s own scrolling leads to the other zone, and a level or a task back to its own', async () => {
  vi.useFakeTimers()
  camp.check.mockResolvedValue({ has_plan: 0, class_id: 7 })
  camp.progress = async () => ({ list: twoZones, percentage: 0 })
  const page = open()
  // The preview zone begins above 1000 + 300 - 400 / 2 = 1100, so a scroll to 0 lies well inside
  // it.
  page.setLayout(() => ({ top: 500, height: 0, scrollTop: 1000, windowHeight: 400, previewTop: 300 }))
  const isPreviewAfter = (act: () => void) => {
    act()
    page.scroll(0)
    return page.state.preview
  }
  await page.show()
  await vi.advanceTimersByTimeAsync(1000)
  const [level] = page.map.value.levels
  expect([() => {}, page.hold, () => page.node(level!)].map(isPreviewAfter)).toEqual([false, true, false])

  await page.locate(false)
  expect([() => page.node(level!), page.hold].map(isPreviewAfter)).toEqual([false, true])
  // The copied entry still holds the same task object, by which the model finds the level and its
  // zone.
  await page.task({ ...level!.tasks[0]!, status: 'active' })
  expect(page.state.preview).toBe(false)
  vi.useRealTimers()
})
