import { parentPort } from 'node:worker_threads'
import { register } from 'tsx/esm/api'

// A new thread knows nothing of TypeScript, however its server was started.
register()
const { answer } = await import('./judgeThread.ts')
parentPort.on('message', async question => parentPort.postMessage(await answer(question)))
parentPort.postMessage('ready')
