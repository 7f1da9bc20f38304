// @vitest-environment node
import { expect, test } from 'vitest'
import { startTestServer } from '../testing.ts'

test('a guest is offered the tools, with pictures and pages that exist', async () => {
  const server = await startTestServer()
  const { data } = await server.call('/api/product/olvo/query/v2', { channel: 'dalvo' })
  const icons = await (await fetch(`${server.url}/qz-config/common/olvo-v3.json`)).json()
  // Searching the JSON text finds addresses at any depth. Targets such as `pages/index/index` have
  // no origin, so they aren't fetched.
  const addresses = JSON.stringify([data, icons]).match(/http:[^"]+/g)!
  const stored = data.list.map(({ name }: { name: string }) => `${server.url}/cos/common/images/${name}.png`)
  const answers = await Promise.all([...addresses, ...stored, `${server.url}/assets/vxbl/images/share/toolbox.png`].map(address => fetch(address)))
  expect(answers.filter(answer => !answer.ok).map(answer => answer.url)).toEqual([])
  // Each row of the list has one picture address, so a higher count shows that targets or icons
  // were matched, too.
  expect(addresses.length).toBeGreaterThan(data.list.length)
  await server.close()
})
