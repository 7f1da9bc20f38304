import type { TapStrength } from '@/platform/vibration'
import type { GameChannel } from '../runtime/gameSettings'
import type { GameWord } from '../words/gameWords'

// A page and the view that draws its game don't call one another. The page hands over packets: in which state the game is,
// and what it is to do. The view answers with events. Every message names the game it belongs to by its revision, so that a
// late one from the game before changes nothing.

/** What every view is told. */
export interface ViewPacket {
  /** Rises with every new game. */
  revision: number
  /** There is a game to draw. */
  active: boolean
}

export interface RenderCommand {
  /** 1, 2, 3 ... within a revision. Each is carried out once. */
  id: number
  action: string
  [argument: string]: unknown
}

/** What the views of ninja and balloons are told. */
export interface RenderPacket extends ViewPacket {
  visible: boolean
  settingsOpen: boolean
  dialog: boolean
  hint: boolean
  exit: boolean
  sharing: boolean
  effects: boolean
  loading: boolean
  saving: boolean
  words: readonly GameWord[]
  /** Oldest first. They stay until a snapshot acknowledges them. */
  commands: readonly RenderCommand[]
}

/** How many commands may wait; a burst of taps beyond them is dropped. */
export const MOST_COMMANDS = 8

/** A view's event before it is sent, when it gets its number and revision. */
export interface ViewMessage { type: string }
export type Sent<Message extends ViewMessage> = Message & { revision: number, id: number }

/** What the page shows of a game: its state, and lists such as the effects that are under way. */
export type Snapshot<Mirror> = Mirror & {
  type: 'snapshot'
  dialog: boolean
  hint: boolean
  /** The last command that was carried out. */
  ack: number
}

/** What every view of a game may send. */
export type GameMessage<Mirror> =
  | Snapshot<Mirror>
  | { type: 'failure' | 'begin' | 'selectBook' }
  /** The last answer was given. */
  | { type: 'report', seconds: number, score: number, errors: Record<string, number> }
  | { type: 'music', src?: string, wanted?: boolean }
  | { type: 'play', src: string, key?: GameChannel, rate?: number }
  | { type: 'vibrate', strength?: TapStrength }
