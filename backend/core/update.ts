/*
 * Answers which release is the newest, as a call that guests may make, as a store lookup in JSON
 * and as a small HTML page. All three read the same stored release and fall back to the installed
 * one until the control has put another. As they read it on every request, a new release shows at
 * once.
 */
import { defineFamily } from '../family.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'

interface Release { version_code: number, version_name: string, download_link: string }

const installed: Release = { version_code: 100, version_name: '1.0.0', download_link: 'https://download.voxbell.example/voxbell.apk' }
const APP = { trackId: 1000000001, bundleId: 'app.voxbell', trackName: 'Voxbell' }

const releases = defineCollection<Release>('releases')
const newest = (world: World): Release => releases(world).get('app') ?? installed

/** The newest version of the app: for packages from the server, and in the stand-in for the App Store. */
export const family = defineFamily({
  anyone: { '/api/product/app/update/query': ({ world }) => newest(world) },
  http(app, world) {
    app.get('/phone/app-store/lookup', (request) => {
      const { id } = request.query as { id?: string }
      // The id arrives as text. A missing one becomes NaN, which equals nothing, so the answer is
      // an empty list with a count of 0.
      const results = Number(id) === APP.trackId ? [{ ...APP, version: newest(world).version_name }] : []
      return { resultCount: results.length, results }
    })
    app.get(`/phone/app-store/app/${APP.trackId}`, (_, reply) => reply.type('text/html; charset=utf-8').send(`<!doctype html>
<html lang="zh-CN"><meta name="viewport" content="width=device-width"><title>App Store</title>
<body style="font:18px/1.8 sans-serif;text-align:center;padding:20vh 24px"><h1>Voxbell</h1><p>版本 ${encodeURIComponent(newest(world).version_name)}</p></body></html>`))
  },
  controls: {
    /** What is given takes the place of the installed version's values. */
    release: (release, world) => releases(world).put('app', { ...installed, ...release }),
  },
})
