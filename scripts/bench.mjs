import { buildApp, findBrowser, installLibraries, NO_BROWSER, run } from './prepare.mjs'

await installLibraries()
process.env.CHROMIUM_PATH = await findBrowser() ?? ''
if (!process.env.CHROMIUM_PATH) {
  console.error(`Nothing can be measured. ${NO_BROWSER}`)
  process.exit(1)
}
if (await buildApp()) process.exit(1)
process.exitCode = await run(process.execPath, ['--import', 'tsx', 'scripts/bench/main.ts'])
