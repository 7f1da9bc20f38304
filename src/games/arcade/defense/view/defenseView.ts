import { GameClock } from '../../../shared/clock/gameClock'
import { createPlayField } from '../../view/playField'
import type { ViewPacket } from '../../view/protocol'
import type { CreateView } from '../../view/useViewModule'
import type { Battle } from '../battle/battle'
import { createBattlePainter } from './battlePainter'

export interface DefensePacket extends ViewPacket {
  visible: boolean
  /** Nothing lies over the battle. */
  running: boolean
  effects: boolean
  /** Every new one is answered as soon as the battle can be seen. */
  request: number
  /** Fought by the game, frame by frame; here it is only looked at. */
  battle?: Battle
}

export interface DefenseMessage { type: 'drawn' | 'failure' }

const FRAME = 1000 / 60

/** Draws the battle beside its page. */
export const defenseView: CreateView<DefensePacket, DefenseMessage> = (host, first, send) => {
  let packet = first
  let alive = true
  let lastEvent = 0
  let answered = -1
  const clock = new GameClock()
  const painter = createBattlePainter(host)

  function tell(type: DefenseMessage['type']): void {
    if (alive && packet.active && host.isConnected) send({ type, revision: packet.revision, id: ++lastEvent })
  }

  function fail(): void {
    tell('failure')
    dispose()
  }

  function draw(): void {
    const { context, size } = field
    if (context.value && packet.battle) painter.draw(context.value, size, packet.battle, packet.effects)
  }

  /** Not a repeating timer, which would make up for frames that a slow phone has missed. */
  function animate(): void {
    draw()
    clock.add(animate, FRAME)
  }

  function show(): void {
    if (!packet.battle) return
    draw()
    if (answered === packet.request) return
    answered = packet.request
    tell('drawn')
  }

  const field = createPlayField(host, { isShown: () => packet.visible, ready: show, failed: fail })

  function update(next: DefensePacket): void {
    if (!alive) return
    packet = next
    clock.hold(!next.running || !next.visible)
    field.prepare()
  }

  function dispose(): void {
    if (!alive) return
    alive = false
    clock.dispose()
    field.dispose()
    painter.dispose()
  }

  update(first)
  animate()
  return { get alive() { return alive }, update, dispose }
}
