import { computed, effectScope, reactive, watch } from 'vue'
import type { TapStrength } from '@/platform/vibration'
import { GameClock } from '../../shared/clock/gameClock'
import type { GameChannel } from '../runtime/gameSettings'
import type { GameWord } from '../words/gameWords'
import { createPlayField, type PlayField } from './playField'
import type { GameMessage, RenderCommand, RenderPacket, Sent, ViewMessage } from './protocol'
import type { ViewController } from './useViewModule'

/** The game's runtime as its model knows it. What sounds is passed on to the page, which decides. */
export interface ModelRuntime {
  state: { visible: boolean, settingsOpen: boolean, dialog: boolean, hint: boolean, exit: boolean }
  settings: { effects: boolean }
  /** Also true while there is nothing to draw on. */
  readonly paused: boolean
  clock: GameClock
  /** Ends all timers and closes what lies over the game. */
  reset(): void
  music(src?: string, wanted?: boolean): void
  play(src: string, key?: GameChannel, rate?: number): void
  vibrate(strength?: TapStrength): void
}

/** The page's way from the words to the report as the model knows it. */
export interface ModelFlow {
  state: { loading: boolean, saving: boolean }
  words: readonly GameWord[]
  begin(): void
  selectBook(): void
  /** Follows the last answer, while the last scene is still on. */
  report(seconds: number, score: number, errors: Record<string, number>): void
}

interface GameViewParts<Model extends { dispose(): void }, Mirror extends object, Packet extends RenderPacket, Own extends ViewMessage> {
  /** `tell` sends the events that only this game has; it gives their ids, 0 when nobody hears them. */
  createModel(flow: ModelFlow, runtime: ModelRuntime, field: PlayField, tell: (event: Own) => number): Model
  /** Takes what only this game's packets have. */
  updated?(model: Model, packet: Packet): void
  run(model: Model, command: RenderCommand): void
  /** Copies of what the page shows. Is asked again after every change of what it reads. */
  mirror(model: Model): Mirror
  /** The page opens and closes dialogs, too. */
  takesDialogs: boolean
}

/** Runs a game's model on the canvas of its page, carries out the page's commands, and tells it how the game stands. */
export function createGameView<Model extends { dispose(): void }, Mirror extends object, Packet extends RenderPacket = RenderPacket, Own extends ViewMessage = never>(
  host: HTMLElement,
  first: Packet,
  send: (event: Sent<GameMessage<Mirror> | Own>) => void,
  { createModel, updated, run, mirror, takesDialogs }: GameViewParts<Model, Mirror, Packet, Own>,
): ViewController<Packet> & { model: Model } {
  let packet = first
  let alive = true
  let lastEvent = 0
  let lastCommand = 0
  const clock = new GameClock()
  const state = reactive({ visible: false, settingsOpen: false, dialog: false, hint: false, exit: false, sharing: false })
  const settings = reactive({ effects: true })
  const flowState = reactive({ loading: false, saving: false })
  const scope = effectScope(true)

  /** The event's id; 0 when nobody is there to hear it. */
  function emit(message: GameMessage<Mirror> | Own): number {
    if (!alive || !packet.active || !host.isConnected) return 0
    send({ ...message, revision: packet.revision, id: ++lastEvent })
    return lastEvent
  }

  function fail(): void {
    emit({ type: 'failure' })
    dispose()
  }

  const field = createPlayField(host, { isShown: () => state.visible && !state.settingsOpen, ready: runCommands, failed: fail })
  const paused = computed(() => field.isEmpty.value || !state.visible || state.settingsOpen || state.dialog || state.hint || state.exit || state.sharing)

  function runCommands(): void {
    if (field.isEmpty.value || !state.visible) return
    for (const command of packet.commands) {
      if (command.id <= lastCommand) continue
      lastCommand = command.id
      run(model, command)
    }
  }

  const snapshot = () => emit({ type: 'snapshot', ...mirror(model), dialog: state.dialog, hint: state.hint, ack: lastCommand })

  function update(next: Packet): void {
    if (!alive) return
    packet = next
    const { visible, settingsOpen, exit, sharing, dialog, hint } = next
    Object.assign(state, { visible, settingsOpen, exit, sharing }, takesDialogs && { dialog, hint })
    settings.effects = next.effects
    Object.assign(flowState, { loading: next.loading, saving: next.saving })
    updated?.(model, next)
    field.prepare()
    snapshot()
  }

  function dispose(): void {
    if (!alive) return
    alive = false
    scope.stop()
    model.dispose()
    clock.dispose()
    field.dispose()
  }

  const runtime: ModelRuntime = {
    state,
    settings,
    get paused() { return paused.value },
    clock,
    reset(): void {
      clock.clearAll()
      Object.assign(state, { dialog: false, hint: false, exit: false })
    },
    music: (src, wanted = true) => void emit({ type: 'music', src, wanted }),
    play: (src, key, rate) => void emit({ type: 'play', src, key, rate }),
    vibrate: strength => void emit({ type: 'vibrate', strength }),
  }
  const flow: ModelFlow = {
    state: flowState,
    words: first.words,
    begin: () => void emit({ type: 'begin' }),
    selectBook: () => void emit({ type: 'selectBook' }),
    report: (seconds, score, errors) => void emit({ type: 'report', seconds, score, errors: { ...errors } }),
  }

  const model = scope.run(() => {
    // Before anything else hears of a pause.
    watch(paused, held => clock.hold(held), { flush: 'sync', immediate: true })
    return createModel(flow, runtime, field, emit)
  })!
  scope.run(() => watch(() => [mirror(model), state.dialog, state.hint], snapshot))
  update(first)

  return { get alive() { return alive }, model, update, dispose }
}
