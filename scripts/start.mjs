import { installLibraries, run } from './prepare.mjs'

// Ctrl+C is for the server, which saves its data before it ends.
process.on('SIGINT', () => {})

await installLibraries()
if (await run(process.execPath, ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'])) process.exit(1)
process.exitCode = await run(process.execPath, ['--import', 'tsx', 'backend/main.ts'])
