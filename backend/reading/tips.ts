import { fileURLToPath } from 'node:url'
import { defineFamily } from '../family.ts'

/** The spoken tips of the score reports. */
export const family = defineFamily({
  folders: { '/cos/yw-static/mp3/': fileURLToPath(new URL('../content/files/yw-static/mp3', import.meta.url)) },
})
