import { expect, test } from 'vitest'
import { parseQueryString, SceneResolver, toPageUrl } from './sceneLink'

const resolver = (path: string, query = '') => new SceneResolver({ resolveStoredScene: async () => ({ path, query }) })

test.each([
  ['a'.repeat(31), 'reLaunch'],
  ['a'.repeat(32), 'redirectTo'],
  [`${'a'.repeat(31)}%2F`, 'redirectTo'],
  ['a'.repeat(33), 'reLaunch'],
])('the scene %s opens by %s', async (scene, navigationType) => {
  expect(await resolver('pages/list/index').resolve(scene)).toEqual({ url: '/pkgReading/pages/list/index', query: {}, navigationType })
})

test('the query stays as it was stored, and is read once', async () => {
  const { url, query } = await resolver('pages/list/index', ' ?&book_id=5&&name=a+b%2520&puid=x=y ').resolve('a')
  expect(url).toBe('/pkgReading/pages/list/index?book_id=5&&name=a+b%2520&puid=x=y')
  expect(query).toEqual({ book_id: '5', name: 'a b%20', puid: 'x=y' })
  expect(parseQueryString('/a?n=1&n=%&m')).toEqual({ n: '%', m: '' })
  expect(toPageUrl('/a?b=1', 'c=2')).toBe('/a?b=1&c=2')
})

test.each(['', ' https://a.example/pages/a', 'Weixin://x'])('"%s" is no page of the app', async (path) => {
  await expect(resolver(path).resolve('a')).rejects.toThrow('中转地址不是小程序页面路径')
})
