import { computed, shallowReactive, shallowRef, watch } from 'vue'
import { type GlyphData, GlyphLoader } from '@/literacy/strokes/glyphs'
import type { GameRuntime } from '../../runtime/gameRuntime'
import type { ChaiziEvent, ChaiziRenderPacket, StrokeCommand, StrokeTrack } from './chaiziPacket'

/** What the game hears of its character. Loading begins anew with every pause, which takes the character down. */
export type ChaiziViewNews = ChaiziEvent | { type: 'loading' | 'failure' }

/** The level as its view has to know it. */
interface Level {
  /** Empty as long as it isn't known. */
  character(): string
  /** Tells two levels with the same character apart. */
  key(): string
  selected(): readonly number[]
  hints(): readonly number[]
  hear(news: ChaiziViewNews): void
}

const nothing: Level = { character: () => '', key: () => '', selected: () => [], hints: () => [], hear: () => {} }

/** How the game reaches the view that draws its character. */
export function createChaiziViewProxy(runtime: Pick<GameRuntime, 'paused'>, loader: Pick<GlyphLoader, 'get'> = new GlyphLoader()) {
  const level = shallowRef(nothing)
  const link = shallowReactive({ revision: 0, active: false, character: '', glyph: null as GlyphData | null, commands: [] as readonly StrokeCommand[] })
  const packet = computed<ChaiziRenderPacket>(() => ({ ...link, paused: runtime.paused.value, selected: level.value.selected(), hints: level.value.hints() }))
  /** Where the strokes run on the canvas, and its size. */
  const drawn = shallowReactive({ points: [] as readonly StrokeTrack[], width: 0, height: 0 })
  const writing = new Map<number, () => void>()
  let alive = true
  let lastEvent = 0
  let lastCommand = 0
  let stopFollowing = () => {}

  /** Nobody waits for a view that has gone. */
  function settleWriting(): void {
    link.commands = []
    const settled = [...writing.values()]
    writing.clear()
    settled.forEach(settle => settle())
  }

  function release(): void {
    Object.assign(link, { revision: link.revision + 1, active: false, glyph: null })
    drawn.points = []
    lastEvent = lastCommand = 0
    settleWriting()
    if (alive) level.value.hear({ type: 'loading' })
  }

  async function show(character: string): Promise<void> {
    release()
    const { revision } = link
    const glyph = await loader.get(character).catch(() => null)
    if (revision !== link.revision) return
    if (glyph) Object.assign(link, { character, glyph, active: true })
    else level.value.hear({ type: 'failure' })
  }

  return {
    packet,
    drawn,

    /** Every pause takes the character down, and its end puts it up again. */
    connect(shown: Level): void {
      level.value = shown
      stopFollowing = watch([shown.character, runtime.paused, shown.key], ([character, isPaused]) => {
        if (character && !isPaused) void show(character)
        else release()
      }, { immediate: true, flush: 'post' })
    },

    /** Resolves when the stroke has been written, or nobody is there to write it. */
    animate(index: number): Promise<void> {
      if (!link.active || runtime.paused.value) return Promise.resolve()
      const command: StrokeCommand = { id: ++lastCommand, action: 'write', index }
      link.commands = [...link.commands, command]
      return new Promise(resolve => writing.set(command.id, resolve))
    },

    receive(event: ChaiziEvent): void {
      if (!link.active || event.revision !== link.revision || event.id <= lastEvent) return
      lastEvent = event.id
      if (event.type === 'ready') Object.assign(drawn, { points: event.points, width: event.width, height: event.height })
      if (event.type === 'failure') {
        link.active = false
        settleWriting()
      }
      if (event.type === 'animated') {
        link.commands = link.commands.filter(({ id }) => id !== event.command)
        writing.get(event.command)?.()
        writing.delete(event.command)
      }
      level.value.hear(event)
    },

    dispose(): void {
      alive = false
      stopFollowing()
      release()
    },
  }
}

export type ChaiziViewProxy = ReturnType<typeof createChaiziViewProxy>
