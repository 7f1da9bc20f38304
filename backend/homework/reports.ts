import type { HomeworkAnalysis, WeeklyReport } from '../../src/study/classes/teachRecords.ts'
import { asDateTime } from '../accounts.ts'
import { type Call, defineFamily, Refusal } from '../family.ts'
import { mean } from '../reading/record.ts'
import { classWith } from './classes.ts'
import { taskCard } from './homework.ts'
import { type Standing, standings } from './records.ts'
import { at, findHomework, homeworks } from './tasks.ts'

const MOST_WORDS = 20
const WEEK = 7

/** How many of the pupils missed each word, as a share of those who handed in. */
function missedBy(rows: Standing[]): Map<string, number> {
  const shares = new Map<string, number>()
  for (const { record } of rows) for (const word of new Set(record.missed)) shares.set(word, (shares.get(word) ?? 0) + 1 / rows.length)
  return shares
}

/** The words in bands, each word in the highest one that it reaches. */
function inBands(shares: Map<string, number>, bands: number[]) {
  const worst = [...shares].sort(([, a], [, b]) => b - a)
  return Object.fromEntries(bands.map((from, i) => {
    const below = bands[i - 1] ?? Infinity
    return [`${from}%`, worst.filter(([, share]) => 100 * share >= from && 100 * share < below).map(([word]) => word).slice(0, MOST_WORDS)]
  }))
}

function analysis({ params, world }: Call): HomeworkAnalysis {
  const homework = findHomework(params.homework_id)
  if (!homework) throw new Refusal(404, '没有找到这份作业')
  const rows = standings(world, [homework]).get(homework.id)!
  const errors = inBands(missedBy(rows), [80, 50, 20])
  return {
    ...taskCard(homework),
    classroom_name: classWith({ id: homework.classId })!.name,
    analyse: {
      submit_count: rows.length,
      avg_score: mean(rows.map(({ record }) => record.score ?? 0)),
      avg_error_words_count: mean(rows.map(({ record }) => record.errorCount)),
      error_count: Object.values(errors).flat().length,
      errors,
    },
  }
}

/** A class has one report, about the last seven days; it goes by the id of the class. */
function weekly({ params, world }: Call): WeeklyReport {
  const wanted = classWith({ id: Number(params.id) })
  if (!wanted) throw new Refusal(404, '没有找到这份报告')
  const [start, end] = [at(-WEEK, 0), at(0, 0) - 1]
  const recent = homeworks().filter(({ classId, publishAt }) => classId === wanted.id && publishAt >= start && publishAt <= end)
  const shares = new Map<string, number>()
  for (const rows of standings(world, recent).values()) {
    for (const [word, share] of missedBy(rows)) shares.set(word, Math.max(share, shares.get(word) ?? 0))
  }
  return {
    class_name: wanted.name,
    week_start: asDateTime(start).slice(0, 10),
    week_end: asDateTime(end).slice(0, 10),
    word_analyses: inBands(shares, [80, 50]),
  }
}

/** What a class finds hard. Families open these reports from shared cards. */
export const family = defineFamily({
  signedIn: {
    '/api/teach/homework/analyse': analysis,
    '/api/teach/classroom/weekly/report': weekly,
  },
})
