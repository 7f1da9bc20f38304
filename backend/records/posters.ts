import { fileURLToPath } from 'node:url'
import { toBuffer } from 'qrcode'
import { defineFamily } from '../family.ts'
import { remembered } from '../remembered.ts'

/** Squares to be scanned, and the page behind each. */
const codes = { poster_code: '/', service_code: '/inside-page/article/exchange-claim' }

/** The poster clips the picture's corners, which its white margin allows. */
const drawn = remembered((address: string) => toBuffer(address, { width: 300, margin: 4 }))

/** What learning posters are painted with, and the codes that other pages show. */
export const family = defineFamily({
  folders: { '/cos/yy-static/images/': fileURLToPath(new URL('../content/files/yy-static/images', import.meta.url)) },
  http(app, world) {
    for (const [name, page] of Object.entries(codes)) {
      app.get(`/cos/yy-static/images/${name}.png`, async (_, reply) => reply.type('image/png').send(await drawn(world.origin + page)))
    }
  },
})
