// @vitest-environment node
import { spawnSync } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { expect, test } from 'vitest'
import { Store } from './store.ts'

test('a start beside one that still brings the data up to date asks for patience, and never to move the data away', () => {
  const data = mkdtempSync(join(tmpdir(), 'voxbell-'))
  const store = new Store(join(data, 'voxbell.db'))
  // `spawnSync` blocks until the child has ended, so the whole start happens inside `together`,
  // while this store is still busy with the same file.
  store.together(() => {
    const main = fileURLToPath(new URL('main.ts', import.meta.url))
    const { status, stderr } = spawnSync(process.execPath, ['--import', 'tsx', main], { encoding: 'utf8', timeout: 50_000, env: { ...process.env, VOXBELL_DATA: data } })
    // Status 1 alone would prove little, as a missing signing key ends with it too. A child
    // stopped by the timeout has null instead.
    expect([status, stderr]).toEqual([1, expect.stringContaining('Another Voxbell')])
    expect(stderr).not.toContain('move it away')
  })
  store.close()
})
