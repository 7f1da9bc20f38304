import type { ReadReport } from '../../reading/report/records'
import type { MorningStatistic } from '../../home/shared/types'

/** A reading of a text that stands in no textbook. */
export interface MaterialReportData extends ReadReport {
  /** "MorningReading", "TongueTwister" or another source. */
  from?: string
  level?: number
  /** The day on which it was read. */
  date?: string
  sections?: { wordscore?: ReadReport['wordscore'] }[]
  morning_reading_statistic?: MorningStatistic
  errCode?: number
}
