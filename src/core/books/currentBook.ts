import { textbookCatalog } from '.'
import { loadAppConfig } from '../config/appConfig'
import type { AppConfig } from '../config/answers'
import { readBookHistory } from './history'

/** Which textbook a pupil begins with who hasn't chosen any: it goes by the time of the year, if that can be learnt. */
export async function firstBookId(loadConfig = loadAppConfig): Promise<number> {
  const { grade, term } = await loadConfig().catch(() => ({} as AppConfig))
  return textbookCatalog.getDefaultBook(Number(grade), Number(term)).book_id
}

/** For pages that are opened without a book: the pupil's own textbook, else the one to begin with. */
export const currentBookId = async (): Promise<number> => Number(readBookHistory()?.book_id) || await firstBookId()
