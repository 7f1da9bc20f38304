import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { extname, join, relative, sep } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import type { FastifyInstance } from 'fastify'

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.wasm': 'application/wasm',
}
const COMPRESSIBLE = new Set(['.html', '.js', '.css', '.json', '.svg', '.wasm'])

const compressors = {
  // The app fetches all files when it is opened first. A higher quality saves half a percent and takes 30 ms for each of them.
  br: (bytes: Buffer) => promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: 6 } }),
  gzip: (bytes: Buffer) => promisify(gzip)(bytes),
}
type Encoding = keyof typeof compressors

/** Only the app's own code runs. What records lies in memory (`blob:`), and Safari 15 takes its WebAssembly for `eval`. */
const RULES = "script-src 'self' blob: 'unsafe-eval'; object-src 'none'; base-uri 'self'"

/** The files of the built app by their addresses. */
export function readSite(dist: string): Map<string, Buffer> {
  const files = existsSync(dist)
    ? readdirSync(dist, { recursive: true, withFileTypes: true }).filter(entry => entry.isFile()).map(entry => join(entry.parentPath, entry.name))
    : []
  return new Map(files.map(file => ['/' + relative(dist, file).split(sep).join('/'), readFileSync(file)]))
}

/** The built app, kept in memory and compressed once. */
export function serveSite(app: FastifyInstance, site: Map<string, Buffer>): void {
  for (const [address, bytes] of site) {
    const type = extname(address)
    const compressed = new Map<Encoding, Promise<Buffer>>()

    const variant = (encoding: Encoding) => {
      if (!compressed.has(encoding)) compressed.set(encoding, compressors[encoding](bytes))
      return compressed.get(encoding)!
    }

    app.get(address === '/index.html' ? '/' : address, async (request, reply) => {
      const accepted = String(request.headers['accept-encoding'] ?? '')
      const encoding = COMPRESSIBLE.has(type) ? (['br', 'gzip'] as const).find(name => accepted.includes(name)) : undefined
      // Names under /app/ change with their content.
      reply.header('cache-control', address.startsWith('/app/') ? 'public, max-age=31536000, immutable' : 'no-cache')
      if (type === '.html') reply.header('content-security-policy', RULES)
      reply.header('vary', 'accept-encoding').type(TYPES[type] ?? 'application/octet-stream')
      if (!encoding) return reply.send(bytes)
      return reply.header('content-encoding', encoding).send(await variant(encoding))
    })
  }
}
