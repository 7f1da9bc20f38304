import { WebSocket } from 'ws'
import type { TestServer } from '../testing.ts'
import type { SpeechOrder } from './order.ts'

/** How the next readings end, one after the other. */
export const orderReadings = (server: Pick<TestServer, 'control'>, ...orders: SpeechOrder[]) => server.control('readings', { orders })

interface SpeechAnswer {
  header: { name: string, status?: number }
  payload?: { overall: number, accuracy: number, integrity: number, audioUrl: string, sentenceInfo: { characters: { refText: string, overall: number, type?: string }[] }[] }
}

/** Reads aloud as the app does, and gives everything that the service said before the connection ended. */
export function readAloud(server: Pick<TestServer, 'url'>, token: string, recording: Uint8Array, refText: string, { stops = 1, mode = 'chapter' } = {}): Promise<SpeechAnswer[]> {
  const address = `${server.url.replace('http', 'ws')}/speech/soe/zh-cmn-Hans-CN/${mode}/v2/ws`
  const socket = new WebSocket(address, ['vxbl-speech', `token.${Buffer.from(token).toString('base64url')}`])
  const say = (name: string, payload?: unknown) => socket.send(JSON.stringify({ header: { namespace: 'SpeechEvaluator', name }, payload }))
  const answers: SpeechAnswer[] = []
  socket.on('open', () => {
    say('StartEvaluation', { langType: 'zh-cmn-Hans-CN', format: 'mp3', looseness: 9, audioUrl: true, sampleRate: 16000, params: { mode, refText } })
    socket.send(recording)
    for (let i = 0; i < stops; i++) say('StopEvaluation')
  })
  socket.on('message', data => answers.push(JSON.parse(String(data))))
  return new Promise((resolve, reject) => socket.on('close', () => resolve(answers)).on('error', reject))
}
