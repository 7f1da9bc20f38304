/*
 * Checks how poets are grouped by dynasty and letter, and how the marked letter follows choosing
 * and scrolling. The five poets include one without a letter and with a dynasty outside the fixed
 * order.
 */
import { expect, test, vi } from 'vitest'
import { createPoetListModel } from './poetList'

const poet = (id: number, name: string, first_letter: string | undefined, age: string) => ({ id, name, first_letter, age })
const list = [poet(1, '苏轼', 'S', '宋'), poet(2, '李白', 'L', '唐'), poet(3, '佚名', undefined, '西夏'), poet(4, '陆游', 'L', '宋'), poet(5, '杜甫', 'D', '唐')]

async function open() {
  const page = createPoetListModel({ authors: async () => ({ list }) })
  await page.show()
  return page
}

test('dynasties stand in their order with unknown ones last, and poets under their letters', async () => {
  const page = await open()
  expect(page.dynasties).toEqual(['全部', '唐', '宋', '西夏'])
  expect(page.groups.map(({ letter, items }) => letter + items.map(({ name }) => name).join())).toEqual(['佚名', 'D杜甫', 'L李白,陆游', 'S苏轼'])
  page.selectDynasty('宋')
  // Two Song poets remain, under L and S. Their tab has index 2, so the target is the one before
  // it, 'd-1'.
  expect([page.groups.length, page.authors.length, page.dynastyTarget, page.state.into]).toEqual([2, 2, 'd-1', 'zm-0'])
})

test('a chosen letter stays marked while the list glides, then the mark follows the list', async () => {
  vi.useFakeTimers({ now: 0 })
  const page = await open()
  page.state.tops = [0, 100, 200, 300]
  page.selectDynasty('全部')
  page.selectLetter(3)
  page.scroll(120)
  expect([page.state.letter, page.state.into]).toEqual([3, ''])
  // The choice at time 0 mutes the mark until 500; at exactly 500 scrolling counts again.
  vi.setSystemTime(500)
  // The mark is the last group whose top has been reached: 99 is still group 0, 100 is group 1,
  // and -5 falls back to 0.
  const marked = [-5, 0, 99, 100, 250, 900].map((top) => {
    page.scroll(top)
    return page.state.letter
  })
  expect(marked).toEqual([0, 0, 0, 1, 2, 3])
  vi.useRealTimers()
})
