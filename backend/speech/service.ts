import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import { speechStatus } from './assessment.ts'
import { converse, refuse } from './conversation.ts'
import type { SpeechOrders } from './orders.ts'
import type { SpeechTokens } from './tokens.ts'

// Browsers can't set headers on a socket, so the client offers its one-time token as a second subprotocol.
const PROTOCOL = 'vxbl-speech'
const TOKEN = 'token.'
const ADDRESS = /\/soe\/zh-cmn-Hans-CN\/[^/]+\/v2\/ws$/
const LARGEST_RECORDING = 8 << 20

export interface SpeechServiceDeps {
  tokens: SpeechTokens
  orders: SpeechOrders
  /** Keeps a recording and gives the address at which it can be played. */
  keep(recording: Buffer, userId: string, request: IncomingMessage): string | Promise<string>
}

export function createSpeechService({ tokens, orders, keep }: SpeechServiceDeps) {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LARGEST_RECORDING, handleProtocols: () => PROTOCOL })

  return {
    /** Takes over a connection that is meant for this service; false when it isn't. */
    accept(request: IncomingMessage, connection: Duplex, head: Buffer) {
      const offered = (request.headers['sec-websocket-protocol'] ?? '').split(',').map(name => name.trim())
      if (!ADDRESS.test(request.url ?? '') || !offered.includes(PROTOCOL)) return false

      const token = offered.find(name => name.startsWith(TOKEN))?.slice(TOKEN.length) ?? ''
      const userId = tokens.take(Buffer.from(token, 'base64url').toString())
      sockets.handleUpgrade(request, connection, head, (socket) => {
        // Without a listener a broken frame would end the whole server; the socket closes itself.
        socket.on('error', () => {})
        if (userId) converse(socket, orders.next(), recording => keep(recording, userId, request))
        else refuse(socket, speechStatus.tokenSpent)
      })
      return true
    },
    close() {
      for (const socket of sockets.clients) socket.terminate()
    },
  }
}
