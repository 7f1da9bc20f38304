import { computed, shallowRef, watch } from 'vue'
import type { TextbookArticle } from '@/study/lessons/article'
import { indexTimings, timingAt } from '@/study/text/timing'

/** So far below the top of the text the line that is being read comes to rest. */
const REST = 100
const HEARD = 'var(--green-strong)'

/** The text, green as far as its model reading has come. It follows the voice, line by line. */
export function useKaraoke(findArticle: () => TextbookArticle | null | undefined, findText: () => HTMLElement | null) {
  const place = shallowRef({ outer: -1, inner: -1 })
  const timing = computed(() => findArticle()?.krc ?? [])
  const entries = computed(() => indexTimings(timing.value))
  const rows = computed(() => {
    let next = 0
    return timing.value.map(items => items.map(({ text }) => ({ text, py: findArticle()?.text_py?.[next++] ?? '' })))
  })
  // Rows that stay the same aren't drawn again.
  const heard = computed(() => rows.value.map(row => row.map(cell => ({ ...cell, color: HEARD }))))

  let line = 0
  watch(place, ({ outer, inner }) => {
    const cell = findText()?.querySelectorAll('.paragraph')[outer]?.querySelectorAll('.cell')[inner]
    const stage = cell?.closest('.stage')
    if (!cell || !stage) return
    const top = Math.round(stage.scrollTop + cell.getBoundingClientRect().top - stage.getBoundingClientRect().top)
    // Within a line the pupil may look around.
    if (top !== line) stage.scrollTo({ top: top - REST, behavior: 'smooth' })
    line = top
  }, { flush: 'post' })

  return {
    rows: computed(() => {
      const { outer, inner } = place.value
      return rows.value.map((row, index) => {
        if (index === outer) return [...heard.value[index]!.slice(0, inner + 1), ...row.slice(inner + 1)]
        return index < outer ? heard.value[index]! : row
      })
    }),
    moveTo(seconds: number): void {
      const next = timingAt(entries.value, seconds)
      if (next.outer !== place.value.outer || next.inner !== place.value.inner) place.value = next
    },
  }
}
