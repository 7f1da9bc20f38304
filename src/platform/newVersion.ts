import { startAnewOn } from './address'
import type { Page } from './page'
import { isAppOutdated } from './parts'

const work = new Set<object>()

/** For what is done without a page, such as the scoring of a recording. Returns what ends it. */
export function beginWork(): () => void {
  const piece = {}
  work.add(piece)
  return () => void work.delete(piece)
}

/** Whether a fresh start would cost the pupil nothing that is done on these pages, or without any. */
export const isStartFree = (pages: Page[]): boolean => !work.size && !pages.some(page => page.holdsWork?.() || page.guard?.holdsWork())

/**
 * A tab that was open while a newer version came out can't fetch its pages any more. It starts anew with the next page that is opened,
 * unless that would cost the pupil something. `staying` are the pages to which Back leads from there.
 */
export async function takeNewVersionWith(fullPath: string, staying: Page[]): Promise<void> {
  if (!isAppOutdated() || !isStartFree(staying)) return
  startAnewOn(fullPath)
  await new Promise(() => {})
}
