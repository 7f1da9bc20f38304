import type { IncomingMessage } from 'node:http'
import type { FastifyInstance } from 'fastify'
import type { WebSocket } from 'ws'
import type { Account } from './accounts.ts'
import type { World } from './world.ts'

// One file for each family of calls, in the folder of its subject. It reads as a table: path, and what answers it.

export type Params = Record<string, any> // eslint-disable-line @typescript-eslint/no-explicit-any

export interface Call<User = Account> {
  /** The signed parameters. Who is asking never stands among them. */
  params: Params
  user: User
  world: World
}

type Answer = unknown

export interface SocketEndpoint {
  /** Chooses one of the offered subprotocols; undefined refuses the connection. */
  protocol?(offered: string[], world: World): string | undefined
  open(socket: WebSocket, request: IncomingMessage, world: World): void
}

export interface Family {
  /** Calls for signed-in users; everybody else gets the code for an ended session. */
  signedIn?: Record<string, (call: Call) => Answer>
  /** Calls that guests may make too. */
  anyone?: Record<string, (call: Call<Account | null>) => Answer>
  /** JSON files of the static host. */
  files?: Record<string, (world: World) => Answer>
  /** Folders of the static host: address prefix and folder on disk. */
  folders?: Record<string, string>
  sockets?: Record<string, SocketEndpoint>
  /** Further HTTP addresses, such as pages and uploads. */
  http?(app: FastifyInstance, world: World): void
  /** What tests may set or read under /__test/NAME; there only when the controls are on. */
  controls?: Record<string, (body: Params, world: World) => Answer>
}

/**
 * What a handler promises: the app's type with all fields there, though the app does without some, as other servers may leave them out.
 * Only those named as `Open` may be undefined; they are written down, too. So the compiler tells whoever renames a field, here or in the app.
 * What stands deeper in the answer isn't looked at. (`Exclude` does nothing but take the question marks away.)
 */
export type Whole<Answer, Open extends keyof Answer = never> = Required<Omit<Answer, Open>> & { [Field in Exclude<Open, never>]: Answer[Field] }

/** Keeps the types of the answers: the app is checked against them (`answers.ts`). */
export const defineFamily = <Defined extends Family>(family: Defined): Defined => family

/** An answer other than success. The message is shown to the pupil. */
export class Refusal extends Error {
  constructor(public code: number, message: string, public data: unknown = null) {
    super(message)
  }
}

/**
 * A device names what this server had once: an older copy of its data was brought back. Where the app has these `names` still, it gives them again,
 * and what it can't give it lets go, so that the pupil may begin anew.
 */
export const lost = (message: string, names: unknown[] = []) => new Refusal(410, message, { lost: names })
