import type { ComboBurst } from '../view/combo'
import { createGameView } from '../view/gameView'
import type { GameMessage, RenderCommand, RenderPacket } from '../view/protocol'
import type { CreateView } from '../view/useViewModule'
import { pointsOf } from './game/blades'
import { createNinjaGameModel, freshNinjaState, type NinjaGameModel } from './game/ninjaGame'
import type { NinjaQuestion } from './game/questions'

/** What the page shows of the game. */
export interface NinjaMirror {
  state: ReturnType<typeof freshNinjaState>
  question: NinjaQuestion | null
  bursts: ComboBurst[]
}

export type NinjaMessage = GameMessage<NinjaMirror>

function run(model: NinjaGameModel, { action, guide, lowEffects, padScale }: RenderCommand): void {
  if (action === 'start') return model.start(Number(guide) || 0, !!lowEffects, Number(padScale) || 0)
  const steps = ['dismissGuide', 'hint', 'cancelHint', 'confirmHint', 'closeHint', 'save'] as const
  const step = steps.find(name => name === action)
  if (step) model[step]()
}

const KINDS = { pointerdown: 'start', pointerenter: 'start', pointermove: 'move', pointerup: 'end', pointercancel: 'end' } as const

const keepTouch = (event: TouchEvent) => event.preventDefault()

/** Each finger is a blade, and so is a pressed mouse. Returns what ends it. */
function listenForBlades(host: HTMLElement, { touch }: NinjaGameModel): () => void {
  function hear(event: PointerEvent): void {
    // A wide window leaves room beside the field: a mouse that is pressed there begins its stroke where it comes in.
    if (event.type === 'pointerenter' && !(event.pointerType === 'mouse' && event.buttons)) return
    const { left, top } = host.getBoundingClientRect()
    const kind = KINDS[event.type as keyof typeof KINDS]
    if (kind === 'start') host.setPointerCapture(event.pointerId)
    const changedTouches = pointsOf(event).map(({ clientX, clientY, timeStamp }) =>
      ({ identifier: event.pointerId, x: clientX - left, y: clientY - top, late: Math.max(0, performance.now() - timeStamp) }))
    touch({ changedTouches }, kind)
  }
  const names = Object.keys(KINDS) as (keyof typeof KINDS)[]
  names.forEach(name => host.addEventListener(name, hear))
  // A stroke that begins at the edge of an iPhone would lead back to the page before.
  host.addEventListener('touchstart', keepTouch, { passive: false })
  return () => {
    names.forEach(name => host.removeEventListener(name, hear))
    host.removeEventListener('touchstart', keepTouch)
  }
}

/** Draws the word ninja beside its page, and plays it. */
export const ninjaView: CreateView<RenderPacket, NinjaMessage> = (host, packet, send) => {
  const view = createGameView<NinjaGameModel, NinjaMirror>(host, packet, send, {
    createModel: (flow, runtime, field) => createNinjaGameModel(flow, runtime, field),
    run,
    mirror: ({ state, question, bursts }) => ({ state: { ...state }, question: question.value, bursts: bursts.value }),
    takesDialogs: true,
  })
  const stopListening = listenForBlades(host, view.model)
  return {
    get alive() { return view.alive },
    update: view.update,
    dispose(): void {
      stopListening()
      view.dispose()
    },
  }
}
