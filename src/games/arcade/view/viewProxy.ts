import { computed, reactive, shallowReactive, watch } from 'vue'
import { showToast } from '@/platform/dialogs'
import type { ArcadeGameFlow } from '../flow/arcadeGameFlow'
import type { GameRuntime } from '../runtime/gameRuntime'
import { RIGHT, WRONG } from '../runtime/sounds'
import { comboTier } from './combo'
import { type GameMessage, MOST_COMMANDS, type RenderCommand, type RenderPacket, type Sent, type ViewMessage } from './protocol'

interface ProxyParts<Mirror extends object, More extends object, Own extends ViewMessage> {
  /** What the page shows before a game. Its `state` has the game's phase, which is "ready" until one starts. */
  fresh(): Mirror
  /** Further fields of the packet. */
  more?(): More
  /** Events of this game alone. */
  isOwn?(event: Sent<GameMessage<Mirror> | Own>): event is Sent<Own>
  receive?(event: Sent<Own>): void
  /** A game is about to start. */
  starting?(): void
  forget?(): void
}

/**
 * The page's side of a game that a view draws: mirrors the game for the page, queues the pupil's actions, and takes the result
 * to the report.
 */
export function createViewProxy<Mirror extends { state: { phase: string, combo: number } }, More extends object = object, Own extends ViewMessage = never>(
  flow: Pick<ArcadeGameFlow, 'state' | 'words' | 'report' | 'begin' | 'selectBook'>,
  runtime: GameRuntime,
  { fresh, more, isOwn, receive, starting, forget }: ProxyParts<Mirror, More, Own>,
) {
  const mirror = reactive(fresh()) as Mirror
  const link = shallowReactive({ revision: 0, commands: [] as readonly RenderCommand[] })
  let alive = true
  let lastCommand = 0
  let lastEvent = 0

  const packet = computed<RenderPacket & More>(() => ({
    revision: link.revision,
    active: mirror.state.phase !== 'ready',
    ...runtime.state,
    effects: runtime.settings.effects,
    loading: flow.state.loading,
    saving: flow.state.saving,
    words: flow.words.value,
    commands: link.commands,
    ...more?.() as More,
  }))

  function reset(): void {
    lastCommand = lastEvent = 0
    Object.assign(link, { revision: link.revision + 1, commands: [] })
    Object.assign(mirror, fresh())
    forget?.()
  }

  function takeSnapshot({ ack, dialog, hint, ...shown }: Extract<Sent<GameMessage<Mirror>>, { type: 'snapshot' }>): void {
    for (const key of Object.keys(mirror) as (keyof Mirror)[]) {
      const value = (shown as unknown as Mirror)[key]
      if (key === 'state') Object.assign(mirror.state, value)
      else mirror[key] = value
    }
    Object.assign(runtime.state, { dialog, hint })
    if (link.commands.some(({ id }) => id <= ack)) link.commands = link.commands.filter(({ id }) => id > ack)
  }

  const isOn = () => mirror.state.phase === 'playing'

  function act(event: Sent<GameMessage<Mirror>>): void {
    switch (event.type) {
      case 'snapshot': return takeSnapshot(event)
      case 'begin': return flow.begin()
      case 'selectBook': return void flow.selectBook()
      case 'report': return void flow.report(event.seconds, event.score, event.errors, isOn)
      case 'music': return runtime.music(event.src, event.wanted)
      case 'play': return runtime.play(event.src, event.key, event.rate)
      case 'vibrate': return runtime.vibrate(event.strength)
      case 'failure':
        reset()
        runtime.reset()
        return showToast({ title: '画布加载失败，请重试' })
    }
  }

  const stop = watch(flow.words, reset, { flush: 'sync' })

  return {
    mirror,
    packet,
    tier: computed(() => comboTier(mirror.state.combo)),

    receive(event: Sent<GameMessage<Mirror> | Own>): void {
      if (!alive || event.revision !== link.revision || !Number.isInteger(event.id) || event.id <= lastEvent) return
      lastEvent = event.id
      if (isOwn?.(event)) return void (runtime.state.visible && receive?.(event))
      if (runtime.state.visible) act(event as Sent<GameMessage<Mirror>>)
    },

    /** For whatever the pupil does with the game. "start" begins a new one, or leads to the lessons when there are no words. */
    send(action: string, values: Record<string, unknown> = {}): void {
      const isBusy = !runtime.state.visible || runtime.state.settingsOpen || flow.state.loading || flow.state.saving
      if (!alive || isBusy) return
      if (action === 'start') {
        if (runtime.paused.value) return
        if (!flow.words.value.length) return void flow.selectBook()
        runtime.reset()
        runtime.prepare(RIGHT, WRONG)
        reset()
        starting?.()
        mirror.state.phase = 'playing'
      }
      else if (mirror.state.phase === 'ready') return
      if (link.commands.length < MOST_COMMANDS) link.commands = [...link.commands, { ...values, id: ++lastCommand, action }]
    },

    /** After the last answer there is nothing more to lose. */
    isPlaying: () => isOn() && !flow.state.saving,
    reset,
    dispose(): void {
      if (!alive) return
      reset()
      alive = false
      stop()
    },
  }
}
