import { PrecacheController, PrecacheRoute } from 'workbox-precaching'
import { registerRoute } from 'workbox-routing'
import { fetchWhileItComes } from '../steadyFetch'
import { scope } from './scope'

export interface ProgramFile { url: string, revision: string | null }

/** Many browsers have six connections to a server. The page that a pupil opens meanwhile needs some of them. */
const AT_A_TIME = 3

/**
 * Keeps the app's own files on the device and answers with them. A newer worker fetches its files beside them and waits until
 * no page of this one is left.
 */
export function keepProgram(files: ProgramFile[]): void {
  const program = new PrecacheController()
  program.addToCacheList(files)
  // Links into the app carry a query, as of the bookshop that a pupil comes from.
  registerRoute(new PrecacheRoute(program, { ignoreURLParametersMatching: [/./], cleanURLs: false }))
  scope.addEventListener('install', event => event.waitUntil(fetchFiles(program)))
  scope.addEventListener('message', event => event.waitUntil(answerPage(event, files)))
  scope.addEventListener('activate', (event) => {
    void program.activate(event)
    // From then on the first visit, too, goes on without a network.
    event.waitUntil(scope.clients.claim())
  })
}

/** Takes over when a page asks for it, unless others are open: somebody may be reading there. Tells the name of the version, or nothing. */
async function answerPage({ data, ports }: MessageEvent, files: ProgramFile[]): Promise<void> {
  const pages = await scope.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const isFree = pages.length === 1
  // The first page names the files of its version, and they the others.
  ports[0]!.postMessage(isFree ? files.find(({ url }) => url === '/')!.revision : null)
  if (isFree && data === 'take over') await scope.skipWaiting()
}

/**
 * The library's own `install` fetches one file after the other, which takes a minute where each answer takes its time. It also waits
 * for what hangs, and the browser lets a page that needs the same file wait with it.
 */
async function fetchFiles(program: PrecacheController): Promise<void> {
  const cache = await caches.open(program.strategy.cacheName)
  const files = program.getURLsToCacheKeys().entries()
  await Promise.all(Array.from({ length: AT_A_TIME }, async () => {
    for (const [url, cacheKey] of files) {
      if (await cache.match(cacheKey)) continue
      // A name that stays the same may stand for an older file in the browser's memory.
      const request = new Request(url, { cache: url === cacheKey ? 'default' : 'reload' })
      const answer = await fetchWhileItComes(request)
      if (!answer.ok) throw new Error(`${url} answered ${answer.status}`)
      await cache.put(cacheKey, answer)
    }
  }))
}
