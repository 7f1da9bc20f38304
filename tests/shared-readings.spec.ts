/*
 * Follows a finished reading to the people it is shared with. Each test first stores a reading of
 * one poem by calling the server directly, without reading it aloud in the app. The pupil then
 * opens it, and a friend with another account opens the shared address in a second browser
 * context. Both contexts use the same test server, which is how the friend finds the pupil's
 * record.
 */
import type { SeenCall } from '../backend/controls.ts'
import { findMaterial, morningTexts } from '../backend/content/materials.ts'
import { App, expect, test } from './support/app'
import { microphone, readFor } from './support/microphone'

test.use({ ...microphone, deviceScaleFactor: 3 })

const pupil = '班级学生'
const poem = morningTexts(2).find(id => findMaterial(id)?.article.title === '静夜思')!

/** The pupil has read 静夜思; returns the record. */
async function readPoem({ server }: App): Promise<number> {
  const { token, userid } = await server.signIn(pupil)
  // Spreading splits the text into whole code points, and the filter drops punctuation: 床前明月光，
  // gives five entries of 90 points, not six.
  const wordscore = [...findMaterial(poem)!.article.full_text.join('')].filter(char => /\p{Script=Han}/u.test(char)).map(Word => ({ Word, SuggestedScore: 90 }))
  // The friend later sees this 85 as 85分 and as the total to beat.
  const scoreinfo = { SuggestedScore: 85, PronAccuracy: 80, PronFluency: 0.9, PronCompletion: 1, tmp_audio_url: await server.control('hear', { userid, score: 85 }) }
  const { data } = await server.call('/api/product/yw/material/record/store', { id: poem, wordscore, scoreinfo, duration: 5, level: 1 }, token)
  return data.record_id
}

/** Opens a page in another browser, in which somebody else is signed in. */
async function openAsFriend({ server, page }: App, address: string): Promise<App> {
  // A second page in the pupil's own context would share its localStorage, and `open` would
  // overwrite the pupil's token with the friend's.
  const context = await page.context().browser()!.newContext()
  const friend = new App(await context.newPage(), server, context)
  await friend.open(address, { as: '无班学生' })
  return friend
}

test('a report becomes a poster, whose code leads others to the same reading', async ({ app, page }) => {
  await app.open(`pkgLiteracy/pages/score/index?from=record&scoreid=${await readPoem(app)}`, { as: pupil })
  await app.button('分享给朋友').tap()
  // The wait begins before the tap, or a quick answer could pass unnoticed.
  const answer = page.waitForResponse('**/api/product/gen/miniapp/qrcode')
  await app.button('分享到朋友圈').tap()
  const code: string = (await (await answer).json()).data.url
  const poster = page.getByRole('img', { name: '朗读海报' })
  await expect(poster).toBeVisible()

  // A code whose marks are cut can't be found by any phone.
  const { size, damage } = await poster.evaluate(async (poster: HTMLImageElement, code) => {
    // Places are given for a layout 594 wide and scaled to the picture. At 750 pixels the factor
    // is about 1.263, so the code's side of 100 becomes 126.
    const side = Math.round(100 / 594 * poster.naturalWidth)
    const draw = (...place: [CanvasImageSource, number, number, number, number]) => {
      const context = Object.assign(document.createElement('canvas'), { width: side, height: side }).getContext('2d')!
      context.drawImage(...place, 0, 0, side, side)
      return context.getImageData(0, 0, side, side).data
    }
    const original = Object.assign(new Image(), { src: code })
    await original.decode()
    const scale = poster.naturalWidth / 594
    const shown = draw(poster, 458 * scale, 814 * scale, 100 * scale, 100 * scale)
    const wanted = draw(original, 0, 0, original.width, original.height)
    // The share of colour values, four to a pixel, that are more than 160 of 255 apart. Slight
    // blurring from the scaling stays below that, a mark painted over does not. Of 126 × 126 × 4 =
    // 63504 values, the limit of 0.001 lets 63 differ.
    return { size: [poster.naturalWidth, poster.naturalHeight], damage: shown.filter((value, i) => Math.abs(value - wanted[i]!) > 160).length / shown.length }
  }, code)
  expect(size).toEqual([750, 1230])
  expect(damage).toBeLessThan(0.001)

  const saved = page.waitForEvent('download')
  await app.button('保存图片').tap()
  await saved
  // The friend's address is built from what the app sent when it asked for the code; the picture
  // itself is not decoded.
  const [{ params }] = await app.server.calls('/api/product/gen/miniapp/qrcode') as [SeenCall]
  const friend = await openAsFriend(app, `${params.path}?${params.query}`)
  await expect(friend.screen.getByRole('heading', { name: '静夜思' })).toBeVisible()
  await expect(friend.screen.getByText('85分')).toBeVisible()
  await expect(friend.button('我要晨读')).toBeVisible()
})

test('whoever has read a text offers it to parents, and a friend who reads it worse loses', async ({ app }) => {
  const challenge = `pkgLiteracy/pages/challengeLanding/index?mode=material-read&targetRecordId=${await readPoem(app)}`
  await app.open(challenge, { as: pupil })
  for (const way of ['家长在身边', '家长不在身边']) await expect(app.button(way)).toBeVisible()

  const friend = await openAsFriend(app, challenge)
  // Set before the reading starts, so that the result is certain: 70 loses against the stored 85.
  await friend.order({ overall: 70 })
  await friend.button('开始挑战').tap()
  await friend.button('开始朗读').tap()
  await expect(friend.page.getByText(readFor(4))).toBeVisible()
  await friend.button('读完了').tap()
  await expect(friend.screen.locator('.players')).toContainText(/无班学生总分70.*班级学生总分85/)
  // The 80 is the PronAccuracy stored by `readPoem`, not the total of 85.
  await expect(friend.screen.getByText(/^负70发音80胜$/)).toBeVisible()
  await friend.button('再战一局').tap()
  await expect(friend.button('开始挑战')).toBeVisible()
  await expect(friend.screen.getByRole('heading', { name: '静夜思' })).toBeVisible()
})
