import type { LevelList, LevelTask } from '@/study/classes/teachRecords'

export type LevelStatus = 'finished' | 'current' | 'locked'
export type LevelTaskState = 'finished' | 'active' | 'locked'
type LevelRecord = LevelList['list'][number]

/** One stop on the way. Lengths are in design units. */
export interface LevelNode {
  id: number
  status: LevelStatus
  /** Of the new term; the others go over the last one. */
  preview: boolean
  /** How much there is to learn. */
  bubbleDesc: string
  /** To the right of the map's middle. */
  offset: number
  /** The piece of path that hangs from the node and ends at the one below. */
  lineStyle: { height: string, transform: string }
  icon: 'lock' | 'boss' | 'normal'
  tasks: { task: LevelTask, status: LevelTaskState }[]
}

const OFFSETS = [0, 60, 90, 60, 0, -60, -90, -60]
const STEP = 210
/** The banner between the two zones. */
const BANNER = 150
const BOSS_EVERY = 5

const levelNodeOffset = (level: number): number => OFFSETS[level % OFFSETS.length]!

function levelConnectorStyle(level: number, first: number, tabs: boolean): LevelNode['lineStyle'] {
  const dx = levelNodeOffset(level - 1) - levelNodeOffset(level)
  const dy = STEP + (tabs && level === first ? BANNER : 0)
  return { height: `${Math.hypot(dx, dy)}rpx`, transform: `rotate(${-Math.atan2(dx, dy) * 180 / Math.PI}deg)` }
}

/** The tasks of a level are done one after the other. */
function levelTaskStatus(task: LevelTask, position: number, tasks: readonly LevelTask[], limited: boolean, level: LevelStatus): LevelTaskState {
  if (task.is_done) return 'finished'
  if (limited || level === 'locked') return 'locked'
  return position === 0 || tasks[position - 1]!.is_done ? 'active' : 'locked'
}

const isPreview = ({ list }: LevelRecord) => Number(list?.[0]?.type) === 2

/** The way of levels, from the last one at the top down to the start. In each zone one level is open. */
export function buildLevelMap({ list = [], is_daily_limit_reached }: Partial<LevelList> = {}) {
  const limited = is_daily_limit_reached === 1
  const hasReview = list.some(level => !isPreview(level))
  const first = list.find(isPreview)?.level_no ?? -1
  const tabs = hasReview && first !== -1
  const opened = new Set<boolean>()

  const levels = list.map((level): LevelNode => {
    const { level_no: id, is_done, list: tasks = [] } = level
    const preview = isPreview(level)
    const status = is_done ? 'finished' : opened.has(preview) ? 'locked' : 'current'
    if (status === 'current') opened.add(preview)
    return {
      id, status, preview,
      bubbleDesc: tasks[0]?.desc ?? '',
      offset: levelNodeOffset(id),
      lineStyle: levelConnectorStyle(id, first, tabs),
      icon: status === 'locked' ? 'lock' : status === 'current' && id % BOSS_EVERY === 0 ? 'boss' : 'normal',
      tasks: tasks.map((task, position) => ({ task, status: levelTaskStatus(task, position, tasks, limited, status) })),
    }
  })
  const finished = levels.filter(({ status }) => status === 'finished').length
  return {
    levels,
    /** As the map draws them. */
    reversed: [...levels].reverse(),
    /** Number of the first preview level, -1 without any. */
    first,
    /** There are two zones to choose from. */
    tabs,
    limited,
    hasReview,
    hasPreview: first !== -1,
    percentage: Math.floor(100 * finished / (levels.length || 1)),
  }
}

export const isChallenge = (level: number): boolean => level % BOSS_EVERY === 0
