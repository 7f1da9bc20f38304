import { findBrowser, installLibraries, run } from './prepare.mjs'

await installLibraries()
process.env.CHROMIUM_PATH = await findBrowser()
if (await run(process.execPath, ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'])) process.exit(1)
process.exitCode = await run(process.execPath, ['--import', 'tsx', 'scripts/bench/main.ts'])
