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
      build: {
        // Vite names no files for a part that has only one.
        modulePreload: { polyfill: false, resolveDependencies: (part, others, { hostType }) => hostType === 'html' ? others : [...new Set([part, ...others])] },
        // Each file costs a cheap phone about 10 ms, so what most pages need comes as one.
        rolldownOptions: {
          output: {
            codeSplitting: {
              groups: [
                { name: 'start', tags: ['$initial'], priority: 1 },
                { name: 'common', test: /\/src\//, minShareCount: 25 },
              ],
            },
          },
        },
      },
    }),
    load: {
      filter: { id: new RegExp(`^${HELPER}$`) },
      handler: () => 'export { openPart as __vitePreload } from "/src/platform/parts.ts"',
    },
  }
}
