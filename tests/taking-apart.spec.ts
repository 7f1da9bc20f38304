/*
 * Plays the game in which characters are put together from the strokes of a given one. The helper
 * `build` turns stroke numbers into taps on the drawn character, checks what the page says after
 * each, and submits. The long test goes from the tutorial through a failed load, an interruption
 * and a lost connection, and then sees the next level unlocked once the network is back.
 */
import { type App, expect, restingBox, test } from './support/app'

/** Taps strokes of the character, counted from 1, each of which changes what the page says about them. */
async function build({ page, screen, server }: App, character: string, strokes: Record<number, string>): Promise<void> {
  // Fetched by the test process and not by the page, so this also works while the browser context
  // is offline.
  const { medians } = await (await fetch(`${server.url}/qz-config/vxbl/words/fontdata/${encodeURIComponent(character)}.json`)).json()
  const { x, y, width } = await restingBox(screen.getByRole('img', { name: character }))
  // Integer keys are walked in ascending order, whatever order they were written in.
  for (const [stroke, words] of Object.entries(strokes)) {
    const line = medians[Number(stroke) - 1]
    // A point a third of the way along the middle line: of 9 points, the one with index 3. It lies
    // on the stroke itself, which the centre of a bent stroke's box might not.
    const [right, up] = line[Math.floor(line.length / 3)]
    // The drawing keeps 8% free on each side. In a box 300 wide, share 0 lands at 24 and share 1
    // at 276. Heights count upwards from -124 to 900, so they are turned round: 900 gives share 0,
    // -124 gives share 1.
    const place = (share: number) => width * (0.08 + 0.84 * share)
    await page.touchscreen.tap(x + place(right / 1024), y + place((900 - up) / 1024))
    await expect(screen.getByText(words)).toBeVisible()
    await expect(screen.getByRole('button', { name: '提交' })).toBeEnabled()
  }
  await screen.getByRole('button', { name: '提交' }).tap()
  await expect(screen.getByText('点选笔画组合汉字')).toBeVisible()
}

test('a newcomer learns the game, and a level passed without a network counts all the same', async ({ app, page, context }) => {
  await app.open('pkgGame/pages/chaiziLanding/index', { as: '无班学生' })
  await app.button('开始游戏').tap()
  await expect(app.screen.getByText('新手教程 · 1/9')).toBeVisible()
  await page.goBack()
  await app.says('请先完成新手教程')
  for (let step = 1; step <= 9; step++) {
    await expect(app.screen.getByText(`新手教程 · ${step}/9`)).toBeVisible()
    await app.screen.locator('.spot').tap()
  }
  await app.button('进入地图').tap()

  await app.server.answer('/api/product/yw/chaizi/word/item', 500)
  await app.button('第1关').tap()
  await app.button('重新加载').tap()
  await expect(app.screen.getByText('找出3个常用字')).toBeVisible()
  await expect(app.screen.getByRole('img', { name: '大' })).toBeVisible()
  await build(app, '大', { 1: '当前组合：一' })
  await app.backInPlace()
  await app.button('继续学习').tap()
  await expect(page.getByText(/学习贵在坚持/)).toBeHidden()
  await build(app, '大', { 2: '撇 · 暂无匹配', 3: '当前组合：人' })
  await context.setOffline(true)
  await build(app, '大', { 1: '当前组合：一', 2: '横 + 撇', 3: '当前组合：大' })
  const end = app.screen.getByRole('dialog', { name: '过关啦' })
  await expect(end).toBeFocused()
  await expect(end.getByText('进度保存失败，请重试')).toBeVisible()
  await app.screen.getByRole('button', { name: '返回' }).tap()
  // While offline the second level stays locked. The assertion after reconnecting retries until
  // the stored result has opened it, with no further tap.
  await expect(app.button('第2关，未解锁')).toBeVisible()
  await context.setOffline(false)
  await expect(app.button('第2关')).toContainText('从')
})
