import type { Plugin } from 'vite'

/** Lets the built app read each drawing before it is shown (src/artwork/drawing.ts). */
export function drawings(): Plugin {
  return {
    name: 'drawings',
    apply: 'build',
    enforce: 'post',
    transform: {
      filter: { id: /\.svg\?raw$/ },
      handler: code => code.replace(/^export default (".*");?$/s, 'import { readAhead } from "/src/artwork/drawing.ts"\nexport default readAhead($1)'),
    },
  }
}
