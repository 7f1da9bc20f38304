/*
 * Answers what the toolbox offers: the list of apps under a heading that depends on the channel,
 * and the icons of each app as a JSON file. Both are derived from the same `tools` array and put
 * the server's origin before picture paths, which the folder under the same constant serves.
 */
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { ToolboxIcon, ToolboxIconEntry, ToolboxPayload, ToolboxRow } from '../../src/home/toolbox/answers.ts'
import { defineFamily, type Whole } from '../family.ts'
import { headings, tools } from './tools.ts'
import type { World } from '../world.ts'

const PICTURES = '/assets/vxbl/toolbox/'
const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
/**
 * Read once while the module loads, so a missing page fails at the import and not at the first
 * request.
 */
const sums = readFileSync(here('./sums.html'))

/**
 * `/web/sums.html` gets the origin in front, while `pages/index/index` stays as it is.
 */
const withOrigin = (target: string, { origin }: World) => target.startsWith('/') ? origin + target : target

function offer(channel: string, world: World): Whole<ToolboxPayload['data']> {
  // `Object.hasOwn` keeps a channel called `constructor` from finding an inherited member. Unknown
  // channels get the dalvo heading.
  const heading = Object.hasOwn(headings, channel) ? headings[channel] : headings.dalvo
  const list = tools.map(({ name, title, desc, target, appid }): Whole<ToolboxRow> =>
    ({ name, title, desc, image: `${world.origin}${PICTURES}${name}.png`, target: withOrigin(target, world), appid, open_type: appid ? 'miniprogram' : 'webview' }))
  return { ...heading, list }
}

/** What each app is good for, in pictures. */
const icons = (world: World) => tools.map(({ name, type, icons, iconPath }): Whole<ToolboxIconEntry> => ({
  name,
  event_key: `olvo_${name}`,
  modules: [{
    type,
    items: Object.entries(icons).map(([picture, title]): ToolboxIcon => ({ url: `${world.origin}${PICTURES}${picture}.png`, title, path: iconPath?.(picture) })),
  }],
}))

/** The learning apps beside this one. */
export const family = defineFamily({
  anyone: { '/api/product/olvo/query/v2': ({ params, world }) => offer(String(params.channel ?? ''), world) },
  files: { '/qz-config/common/olvo-v3.json': icons },
  folders: { [PICTURES]: here('../assets/toolbox'), '/cos/common/images/': here('../assets/toolbox') },
  http(app) {
    app.get('/web/sums.html', (_, reply) => reply.type('text/html; charset=utf-8').send(sums))
  },
})
