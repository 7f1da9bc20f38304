import { fileURLToPath } from 'node:url'
import { toBuffer } from 'qrcode'
import { defineFamily } from '../family.ts'

/** Squares to be scanned, and the page behind each. */
const codes = { poster_code: '/', service_code: '/web/official-account.html' }

/** What learning posters are painted with, and the codes that other pages show. */
export const family = defineFamily({
  folders: { '/cos/yy-static/images/': fileURLToPath(new URL('../content/files/yy-static/images', import.meta.url)) },
  http(app, world) {
    for (const [name, page] of Object.entries(codes)) {
      // The poster clips the picture's corners, which its white margin allows.
      app.get(`/cos/yy-static/images/${name}.png`, async (_, reply) => reply.type('image/png').send(await toBuffer(world.origin + page, { width: 300, margin: 4 })))
    }
  },
})
