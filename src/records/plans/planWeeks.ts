import type { PlanDayAnswer, PlanInfo, PlanTask } from './answers'
import type { PlanKind } from './planKinds'

/** A task whose week and day are settled. */
export interface PlannedTask extends PlanTask {
  week: number
  day: number
  /** Colours its row. */
  theme_class: string
}

export interface PlanTaskGroup { label: string, list: PlannedTask[] }

export interface PlanDay {
  day: number
  types: PlanTaskGroup[]
  /** The tasks of all groups. */
  list: PlannedTask[]
  title: string
}

export interface PlanWeek { week: number, days: PlanDay[] }

const themes: Record<string, string> = {
  'must-recite': 'must-recite-pink',
  'review-basic': 'review-basic-blue',
  'review-strengthen': 'review-strengthen-orange',
  'review-mock-exam': 'review-mock-exam-green',
}

const digitsIn = (key: string): number => Number(key.replace(/\D/g, ''))

const hasList = (day: PlanDayAnswer): day is { list: PlanTask[], day?: number, week?: number } => !Array.isArray(day) && Array.isArray(day?.list)

function taskLists(day: PlanDayAnswer): PlanTask[][] {
  if (Array.isArray(day)) return [day]
  return hasList(day) ? [day.list] : Object.values(day ?? {}).filter(Array.isArray)
}

function titleOf(day: PlanDayAnswer, first?: PlanTask): string {
  const { day_desc, title, unit_name } = Array.isArray(day) ? {} as Partial<PlanTask> : day ?? {}
  return day_desc || title || unit_name || first?.day_desc || first?.unit_name || first?.chapter_name || ''
}

/**
 * Brings the server's weeks and days into one shape. Their numbers stand in the tasks, else beside the list of tasks,
 * else, for final plans, in the names of the members; the last one found holds.
 */
export function buildPlanWeeks({ plans }: PlanInfo, kind: PlanKind): PlanWeek[] {
  const numberIn = (key: string) => kind === 'final' && digitsIn(key) || 1

  return Object.entries(plans ?? {}).map(([weekKey, answers]) => {
    const usualWeek = numberIn(weekKey)
    let week = usualWeek

    const days = Object.entries(answers ?? {}).map(([dayKey, answer]): PlanDay => {
      const usualDay = numberIn(dayKey)
      let day = usualDay
      if (hasList(answer)) {
        day = Number(answer.day) || usualDay
        week = Number(answer.week) || usualWeek
      }

      const types = taskLists(answer).map((tasks): PlanTaskGroup => {
        const list = tasks.map((task) => {
          day = Number(task.day) || usualDay
          week = Number(task.week) || usualWeek
          return { ...task, day, week, theme_class: themes[task.action] ?? task.action }
        })
        return { label: list.at(-1)?.type_cn ?? '', list }
      })
      const list = types.flatMap(group => group.list)
      return { day, types, list, title: kind === 'final' ? titleOf(answer, list[0]) : '' }
    })
    return { week, days }
  })
}
