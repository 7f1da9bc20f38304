import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { artworkPng } from './scripts/artwork.ts'
import { designUnits } from './scripts/design-units.ts'
import { drawings } from './scripts/drawings.ts'
import { parts } from './scripts/parts.ts'
import { worker } from './scripts/worker.ts'

const NO_STORAGE = '--no-experimental-webstorage'

const readings = new URL('./backend/content/readings/', import.meta.url)
const edition = readdirSync(readings).sort().reduce((hash, file) => hash.update(readFileSync(new URL(file, readings))), createHash('sha256'))

export default defineConfig({
  define: { EDITION: JSON.stringify(edition.digest('hex').slice(0, 16)) },
  plugins: [vue({ features: { optionsAPI: false } }), artworkPng(), drawings(), parts(), worker()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  css: { postcss: { plugins: [designUnits()] } },
  server: {
    host: 'localhost',
    proxy: Object.fromEntries(['/api', '/assets', '/qz-config', '/qz-config-build', '/cos', '/web', '/inside-page', '/tracklog', '/speech', '/phone', '/__test']
      .map(path => [path, { target: process.env.VOXBELL_BACKEND, ws: true }])),
  },
  build: {
    // The static host answers under /assets/, so the program's own files need another folder.
    assetsDir: 'app',
    target: ['chrome105', 'firefox121', 'safari15.5'],
    chunkSizeWarningLimit: 400,
    // On a slow or busy machine the first start would warn how long its plugins took.
    rolldownOptions: { checks: { bundlerTimings: false } },
  },
  test: {
    include: ['src/**/*.test.ts', 'backend/**/*.test.ts', 'scripts/**/*.test.ts'],
    environment: 'happy-dom',
    // Newer versions of Node have a storage of their own, which hides that of the tests.
    execArgv: process.allowedNodeEnvironmentFlags.has(NO_STORAGE) ? [NO_STORAGE] : [],
    restoreMocks: true,
    // Starting a whole server takes its time on a busy machine.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
})
