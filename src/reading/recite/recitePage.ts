import { shallowRef, watch } from 'vue'
import { readService } from '@/study/lessons'
import { usePracticePage } from '../practice/usePracticePage'
import { RecitePractice } from './recitePractice'

/** The page on which a pupil recites a text. */
export function useRecitePage() {
  const page = usePracticePage({
    mode: 'recite',
    route: '/pkgReading/pages/recite/index',
    noticeDuration: 4000,
    create: options => new RecitePractice({ ...options, service: readService }),
  })
  const { practice } = page
  const { state } = practice
  const choosesMode = shallowRef(false)

  /** A challenge begins by itself, but only once: whoever comes back to it, or was refused, needs the button. */
  const hasBegun = shallowRef(false)
  const begin = () => { hasBegun.value = true }
  watch(() => state.phase, begin)

  return {
    ...page,
    choosesMode,
    startsItself: () => state.startsItself && !hasBegun.value,

    hide(): void {
      choosesMode.value = false
      if (practice.article) begin()
      page.hide()
    },

    async reciteAgain(): Promise<void> {
      if (await practice.beginAnew(false)) await practice.start()
    },
  }
}
