import type { Plugin } from 'vite'

/** What Vite calls for every `import()` of the built app. */
const HELPER = '\0vite/preload-helper.js'

/** Lets everything that is fetched later come through src/platform/parts.ts, which is told all its files. */
export function parts(): Plugin {
  return {
    name: 'parts',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      // Vite names no files for a part that has only one.
      build: { modulePreload: { polyfill: false, resolveDependencies: (part, others) => [...new Set([part, ...others])] } },
    }),
    load: {
      filter: { id: new RegExp(`^${HELPER}$`) },
      handler: () => 'export { openPart as __vitePreload } from "/src/platform/parts.ts"',
    },
  }
}
