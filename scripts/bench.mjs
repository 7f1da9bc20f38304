/*
 * Starts the measurements under tsx once browsing is prepared; run's result becomes the exit code.
 */
import { prepareBrowsing, run } from './prepare.mjs'

await prepareBrowsing()
process.exitCode = await run(process.execPath, ['--import', 'tsx', 'scripts/bench/main.ts'])
