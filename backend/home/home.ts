/*
 * Maps `/assets/orvl/images/` to a folder resolved from this module, whatever the working
 * directory.
 */
import { fileURLToPath } from 'node:url'
import { defineFamily } from '../family.ts'

export const family = defineFamily({
  folders: { '/assets/orvl/images/': fileURLToPath(new URL('../assets/home', import.meta.url)) },
})
