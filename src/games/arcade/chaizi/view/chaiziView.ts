/*
 * Runs the drawn character on a play field. Each update swaps the packet and prepares the field
 * again; once the field is ready, the strokes are measured if its size has changed, everything is
 * redrawn and the next write command starts. Commands are written one at a time, and each reports
 * back when finished. Taps are matched against the measured tracks, and after disposal nothing is
 * sent any more.
 */
import { GameClock } from '../../../shared/clock/gameClock'
import { createPlayField } from '../../view/playField'
import type { CreateView } from '../../view/useViewModule'
import type { ChaiziMessage, ChaiziRenderPacket, StrokeCommand, StrokeTrack } from './chaiziPacket'
import { createCharacterPainter } from './characterPainter'
import { createStrokeFinder } from './strokeAt'

const WRITING = 220
const FRAME = 1000 / 60

/** Shows the character that is taken apart, writes the strokes that are selected, and tells which one was tapped. */
export const chaiziView: CreateView<ChaiziRenderPacket, ChaiziMessage> = (host, first, send) => {
  // The painter keeps the glyph of the first packet, which therefore must have one; glyphs of
  // later packets don't reach it.
  const painter = createCharacterPainter(first.glyph!)
  const clock = new GameClock()
  const findStroke = createStrokeFinder()
  let packet = first
  let alive = true
  let lastEvent = 0
  let tracks: StrokeTrack[] = []
  let measured = { width: 0, height: 0 }
  let writing: StrokeCommand | undefined
  /** Strokes of later commands aren't written yet. */
  let lastWritten = 0

  const field = createPlayField(host, { isShown: () => packet.active && !packet.paused, ready: show, failed: fail })

  function emit(message: ChaiziMessage): void {
    // Revision and rising id let the receiver drop events that are outdated or come twice.
    if (alive) send({ ...message, revision: packet.revision, id: ++lastEvent })
  }

  function fail(): void {
    // Has to go out before the disposal, after which nothing is sent.
    emit({ type: 'failure' })
    dispose()
  }

  function draw(): void {
    const context = field.context.value
    if (!context) return
    const { selected, hints, commands } = packet
    // A selected stroke keeps its plain or hinted look until its command is done, so the brush has
    // something to write over.
    const unwritten = commands.filter(({ id }) => id > lastWritten).map(({ index }) => index)
    context.clearRect(0, 0, field.size.width, field.size.height)
    painter.draw(context, (stroke) => {
      if (selected.includes(stroke) && !unwritten.includes(stroke)) return 'selected'
      return hints.includes(stroke) ? 'hinted' : 'plain'
    })
  }

  function show(): void {
    const { width, height } = field.size
    const isMeasured = width === measured.width && height === measured.height
    // Fitting also sets the painter's scale and offset, so it must come before drawing.
    if (!isMeasured) tracks = painter.fit(width, height)
    draw()
    if (!isMeasured) {
      measured = { width, height }
      emit({ type: 'ready', points: tracks, width, height })
    }
    writeNext()
  }

  function writeNext(): void {
    if (writing || packet.paused) return
    // Without a waiting command this becomes undefined, which leaves the way free for the next
    // update.
    const next = writing = packet.commands.find(({ id }) => id > lastWritten)
    if (!next) return
    const begun = clock.now()
    const timer = clock.add(() => {
      // The share of the stroke that is due: 110 ms after the start it is 0.5. From 1 on the
      // stroke is finished.
      const part = (clock.now() - begun) / WRITING
      // A quick child doesn't wait for the strokes before.
      const isLate = packet.commands.some(({ id }) => id > next.id)
      if (part < 1 && !isLate) return painter.write(field.context.value!, next.index, part)
      clock.clear(timer)
      writing = undefined
      // Set before drawing, so that the stroke now shows as selected, and so that its command
      // isn't found again while it is still in the packet.
      lastWritten = next.id
      draw()
      emit({ type: 'animated', command: next.id })
      writeNext()
    }, FRAME, true)
  }

  function tap({ clientX, clientY, timeStamp }: MouseEvent): void {
    const { left, top } = host.getBoundingClientRect()
    const index = findStroke({ x: clientX - left, y: clientY - top }, tracks, packet.selected, timeStamp)
    // A tap beside all strokes is sent as -1; only the second tap of a double tap, undefined, is
    // kept back.
    if (index !== undefined) emit({ type: 'hit', index })
  }

  function dispose(): void {
    // A failure disposes the view from within, so a later call from outside must do nothing.
    if (!alive) return
    alive = false
    host.removeEventListener('click', tap)
    clock.dispose()
    field.dispose()
  }

  host.addEventListener('click', tap)
  field.prepare()

  return {
    get alive() { return alive },
    update(next): void {
      // Comes first, because the field asks this packet whether it is shown.
      packet = next
      clock.hold(next.paused)
      field.prepare()
    },
    dispose,
  }
}
