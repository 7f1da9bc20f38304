/*
 * Plays the sorting game with a real mouse: `readings` works out which pronunciation the word on
 * the belt needs, and `carry` drags the card to the bin with that name. Levels deal their words in
 * no order that the test relies on, so the tests ask `readings` again before they carry the next
 * word. The game's own level data is the source of the right answers.
 */
import { polyphoneLevels } from '../backend/games/polyphoneLevels.ts'
import { type App, expect, test } from './support/app'

/** How 长 sounds in the word on the belt, and how it doesn't. */
async function readings({ screen }: App): Promise<{ right: string, wrong: string }> {
  const { words, readings } = polyphoneLevels.find(({ character }) => character === '长')!
  // The card shows pinyin beside the characters, so what isn't a Chinese character is dropped:
  // `yīn音乐` becomes `音乐`.
  const shown = (await screen.locator('#polyBelt .card').innerText()).replace(/[^\p{Script=Han}]/gu, '')
  const { word, pinyin } = words.find(({ word }) => word === shown)!
  // The pinyin stands in the order of the characters, so the place of `长` in the word is also the
  // place of its reading: in second place it is index 1.
  const right = pinyin[[...word].indexOf('长')]!
  return { right, wrong: readings.find(reading => reading !== right)! }
}

/** Takes the word on the belt to a bin, as soon as a finger can reach it. */
async function carry({ page, screen }: App, pinyin: string): Promise<void> {
  const card = screen.locator('#polyBelt .card')
  // Cards come in from the right. In a window 1093 wide, this waits until the card's left edge is
  // left of 1073.
  await expect.poll(async () => (await card.boundingBox())?.x).toBeLessThan(page.viewportSize()!.width - 20)
  const belt = (await screen.locator('#polyBelt').boundingBox())!
  // A word that was sorted wrongly is still on its way back: whoever misses it reaches for it again. Below the belt that would press the hint.
  await expect(async () => {
    // Lets go of whatever an earlier round may have pressed, so that each try starts with the
    // button up.
    await page.mouse.up()
    const { x, y, height } = (await card.boundingBox())!
    expect(y).toBeLessThan(belt.y + belt.height / 2)
    await page.mouse.move(x + 10, y + height / 2)
    await page.mouse.down()
    // A small move with the button down starts the drag; the class `away` tells that the card has
    // really been picked up.
    await page.mouse.move(x + 14, y + height / 2 + 4)
    await expect(card).toHaveClass(/away/, { timeout: 1000 })
  }).toPass()
  const bin = (await screen.locator('.bin', { hasText: pinyin }).boundingBox())!
  // Moves in four steps, so that the game sees the card travel and not just arrive.
  await page.mouse.move(bin.x + bin.width / 2, bin.y + bin.height / 2, { steps: 4 })
  await page.mouse.up()
}

test('a newcomer learns to sort words, and a level passed without a network counts all the same', async ({ app, page, context }) => {
  await app.open('pkgGame/pages/polyphoneSort/index', { as: '无班学生' })
  await app.button('开始练习').tap()
  await app.button('第1关').tap()
  await expect(page.getByText('欢迎来到多音字分拣')).toBeVisible()
  await app.button('进入').tap()
  await expect(app.screen.locator('#polyBelt .card')).toHaveText('yīn音乐')
  // Wrong on purpose, as `音乐` is read yuè here: the guide has to stay until the word is in the
  // right bin.
  await carry(app, 'lè')
  await expect(app.screen.getByText('新手引导', { exact: true })).toBeVisible()
  await carry(app, 'yuè')
  await expect(app.screen.getByText('新手引导', { exact: true })).toBeHidden()

  const score = app.screen.locator('dd').first()
  await carry(app, (await readings(app)).right)
  await expect(score).toHaveText('10')
  // Asked before the word is carried off, since afterwards another one may lie on the belt.
  const { wrong } = await readings(app)
  await carry(app, wrong)
  await expect(page.getByText(`你放进了：${wrong}`)).toBeVisible()
  await app.button('继续').tap()
  // A right word brings 10 and a wrong one costs 5, so 10 becomes 5 here and four right ones
  // offline lead to 45.
  await expect(score).toHaveText('5')
  await context.setOffline(true)
  for (const points of ['15', '25', '35', '45']) {
    await carry(app, (await readings(app)).right)
    await expect(score).toHaveText(points)
  }
  // The last word ends the level, so the review is checked in place of the score.
  await carry(app, (await readings(app)).right)
  await expect(app.screen.getByText('错题回顾 · 共 1 条')).toBeVisible()
  await expect(app.screen.getByText('进度保存失败，请重试')).toBeVisible()
  await app.button('返回关卡').tap()
  // Without a network the next level stays locked. Once it is back, the level must open without
  // the pupil saving again.
  await expect(app.button('第2关，未解锁')).toBeVisible()
  await context.setOffline(false)
  await expect(app.button('第2关')).toContainText('乐')
})

test('a laptop\'s low window has room for the whole game; only a phone on its side is to be turned', async ({ app, page }) => {
  await page.setViewportSize({ width: 1093, height: 480 })
  await app.open('pkgGame/pages/polyphoneSort/index', { as: '无班学生' })
  await app.button('开始练习').tap()
  await app.button('第1关').tap()
  await app.button('跳过').tap()
  await carry(app, (await readings(app)).right)
  await expect(app.screen.locator('dd').first()).toHaveText('10')
  // `all()` doesn't wait for elements to appear; the word sorted above makes sure that the bins
  // are there.
  for (const bin of await app.screen.locator('.bin b').all()) await expect(bin).toBeInViewport({ ratio: 1 })

  // Both windows are wider than high, so the shape alone can't decide: 480 high is enough to play,
  // 390 is not.
  await page.setViewportSize({ width: 844, height: 390 })
  await expect(app.screen.getByText('请竖屏游玩')).toBeVisible()
})
