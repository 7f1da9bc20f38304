/*
 * Shows a teacher the classes for which homework was just published, and makes a card or a copied
 * text with a link for each of them. `load` reads class ids, kind of holiday and deadline from the
 * address, and `show` fetches the teacher's classes and keeps those named there. The texts depend
 * on `vacation` and on whether this is the summer page. A reporter, if there is one, hears first
 * of the view and then of clicks, with fields that are worked out once per visit.
 */
import { shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { homeworkPictures } from '@/core/config/settings'
import { messageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack } from '@/core/router/router'
import type { PageShareSpec } from '@/core/share/builder'
import type { MiniProgramLinks } from '@/core/share/links'
import type { ShareEvent } from '@/core/share/usePageShare'
import { showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import type { TeacherClassroom } from '@/study/classes/teachRecords'
import { safeDecode } from '@/study/text/queryLists'
import { type HomeworkShareReporter, shareOrigin, teacherShareTiers } from './shareReport'

interface Parts {
  teach: Pick<TeachApi, 'getBridgeClassrooms'>
  links: Pick<MiniProgramLinks, 'buildMiniProgramLink'>
  /**
   * Takes the text as a promise, so the call can be made at once while the link is still being
   * built.
   */
  writeClipboard(text: Promise<string>): Promise<void>
  report?: HomeworkShareReporter
}

const CLASS_HOMEWORK = '/pkgHomework/pages/classHomework/index'

/** "7月1日 (周三)" */
const shareDayLabel = (now: Date) => `${now.getMonth() + 1}月${now.getDate()}日 (周${'日一二三四五六'[now.getDay()]})`

/**
 * '2' gives 2; blank text, '-1', '1.5' and 'x' all give 0, which stands for an ordinary day.
 */
const wholeNumber = (text = '') => text.trim() && Number.isInteger(Number(text)) && Number(text) >= 0 ? Number(text) : 0

/** A teacher has published homework and brings it to the chats of the classes. `summer` tells the summer plan's page from the other. */
export function createHomeworkShare(parts: Parts, summer: boolean) {
  const session = new PageSession()
  const state = shallowReactive({
    from: '',
    ids: [] as string[],
    classes: [] as TeacherClassroom[],
    /** 0 for an ordinary day, 1 for the summer, 2 for the winter holidays. */
    vacation: 0,
    endAt: '',
    loading: false,
    loaded: false,
    failure: '',
    /** The class whose link is being made. */
    copying: '',
    copiedMap: {} as Record<string, true>,
    cardClickedMap: {} as Record<string, true>,
  })
  let origin = {}
  // Null until the classes have come. `forget` empties it, so that another visit works out its own
  // fields.
  let reported: Record<string, string> | null = null
  let isViewReported = false

  /** The summer plan's page is about the summer, whatever its address says. */
  const isSummer = () => summer || state.vacation === 1
  // Completes a sentence that has been begun: '…完成今年的' becomes '…完成今年的寒假班级练习。' for `vacation` 2 on
  // the ordinary page.
  const task = (prefix: string) => `${prefix}${isSummer() ? '暑' : '寒'}假班级练习。`

  // Counts as reported when the reporter says that it took the event; otherwise the next `show`
  // tries again. A page without classes reports no view.
  function reportView(): void {
    if (!isViewReported && reported && state.classes.length) isViewReported = !!parts.report?.('ch_hw_share_view', reported)
  }
  // A click without a reported view is dropped, so `reported` is filled whenever it is used here.
  function reportClick(action_type: string): void {
    if (isViewReported) parts.report?.('ch_hw_share_click', { ...reported, action_type })
  }

  const fetch = () => loadPage(state, session, async (isWanted) => {
    // Thrown inside `loadPage`, so it ends as a failure on the page instead of reaching the
    // caller.
    if (!state.ids.length) throw new DeadEnd('班级参数缺失')
    const all = (await parts.teach.getBridgeClassrooms({}))?.list ?? []
    if (!isWanted()) return
    // Filtering the server's list keeps its order and drops ids that aren't the teacher's. The
    // server's ids may be numbers, those of the address are text, hence the `String`.
    state.classes = all.filter(({ class_id }) => state.ids.includes(String(class_id)))
    // The first result stays until `forget`. The scale of the teacher needs all classes, not just
    // the chosen ones.
    reported ??= { ...origin, ...teacherShareTiers(state.classes, all) }
    state.loaded = true
    reportView()
  }, '加载失败，请重试')

  async function invitation({ class_id, code }: TeacherClassroom): Promise<string> {
    const link = await parts.links.buildMiniProgramLink(CLASS_HOMEWORK, { class_id })
    const text = `班级口令：${code},${link} 请同学们`
    if (state.vacation) return task(`${text}在${state.endAt}前，完成今年的`)
    return `${text}完成${shareDayLabel(new Date())}班级练习，点击链接查看和提交班级练习！`
  }

  function cardTitle({ name, code }: TeacherClassroom): string {
    if (!state.vacation) return `【${name}】请同学们完成${shareDayLabel(new Date())}的班级练习。`
    if (summer) return `口令: ${code},请同学们在${state.endAt}前，完成今年的暑假班级练习。`
    return task(`请【${name}】的同学们在${state.endAt}前，完成今年的`)
  }

  return withSession(session, {
    state,
    summer,

    load(query: Record<string, string>): void {
      // Decoded before it is split, since the commas may be encoded themselves: '2%2C,1,2,9'
      // becomes '2,,1,2,9', and without blanks and repeats 2, 1, 9.
      const ids = safeDecode(query.class_ids).split(',').filter(Boolean)
      Object.assign(state, { from: query.from ?? '', ids: [...new Set(ids)], vacation: wholeNumber(query.vacation), endAt: safeDecode(query.end_at) })
      origin = shareOrigin(query)
    },
    async show(): Promise<void> {
      // Classes that are there aren't fetched again; just a view that no reporter has taken yet is
      // offered once more.
      if (!state.loaded) await fetch()
      else reportView()
    },
    forget(): void {
      session.reset()
      reported = null
      isViewReported = false
      // What came from the address stays, so a later `show` can load the same classes again.
      Object.assign(state, { classes: [], loaded: false, failure: '', copying: '', copiedMap: {}, cardClickedMap: {} })
    },

    share({ target }: Pick<ShareEvent, 'target'>): PageShareSpec {
      // The id in the dataset is text. A share without a target matches no class and ends in the
      // error below.
      const room = state.classes.find(({ class_id }) => String(class_id) === target?.dataset.classId)
      if (!room) throw new Error('分享内容尚未就绪')
      const { class_id, code, share_image } = room
      // The class code goes along from the ordinary page; the summer page sends the class id
      // alone.
      const params = summer ? { class_id } : { class_id, class_code: code }
      return { title: cardTitle(room), path: CLASS_HOMEWORK, params, imageUrl: share_image || `${homeworkPictures}/share-homework.png` }
    },

    /** For chats that show no cards: the class code and a link. */
    async copy(room: TeacherClassroom): Promise<void> {
      // One link at a time for the whole page: while one class is being copied, a tap on another
      // does nothing.
      if (!session.visible || state.copying || !state.classes.includes(room)) return
      const id = String(room.class_id)
      // Two tokens for two questions: `view` tells whether a toast may still be shown, `operation`
      // whether `copying` is still this call's to clear.
      const view = session.capture()
      const operation = session.captureOperation()
      // Marked before the link exists, so the mark stays even if copying fails. The map is
      // replaced, not changed, because a shallow reactive state doesn't notice changes inside it.
      Object.assign(state, { copying: id, copiedMap: { ...state.copiedMap, [id]: true } })
      reportClick('复制群链接')
      try {
        await parts.writeClipboard(invitation(room))
        if (session.valid(view)) showToast({ title: '复制成功', icon: 'success' })
      }
      catch (error) {
        if (session.valid(view)) showToast({ title: messageOf(error, '复制失败，请重试') })
      }
      finally {
        if (session.validOperation(operation)) state.copying = ''
      }
    },

    markCardClicked(room: TeacherClassroom): void {
      if (!session.visible || !state.classes.includes(room)) return
      state.cardClickedMap = { ...state.cardClickedMap, [room.class_id]: true }
      reportClick('转发微信卡片')
    },

    back: () => goBack(),
  }) satisfies PageModel & Record<string, unknown>
}

export type HomeworkShareModel = ReturnType<typeof createHomeworkShare>
