import type { Plugin } from 'vite'

/** What Vite calls for every `import()` of the built app. */
const HELPER = '\0vite/preload-helper.js'

/** Chromium then compiles all functions of a file while it arrives, beside the page, instead of each one at its first call. */
const COMPILE_AHEAD = '//# allFunctionsCalledOnLoad\n'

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
        // Each file costs a cheap phone about 10 ms, and only six are on their way at a time. So what many pages need comes as one,
        // and so does what only the pages of one kind share. An earlier group keeps its files from the later ones.
        rolldownOptions: {
          output: {
            codeSplitting: {
              groups: [
                { name: 'start', tags: ['$initial'], priority: 1 },
                { name: 'common', test: /[\\/]src[\\/]/, minShareCount: 10 },
                { name: 'drawings', test: /\.svg\?raw$/, minShareCount: 3 },
                // The home page asks which readings have no score yet, and needs nothing else of theirs.
                { name: 'waiting', test: /[\\/]src[\\/](study[\\/]readings[\\/]waiting|core[\\/]ui[\\/]useLater)\.ts$/ },
                { name: 'practice', test: /[\\/]src[\\/](study[\\/](speech|readings)|reading[\\/](?!report|list))/, minShareCount: 4 },
                { name: 'report', test: /[\\/]src[\\/]reading[\\/]report[\\/]/, minShareCount: 4 },
                { name: 'arcade', test: /[\\/]src[\\/]games[\\/](arcade|shared)[\\/]/, minShareCount: 4 },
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
    generateBundle: {
      order: 'post',
      handler(_, files) {
        for (const file of Object.values(files)) {
          if (file.type === 'chunk') file.code = COMPILE_AHEAD + file.code
        }
      },
    },
  }
}
