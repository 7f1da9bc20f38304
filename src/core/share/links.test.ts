import { expect, test, vi } from 'vitest'
import { MiniProgramLinks, ReportLinkCopier } from './links'
import { ShareParams } from './params'

const request = vi.fn(async () => ({ code: 200, data: { id: 'ab12' } }))
const params = new ShareParams(() => ({ puid: 'u', isPartnerChannel: false }))
const links = new MiniProgramLinks({ request } as never, params, 'https://voxbell.example/open')
let copied = ''
const clipboard = {
  writeClipboard: vi.fn(async (text: string | Promise<string>) => { copied = await text }),
  showCopied: vi.fn(),
}
const copier = new ReportLinkCopier(links, clipboard)
const report = { path: '/pkgReading/pages/score/index?level=1', params: { scoreid: 5, homework_id: undefined }, title: '春晓', behaviorLabel: '朗读' }

test('a practice is copied as a text with a link in the sharer\'s name', async () => {
  const text = '分享一份练习给同学们【春晓】朗读，点击链接：https://voxbell.example/open?id=ab12查看练习'
  expect(await copier.copyStudentReportLink(report)).toBe(text)
  expect(request).toHaveBeenCalledWith('/api/product/gen/miniapp/url/scheme', { identifier: 'vxbl', path: '/pkgReading/pages/score/index', query: 'level=1&scoreid=5&puid=u' })
  expect(copied).toBe(text)
  expect(clipboard.showCopied).toHaveBeenCalledOnce()
  expect(await copier.copyStudentReportLink({ ...report, title: '', behaviorLabel: '' })).toMatch(/^分享一份练习给同学们，点击链接：/)
})

test('the clipboard is asked within the tap, and waits for the server', async () => {
  clipboard.writeClipboard.mockClear()
  const copying = copier.copyStudentReportLink(report)
  expect(clipboard.writeClipboard).toHaveBeenCalledOnce()
  await copying
})

test('nothing is copied for a page that was left, and nothing said', async () => {
  copied = ''
  clipboard.showCopied.mockClear()
  expect(await copier.copyStudentReportLink({ ...report, isActive: () => false })).toBe('')
  expect(copied).toBe('')
  expect(clipboard.showCopied).not.toHaveBeenCalled()
})
