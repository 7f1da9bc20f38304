import { randomInt } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { WebSocket } from 'ws'
import { converse, refuse } from './conversation.ts'
import { settleDoubt } from './doubts.ts'
import { judge } from './judge.ts'
import { findRecording, keepRecording, RECORDINGS } from './keptRecordings.ts'
import { endOrder, orderFor, setOrders } from './order.ts'
import { framesOf } from './recording.ts'
import { SpeechRefusal, speechStatus } from './status.ts'
import { createSpeechTokens } from './tokens.ts'
import { sendObject } from '../storage/objects.ts'
import { defineFamily, type SocketEndpoint } from '../family.ts'

// Browsers can't set headers on a socket, so the client offers its one-time token as a second subprotocol.
const PROTOCOL = 'vxbl-speech'
const TOKEN = 'token.'
const MODES = ['chapter', 'word', 'phoneme']

const noise = framesOf(readFileSync(new URL('fixtures/noise.mp3', import.meta.url)))

/** A short noise that nobody has made before. */
const newNoise = () => Buffer.concat(Array.from({ length: 20 }, () => noise[randomInt(noise.length)]!))

const tokens = createSpeechTokens()

function tokenOf(protocols = '') {
  const offered = protocols.split(',').map(name => name.trim()).find(name => name.startsWith(TOKEN))
  return Buffer.from(offered?.slice(TOKEN.length) ?? '', 'base64url').toString()
}

/** Long enough for the app to hear why. */
const FAREWELL = 1000

/** Whatever a stranger goes on sending isn't even received. */
function turnAway(socket: WebSocket): void {
  refuse(socket, speechStatus.tokenSpent)
  socket.pause()
  setTimeout(() => socket.terminate(), FAREWELL)
}

const assessment: SocketEndpoint = {
  protocol: offered => offered.includes(PROTOCOL) ? PROTOCOL : undefined,
  open(socket, { headers }, world) {
    const userid = tokens.take(tokenOf(headers['sec-websocket-protocol']))
    if (!userid) return turnAway(socket)
    converse(socket, userid, text => orderFor(world, userid, text), (recording, text, assessed) => world.store.together(() => {
      // The account may have been deleted since it got its token. While this is stored, it can't be.
      if (!world.accounts.find(userid)) throw new SpeechRefusal(speechStatus.tokenSpent)
      endOrder(world, userid, text)
      const result = settleDoubt(world, userid, text, recording, assessed)
      return { ...result, audioUrl: world.origin + keepRecording(world, userid, recording, { ...result, text }) }
    }))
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
    /** How the next readings end, in order. */
    readings({ orders }, world) {
      judge.prepare()
      setOrders(world, orders)
    },
  },
})
