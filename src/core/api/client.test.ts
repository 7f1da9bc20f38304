/*
 * Runs the client against a transport, a cache and a session that are made up here. A request
 * takes the next entry of `answers`, or a plain success once the queue is empty; an Error in the
 * queue is thrown as a network failure. The tests then look at what was sent, what was stored and
 * which callbacks were called. Token, queue and cache are made anew before each test, so their
 * order doesn't matter.
 */
import { createHash } from 'node:crypto'
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiClient } from './client'
import { ApiError, LoginRequiredError } from './errors'

const SECRET = '0123456789ABCDEF0123456789ABCDEF'
const PATH = '/api/product/share/detail'
const md5 = (text: string) => createHash('md5').update(text).digest('hex').toUpperCase()

let token: string
let answers: unknown[]
let cache: Map<string, unknown>
const send = vi.fn()
const clearToken = vi.fn()
const onRequestError = vi.fn()
const onAdmission = vi.fn()

const client = () => new ApiClient({
  config: { host: 'https://host', signSecret: SECRET, productId: 'vxbl', version: '1.0' },
  transport: { request: send },
  storage: { getCache: <T>(key: string) => (cache.get(key) ?? null) as T | null, setCache: (key, value) => void cache.set(key, value) },
  // Read at the time of the call, so that a test can change the session while a request is on its
  // way.
  getToken: () => token,
  clearToken,
  // Signing in fails here, so a call whose session has ended can't go on to a second try.
  authenticate: () => Promise.reject(new LoginRequiredError()),
  onRequestError,
  onAdmission,
  device: () => ({ platform: 'android', versionCode: 100 }),
  // The fraction shows that the timestamp is rounded down: 1700000000 is sent.
  clock: () => 1700000000.9,
})

beforeEach(() => {
  token = 'secret'
  answers = []
  cache = new Map()
  vi.clearAllMocks()
  // Set again each time, because the test of the late refusal puts an implementation of its own in
  // its place.
  send.mockImplementation(async () => {
    const answer = answers.shift() ?? { code: 200, msg: '', data: { n: 1 } }
    if (answer instanceof Error) throw answer
    return { statusCode: 200, data: answer }
  })
})

test('sends the normalised parameters with a signature over their texts and numbers', async () => {
  // `a` and `b` have no value and are dropped. The given platform wins over the '6' that an
  // Android device would send.
  await client().request(PATH, { a: null, b: NaN, c: true, d: ' x ', e: [1, 2], platform: '9', Z: 'z' })
  const { data, header } = send.mock.calls[0]![0]
  const { sign, ...body } = data
  expect(body).toEqual({ v: '1.0', platform: '9', product_id: 'vxbl', timestamp: 1700000000, app_version: 100, c: 1, d: 'x', e: [1, 2], Z: 'z' })
  // `Z` comes first because capitals have lower character codes. The array `e` is sent, but isn't
  // part of the signed text.
  expect(sign).toBe(md5(`Zzapp_version100c1dxplatform9product_idvxbltimestamp1700000000v1.0${SECRET}`))
  expect(header.Authorization).toBe('Bearer secret')
})

test('equal cached calls share one request; a failure is not kept', async () => {
  const api = client()
  const options = { cache: { durationMs: 1000, keyFields: ['type'] }, transformResponseData: (data: unknown) => ({ was: data }) }
  // One failure is enough for both calls, as they share the request. The next pair finds the queue
  // empty and succeeds, which makes two requests in all.
  answers = [new Error('offline')]
  const failed = await Promise.allSettled([api.request(PATH, { type: 5 }, options), api.request(PATH, { type: 5 }, options)])
  expect(failed.map(result => result.status)).toEqual(['rejected', 'rejected'])
  const [first, second] = await Promise.all([api.request(PATH, { type: 5 }, options), api.request(PATH, { type: 5 }, options)])
  expect(send).toHaveBeenCalledTimes(2)
  expect(first.data).toEqual({ was: { n: 1 } })
  // One request served both, yet each caller holds an object of its own.
  expect(first).not.toBe(second)
  expect([...cache.keys()]).toEqual([`api:${PATH}:v1:type=5`])
  // This one comes from the cache. Its data is wrapped in `was` once, not twice: the transformed
  // answer is what was stored.
  expect((await api.request(PATH, { type: 5 }, options)).data).toEqual({ was: { n: 1 } })
  expect(send).toHaveBeenCalledTimes(2)
})

test('an answer arrives although the cache is full', async () => {
  // Storing fails as in a browser without room, which must not cost the caller the answer.
  cache.set = () => { throw new Error('QuotaExceededError') }
  await expect(client().request(PATH, {}, { cache: { durationMs: 1000 } })).resolves.toMatchObject({ code: 200 })
})

// The text '200' isn't the number 200, so it counts as a failure, though the error carries it as a
// number. A body that is no object has neither code nor message and ends as code 0 with the
// default words.
test.each([
  ['a text as code', { code: '200', msg: '' }, '请求失败', 200],
  ['the server\'s message', { code: 503, msg: '分数未达标' }, '分数未达标', 503],
  ['a body that is no object', 'Bad gateway', '请求失败', 0],
])('fails with %s', async (_, answer, message, code) => {
  answers = [answer]
  const error = await client().request(PATH).catch((failure: unknown) => failure)
  expect(error).toBeInstanceOf(ApiError)
  expect(error).toMatchObject({ message, code })
  expect(onRequestError).toHaveBeenCalledOnce()
})

test('the words of a server that hears nothing from this device hold until it does', async () => {
  // The first 403 concerns the whole device and is passed on. The success takes it back with an
  // empty text, and the final 403 is about that one call, so it gives an empty text as well.
  answers = [{ code: 403, msg: '设备时间不正确，请校准后重试' }, { code: 200 }, { code: 403, msg: '练习已截止', final: true }]
  for (let call = 0; call < 3; call++) await client().request(PATH).catch(() => {})
  expect(onAdmission.mock.calls).toEqual([['设备时间不正确，请校准后重试'], [''], ['']])
})

test('an ended session signs out and never sends again', async () => {
  // The code comes as text here and still counts as an ended session.
  answers = [{ code: '601', msg: '过期' }]
  await expect(client().request(PATH)).rejects.toBeInstanceOf(LoginRequiredError)
  expect(clearToken).toHaveBeenCalledWith('secret')
  expect(send).toHaveBeenCalledOnce()
  expect(onRequestError).not.toHaveBeenCalled()
})

test('a late refusal of an old token leaves the new session alone', async () => {
  // Somebody signs in while the request is under way, so the refusal belongs to a token that isn't
  // in use any more.
  send.mockImplementation(async () => {
    token = 'newer'
    return { statusCode: 200, data: { code: 601 } }
  })
  await expect(client().request(PATH)).rejects.toThrow('会话已变更，请重新操作')
  expect(clearToken).not.toHaveBeenCalled()
})

test('a guest\'s call without retries fails as any other', async () => {
  token = ''
  answers = [{ code: 601, msg: '请登录' }]
  // With neither a token nor a retry left, the client skips the sign-in and passes on the server's
  // message.
  await expect(client().request(PATH, {}, { authRetries: 0 })).rejects.toMatchObject({ name: 'ApiError', message: '请登录' })
  expect(clearToken).not.toHaveBeenCalled()
})

test('a failure report tells lengths of class codes, not the codes', async () => {
  answers = [{ code: 500, msg: '' }, { code: 500, msg: '' }]
  await client().request('/api/teach/classroom/query', { code: 'AB12' }).catch(() => {})
  await client().request('/api/product/yw/words/get', { book_id: '12', chapter_id: 'x y' }).catch(() => {})
  // The third argument of the report holds the diagnostics. `article_id` was never given, so it is
  // listed as not sent.
  expect(onRequestError.mock.calls.map(call => call[2].fields)).toEqual([
    { code: { type: 'string', sent: true, length: 4 } },
    { book_id: { type: 'string', sent: true, value: '12' }, chapter_id: { type: 'string', sent: true, value: '(non-numeric)' }, article_id: { type: 'undefined', sent: false } },
  ])
})
