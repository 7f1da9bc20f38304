import { onScopeDispose, watch } from 'vue'
import { removeFile } from '@/platform/files'
import type { ChaiziGame } from '../game/chaiziGame'
import type { GameRuntime } from '../../runtime/gameRuntime'
import type { ChaiziViewProxy } from '../view/chaiziViewProxy'
import { createChaiziPoster } from './poster'

/** After the last change. A picture takes a slow phone a while: it is made when the pupil stops to think. */
const PAUSE = 800
/** A share may still read the picture before the newest. */
const MOST_FILES = 2

/** Keeps a picture of the character as it stands at hand for sharing. */
export function useSharePoster({ state }: Pick<ChaiziGame, 'state'>, { packet }: Pick<ChaiziViewProxy, 'packet'>, { clock }: Pick<GameRuntime, 'clock'>): void {
  const poster = createChaiziPoster()
  const files: string[] = []
  let isDrawing = false

  const plan = () => clock.replace('poster', () => void draw(), PAUSE)

  async function draw(): Promise<void> {
    const { glyph } = packet.value
    // Whatever stands in the way here is followed by another change.
    if (isDrawing || !glyph || !state.ready || state.animating) return
    const { selected, completed } = state
    isDrawing = true
    const file = await poster.draw(glyph, selected, completed)
    isDrawing = false
    if (file) keep(file)
    if (selected !== state.selected || completed !== state.completed) plan()
  }

  function keep(file: string): void {
    state.shareImage = file
    files.push(file)
    if (files.length > MOST_FILES) removeFile(files.shift()!)
  }

  watch(() => [state.selected, state.completed, state.ready, state.animating], plan)
  onScopeDispose(() => {
    clock.clear('poster')
    poster.dispose()
    files.forEach(removeFile)
  })
}
