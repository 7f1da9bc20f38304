// @vitest-environment node
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

/**
 * A function, because the server and its data folder exist only once beforeAll has run.
 */
const file = () => join(server.data, 'adverts.json')
const namesAt = async (code: string, who = '班级学生') =>
  (await server.call<{ name: string }[]>('/api/product/advert/get', { code }, (await server.signIn(who)).token)).data.map(({ name }) => name)

test('every placement has adverts, and each advert its picture', async () => {
  const { adverts, placements } = JSON.parse(readFileSync(new URL('adverts.json', import.meta.url), 'utf8'))
  const known = new Set(adverts.map(({ id }: { id: number }) => id))
  // Collects the id lists that are empty or name an unknown advert, so a failure shows the
  // offending ids.
  expect(Object.values<number[]>(placements).filter(ids => !ids.length || ids.some(id => !known.has(id)))).toEqual([])
  // An advert without a wide picture gives its ordinary one twice, so undefined never becomes part
  // of an address.
  const addresses: string[] = adverts.flatMap(({ image_url, wide_image_url = image_url }: Record<string, string>) => [image_url, wide_image_url])
  const pictures = await Promise.all(addresses.map(async address => (await fetch(server.url + address)).status))
  expect(pictures.every(status => status === 200)).toBe(true)
})

test('no advert that is shown leads out of the app', () => {
  const { adverts, placements } = JSON.parse(readFileSync(new URL('adverts.json', import.meta.url), 'utf8'))
  const leadsOut = (id: number) => adverts.find((advert: { id: number }) => advert.id === id).nav_type !== 'navigate'
  expect(Object.keys(placements).filter(code => placements[code].some(leadsOut))).toEqual([])
})

test('an edited file counts at once, a damaged one shows nothing, and a partner\'s member never sees adverts', async () => {
  expect(await namesAt('AD_HOME_TOP')).toEqual(['清晨读一读'])
  // Every object inherits `toString`, so this placement stays empty only because advertsFor asks
  // for own properties. Without that it would take the inherited function for a list of ids.
  expect([await namesAt('AD_HOME_TOP', '渠道会员'), await namesAt('toString')]).toEqual([[], []])
  // No advert has the id 2, so the placement must skip it and still show the first one.
  writeFileSync(file(), JSON.stringify({ adverts: [{ id: 1, name: '新的', image_url: '/a.png' }], placements: { AD_HOME_TOP: [1, 2] } }))
  expect(await namesAt('AD_HOME_TOP')).toEqual(['新的'])
  // Keeps the error that readPlan logs for the damaged file out of the test's output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  writeFileSync(file(), '{')
  expect(await namesAt('AD_HOME_TOP')).toEqual([])
})
