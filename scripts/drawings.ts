import type { Plugin } from 'vite'

// The markup is a text in the code, where a line ends with these two characters.
const LINE_END = /\\n\s*(?=<|";?$)/g

/** Lets the built app read each drawing before it is shown (src/artwork/drawing.ts), without its line ends. */
export function drawings(): Plugin {
  return {
    name: 'drawings',
    apply: 'build',
    enforce: 'post',
    transform: {
      filter: { id: /\.svg\?raw$/ },
      handler: code => code.replace(LINE_END, '').replace(/^export default (".*");?$/s, 'import { readAhead } from "/src/artwork/drawing.ts"\nexport default readAhead($1)'),
    },
  }
}
