/*
 * Checks that an old homework address passes its query on to the literacy report in the right
 * form, and that a failed opening can be repeated.
 */
import { expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { createHomeworkRedirect, homeworkRedirects } from './homeworkRedirect'

// Only `navigate` is replaced; the router's other exports stay real.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

const REPORT = 'pkgHomework/pages/wordXxlHomeworkScore/index'

// `5%3Fgroup_id%3D12` decodes to `5?group_id=12`, which is split into record 5 and group 12. A
// `group_id` of its own, here 8, wins over the one inside. A foreign `report_context` is dropped.
test.each([
  [{}, '?report_context=homework'],
  [{ report_context: 'other', name: '%E6%98%A5' }, '?report_context=homework&name=%E6%98%A5'],
  [{ record_id: '5%3Fgroup_id%3D12' }, '?report_context=homework&record_id=5&group_id=12'],
  [{ record_id: '5%3Fgroup_id%3D12', group_id: '8' }, '?report_context=homework&record_id=5&group_id=8'],
])('the query %j goes on to the report', async (query, expected) => {
  vi.mocked(navigate).mockResolvedValue({ status: 'success', url: '' })
  const page = createHomeworkRedirect(homeworkRedirects[REPORT]!, REPORT)
  page.load(query as Record<string, string>)
  page.show()
  expect(navigate).toHaveBeenLastCalledWith('redirectTo', { url: `/pkgLiteracy/pages/wordXxlScore/index${expected}` })
})

test('a page that doesn\'t open can be tried again, and is shared under its own address', async () => {
  vi.mocked(navigate).mockResolvedValueOnce({ status: 'failed', url: '' }).mockResolvedValue({ status: 'success', url: '' })
  const page = createHomeworkRedirect(homeworkRedirects[REPORT]!, REPORT)
  page.load({ record_id: '5', name: '%E6%98%A5' })
  page.show()
  // `show` returns no promise, so the test has to wait until the message appears.
  await vi.waitUntil(() => page.failure.value)
  expect(page.failure.value).toBe('页面打开失败，点击重试')
  await page.lead()
  expect(page.failure.value).toBe('')
  expect(page.share()).toEqual({ title: '汉字消消乐', path: `/${REPORT}`, params: { record_id: '5', name: '春' } })
})
