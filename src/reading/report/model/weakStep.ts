import type { ViewToken } from '@/core/page/pageSession'
import { uniquePositiveIds } from '@/study/lessons/ids'
import type { ReadReport } from '../records'
import type { ReportContext } from './context'
import { pickWeakWords } from './weakWords'

/**
 * Finds the characters to be practised again, for the page and, while `mustKeep` holds, for the mistake book.
 * The mistake book gets them even if the pupil has left the report already.
 */
export async function findWeakWords({ state, session, tools }: ReportContext, report: ReadReport, token: ViewToken, mustKeep: () => boolean): Promise<void> {
  const { wordscore = [], chapter_id, chapter } = report
  const catalogId = Number(chapter?.catalog_id)
  if (!wordscore.length || !(chapter_id || catalogId > 0)) return
  const isShown = () => session.valid(token)

  if (isShown()) state.weakLoading = true
  try {
    const catalog = await (chapter_id ? tools.catalogs.article(chapter_id) : tools.catalogs.get(catalogId))
    if (!isShown() && !mustKeep()) return
    const words = pickWeakWords(wordscore, catalog, chapter ?? {})
    if (isShown()) state.weakWords = words
    const ids = uniquePositiveIds(words.map(({ id }) => id))
    if (mustKeep() && ids.length) tools.keepMistakes(ids).catch(() => {})
  }
  catch {
    if (isShown()) state.weakWords = []
  }
  finally {
    if (isShown()) state.weakLoading = false
  }
}
