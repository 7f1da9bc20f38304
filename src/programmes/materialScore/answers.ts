import type { ReadReport, ReportedSection } from '../../reading/report/records'
import type { MorningStatistic } from '../../home/shared/types'

export interface MorningText { category?: string, title?: string }

/** What was read on the morning of a reading, and how far the pupil's plan has come. */
export interface ReportedMorning extends MorningStatistic {
  articles?: MorningText[]
  /** Per cent. */
  progress?: number
}

/** A reading of a text that stands in no textbook. */
export interface MaterialReportData extends ReadReport {
  /** "MorningReading", "TongueTwister" or another source. */
  from?: string
  level?: number
  /** The day on which it was read. */
  date?: string
  sections?: ReportedSection[]
  morning_reading_statistic?: ReportedMorning
  errCode?: number
}
