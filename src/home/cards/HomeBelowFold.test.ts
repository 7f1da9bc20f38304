/*
 * Mounts the lower part of the home page with a base set of props and checks which cards appear,
 * where their buttons lead and how the day's contest takes its place. Each test passes its
 * differences to `open`, which lays them over the defaults. Navigation is replaced by a recorder,
 * so the addresses are compared as finished strings.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Textbook } from '@/core/books/textbook'
import { RouterAdapter } from '@/core/router/router'
import HomeBelowFold from './HomeBelowFold.vue'

const book = { book_id: 160080, grade_id: 4 } as Textbook

beforeEach(() => setActivePinia(createPinia()))

const open = (props = {}) => mount(HomeBelowFold, {
  props: {
    stage: 1, channel: '', isPartner: false, book, morning: {}, challenge: null, poetry: { recommend: [{ book_id: 1, recite_count: 3, total_count: 40 }] },
    adContext: '', user: { userid: 7 }, ready: false, active: true, popupAllowed: true, ...props,
  },
})

const MORNING = '337晨读'
const CONTESTS = '每日挑战'
const POEMS = '诗韵乐园'
const MATERIALS = '精品资料'

test.each([
  [{ stage: 1 }, [MORNING, CONTESTS, '成语PK', POEMS, MATERIALS]],
  [{ stage: 1, channel: 'dalvo' }, [MORNING, CONTESTS, '成语PK', POEMS]],
  [{ stage: 1, isPartner: true }, [MORNING, CONTESTS, '成语PK', POEMS]],
  [{ stage: 2 }, [CONTESTS, POEMS]],
  [{ stage: 3 }, [POEMS]],
])('with %j there are %j', (props, shown) => {
  const text = open(props).text()
  // The filter runs over the fixed list of titles, so the comparison tells which cards are there
  // but not in what order they stand on the page.
  expect([MORNING, CONTESTS, '成语PK', POEMS, MATERIALS].filter(title => text.includes(title))).toEqual(shown)
})

test('every card leads on with the pupil\'s textbook', async () => {
  const opened: string[] = []
  vi.spyOn(RouterAdapter, 'navigateTo').mockImplementation(({ url, complete }) => {
    opened.push(url)
    complete?.({ errMsg: 'ok' })
  })
  const home = open({ pvBookId: 88 })
  // The label 8% comes from 3 of 40 poems: 7.5 rounded up.
  for (const name of [MORNING, '背诵进度 8%', '李白', '期末复习']) await home.findAll('button').find(button => button.text().includes(name))!.trigger('click')
  await flushPromises()
  // Grade 4 becomes classIndex 3. The poems take the id of `book`, while the materials take
  // `pvBookId`, here 88.
  expect(opened).toEqual([
    '/pkgLiteracy/pages/mornRead/index?classIndex=3',
    '/pkgStudy/pages/poetry/index?book_id=160080',
    '/pkgStudy/pages/poetryAuthor/index?author_id=1225',
    '/pkgDoc/pages/docList/index?book_id=88&tag_id=9',
  ])
})

test('the place of the day\'s contest is kept free for a while, and 12,000 participants take little room', async () => {
  vi.useFakeTimers()
  const home = open({ challenge: undefined })
  expect(home.find('.today').exists()).toBe(true)
  await vi.advanceTimersByTimeAsync(11_000)
  expect(home.find('.today').exists()).toBe(false)
  await home.setProps({ challenge: { title: '咏鹅', total: 12_000 } })
  expect(home.text()).toContain('1w+人正在参加')
  home.unmount()
  // Unmounting has to leave no timer behind, even after the contest has arrived.
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
})
