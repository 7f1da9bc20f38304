// @vitest-environment node
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, createServer } from 'vite'
import { afterAll, expect, test } from 'vitest'
import { artworkPng } from './artwork'

/**
 * Both tests share this folder: a whole Vite project with one bare page, into which the build
 * writes its own dist folder.
 */
const root = mkdtempSync(join(tmpdir(), 'artwork-'))
writeFileSync(join(root, 'index.html'), '<p></p>')
afterAll(() => rmSync(root, { recursive: true }))

/**
 * Without a config file Vite takes its plugins from here alone, so the pictures can only come from
 * artworkPng.
 */
const options = { root, configFile: false as const, logLevel: 'silent' as const, plugins: [artworkPng()] }
// A PNG says its kind in the first bytes and its width and height from byte 16.
const describe = (file: Buffer) => [file.toString('latin1', 1, 4), file.readUInt32BE(16), file.readUInt32BE(20)]

test('the built app holds the drawings as PNG files', async () => {
  await build(options)
  expect(describe(readFileSync(join(root, 'dist/static/share-cover.png')))).toEqual(['PNG', 750, 600])
})

test('the development server draws the same pictures and leaves other paths alone', async () => {
  // Port 0 lets the system choose a free port, so the address is known only after listen, from
  // resolvedUrls.
  const server = await createServer({ ...options, server: { host: '127.0.0.1', port: 0 } })
  await server.listen()
  const origin = server.resolvedUrls!.local[0]!
  // The query has to be cut off before the path is compared with the drawings.
  const picture = await fetch(new URL('/static/share-cover.png?v=2', origin))
  const bytes = Buffer.from(await picture.arrayBuffer())
  const absent = await fetch(new URL('/static/none.png', origin))
  // Closed before the expectations, so that a failing one doesn't leave the server running.
  await server.close()
  expect(picture.headers.get('content-type')).toBe('image/png')
  expect(describe(bytes)).toEqual(['PNG', 750, 600])
  expect(absent.headers.get('content-type')).not.toBe('image/png')
})
