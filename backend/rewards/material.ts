/*
 * Offers families a ready-made post with pictures and serves a QR code for the reading card.
 */
import { fileURLToPath } from 'node:url'
import { toBuffer } from 'qrcode'
import type { MaterialActivityDetail } from '../../src/rewards/material/answers.ts'
import { defineFamily } from '../family.ts'

/**
 * Both the addresses in the answer and the served folder use this path, so they change together.
 */
const PICTURES = '/assets/vxbl/material/'

const intro = '孩子读课文总是不敢开口？我们家现在每天用 Voxbell 读一课：先听标准范读，再自己读，读完马上知道哪个字要多练。一个月下来，声音响亮了，老师也夸有进步！#小学语文 #课文朗读 #亲子学习'
const pictures = ['reading', 'listening', 'words', 'poems']

/** What families post about the app, and how they get something for it. */
export const family = defineFamily({
  signedIn: {
    '/api/product/activity/material': ({ world }): MaterialActivityDetail => ({ intro, image_urls: pictures.map(name => `${world.origin}${PICTURES}${name}.png`) }),
  },
  folders: { [PICTURES]: fileURLToPath(new URL('../assets/material', import.meta.url)) },
  http(app, world) {
    // Drawn on request because the code holds world.origin, which is known when the server runs.
    app.get('/assets/vxbl/images/qrcode/activity_read_book.png', async (_, reply) =>
      reply.type('image/png').send(await toBuffer(`${world.origin}/inside-page/article/reading-card`, { width: 480, margin: 2 })))
  },
})
