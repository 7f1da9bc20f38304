import type { Server } from 'node:http'
import { WebSocketServer } from 'ws'
import type { Family, SocketEndpoint } from './family.ts'
import type { World } from './world.ts'

/** Five minutes of speech at the highest rate of its format. */
const LARGEST_MESSAGE = 6 * 1024 * 1024

export function serveSockets(server: Server, families: Family[], world: World): WebSocketServer {
  const endpoints = new Map<string, SocketEndpoint>(families.flatMap(family => Object.entries(family.sockets ?? {})))
  const endpointOf = (url = '') => endpoints.get(url.split('?')[0]!)

  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: LARGEST_MESSAGE,
    handleProtocols: (offered, request) => endpointOf(request.url)?.protocol?.([...offered], world) ?? false,
  })
  server.on('upgrade', (request, socket, head) => {
    const endpoint = endpointOf(request.url)
    if (!endpoint) return socket.destroy()
    sockets.handleUpgrade(request, socket, head, (connection) => {
      connection.on('error', () => connection.terminate())
      endpoint.open(connection, request, world)
    })
  })
  return sockets
}
