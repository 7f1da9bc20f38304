import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import type { Account } from './accounts.ts'
import { type Call, type Family, type Params, Refusal } from './family.ts'
import { isSigned } from './signature.ts'
import type { World } from './world.ts'

const SESSION_ENDED = 601
const OLDEST_CALL = 24 * 60 * 60

interface Endpoint { guests: boolean, handle(call: Call): unknown }

function collectEndpoints(families: Family[]): Map<string, Endpoint> {
  const endpoints = new Map<string, Endpoint>()
  const add = (calls: Record<string, unknown> = {}, guests: boolean) => {
    for (const [path, handle] of Object.entries(calls)) {
      if (endpoints.has(path)) throw new Error(`Two families answer ${path}`)
      endpoints.set(path, { guests, handle: handle as Endpoint['handle'] })
    }
  }
  for (const family of families) {
    add(family.signedIn, false)
    add(family.anyone, true)
  }
  return endpoints
}

/** The one door of all signed calls: checks the signature, finds the user by the session's token, and wraps the answer. */
export function serveApi(app: FastifyInstance, families: Family[], world: World, signSecret: string): void {
  const endpoints = collectEndpoints(families)

  function answer(path: string, params: Params, user: Account | null, token: string): unknown {
    if (!isSigned(params, signSecret)) throw new Refusal(403, '请求签名错误，请更新应用后重试')
    if (Math.abs(Date.now() / 1000 - Number(params.timestamp)) > OLDEST_CALL) throw new Refusal(403, '设备时间不正确，请校准后重试')
    const endpoint = endpoints.get(path)
    if (!endpoint) throw new Refusal(404, '请求的内容不存在')
    // A token that holds no longer is told even to calls that guests may make, or the app would go on as somebody else.
    if (!user && (token || !endpoint.guests)) throw new Refusal(SESSION_ENDED, '登录已失效，请重新登录')
    return endpoint.handle({ params, user: user as Account, world })
  }

  app.post('/api/*', async (request: FastifyRequest, reply: FastifyReply) => {
    const path = request.url.split('?')[0]!
    const params = (typeof request.body === 'object' && request.body !== null ? request.body : {}) as Params
    const token = /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1] ?? ''
    const user = token ? world.accounts.ofToken(token) : null

    const planned = world.controls?.next(path)
    if (planned?.kind === 'delay') await new Promise(resolve => setTimeout(resolve, planned.ms))
    if (planned?.kind === 'drop') {
      reply.hijack()
      request.raw.socket.destroy()
      return
    }

    let body: { code: number, msg: string, data: unknown }
    try {
      if (planned?.kind === 'answer') throw new Refusal(planned.code, planned.msg, planned.data)
      body = { code: 200, msg: 'success', data: await answer(path, params, user, token) ?? null }
    }
    catch (error) {
      if (!(error instanceof Refusal)) console.error(`${path} failed:`, error)
      body = error instanceof Refusal ? { code: error.code, msg: error.message, data: error.data } : { code: 500, msg: '服务开小差了，请稍后重试', data: null }
    }
    const { sign: _, ...told } = params
    world.controls?.record({ path, params: told, userid: user?.userid ?? null, code: body.code, at: Date.now() })
    return reply.send(body)
  })
}
