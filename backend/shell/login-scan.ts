import { createHash, randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { toString } from 'qrcode'
import type { LoginQr, QrStatus } from '../../src/core/login/answers.ts'
import { type Call, defineFamily, type Whole } from '../family.ts'
import type { Account } from '../accounts.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

interface Scene { expires: number, /** Set once somebody has confirmed. */ userid?: number }

const LIFETIME = 5 * 60

const scenesOf = defineCollection<Scene>('login-scenes')

/** What the picture shows. It can't be turned back, so whoever photographs it is not handed the session. */
const ticketOf = (scene: unknown) => createHash('sha256').update(String(scene)).digest('hex').slice(0, 32)

const linkOf = (world: World, ticket: string) => `${world.origin}/phone/scan?ticket=${ticket}`

function openScene(world: World, ticket: unknown): Scene | null {
  const scene = scenesOf(world).get(String(ticket))
  return scene && scene.expires > Date.now() ? scene : null
}

async function createCode({ world }: Call<Account | null>): Promise<Whole<LoginQr>> {
  const scenes = scenesOf(world)
  for (const [ticket, { expires }] of scenes.entries()) {
    if (expires < Date.now()) scenes.delete(ticket)
  }
  const scene = randomBytes(16).toString('hex')
  const ticket = ticketOf(scene)
  scenes.put(ticket, { expires: Date.now() + LIFETIME * 1000 })
  // As a PNG it would take the server twenty times as long, and a whole school signs in at eight o'clock.
  const drawing = await toString(linkOf(world, ticket), { type: 'svg', margin: 0, width: 480 })
  return { qrcode_image: `data:image/svg+xml,${encodeURIComponent(drawing)}`, scene, ttl: LIFETIME }
}

function checkCode({ params, world }: Call<Account | null>): QrStatus {
  const ticket = ticketOf(params.scene)
  const scene = openScene(world, ticket)
  if (!scene) return { login_status: 'expired' }
  if (!scene.userid) return { login_status: 'waiting' }
  // This answer may be lost, so whoever asks again hears it, too. Only the device that shows the code knows its secret.
  return { login_status: 'success', userinfo: world.accounts.openSession(scene.userid) }
}

export const family = defineFamily({
  anyone: {
    '/api/product/wx/tmp/qrcode/gen': createCode,
    '/api/product/wx/qrcode/login': checkCode,
  },
  http(app, world) {
    app.get('/phone/scan', async (request, reply) => {
      // Who has no camera opens the address alone: that scans the code shown last.
      const newest = scenesOf(world).entries().filter(([, { userid }]) => !userid).at(-1)?.[0]
      if (newest && !(request.query as { ticket?: string }).ticket) return reply.redirect(linkOf(world, newest))
      return reply.type('text/html; charset=utf-8').send(readFileSync(new URL('./pages/scan.html', import.meta.url)))
    })
    app.post('/phone/scan/confirm', async (request, reply) => {
      const { ticket, account } = (request.body ?? {}) as { ticket?: string, account?: number }
      const scene = openScene(world, ticket)
      const user = world.accounts.find(Number(account))
      // Who confirms once more has missed the answer.
      if (!scene || !user || scene.userid && scene.userid !== user.userid) return reply.code(410).send({ error: '二维码已过期' })
      scenesOf(world).put(String(ticket), { ...scene, userid: user.userid })
      return { confirmed: true }
    })
  },
  controls: {
    'expire-scans': (_, world) => {
      for (const [ticket, scene] of scenesOf(world).entries()) scenesOf(world).put(ticket, { ...scene, expires: 0 })
    },
  },
})
