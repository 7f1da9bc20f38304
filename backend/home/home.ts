import { fileURLToPath } from 'node:url'
import { defineFamily } from '../family.ts'
import type { World } from '../world.ts'

/** The reading book beside the first textbook. */
const referenceBook = (world: World) => ({
  book_cover: `${world.origin}/assets/orvl/images/rhymes.png`,
  book_title: '拼音儿歌',
  book_desc: '一天一首，唱着就把拼音学会了',
})

export const family = defineFamily({
  files: { '/qz-config/vxbl/reference-book/1.json': referenceBook },
  folders: { '/assets/orvl/images/': fileURLToPath(new URL('../assets/home', import.meta.url)) },
})
