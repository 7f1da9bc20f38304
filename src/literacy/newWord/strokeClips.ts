import { urlBases } from '@/core/config/settings'

const BETWEEN = 1500

/** Reads out the names of a character's strokes, one after the other. */
export function createStrokeClips(play: (address: string) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined

  function next(names: readonly string[]): void {
    const [name, ...rest] = names
    if (!name) return
    play(`${urlBases.cos}/yw-static/mp3/strokes/${name}.mp3`)
    timer = setTimeout(next, BETWEEN, rest)
  }

  const stop = () => clearTimeout(timer)

  return {
    start(names: readonly string[] = []): void {
      stop()
      next(names)
    },
    stop,
  }
}
