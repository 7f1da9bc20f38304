import { watch } from 'vue'
import { painted } from '@/platform/idle'

/** So many pixels beyond the next screenful. A flick that meets the end stops there, however soon more comes. */
const AHEAD = 200

/**
 * Asks for more when the end of a scrolled list comes near. What is returned belongs on the list's scroll event.
 * A page may be shorter than the screen, which then can't be scrolled; so the end is looked for after every change of `length`, too.
 * What has failed waits for the pupil's tap on "重新加载": without a network every scrolled pixel would ask again.
 */
export function useListEnd(list: () => HTMLElement | null | undefined, length: () => number, more: () => void, hasFailed: () => unknown = () => false): () => void {
  function moreAtEnd(): void {
    const element = list()
    if (element && !hasFailed() && element.scrollHeight - element.scrollTop - 2 * element.clientHeight < AHEAD) more()
  }
  // To measure a list before it is painted would have the browser lay it out twice.
  watch(length, count => count && void painted().then(moreAtEnd))
  return moreAtEnd
}
