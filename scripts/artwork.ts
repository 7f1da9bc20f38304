import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { Resvg } from '@resvg/resvg-js'
import type { Plugin } from 'vite'

const DRAWINGS = fileURLToPath(new URL('../src/artwork/png/', import.meta.url))

/** The logo once more, small: browsers fetch and decode the icon of a tab for every page that opens. */
const ICON = { path: 'static/icon.png', drawing: 'static/logo.png', width: 48 }

/** The pictures that are read under a .png path, as `static/logo.png`. */
function pictures(): string[] {
  const drawings = readdirSync(DRAWINGS, { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('.svg'))
  return [ICON.path, ...drawings.map(file => file.replaceAll('\\', '/').replace(/svg$/, 'png'))]
}

function render(picture: string): Uint8Array {
  const isIcon = picture === ICON.path
  const svg = readFileSync(DRAWINGS + (isIcon ? ICON.drawing : picture).replace(/png$/, 'svg'), 'utf8')
  return new Resvg(svg, { font: { loadSystemFonts: false }, fitTo: isIcon ? { mode: 'width', value: ICON.width } : undefined }).render().asPng()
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
