import { startAnewOn } from './address'
import { hasWork, type Page } from './page'
import { isAppOutdated } from './parts'

const work = new Set<() => boolean>()

/** For what would be lost without any page, as long as `isAny` says that there is some. Returns what takes that back. */
export function guardWork(isAny: () => boolean): () => void {
  work.add(isAny)
  return () => void work.delete(isAny)
}

/** For what is done without a page, such as the scoring of a recording. Returns what ends it. */
export const beginWork = (): (() => void) => guardWork(() => true)

/** Whether a fresh start would cost the pupil nothing that is done on these pages, or without any. */
export const isStartFree = (pages: Page[]): boolean => ![...work].some(isAny => isAny()) && !pages.some(hasWork)

/**
 * A tab that was open while a newer version came out can't fetch its pages any more. It starts anew with the next page that is opened,
 * unless that would cost the pupil something. `staying` are the pages to which Back leads from there.
 */
export async function takeNewVersionWith(fullPath: string, staying: Page[]): Promise<void> {
  if (!isAppOutdated() || !isStartFree(staying)) return
  startAnewOn(fullPath)
  await new Promise(() => {})
}
