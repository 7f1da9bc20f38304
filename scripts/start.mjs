import { buildApp, installLibraries, run } from './prepare.mjs'

// Ctrl+C is for the server, which saves its data before it ends.
process.on('SIGINT', () => {})

await installLibraries()
if (await buildApp()) process.exit(1)
process.exitCode = await run(process.execPath, ['--import', 'tsx', 'backend/main.ts'])
