import { onScopeDispose, watch } from 'vue'
import { watchSize } from '@/platform/canvas'
import type { RecordKind } from '../answers'
import type { LearningRecordsModel } from './learningRecords'

interface Parts {
  /** What is scrolled, and its whole content. */
  area: () => HTMLElement | null
  content: () => HTMLElement | null
  /** Stays at the top while the lists pass below it. */
  bar: () => HTMLElement | null
}

/** Ties the tabs to the lists below one another. Places are measured when the content changes, never while it is scrolled. */
export function useRecordTabs({ state, scrolledTo }: LearningRecordsModel, { area, content, bar }: Parts) {
  let places: { key: RecordKind, top: number }[] = []
  /** Where we scrolled to ourselves: the event that tells of it isn't the pupil's. */
  let ownOffset = -1
  let stopWatching = () => {}

  function measure(): void {
    const box = area()
    if (!box) return
    const top = box.getBoundingClientRect().top + (bar()?.offsetHeight ?? 0) - box.scrollTop
    places = [...box.querySelectorAll<HTMLElement>('[data-kind]')].map(list =>
      ({ key: list.dataset.kind as RecordKind, top: Math.floor(list.getBoundingClientRect().top - top) }))
  }

  function reveal(key: RecordKind): void {
    measure()
    const index = places.findIndex(place => place.key === key)
    const box = area()
    if (!box || index < 0) return
    const { top } = places[index]!
    // The first list is in view without moving: what stands above it stays there.
    box.scrollTo({ top: index ? top : Math.min(box.scrollTop, top) })
    ownOffset = box.scrollTop
  }

  watch(content, (element) => {
    stopWatching()
    stopWatching = element ? watchSize(element, measure) : () => {}
  }, { flush: 'post' })
  // The button for deleting appears below the held record, which may be the last one in view.
  watch(() => state.deleteId, (id) => {
    const box = area()
    if (id === null || !box) return
    box.querySelector('.delete')?.scrollIntoView({ block: 'nearest' })
    ownOffset = box.scrollTop
  }, { flush: 'post' })
  watch(() => state.into, into => into && reveal(into.key), { flush: 'post' })
  onScopeDispose(() => stopWatching())

  /** Belongs on the scroll event. */
  return function scrolled(): void {
    const offset = area()!.scrollTop
    if (offset === ownOffset) return
    ownOffset = -1
    scrolledTo((places.filter(({ top }) => top <= offset).at(-1) ?? places[0])?.key ?? '')
  }
}
