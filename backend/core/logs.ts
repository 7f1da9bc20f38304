import { defineFamily } from '../family.ts'

interface LogEntry { contents: Record<string, string>, time: number }
export interface KeptEntry extends LogEntry { topic: string }

const KEPT = 2000

/** The log service: it takes what the app reports, without asking who it is. Tests read it, and whoever develops sees its errors. */
export const family = defineFamily({
  http(app, { controls, tell }) {
    app.post('/tracklog', async (request, reply) => {
      const { topic_id: topic = '' } = request.query as Record<string, string>
      const { logs } = (request.body ?? {}) as { logs?: LogEntry[] }
      if (!Array.isArray(logs)) return reply.code(400).send({ error: 'logs are missing' })
      for (const entry of logs) if (entry?.contents?.error) tell(`the app reports ${entry.contents.scene} on ${entry.contents.page}: ${entry.contents.error}`)
      const kept = controls?.list<KeptEntry>('logs')
      kept?.push(...logs.map(entry => ({ ...entry, topic })))
      kept?.splice(0, kept.length - KEPT)
      return reply.send({})
    })
  },
  controls: {
    logs: (_, { controls }) => controls!.list('logs'),
  },
})
