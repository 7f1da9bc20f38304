/*
 * Keeps the latest reported log entries in memory, shared by all servers in the process, until a
 * control empties them.
 */
import { defineFamily } from '../family.ts'

interface LogEntry { contents: Record<string, string>, time: number }
interface KeptEntry extends LogEntry { topic: string }

const KEPT = 2000
let kept: KeptEntry[] = []

/** The log service: it takes what the app reports, without asking who it is. */
export const family = defineFamily({
  http(app) {
    app.post('/tracklog', async (request, reply) => {
      const { topic_id: topic = '' } = request.query as Record<string, string>
      const { logs } = (request.body ?? {}) as { logs?: LogEntry[] }
      if (!Array.isArray(logs)) return reply.code(400).send({ error: 'logs are missing' })
      // The topic comes last so that it wins over one in the entry. With 1990 kept and 20 new, the
      // oldest 10 go.
      kept = [...kept, ...logs.map(entry => ({ ...entry, topic }))].slice(-KEPT)
      return reply.send({})
    })
  },
  controls: {
    logs: () => kept,
    'forget-logs': () => { kept = [] },
  },
})
