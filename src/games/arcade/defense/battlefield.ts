import { shallowReactive } from 'vue'
import type { GameRuntime } from '../runtime/gameRuntime'
import type { ViewPacket } from '../view/protocol'
import type { Battle } from './battle/battle'

export interface DefensePacket extends ViewPacket {
  visible: boolean
  /** Nothing lies over the battle. */
  running: boolean
  effects: boolean
  /** Every new one is answered as soon as the battle can be seen. */
  request: number
  /** Fought by the game; the battlefield only looks at it. */
  battle?: Battle
}

export interface DefenseMessage { type: 'drawn' | 'failure' }

/**
 * The place where a battle is drawn. It may be lost, hidden or made anew: the battle itself belongs to the game and goes on
 * where it stood, but only while somebody can see it.
 */
export function createDefenseBattlefield() {
  const state = shallowReactive({
    /** Each one gets a view of its own. */
    revision: 0,
    /** Rises with every wish to see the battle again. */
    request: 0,
    /** The battle can be seen. */
    ready: false,
    suspended: false,
    restoring: false,
    recoveryError: '',
  })

  /** With a fresh view. */
  function begin(): void {
    Object.assign(state, { revision: state.revision + 1, ready: false, suspended: false, restoring: false, recoveryError: '' })
  }

  return {
    state,
    get recoveryError() { return state.recoveryError },
    get restoring() { return state.restoring },
    begin,

    suspend(): void {
      Object.assign(state, { suspended: true, ready: false })
    },
    /** After a pause: what was drawn may be gone, or of another size. */
    recover(): void {
      Object.assign(state, { suspended: false, ready: false, restoring: true, request: state.request + 1 })
      if (state.recoveryError) begin()
    },
    retry: begin,
    dispose: begin,

    receive({ type }: DefenseMessage): void {
      if (type === 'failure') Object.assign(state, { ready: false, restoring: false, recoveryError: '战场加载失败，请重试' })
      else if (!state.suspended) Object.assign(state, { ready: true, restoring: false })
    },
  }
}

export type DefenseBattlefield = ReturnType<typeof createDefenseBattlefield>

/** Each game leaves its battlefield here for the page that it is played on. */
export const defenseBattlefields = new WeakMap<GameRuntime, { canvas: DefenseBattlefield }>()

export function battlefieldOf(runtime: GameRuntime): DefenseBattlefield {
  const found = defenseBattlefields.get(runtime)
  if (!found) throw new Error('战场尚未装配')
  return found.canvas
}
