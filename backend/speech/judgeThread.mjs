// A new thread knows nothing of TypeScript, however its server was started.
import { register } from 'tsx/esm/api'

register()
await import('./judgeThread.ts')
