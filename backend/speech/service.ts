import { randomInt } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { converse, refuse } from './conversation.ts'
import { judge } from './judge.ts'
import { findRecording, keepRecording, RECORDINGS } from './keptRecordings.ts'
import type { SpeechOrder } from './order.ts'
import { framesOf } from './recording.ts'
import { speechStatus } from './status.ts'
import { createSpeechTokens } from './tokens.ts'
import { sendObject } from '../storage/objects.ts'
import { defineFamily, type SocketEndpoint } from '../family.ts'
import type { World } from '../world.ts'

// Browsers can't set headers on a socket, so the client offers its one-time token as a second subprotocol.
const PROTOCOL = 'vxbl-speech'
const TOKEN = 'token.'
const MODES = ['chapter', 'word', 'phoneme']

const noise = framesOf(readFileSync(new URL('fixtures/noise.mp3', import.meta.url)))

/** A short noise that nobody has made before. */
const newNoise = () => Buffer.concat(Array.from({ length: 20 }, () => noise[randomInt(noise.length)]!))

const tokens = createSpeechTokens()
const ordersOf = ({ controls }: World) => controls?.list<SpeechOrder>('readings') ?? []

function tokenOf(protocols = '') {
  const offered = protocols.split(',').map(name => name.trim()).find(name => name.startsWith(TOKEN))
  return Buffer.from(offered?.slice(TOKEN.length) ?? '', 'base64url').toString()
}

const assessment: SocketEndpoint = {
  protocol: offered => offered.includes(PROTOCOL) ? PROTOCOL : undefined,
  open(socket, { headers }, world) {
    const userid = tokens.take(tokenOf(headers['sec-websocket-protocol']))
    if (!userid) return refuse(socket, speechStatus.tokenSpent)
    const orders = ordersOf(world)
    const order = orders.shift() ?? {}
    let isAnswered = 'drop' in order || 'withhold' in order || 'error' in order
    converse(socket, userid, order, (recording, text, result) => {
      isAnswered = true
      return world.origin + keepRecording(world, userid, recording, { ...result, text })
    })
    // A busy device gives up a connection that takes long, and calls again: what was ordered is meant for the reading.
    socket.on('close', () => isAnswered || orders.unshift(order))
  },
}

/** The speech service, which scores a recording, and the tokens that open it. */
export const family = defineFamily({
  signedIn: {
    '/api/product/zy/tk/create'({ user }) {
      judge.prepare()
      return { token: tokens.create(user.userid) }
    },
  },
  sockets: Object.fromEntries(MODES.map(mode => [`/speech/soe/zh-cmn-Hans-CN/${mode}/v2/ws`, assessment])),
  http(app, world) {
    app.get(`${RECORDINGS}*`, (request, reply) => {
      const recording = findRecording(world, request.url.split('?')[0]!)
      return recording ? sendObject(request, reply, recording) : reply.callNotFound()
    })
  },
  controls: {
    /** The address of a new recording in which the service has heard this score. */
    hear: ({ userid, score }, world) =>
      world.origin + keepRecording(world, userid, newNoise(), { overall: score, accuracy: score, fluency: score, integrity: 100 }),
    /** How the next readings end, in order; what was set before and not used is forgotten. */
    readings: ({ orders }, world) => void ordersOf(world).splice(0, Infinity, ...orders),
  },
})
