import type { World } from '../world.ts'

/** What a test wants of the next reading. */
export interface SpeechOrder {
  /** Every score of the reading that is not given by itself. */
  overall?: number
  accuracy?: number
  fluency?: number
  integrity?: number
  /** The scores of the characters in order; 0 is one that was left out. */
  items?: number[]
  /** The scores of every initial and every final. */
  phonemes?: { initial?: number, final?: number }
  /** The tone in which every character was heard. */
  heardTone?: number
  /** What was wrong with the recording, as `audioTips` has it. */
  tip?: number
  /** Status of a warning before the result. */
  warning?: number
  /** Status of an error in place of the result. */
  error?: number
  /** The service hears everything and never answers. */
  withhold?: boolean
  /** The connection breaks at the first word, when the sound has arrived, or when the result is due. */
  drop?: 'open' | 'sound' | 'result'
}

const coming = ({ controls }: World) => controls?.list<SpeechOrder>('readings') ?? []
const unanswered = ({ controls }: World) => controls?.list<{ userid: number, text: string, order: SpeechOrder }>('unanswered-readings') ?? []
const placeOf = (world: World, userid: number, text: string) => unanswered(world).findIndex(reading => reading.userid === userid && reading.text === text)

/** What was ordered before and not used is forgotten. */
export function setOrders(world: World, orders: SpeechOrder[]): void {
  coming(world).splice(0, Infinity, ...orders)
  unanswered(world).splice(0)
}

/** A busy device gives up a call that takes long, and calls again: an order stays with its reading until that is answered. */
export function orderFor(world: World, userid: number, text: string): SpeechOrder {
  const earlier = unanswered(world)[placeOf(world, userid, text)]
  if (earlier) return earlier.order
  const order = coming(world).shift() ?? {}
  const isFault = 'drop' in order || 'withhold' in order || 'error' in order
  if (!isFault) unanswered(world).push({ userid, text, order })
  return order
}

export function endOrder(world: World, userid: number, text: string): void {
  const place = placeOf(world, userid, text)
  if (place >= 0) unanswered(world).splice(place, 1)
}
