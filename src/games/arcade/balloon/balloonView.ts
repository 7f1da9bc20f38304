/*
 * Connects the balloon game's model to the shared game view. Commands from the page go through
 * `run` to the model, and `mirror` turns the model's refs into plain values for the page. What the
 * game asks of the page leaves through `tell`; the answer to a hint question comes back in a later
 * packet and is matched by its id.
 */
import { createGameView } from '../view/gameView'
import type { GameMessage, RenderCommand, RenderPacket } from '../view/protocol'
import type { CreateView } from '../view/useViewModule'
import type { ComboBurst } from '../view/combo'
import { createBalloonScene } from './balloonScene'
import { type Balloon, type BalloonAnswer, type BalloonGameModel, createBalloonGameModel, type FloatingText, type freshBalloonState } from './game/balloonGame'

/** What the page shows of the game. */
export interface BalloonMirror {
  state: ReturnType<typeof freshBalloonState>
  bullets: BalloonAnswer[]
  floating: FloatingText[]
  bursts: ComboBurst[]
  hintTarget: Balloon | null
}

export interface BalloonExtras {
  /** The answer to the question that came with this event. */
  modalResult: { id: number, confirm: boolean } | null
  /** Guides that were completed on this device. */
  playCount: number
}

export type BalloonPacket = RenderPacket & BalloonExtras

export type BalloonOwnMessage = { type: 'confirmHint' | 'noTarget' } | { type: 'playCount', value: number }
export type BalloonMessage = GameMessage<BalloonMirror> | BalloonOwnMessage

function run(model: BalloonGameModel, { action, index = -1, dt = 0 }: RenderCommand): void {
  // A command without an index shoots with -1, and one without a time steps by 0.
  if (action === 'shoot') return model.shoot(Number(index))
  if (action === 'step') return model.step(Number(dt))
  // Only these names are called on the model; any other action does nothing.
  const steps = ['start', 'hint', 'closeHint', 'confirmStart', 'save'] as const
  const step = steps.find(name => name === action)
  if (step) model[step]()
}

/** Draws the balloon battle beside its page, and plays it. */
export const balloonView: CreateView<BalloonPacket, BalloonMessage> = (host, packet, send) => {
  // Taken from the first packet only. After that the view keeps the count itself and reports each
  // change, so the game reads its new value without waiting for the page.
  let playCount = packet.playCount
  // The id of the hint question still open, or 0 when there is none.
  let question = 0
  return createGameView<BalloonGameModel, BalloonMirror, BalloonPacket, BalloonOwnMessage>(host, packet, send, {
    createModel(flow, runtime, field, tell) {
      const scene = createBalloonScene(host.parentElement!, field, () => runtime.settings.effects)
      return createBalloonGameModel(flow, runtime, {
        getPlayCount: () => playCount,
        setPlayCount(value) {
          playCount = value
          tell({ type: 'playCount', value })
        },
        noTarget: () => void tell({ type: 'noTarget' }),
        confirmHint: () => void (question = tell({ type: 'confirmHint' })),
      }, scene)
    },
    updated(model, { modalResult }) {
      // A packet may repeat an answer or carry one to an earlier question. The id must match, and
      // setting it to 0 before answering lets each question be answered once.
      if (!question || modalResult?.id !== question) return
      question = 0
      model.answerHint(modalResult.confirm)
    },
    run,
    // The state is copied, so the mirror holds an object of its own and not the model's.
    mirror: ({ state, bullets, floating, bursts, hintTarget }) => ({
      state: { ...state }, bullets: bullets.value, floating: floating.value, bursts: bursts.value, hintTarget: hintTarget.value,
    }),
    // They belong to the game: it opens one for its guide, too.
    takesDialogs: false,
  })
}
