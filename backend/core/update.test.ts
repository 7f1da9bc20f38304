// @vitest-environment node
import { expect, test } from 'vitest'
import { startTestServer } from '../testing.ts'

test('a new release is told to packages and by the store', async () => {
  const server = await startTestServer()
  // Asks anew each time, first the call for packages, then the store's lookup.
  const told = async () => {
    const store = await (await fetch(`${server.url}/phone/app-store/lookup?id=1000000001&country=cn`)).json() as { results: { version: string }[] }
    return [(await server.call('/api/product/app/update/query')).data.version_code, store.results[0]!.version]
  }
  expect(await told()).toEqual([100, '1.0.0'])
  // Only the number and name are given; the download link stays that of the installed version.
  await server.control('release', { version_code: 110, version_name: '1.1.0' })
  expect(await told()).toEqual([110, '1.1.0'])
  await server.close()
})
