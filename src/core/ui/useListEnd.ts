import { watch } from 'vue'
import { painted } from '@/platform/idle'
import { usePageEvents } from '@/platform/usePage'

/** So many pixels beyond the next screenful. A flick that meets the end stops there, however soon more comes. */
const AHEAD = 200

/**
 * Asks for more when the end of a scrolled list comes near. What is returned belongs on the list's scroll event.
 * A page may be shorter than the screen, which then can't be scrolled; so the end is looked for after every change of `rows`, too,
 * and when the page comes back, which had ended what was on its way. The number of rows is enough where it only grows;
 * of a list that also loses rows, hand over the rows: as many others may take their place.
 * What has failed waits for the pupil's tap on "重新加载": without a network every scrolled pixel would ask again.
 */
export function useListEnd(list: () => HTMLElement | null | undefined, rows: () => number | readonly unknown[], more: () => void, hasFailed: () => unknown = () => false): () => void {
  function moreAtEnd(): void {
    const element = list()
    if (element && !hasFailed() && element.scrollHeight - element.scrollTop - 2 * element.clientHeight < AHEAD) more()
  }
  // To measure a list before it is painted would have the browser lay it out twice, and by then the page's model knows that it is in view.
  const look = () => void (rows() && painted().then(moreAtEnd))
  watch(rows, look)
  usePageEvents({ show: look })
  return moreAtEnd
}
