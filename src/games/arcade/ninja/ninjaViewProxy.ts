/*
 * Turns what the page asks for into named actions that are sent to the view, and reads what is
 * shown from the mirror that the proxy keeps.
 */
import { computed } from 'vue'
import { clockText } from '../../shared/clockText'
import type { ArcadeGameFlow } from '../flow/arcadeGameFlow'
import type { GameRuntime } from '../runtime/gameRuntime'
import { createViewProxy } from '../view/viewProxy'
import { freshNinjaState } from './game/ninjaGame'
import type { NinjaMirror } from './ninjaView'

/** How the page reaches the word ninja, which is played in its view. */
export function createNinjaViewProxy(flow: Pick<ArcadeGameFlow, 'state' | 'words' | 'report' | 'begin' | 'selectBook'>, runtime: GameRuntime) {
  const proxy = createViewProxy<NinjaMirror>(flow, runtime, {
    fresh: () => ({ state: freshNinjaState(), question: null, bursts: [] }),
  })
  // The name has to stand in the steps of the view's run, which passes over one it doesn't know.
  const act = (action: string) => () => proxy.send(action)
  return {
    ...proxy,
    display: computed(() => clockText(proxy.mirror.state.seconds, 1)),
    // A padScale left out reaches the model as 0.
    start: (guide: number, lowEffects: boolean, padScale?: number) => proxy.send('start', { guide, lowEffects, padScale }),
    dismissGuide: act('dismissGuide'),
    hint: act('hint'),
    cancelHint: act('cancelHint'),
    confirmHint: act('confirmHint'),
    closeHint: act('closeHint'),
    save: act('save'),
  }
}
