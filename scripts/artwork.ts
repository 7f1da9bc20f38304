import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { Resvg } from '@resvg/resvg-js'
import type { Plugin } from 'vite'

const DRAWINGS = fileURLToPath(new URL('../src/artwork/png/', import.meta.url))

/** The pictures that are read under a .png path, as `static/logo.png`. */
function pictures(): string[] {
  return readdirSync(DRAWINGS, { recursive: true, encoding: 'utf8' })
    .filter(file => file.endsWith('.svg'))
    .map(file => file.replaceAll('\\', '/').replace(/svg$/, 'png'))
}

function render(picture: string): Uint8Array {
  const svg = readFileSync(DRAWINGS + picture.replace(/png$/, 'svg'), 'utf8')
  return new Resvg(svg, { font: { loadSystemFonts: false } }).render().asPng()
}

/** Drawings under src/artwork/png/ become PNG files at the same path of the app. */
export function artworkPng(): Plugin {
  return {
    name: 'artwork-png',
    configureServer(server) {
      server.middlewares.use((request, response, next) => {
        const picture = pictures().find(path => request.url?.split('?')[0] === '/' + path)
        if (!picture) return next()
        response.setHeader('Content-Type', 'image/png')
        response.end(render(picture))
      })
    },
    generateBundle() {
      for (const picture of pictures()) this.emitFile({ type: 'asset', fileName: picture, source: render(picture) })
    },
  }
}
