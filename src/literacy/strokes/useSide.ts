import { onScopeDispose, shallowRef, watch } from 'vue'
import { watchSize } from '@/platform/canvas'

/** Side of a square place on the page, in px; 0 until it is known. While the place isn't seen it keeps its last one. */
export function useSide(place: () => HTMLElement | null | undefined) {
  const side = shallowRef(0)
  let forget = () => {}
  watch(place, (element) => {
    forget()
    forget = element ? watchSize(element, () => { side.value = Math.round(element.clientWidth) || side.value }) : () => {}
  }, { immediate: true, flush: 'post' })
  onScopeDispose(() => forget())
  return side
}
