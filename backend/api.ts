import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import type { FastifyError, FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { type Account, tokenIn } from './accounts.ts'
import { tooMuch } from './bodies.ts'
import { createClockWatch } from './clockWatch.ts'
import { type Call, type Family, type Params, Refusal } from './family.ts'
import { createRepeats } from './repeats.ts'
import { ASKS_FOR_ITSELF, keepSession } from './sessionCookie.ts'
import { isSigned } from './signature.ts'
import { sendAnswer } from './steering.ts'
import type { World } from './world.ts'

const SESSION_ENDED = 601
const UNAUTHORIZED = 401
const UPGRADE_REQUIRED = 426
const TOO_LARGE = 413
const OLDEST_CALL = 24 * 60 * 60

/** The app sends thirty at most. */
const MOST_MEMBERS = 100

/** Before anything else is done with it: to work out the signature of thousands of members takes its time. */
function paramsOf(body: unknown): Params {
  if (typeof body !== 'object' || body === null) return {}
  if (Array.isArray(body) || Object.keys(body).length > MOST_MEMBERS) throw tooMuch()
  return body
}

/** The app sends some thousand entries at most: the characters of a long text. */
const LONGEST_LIST = 5000

/** Where a number is wanted, a list of half a million would be spelled out for each row that it is compared with. */
const isTooLong = (value: unknown) => Array.isArray(value) && value.flat(Infinity).length > LONGEST_LIST

/** A thousand words by their ids, or five times the longest text that is read aloud. */
const LONGEST_TEXT = 10_000

/** As many ids as a list may have, each with six digits. */
const LONGEST_TEXTS = 7 * LONGEST_LIST

const lengthOf = (texts: unknown[]) => texts.reduce((sum: number, text) => sum + (typeof text === 'string' ? text.length : 0), 0)

/** Whatever a text is meant for, somebody would keep it: a title, the name of a file, the key of a repeated call. A list in its place would be spelled out. */
function holdsLongText(value: unknown, isInList = false): boolean {
  if (typeof value === 'string') return value.length > LONGEST_TEXT
  if (typeof value !== 'object' || value === null) return false
  const isList = Array.isArray(value)
  if (isList && !isInList && lengthOf(value.flat(Infinity)) > LONGEST_TEXTS) return true
  return Object.entries(value).some(([name, each]) => name.length > LONGEST_TEXT || holdsLongText(each, isList))
}

/** The list of three hundred poems takes a slow line a second, and packed a fifth of it. Short answers gain nothing. */
const WORTH_PACKING = 2000

async function pack({ headers }: FastifyRequest, reply: FastifyReply, answer: unknown): Promise<unknown> {
  if (typeof answer !== 'string' || answer.length < WORTH_PACKING || !headers['accept-encoding']?.includes('gzip')) return answer
  reply.header('content-encoding', 'gzip').removeHeader('content-length')
  return promisify(gzip)(answer)
}

const refused = (code: number, msg: string) => ({ code, msg, data: null })
const tooLarge = '请求的内容太大了'
const sessionEnded = '登录已失效，请重新登录'
const broken = refused(500, '服务开小差了，请稍后重试')

function unreadable(statusCode: number) {
  if (statusCode >= 500) return broken
  if (statusCode === UNAUTHORIZED) return refused(SESSION_ENDED, sessionEnded)
  return statusCode === TOO_LARGE ? refused(TOO_LARGE, tooLarge) : refused(UPGRADE_REQUIRED, '请求格式错误，请更新应用后重试')
}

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
  const once = createRepeats(world)
  const compareClocks = createClockWatch()

  /** Checks the call and finds what answers it. A call that is turned away here may be welcome later. */
  function admit(path: string, params: Params, user: Account | null, token: string): () => unknown {
    if (!isSigned(params, signSecret)) throw new Refusal(403, '请求签名错误，请更新应用后重试')
    const sender = user ?? world.accounts.whoHad(token)
    if (sender) compareClocks(sender, Number(params.timestamp))
    const age = Math.abs(Date.now() / 1000 - Number(params.timestamp))
    if (Number.isNaN(age) || age > OLDEST_CALL) throw new Refusal(403, '设备时间不正确，请校准后重试')
    if (Object.values(params).some(isTooLong) || holdsLongText(params)) throw new Refusal(TOO_LARGE, tooLarge)
    const endpoint = endpoints.get(path)
    if (!endpoint) throw new Refusal(404, '请求的内容不存在')
    // A token that holds no longer is told even to calls that guests may make, or the app would go on as somebody else.
    if (!user && (token || !endpoint.guests)) throw new Refusal(SESSION_ENDED, sessionEnded)
    const handle = () => endpoint.handle({ params, user: user as Account, world })
    // A record and its practice row, its stars and the answer that a repetition gets: all of it is kept, or nothing.
    return () => user && params.repeat_key ? once(`${user.userid} ${path} ${params.repeat_key}`, handle) : world.store.together(handle)
  }

  async function receive(request: FastifyRequest, reply: FastifyReply) {
    const path = request.url.split('?')[0]!
    const params = paramsOf(request.body)
    const token = tokenIn(request.headers)
    const user = token ? world.accounts.ofToken(token) : null
    if (user && path === ASKS_FOR_ITSELF) keepSession(request, reply, token)

    // Where a child's work is missing, what became of it is found by this.
    const call = `${user?.userid ?? 'guest'} ${path}`
    const { sign: _, ...told } = params
    const { authorization: __, cookie: ___, ...headers } = request.headers
    return sendAnswer(reply, world, { path, params: told, headers, userid: user?.userid ?? null }, async () => {
      let isAdmitted = false
      try {
        const answer = admit(path, params, user, token)
        isAdmitted = true
        return { code: 200, msg: 'success', data: await answer() ?? null }
      }
      catch (error) {
        if (error instanceof Refusal) {
          world.tell(`refused ${call}: ${error.code} ${error.message}`)
          return { code: error.code, msg: error.message, data: error.data, ...isAdmitted && { final: true } }
        }
        console.error(`${call} failed:`, error)
        return broken
      }
    })
  }

  void app.register(async (door) => {
    door.addHook('onSend', pack)
    door.post('/*', receive)
    door.setNotFoundHandler((_, reply) => reply.code(200).send(refused(404, '请求的内容不存在')))
    // Bodies that can't be read never reach a handler. A later version of app or server may understand one another.
    door.setErrorHandler(({ statusCode = 500 }: FastifyError, _, reply) => reply.code(200).send(unreadable(statusCode)))
  }, { prefix: '/api' })
}
