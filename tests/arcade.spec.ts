import { expect, test } from './support/app'

test('what opens over an arcade game can be used while the game stands still', async ({ app, page }) => {
  await app.open('pkgLiteracy/pages/gameHall/index', { as: '班级学生' })
  for (const game of ['whackMole', 'balloonBattle', 'wordNinja']) {
    await page.goto(`${app.server.url}/#/pkgGame/pages/${game}/index?article_id=500101&from=${game}_chapterSelect`)
    await expect(app.button(/开始(游戏|挑战)/)).toBeEnabled()
    await app.button('设置').tap()
    await app.button('完成').tap()
    await expect(page.getByRole('dialog', { name: '设置' })).toBeHidden()
  }
})
