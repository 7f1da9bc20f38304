import { randomBytes } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import { toDataURL } from 'qrcode'
import type { ShareDetail } from '../../src/core/share/answers.ts'
import { type Call, defineFamily, type Params, Refusal, type Whole } from '../family.ts'
import { defineCollection } from '../store.ts'
import { shares } from './shares.ts'
import type { World } from '../world.ts'

/** A page of the app behind a short id. */
interface StoredLink { path: string, query: string }

const PICTURES = '/assets/vxbl/images/share/'
const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

const linksOf = defineCollection<StoredLink>('links')

function storeLink({ path, query }: Params, world: World): string {
  const page = String(path ?? '').replace(/^\/+/, '')
  if (!/^(?:pages|pkg\w*)\/[\w/-]+$/.test(page)) throw new Refusal(400, '这个页面不能分享')
  const id = randomBytes(16).toString('hex')
  linksOf(world).put(id, { path: page, query: String(query ?? '') })
  return id
}

/** Opens the app on its page for such ids. */
const addressOf = (world: World, id: string) => `${world.origin}/#/pages/redirect/index?scene=${encodeURIComponent(id)}`

function readLink({ params, world }: Pick<Call, 'params' | 'world'>): StoredLink {
  const link = linksOf(world).get(String(params.id))
  if (!link) throw new Refusal(404, '链接已失效')
  return link
}

function details({ params, world }: Pick<Call, 'params' | 'world'>): Whole<ShareDetail> | undefined {
  const share = shares[Number(params.type)]
  return share && { content: share.content, image_url: `${world.origin}${PICTURES}${share.picture}.png` }
}

/** Some apps take the words behind a link for a part of it. */
const withoutTail = (id: string) => /^[\da-f]{32}/.exec(id)?.[0] ?? id

/** Texts and pictures of shared cards, and links and codes that open a page of the app from elsewhere. */
export const family = defineFamily({
  signedIn: {
    '/api/product/gen/miniapp/url/scheme': ({ params, world }) => ({ id: storeLink(params, world) }),
    '/api/product/gen/miniapp/qrcode': async ({ params, world }) => ({ url: await toDataURL(addressOf(world, storeLink(params, world)), { margin: 2, width: 430 }) }),
  },
  anyone: {
    '/api/product/share/detail': details,
    '/api/product/scheme/url/item': readLink,
  },
  folders: { [PICTURES]: here('../assets/share'), '/cos/yw-static/images/': here('../content/files/yw-static/images') },
  http(app, world) {
    app.get('/web/open', (request, reply) => reply.redirect(addressOf(world, withoutTail(String((request.query as { id?: string }).id ?? '')))))
  },
})
