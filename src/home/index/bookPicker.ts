import { reactive } from 'vue'
import type { PageSession } from '@/core/page/pageSession'
import type { UserRecord } from '@/core/session/user'
import { openedLater } from '@/core/ui/openedLater'
import { dialogs } from '@/platform/dialogs'
import { needsPicker, notePicker } from './newPupil'

const fetchPicker = () => import('@/components/textbooks/TextbookPicker.vue')
export const TextbookPicker = openedLater(fetchPicker)

/** The choice of the textbook on the home page. */
export function createBookPicker(page: PageSession) {
  const picker = reactive({
    isWanted: false,
    /** No tap has asked for it. */
    isUnasked: false,
    isThere: false,

    open(isUnasked = false): void {
      Object.assign(picker, { isWanted: true, isUnasked })
    },
    close(): void {
      picker.isWanted = false
    },
    noteVisible(isThere: boolean): void {
      picker.isThere = isThere
      if (isThere) notePicker()
    },

    /** For new pupils it opens by itself. They needn't wait for it: if it can't come now, it does so with the next showing. */
    async greet(pupil: UserRecord): Promise<void> {
      if (!needsPicker(pupil)) return
      const view = page.capture()
      const hasCome = await fetchPicker().then(() => true, () => false)
      if (hasCome && page.valid(view) && !picker.isWanted && !dialogs.queue.length) picker.open(true)
    },
  })
  return picker
}
