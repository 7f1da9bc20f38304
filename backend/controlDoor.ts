/*
 * Puts one POST route below /__test/ for each control, first the common ones and then those of the
 * families, so that a test can steer a running server over HTTP. The caller's address is checked
 * before the body reaches a control, and the control works on the same world as the server itself.
 */
import type { FastifyInstance } from 'fastify'
import type { Family, Params } from './family.ts'
import type { World } from './world.ts'

/**
 * The last form is an IPv4 loopback address as a socket that listens on IPv6 reports it.
 */
const LOOPBACK = /^(?:127\.|::1$|::ffff:127\.)/

type Control = (body: Params, world: World) => unknown

/** What every test needs; families add their own. */
const common: Record<string, Control> = {
  'sign-in': ({ name }, world) => {
    const account = world.accounts.findByName(name)
    if (!account) throw new Error(`There is no account "${name}"`)
    return world.accounts.openSession(account.userid)
  },
  'revoke': (who, world) => world.accounts.revoke(who),
  'plan': ({ path, outcome, times }, world) => world.controls!.plan(path, outcome, times),
  'calls': ({ path }, world) => world.controls!.calls(path),
  'reset': (_, world) => {
    world.controls!.reset()
    world.store.clear()
  },
}

export function serveControls(app: FastifyInstance, families: Family[], world: World): void {
  // A name that is taken already is refused by the router.
  for (const [name, control] of [common, ...families.map(family => family.controls ?? {})].flatMap(controls => Object.entries(controls))) {
    app.post(`/__test/${name}`, async (request, reply) => {
      if (!LOOPBACK.test(request.ip)) return reply.code(403).send({ error: 'Only from this machine' })
      // A control that gives nothing answers null, because JSON would drop an undefined `result`
      // altogether.
      return reply.send({ result: await control((request.body ?? {}) as Params, world) ?? null })
    })
  }
}
