/*
 * Maps the web folders from which the arcade games load their media onto folders on disk; two of
 * the web folders share one folder of pictures.
 */
import { fileURLToPath } from 'node:url'
import { defineFamily } from '../family.ts'

/**
 * Resolves against this module, so the working directory doesn't matter.
 */
const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Sounds and pictures of the arcade games. */
export const family = defineFamily({
  folders: {
    '/assets/teach/pc/MP3/': here('../assets/arcade/sounds'),
    '/assets/teach/pc/images/': here('../assets/arcade/scenes'),
    '/assets/teach/images/game/whack-mole/': here('../assets/arcade/moles'),
    '/assets/vxbl/images/game/': here('../assets/arcade/pictures'),
    '/assets/orvl/images/game/': here('../assets/arcade/pictures'),
    '/cos/yy-static/mp3/game/': here('../content/files/yy-static/mp3/game'),
  },
})
