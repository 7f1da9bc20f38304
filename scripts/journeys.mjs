import { buildApp, findBrowser, installLibraries, NO_BROWSER, run } from './prepare.mjs'

await installLibraries()
process.env.CHROMIUM_PATH = await findBrowser() ?? ''
if (!process.env.CHROMIUM_PATH) {
  console.error(`The journeys can't be tried. ${NO_BROWSER}`)
  process.exit(1)
}
// Journeys open the built app, and would try an older one otherwise.
if (await buildApp()) process.exit(1)
process.exitCode = await run(process.execPath, ['node_modules/@playwright/test/cli.js', 'test', ...process.argv.slice(2)])
