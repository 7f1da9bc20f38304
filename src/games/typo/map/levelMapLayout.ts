/*
 * Turns the list of levels and the pupil's results into positions, open or locked states, path
 * pieces and a scroll position for the map. The status answer is first brought into one map keyed
 * by level id, from which each node is built; the nodes then supply the points between which the
 * path is drawn. Heights count upwards from the lower edge, so later levels stand higher.
 * Everything is computed from the arguments, without stored state.
 */
import type { Id, TypoLevel, TypoLevelStatus, TypoStatusAnswer } from '../answers'

export interface TypoLevelNode {
  id: Id
  level: number
  name: string
  status: 'unlocked' | 'locked'
  stars: number
  colorType: 'orange' | 'green'
  /** Per cent of the map's width. */
  x: number
  /** Above the map's lower edge, in layout units. */
  y: number
}

/** A straight piece of the path, to be drawn upright and then turned about its centre. */
export interface TypoConnector { x: number, bottomY: number, length: number, angle: number }

interface Point { x: number, y: number }

const COLUMNS = [65, 53, 41, 29, 41, 53]
/**
 * The columns repeat after six levels, so position 6 stands at 65 again.
 */
const columnOf = (position: number) => COLUMNS[position % COLUMNS.length]!
const STEP = 320
const BELOW = 300
const ABOVE = 200
const UNITS_PER_CENT = 7.5

function typoPathSegment(from: Point, to: Point): TypoConnector {
  // x is in per cent and y in units; without this factor length and angle would be wrong. From
  // (65, 300) to (53, 620), dx is -90 and dy 320, which gives length 332 and angle -15.7, a lean
  // to the left.
  const dx = UNITS_PER_CENT * (to.x - from.x)
  const dy = to.y - from.y
  const length = Math.round(Math.hypot(dx, dy))
  return {
    x: (from.x + to.x) / 2,
    bottomY: Math.round((from.y + to.y) / 2 - length / 2),
    length,
    angle: Math.round(Math.atan2(dx, dy) * 1800 / Math.PI) / 10,
  }
}

/**
 * Accepts a bare array, an array under `statuses` or `list`, or an object keyed by level id. Ids
 * become strings, so 302 and '302' meet; of two rows for one level the later wins.
 */
function statusByLevel(answer: TypoStatusAnswer): Map<string, TypoLevelStatus> {
  const { statuses, list } = answer as { statuses?: TypoLevelStatus[], list?: TypoLevelStatus[] }
  const rows = [answer, statuses, list].find(Array.isArray)
  if (rows) return new Map(rows.map(row => [String(row.level_id ?? row.id), row]))
  return new Map(Object.entries(answer as Record<string, TypoLevelStatus>))
}

const hasStars = (row?: TypoLevelStatus) => Number(row?.stars) > 0
const isPassed = (row?: TypoLevelStatus) => hasStars(row) || Number(row?.status) === 1 || !!row?.is_passed || !!row?.is_done

function connect(nodes: readonly TypoLevelNode[]): TypoConnector[] {
  const [first, last] = [nodes[0], nodes.at(-1)]
  if (!first || !last) return []
  const lead = { x: first.x + 0.25 * (columnOf(0) - columnOf(1)), y: first.y - 80 }
  // The path runs on half a step past the last level, towards the column where the next would
  // stand.
  const beyond = { x: last.x + 0.5 * (columnOf(nodes.length) - columnOf(nodes.length - 1)), y: last.y + 160 }
  const points = [{ x: lead.x - 12, y: lead.y - 128 }, lead, ...nodes, beyond]
  // slice(1) shifts the index by one, so points[index] is the point before `point`, and n points
  // give n - 1 pieces.
  const [entry, approach, ...path] = points.slice(1).map((point, index) => typoPathSegment(points[index]!, point))
  // The approach to the first level comes before the entry in the list, so the pieces are not in
  // climbing order.
  return [approach!, entry!, ...path]
}

/** Lets the levels climb a winding path; the first is open, and each one passed opens the next. */
export function layoutTypoLevelMap(levels: readonly TypoLevel[], answer: TypoStatusAnswer = {}) {
  const statuses = statusByLevel(answer)
  const statusOf = (level?: TypoLevel) => level && statuses.get(String(level.id))
  const nodes = levels.map((level, position): TypoLevelNode => {
    const number = level.level_no || position + 1
    // Own stars open a level even if the one before it was not passed. The other marks of success
    // count for the next level, not for the level itself.
    const isOpen = position === 0 || hasStars(statusOf(level)) || isPassed(statusOf(levels[position - 1]))
    return {
      id: level.id,
      level: number,
      name: `第${number}关`,
      status: isOpen ? 'unlocked' : 'locked',
      stars: Number(statusOf(level)?.stars) || 0,
      colorType: position % 2 ? 'green' : 'orange',
      x: columnOf(position),
      y: BELOW + STEP * position,
    }
  })
  const containerHeight = BELOW + STEP * Math.max(0, nodes.length - 1) + ABOVE
  const lastOpen = nodes.filter(({ status }) => status === 'unlocked').at(-1)
  return {
    levels: nodes,
    connectors: connect(nodes),
    containerHeight,
    /** In layout units, like every height here: brings the last open level near the upper edge. */
    scrollTop: Math.max(0, containerHeight - (lastOpen?.y ?? 0) - 200),
  }
}
