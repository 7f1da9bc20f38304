/*
 * Runs the route handler of `keepMedia` without a service worker, against a map that plays the
 * cache, and checks what is kept afterwards.
 */
import { registerRoute } from 'workbox-routing'
import { expect, test, vi } from 'vitest'
import { keepMedia } from './media'

vi.mock('workbox-routing')

const MEGABYTE = 1024 * 1024

/** A device with these files, the host that answers with `content`, and what is kept after the page has asked for one. */
async function ask(url: string, content: string, kept: Map<string, Response>, storage: object = {}) {
  const cache = {
    match: async (address: string) => kept.get(address),
    put: async (address: string, answer: Response) => void kept.set(address, answer),
    keys: async () => [...kept.keys()],
    delete: async (address: string) => kept.delete(address),
  }
  vi.stubGlobal('caches', { open: async () => cache })
  vi.stubGlobal('navigator', { storage })
  // The length is set by hand because a Response made from a string carries none, and the stored
  // size is taken from it.
  vi.stubGlobal('fetch', async () => new Response(content, { headers: { 'content-length': String(content.length) } }))

  keepMedia(['/'])
  // With the router mocked, the handler is simply the second argument of the latest registration.
  const answer = vi.mocked(registerRoute).mock.lastCall![1] as unknown as (call: object) => Promise<Response>
  const keeping: Promise<unknown>[] = []
  await answer({ request: { url }, event: { waitUntil: (work: Promise<unknown>) => keeping.push(work) } })
  // Storing goes on after the page has its answer, so the cache is complete only once this work is
  // done.
  await Promise.all(keeping)
  vi.unstubAllGlobals()
}

// The new file is stored before room is made: 30 become 31, only 10 MB are free, 20 go and 11
// stay. Without an estimate the count decides: 601 is above 600, which leaves 581.
test.each([
  ['is nearly full', { estimate: async () => ({ usage: 50 * MEGABYTE, quota: 60 * MEGABYTE }) }, 30, 11],
  ['has room', { estimate: async () => ({ usage: 50 * MEGABYTE, quota: 900 * MEGABYTE }) }, 700, 701],
  ['doesn\'t tell, and keeps many files', {}, 600, 581],
  ['doesn\'t tell, and keeps some', {}, 30, 31],
])('on a device that %s, the oldest pictures make room', async (_, storage, before, after) => {
  // A map keeps the order of insertion, so the new picture comes last and is not among those
  // deleted.
  const kept = new Map<string, Response>(Array.from({ length: before }, (_, place) => [`/${place}.png`, new Response()]))
  await ask('/new.png', 'a picture', kept, storage)
  expect([kept.size, kept.has('/new.png')]).toEqual([after, true])
})

test('a sound that was made anew takes the place of the one from this morning', async () => {
  const kept = new Map<string, Response>()
  // Both are stored within a day; only the differing sizes, 3 and 5, get the second one kept.
  for (const content of ['old', 'newer']) await ask('/lantern.mp3', content, kept)
  expect(await kept.get('/lantern.mp3')!.text()).toBe('newer')
})
