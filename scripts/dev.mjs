import { installLibraries, run } from './prepare.mjs'

process.on('SIGINT', () => {})

await installLibraries()
const port = Number(process.env.PORT || 8100)
const backend = String(port + 1)
// The page reloads itself on every change; what it asks for comes from the back end beside it.
await Promise.race([
  run(process.execPath, ['--import', 'tsx', '--watch', 'backend/main.ts'], { env: { ...process.env, PORT: backend, VOXBELL_ADDRESS: `http://localhost:${port}`, VOXBELL_TELL: '1' } }),
  run(process.execPath, ['node_modules/vite/bin/vite.js', '--logLevel', 'warn', '--port', String(port), '--strictPort'], { env: { ...process.env, VOXBELL_BACKEND: `http://127.0.0.1:${backend}` } }),
])
process.exit()
