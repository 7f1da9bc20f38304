import { computed } from 'vue'
import { indexTimings, type TimedText, timingAt } from '@/study/text/timing'

/** So far below the top of the text the line that is being read comes to rest. */
const REST = 100

/**
 * Colours the text as far as its model reading has come, and keeps that line in view.
 * `timing` has an item for each character. They are marked by hand: cheap phones can't draw a whole paragraph anew for each.
 */
export function useKaraoke(timing: () => readonly (readonly TimedText[])[], findText: () => HTMLElement | null) {
  const entries = computed(() => indexTimings(timing()))
  let cells: HTMLElement[] = []
  let heard = 0
  let line = 0

  function follow(cell: HTMLElement): void {
    // Within a line the pupil may look around. In Safari, places in the window change too much with scrolling: it measures enlarged text in other pixels.
    const place = cell.offsetTop + cell.closest<HTMLElement>('.paragraph')!.offsetTop
    if (place === line) return
    line = place
    const stage = cell.closest('.stage')!
    const way = cell.getBoundingClientRect().top - stage.getBoundingClientRect().top
    stage.scrollTo({ top: stage.scrollTop + way - REST, behavior: 'smooth' })
  }

  function mark(count: number): void {
    if (count === heard) return
    if (!heard) cells = [...findText()?.querySelectorAll<HTMLElement>('.paragraph .cell') ?? []]
    // Before anything changes: asked afterwards, the browser would lay the text out for the answer.
    if (cells[count - 1]) follow(cells[count - 1]!)
    for (let i = Math.min(count, heard); i < Math.max(count, heard); i++) cells[i]?.classList.toggle('heard', i < count)
    heard = count
  }

  return {
    moveTo(seconds: number): void {
      const { outer, inner } = timingAt(entries.value, seconds)
      mark(timing().slice(0, Math.max(0, outer)).reduce((count, row) => count + row.length, inner + 1))
    },
    clear: () => mark(0),
    /** The text was drawn anew. */
    redrawn(): void {
      const count = heard
      heard = 0
      mark(count)
    },
  }
}
