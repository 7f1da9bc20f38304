/*
 * Serves the phone page with its folder, the app's fonts and a config that holds the default grade
 * and term.
 */
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { AppConfig } from '../../src/core/config/answers.ts'
import { defineFamily } from '../family.ts'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Grade and term of the textbook for those who have chosen none. */
const defaultTextbook: Pick<AppConfig, 'grade' | 'term'> = { grade: 2, term: 1 }

export const family = defineFamily({
  files: { '/qz-config/vxbl/config.json': () => defaultTextbook },
  folders: { '/assets/vxbl/fonts/': here('../assets/fonts'), '/phone/people/': here('./pages/people') },
  http(app) {
    // Read from disk at every request, so an edit to the page shows without a restart.
    app.get('/phone', async (_, reply) => reply.type('text/html; charset=utf-8').send(readFileSync(here('./pages/phone.html'))))
  },
})
