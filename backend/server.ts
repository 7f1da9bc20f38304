import fastifyStatic from '@fastify/static'
import Fastify, { type FastifyReply } from 'fastify'
import { serveApi } from './api.ts'
import { LARGEST_CALL, limitBodies } from './bodies.ts'
import { serveControls } from './controlDoor.ts'
import type { Family } from './family.ts'
import { readSite, serveSite } from './site.ts'
import { serveSockets } from './sockets.ts'
import { upgrade } from './upgrades.ts'
import { createWorld, type World } from './world.ts'

export interface ServerOptions {
  /** 0 takes any free port. */
  port: number
  host?: string
  /** Folder of everything that is remembered. */
  data: string
  signSecret: string
  /** Lets tests steer the server; only ever from this machine. */
  controls?: boolean
  /** Where the app reaches this server, when something stands between them. */
  address?: string
  /** Hears, a line each, what the app reports and what is refused. */
  tell?(line: string): void
  /** Another speech service scores the readings. */
  speechElsewhere?: boolean
  /** Fills the store before anybody calls, for tests and measurements. */
  prepare?(world: World): void
  /** Folder of the built app. */
  dist?: string
}

interface RunningServer { url: string, port: number, close(): Promise<void> }

/** Files are what their type says, and other sites learn no more of a page than its server. */
const EVERYWHERE = { 'x-content-type-options': 'nosniff', 'referrer-policy': 'strict-origin-when-cross-origin' }

/** Posters and shared cards take in pictures, also where the app was opened under another name of this machine. */
const allowDrawing = (reply: FastifyReply) => void reply.header('access-control-allow-origin', '*')

export async function startServer(options: ServerOptions): Promise<RunningServer> {
  // The subjects say what there is to store, so they come before the store.
  // Named at run time: a change in one of them would otherwise touch every test that starts a server.
  const families: Family[] = Object.values(await import(new URL('families.ts', import.meta.url).href))
  const world = createWorld(options.data, !!options.controls)
  world.hearsReadings = !options.speechElsewhere
  if (options.tell) world.tell = options.tell
  options.prepare?.(world)
  // Before the upgrade, which may take long: a second start empties the folder meanwhile, and builds the app anew.
  const site = options.dist ? readSite(options.dist) : undefined
  upgrade(world)
  const app = Fastify({ bodyLimit: LARGEST_CALL, forceCloseConnections: true })

  limitBodies(app, world)
  app.addHook('onError', async ({ url }, _, error) => {
    if ((error.statusCode ?? 500) >= 500) console.error(`${url.split('?')[0]} failed:`, error)
  })
  app.addHook('onRequest', async (_, reply) => void reply.headers(EVERYWHERE))
  serveApi(app, families, world, options.signSecret)
  for (const family of families) {
    for (const [path, read] of Object.entries(family.files ?? {})) {
      app.get(path, async (_, reply) => reply.header('cache-control', 'no-cache').send(await read(world)))
    }
    for (const [prefix, root] of Object.entries(family.folders ?? {})) {
      await app.register(fastifyStatic, { prefix, root, decorateReply: false, index: false, maxAge: '1h', setHeaders: allowDrawing })
    }
    family.http?.(app, world)
  }
  if (world.controls) serveControls(app, families, world)
  if (site) serveSite(app, site)
  app.setNotFoundHandler((_, reply) => reply.code(404).type('text/plain; charset=utf-8').send('没有这个地址'))

  const sockets = serveSockets(app.server, families, world)
  await app.listen({ port: options.port, host: options.host ?? 'localhost' })
  world.blobs.tidy().catch(error => console.error('What nobody needs any more stays on the disk:', error))
  const { port } = app.server.address() as { port: number }
  world.origin = options.address ?? `http://localhost:${port}`

  return {
    port,
    url: world.origin,
    async close() {
      for (const socket of sockets.clients) socket.terminate()
      await app.close()
      world.store.close()
    },
  }
}
