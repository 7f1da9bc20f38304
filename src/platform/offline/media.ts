import { registerRoute } from 'workbox-routing'
import { withinTime } from '../timeLimit'
import { MEDIA_CACHE } from './mediaCache'

const MEDIA = /\.(?:png|jpe?g|gif|svg|webp|mp3|ttf|woff2?)$/i
const DAY = 24 * 3_600_000
const MEGABYTE = 1024 * 1024
/** What the app may take up altogether, and what it leaves free on a device that is nearly full. */
const MOST = 100 * MEGABYTE
const RESERVE = 200 * MEGABYTE
/** About as much, for Safari before 17, which tells no sizes. */
const MOST_FILES = 600
const GONE_AT_ONCE = 20
/** Milliseconds without an answer after which a copy does. */
const PATIENCE = 5000

/** Lets pictures and sounds that were seen or heard be there without a network, too. With one they come from where they always did. */
export function keepMedia(places: readonly string[]): void {
  registerRoute(
    ({ url }) => !url.search && MEDIA.test(url.pathname) && places.some(place => url.href.startsWith(place)),
    async ({ request, event }) => {
      const coming = fetch(request)
      // Also when it comes too late for the page.
      event.waitUntil(coming.then(answer => keep(request.url, answer)).catch(() => {}))
      try {
        return await withinTime(PATIENCE, coming)
      }
      catch {
        const kept = await (await caches.open(MEDIA_CACHE)).match(request.url)
        return kept ? part(kept, request.headers.get('range')) : coming
      }
    },
  )
}

/** Players ask for parts, though the first one is mostly the whole sound. */
function isWhole({ status, headers }: Response): boolean {
  const [, last, size] = /^bytes 0-(\d+)\/(\d+)$/.exec(headers.get('content-range') ?? '') ?? []
  return status === 200 || (!!last && Number(last) + 1 === Number(size))
}

/** Of the whole file, if its host tells. */
const sizeOf = ({ headers }: Response): string => /\d*$/.exec(headers.get('content-range') ?? headers.get('content-length') ?? '')![0]

/** What was made anew may still have its old address. */
const isFresh = ({ headers }: Response, answer: Response): boolean => Date.now() - Number(headers.get('x-kept')) < DAY && headers.get('x-size') === sizeOf(answer)

/** Without its whole content at hand the file is fetched once more, mostly from the browser's own memory. */
async function keep(address: string, answer: Response): Promise<void> {
  // Those of other hosts don't tell whether they are good.
  if (!answer.ok && answer.type !== 'opaque') return
  const copy = isWhole(answer) ? answer.clone() : undefined
  const cache = await caches.open(MEDIA_CACHE)
  const known = await cache.match(address)
  if (known && isFresh(known, answer)) return
  const whole = copy ?? await fetch(address)
  if (!whole.ok) return
  const content = await whole.blob()
  await cache.put(address, new Response(content, { headers: { 'content-type': content.type, 'x-kept': String(Date.now()), 'x-size': sizeOf(answer) } }))
  await makeRoom(cache)
}

/** A pupil's work always finds room on the device: pictures and sounds go first, the oldest ones before the others. */
async function makeRoom(cache: Cache): Promise<void> {
  if (!await isRoomScarce(cache)) return
  const oldest = (await cache.keys()).slice(0, GONE_AT_ONCE)
  await Promise.all(oldest.map(request => cache.delete(request)))
}

async function isRoomScarce(cache: Cache): Promise<boolean> {
  const storage: Partial<StorageManager> = navigator.storage
  if (!storage.estimate) return (await cache.keys()).length > MOST_FILES
  const { usage = 0, quota = Infinity } = await storage.estimate()
  return usage >= MOST || quota - usage <= RESERVE
}

async function part(whole: Response, range: string | null): Promise<Response> {
  const [, start, end] = /^bytes=(\d+)-(\d*)$/.exec(range ?? '') ?? []
  if (!start) return whole
  const content = await whole.blob()
  const last = Math.min(Number(end || Infinity), content.size - 1)
  return new Response(content.slice(Number(start), last + 1), {
    status: 206,
    headers: { 'content-type': content.type, 'content-range': `bytes ${start}-${last}/${content.size}` },
  })
}
