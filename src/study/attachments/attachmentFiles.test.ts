/*
 * Checks under which names attachments are kept, and that a downloaded path stays usable until its
 * release has taken effect. A fake fetch takes the network's place.
 */
import { expect, test, vi } from 'vitest'
import { createAttachmentFiles } from './attachmentFiles'
import { safeAttachmentName } from './attachmentNames'

const long = '长'.repeat(200)

// A name is cut to 180 characters before the ending is added, so the long one ends up 184 long.
// `excel` is no known ending; `xlsx` comes from the address.
test.each([
  ['https://a/x/a%20b.pdf?v=1#2', '', '', 'a b.pdf'],
  ['https://a/x.doc', 'a/b\\c', 'doc', 'c.doc'],
  ['https://a/x', '第1课:山?', '', '第1课_山_'],
  ['https://a/x', '..', '', '文件'],
  ['https://a/x', long, 'pdf', `${long.slice(0, 180)}.pdf`],
  ['https://a/x/table.xlsx', '口算表', 'excel', '口算表.xlsx'],
  ['https://a/%E0%A4%A', '', '', '%E0%A4%A'],
])('the file at %s, called "%s" and of type "%s", is kept as %s', (url, name, type, kept) => {
  expect(safeAttachmentName(url, name, type)).toBe(kept)
})

test('a file that is released while it is open is forgotten afterwards', async () => {
  let close = () => {}
  const bridge = { open: vi.fn(() => new Promise<void>((resolve) => { close = resolve })), share: vi.fn(async () => {}), remember: vi.fn(), forget: vi.fn() }
  const files = createAttachmentFiles(bridge as never, async () => ({ statusCode: 200, path: 'blob:1' }))
  const path = await files.download('https://a/x.pdf').promise
  // `open` counts its use before it first waits, so the release on the next line already finds the
  // file in use.
  const opened = files.open(path)
  files.release(path)
  expect(bridge.forget).toHaveBeenCalledWith(path)
  // Sharing still works: the count goes from 1 to 2 and back, and the path stays known until
  // `close`.
  await files.share(path)
  close()
  await opened
  await expect(files.open(path)).rejects.toThrow('文件已失效，请重新下载')
})

test('a cancelled download ends at once', async () => {
  const files = createAttachmentFiles(undefined, (_, options) => new Promise((_, reject) => {
    options!.signal!.addEventListener('abort', () => reject(new Error('aborted')))
  }))
  const { promise, abort } = files.download('https://a/x.pdf')
  abort()
  await expect(promise).rejects.toThrow('下载已取消')
})
