import { createServer } from 'node:net'
import { installLibraries, run } from './prepare.mjs'

process.on('SIGINT', () => {})

await installLibraries()
const port = Number(process.env.PORT || 8100)
const backend = port + 1

const isTaken = wanted => new Promise((resolve) => {
  const probe = createServer()
  probe.on('error', ({ code }) => resolve(code === 'EADDRINUSE'))
  probe.listen(wanted, 'localhost', () => probe.close(() => resolve(false)))
})

// Asked before: the back end would wait for the next change, as after every other error.
for (const wanted of [port, backend]) {
  if (!await isTaken(wanted)) continue
  console.error(`Port ${wanted} is taken. If "npm run dev" doesn't run already, choose others, for example: PORT=${port + 10} npm run dev`)
  process.exit(1)
}

// The page reloads itself on every change; what it asks for comes from the back end beside it.
process.exitCode = await Promise.race([
  run(process.execPath, ['--import', 'tsx', '--watch', 'backend/main.ts'], { env: { ...process.env, PORT: String(backend), VOXBELL_ADDRESS: `http://localhost:${port}`, VOXBELL_TELL: '1' } }),
  run(process.execPath, ['node_modules/vite/bin/vite.js', '--logLevel', 'warn', '--port', String(port), '--strictPort'], { env: { ...process.env, VOXBELL_BACKEND: `http://127.0.0.1:${backend}` } }),
])
// Neither is of any use without the other.
process.emit('SIGTERM')
