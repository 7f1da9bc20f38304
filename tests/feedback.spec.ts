/*
 * Reports an error in a text with two pictures and follows them until they are stored. The form is
 * sent once without a description, which is refused, and then complete. Afterwards the record is
 * read from the server and each picture is fetched from the address kept there, to be compared
 * byte by byte.
 */
import { expect, test } from './support/app'

/** Distinct bytes of the size of a real screenshot, behind the head of a PNG. */
const screenshot = (seed: number) => Buffer.concat([
  Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64'),
  Buffer.from(Uint8Array.from({ length: 200_000 }, (_, index) => (index * seed) % 251)),
])

test('an error in a text is reported with two screenshots, which arrive in order and unchanged', async ({ app, page }) => {
  const pictures = [screenshot(3), screenshot(7)]
  await app.open('pkgReading/pages/textbook/index?chapter_id=500101', { as: '班级学生' })
  await app.button('内容有错误？告诉客服修正').tap()
  await expect(app.screen.getByRole('heading', { name: '静夜思' })).toBeVisible()

  for (const [index, buffer] of pictures.entries()) {
    const chooser = page.waitForEvent('filechooser')
    await app.button('添加截图').tap()
    await (await chooser).setFiles({ name: 'screen.png', mimeType: 'image/png', buffer })
    // The second picture is added only when the first is shown, which fixes the order expected
    // below.
    await expect(app.screen.getByRole('img', { name: `截图${index + 1}` })).toBeVisible()
  }
  await app.screen.getByRole('radio', { name: '课文文字错误' }).tap()
  await app.button('提交反馈').tap()
  await app.says('请填写描述')
  await app.screen.getByRole('textbox', { name: '错误内容描述' }).fill('第二行少了一个字')
  await app.button('提交反馈').tap()
  await expect(page.getByRole('dialog', { name: '提交成功' })).toBeVisible()

  const kept = await app.server.control<{ image_urls: string[] }[]>('feedback')
  expect(kept).toEqual([expect.objectContaining({ userid: 100001, book_name: '二年级上册', article_title: '静夜思', type: 2, description: '第二行少了一个字' })])
  const stored = await Promise.all(kept[0]!.image_urls.map(async address => (await page.request.get(address)).body()))
  expect(stored.map((bytes, index) => bytes.equals(pictures[index]!))).toEqual([true, true])
  // Both uploads have to share what a single call returned.
  expect(await app.server.calls('/api/tool/sts')).toHaveLength(1)

  await app.button('确定').tap()
  await expect(app.button('内容有错误？告诉客服修正')).toBeVisible()
})
