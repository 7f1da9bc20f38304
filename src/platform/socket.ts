// Browsers can't set headers on a socket, and an address ends up in logs. A secret therefore travels as a subprotocol:
// the client offers [protocol, "token." + base64url(token)] and the server selects the first.

export interface SocketOptions { address: string, protocol: string, token: string }

export interface SocketEvents {
  open(): void
  message(data: unknown): void
  /** No connection came about. Nothing follows. */
  refused(): void
  /** An open connection failed. */
  error(cause: unknown): void
  close(): void
}

export interface Socket {
  /** Resolves when the data has left; frames arrive in the order of the calls. */
  send(data: string | Uint8Array<ArrayBuffer>): Promise<void>
  /** Ends the connection; no event follows. */
  close(): void
}

const BUFFER_CHECK = 10

/** Throws when the address can't be used. */
export function openSocket({ address, protocol, token }: SocketOptions, events: SocketEvents): Socket {
  const socket = new WebSocket(address, [protocol, `token.${base64url(token)}`])
  let opened = false
  let ended = false
  const end = (tell: () => void) => {
    if (ended) return
    ended = true
    tell()
  }

  socket.onopen = () => {
    opened = true
    if (!ended) events.open()
  }
  socket.onmessage = ({ data }) => {
    if (!ended) events.message(data)
  }
  socket.onerror = cause => end(() => opened ? events.error(cause) : events.refused())
  socket.onclose = () => end(() => opened ? events.close() : events.refused())

  return {
    async send(data) {
      // A browser drops silently what is sent to a closed socket.
      const assertOpen = () => {
        if (socket.readyState !== WebSocket.OPEN) throw new Error('the connection is closed')
      }
      assertOpen()
      socket.send(data)
      while (socket.bufferedAmount > 0) {
        await new Promise(resolve => setTimeout(resolve, BUFFER_CHECK))
        assertOpen()
      }
    },
    close() {
      ended = true
      socket.close()
    },
  }
}

function base64url(text: string): string {
  const bytes = String.fromCharCode(...new TextEncoder().encode(text))
  return btoa(bytes).replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')
}
