import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build, type Plugin } from 'vite'

const root = fileURLToPath(new URL('..', import.meta.url))

/** The addresses under which the files are served. Names under /app/ change with their content; the others need a revision. */
const listFiles = (folder: string) => readdirSync(folder, { recursive: true, withFileTypes: true })
  .filter(entry => entry.isFile())
  .map((entry) => {
    const file = join(entry.parentPath, entry.name)
    const url = '/' + relative(folder, file).split(sep).join('/')
    return {
      url: url === '/index.html' ? '/' : url,
      revision: url.startsWith('/app/') ? null : createHash('sha256').update(readFileSync(file)).digest('hex').slice(0, 16),
    }
  })

/** Adds the service worker. It is built by itself once the app is written, because it has to know all of its files. */
export function worker(): Plugin {
  return {
    name: 'worker',
    apply: 'build',
    writeBundle: {
      order: 'post',
      sequential: true,
      async handler({ dir }) {
        await build({
          configFile: false,
          root,
          logLevel: 'warn',
          publicDir: false,
          resolve: { alias: { '@': join(root, 'src') } },
          define: { PROGRAM: JSON.stringify(listFiles(dir!)) },
          build: {
            outDir: dir,
            emptyOutDir: false,
            target: 'es2022',
            rolldownOptions: { input: join(root, 'src/core/app/worker.ts'), output: { format: 'iife', entryFileNames: 'worker.js' } },
          },
        })
      },
    },
  }
}
