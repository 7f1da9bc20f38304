import { computed, onScopeDispose, reactive, watch } from 'vue'
import type { Textbook } from '@/core/books/textbook'
import { useRuntimeStore } from '@/core/consent/stores'
import { PageSession } from '@/core/page/pageSession'
import { usePointsStore } from '@/core/points/store'
import { appendQuery, decodeQuery } from '@/core/router/url'
import { analytics } from '@/core/services'
import { showToast } from '@/platform/dialogs'
import { whenIdle } from '@/platform/idle'
import { usePageEvents } from '@/platform/usePage'
import { useHomeAudience } from '../shared/homeAudience'
import { openPage } from '../shared/openPage'
import type { LatestHomework } from '../shared/types'
import { createBookPicker } from './bookPicker'
import { createHomeBook } from './homeBook'
import { createHomeLoads } from './homeLoads'

export type StudyKind = 'read' | 'recite' | 'listen'

const PRIMARY = 1
const SENIOR = 3
const TOP = 50

/** Points in the header, where there is little room. */
const shortPoints = (points: number): string => points < 1000 ? String(points) : `${(points / 10_000).toFixed(1)}万`

/** The first tab: the pupil's textbook, what is new around it, and the ways into its lessons. */
export function useHome() {
  const audience = useHomeAudience()
  const { user, ready, isPartner, channel } = audience
  const page = new PageSession(() => user.value)
  const book = createHomeBook()
  const ui = reactive({ isTop: true, active: false, firstRenderDone: false })
  const picker = createBookPicker(page)
  let rendered = () => {}
  const firstRender = new Promise<void>((resolve) => { rendered = resolve })
  let stopWaiting = () => {}

  const loads = createHomeLoads({ page, book, audience, firstRender, greet: picker.greet })
  const { state } = loads
  /** Until the textbook is known, the page is one for primary school, like most. */
  const stage = computed(() => book.current.value ? Number(state.summary.stage_id || book.current.value.stage_id) || 0 : PRIMARY)

  /** For pages that know the pupil's own: whoever signs in after a guest's tap may have another one than the guest saw. */
  const ownBook = computed(() => user.value ? book.current.value : null)

  usePageEvents({
    load(query) {
      const { book_id, ...entry } = decodeQuery(query)
      book.guess(book_id)
      loads.enter(entry)
    },
    show() {
      page.show()
      ui.active = true
      void loads.load()
    },
    ready() {
      stopWaiting = whenIdle(() => {
        ui.firstRenderDone = true
        rendered()
      })
    },
    hide() {
      ui.active = false
      page.hide()
      loads.hide()
    },
    scroll: (top) => { ui.isTop = top <= TOP },
  })
  onScopeDispose(() => {
    stopWaiting()
    page.dispose()
  })

  watch(() => user.value?.userid, () => loads.forgetUser(), { flush: 'sync' })
  watch([() => user.value?.userid, ready, channel, isPartner], () => loads.load())
  watch(() => useRuntimeStore().isConnected, (isConnected) => {
    if (!isConnected) return
    // What is under way may still fail for the lack of a network.
    loads.hide()
    void loads.load()
  })

  return {
    ...audience,
    ui,
    state,
    stage,
    book: book.current,
    ownBook,
    mirelText: computed(() => usePointsStore().isKnown ? shortPoints(usePointsStore().points) : '–'),
    renew: () => loads.renew(),
    picker,
    navigate: openPage,
    selectBook(textbook: Textbook) {
      book.choose(textbook)
      picker.close()
      analytics.report('book_memu', { book_name: textbook.book_name })
      loads.reload(ui.firstRenderDone)
    },
    confirmBook() {
      book.confirm()
      loads.reload(ui.firstRenderDone)
    },
    toStudy(kind: StudyKind) {
      if (!book.current.value) return
      const { book_id, term, grade_id } = ownBook.value ?? {}
      openPage('/pkgReading/pages/list/index', { book_id, term, grade_id, column_id: '', textbook_study_type: kind })
    },
    toEbook() {
      if (stage.value === SENIOR) return showToast({ title: '暂无电子课本~' })
      if (book.current.value) openPage('/pkgReading/pages/textbook_reading/index', { book_id: book.current.value.book_id })
    },
    /** The list opens at the practice that was announced, if one was, and for the child that has to do it. */
    toHomework(announced?: LatestHomework['homework']) {
      const { nickname, notice } = announced ?? {}
      if (state.homework?.is_student) openPage('/pkgHomework/pages/classHomework/index', { class_id: state.homework.homework?.class_id, nickname, notice })
    },
    /** Opens an advert that is left to this page. */
    topBanner({ data: { path } }: { data: { path: string } }) {
      if (!path) return
      const { book_id = '', grade_id = '', term = '' } = ownBook.value ?? {}
      const address = path.includes('/pages/gameHall/index') ? appendQuery(path, { book_id, grade_id, term }) : path
      if (address.startsWith('http')) openPage('/pkgCommon/pages/webview/index', { pageUrl: address })
      else openPage(address)
    },
  }
}
