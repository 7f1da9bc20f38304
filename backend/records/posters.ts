import { fileURLToPath } from 'node:url'
import { toBuffer } from 'qrcode'
import { defineFamily } from '../family.ts'

/** What learning posters are painted with. */
export const family = defineFamily({
  folders: { '/cos/yy-static/images/': fileURLToPath(new URL('../content/files/yy-static/images', import.meta.url)) },
  http(app, world) {
    // The poster clips the picture's corners, which its white margin allows.
    app.get('/cos/yy-static/images/poster_code.png', async (_, reply) => reply.type('image/png').send(await toBuffer(`${world.origin}/`, { width: 300, margin: 4 })))
  },
})
