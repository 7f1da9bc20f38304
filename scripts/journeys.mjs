/*
 * Prepares browsing, then runs Playwright's tests with the arguments given.
 */
import { prepareBrowsing, run } from './prepare.mjs'

await prepareBrowsing()
process.exitCode = await run(process.execPath, ['node_modules/@playwright/test/cli.js', 'test', ...process.argv.slice(2)])
