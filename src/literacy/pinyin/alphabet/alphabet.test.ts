import { expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import { createAlphabet, loadAlphabet } from './alphabet'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

const letters = ['a', 'o'].map((zm, i) => ({ id: i + 1, zm }))
const file = { alphabet: [{ name: '声母表', num: 2, list: letters }, { name: '韵母表', num: 2, vowel: [{ name: '后鼻韵母', num: 2, list: letters }] }, { name: '整体认读', num: 0 }] }
const fetchAlphabet = () => loadAlphabet(async <T>() => file as T)

test('whole syllables get wide cells', async () => {
  const [initials, finals, whole] = await fetchAlphabet()
  expect([initials!.isBigCell, finals!.isBigCell, finals!.vowel![0]!.isBigCell, whole!.isBigCell]).toEqual([false, false, true, true])
  await expect(loadAlphabet(async <T>() => ({}) as T)).rejects.toThrow('拼音字母表格式错误')
})

test.each([['2', 2], ['3', 0], ['-1', 0], ['x', 0]])('the address opens table %s as %d, and the card keeps what it said', async (index, expected) => {
  const page = createAlphabet({ fetchAlphabet })
  page.load({ index })
  await page.show()
  expect([page.state.selected, page.share().params]).toEqual([expected, { index }])
})

test('the tables are asked for once, also when the page is hidden meanwhile, and again after a failure', async () => {
  const fetchFile = vi.fn(fetchAlphabet).mockRejectedValueOnce(new Error('HTTP 500'))
  const page = createAlphabet({ fetchAlphabet: fetchFile })
  page.prepare()
  await page.show()
  expect([page.state.failure, dialogs.toast]).toMatchObject(['加载失败', { title: '加载失败', icon: 'error' }])
  page.hide()
  const first = page.show()
  page.hide()
  await Promise.all([first, page.show()])
  expect([fetchFile.mock.calls.length, page.state.groups.length]).toEqual([2, 3])
})

test('a letter takes the others of its list along', () => {
  createAlphabet().open(letters[1]!, letters, '后鼻韵母')
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pkgPinyin/pages/detail/index', params: { list_name: '后鼻韵母', ids: '1,2', zm: 'o' } })
})
