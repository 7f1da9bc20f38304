import type { FastifyReply } from 'fastify'
import type { SeenCall } from './controls.ts'
import type { World } from './world.ts'

export interface Envelope {
  code: number
  msg: string
  data: unknown
  /** The call was heard and refused: to repeat it is of no use. */
  final?: true
}

const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

/** Sends a call's answer; or what a test has planned for it, and tells the test of the call. */
export async function sendAnswer(reply: FastifyReply, world: World, call: Omit<SeenCall, 'code' | 'at'>, answer: () => Promise<Envelope> | Envelope) {
  const record = (code: number) => world.controls?.record({ ...call, code, at: Date.now() })
  const breakOff = () => {
    record(0)
    reply.hijack()
    reply.raw.socket?.destroy()
  }

  const planned = world.controls?.next(call.path)
  if (planned?.kind === 'delay') await wait(planned.ms)
  if (planned?.kind === 'drop') return breakOff()
  const { code, msg, data, final }: Envelope = planned?.kind === 'answer' ? planned : await answer()
  if (planned?.kind === 'lose') return breakOff()
  record(code)
  return reply.send({ code, msg, data, final })
}
