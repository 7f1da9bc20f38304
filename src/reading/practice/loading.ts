/*
 * Loads the text, and for homework its sections, into the practice's shared state. `open` must
 * come first, as it stores the query that `prepare` and the link report read. `prepare` may warm
 * up the article, and `fetch` then asks for it, opens it in `text` and turns failures into
 * `state.failure`. A result whose session token has lapsed is dropped.
 */
import { DeadEnd } from '@/core/api/errors'
import { noteFailure } from '@/core/page/loadPage'
import type { PageQuery } from '@/platform/query'
import { homeworkMember, isHomework, type PracticeContext, tell } from './context'

const INVALID_LINK = '课文链接无效，请返回重新选择'
const ERRANDS = ['homework_id', 'pkMode', 'from', 'plan_id', 'student_id', 'memberid', 'ty_memberid', 'vacation_plan', 'isParent']

/** Fetches the text that the page's address names, and the homework's wishes with it. */
export function createLoader(context: PracticeContext) {
  const { options, mode, state, text, session } = context
  let query: PageQuery = {}
  let isLinkReported = false

  const isLinkValid = () => state.id > 0 && Number.isSafeInteger(state.id)

  function refuseLink(): void {
    noteFailure(state, new DeadEnd(options.profile?.invalidLink ?? INVALID_LINK))
    if (isLinkReported) return
    // One report for each `open`, although every refused `fetch` sets the failure again.
    isLinkReported = true
    options.report(Object.assign(new Error(INVALID_LINK), { name: 'InvalidArticleLink' }), {
      id_type: typeof query.id,
      has_id: 'id' in query,
      has_chapter_id: 'chapter_id' in query,
      has_article_id: 'article_id' in query,
      id: query.id,
      homework: !!state.homeworkId,
    })
  }

  /** Whoever has handed the homework in needn't wait for its text. */
  function reasonOf(error: unknown): unknown {
    // `refuseTwice` answers by throwing. What it throws replaces the loading error, so the pupil
    // reads that the homework is under way.
    try {
      if (isHomework(context)) options.refuseTwice(state.homeworkId, homeworkMember(context))
      return error
    }
    catch (doneAlready) {
      return doneAlready
    }
  }

  return {
    open(opened: PageQuery): void {
      query = opened
      isLinkReported = false
      text.homeworkConfig = undefined
    },

    /** Has a textbook's text on its way before the page is ready; the catalog keeps it until `fetch` asks again. */
    async prepare(): Promise<void> {
      // Any errand in the address rules the early request out. Its failure is ignored, since
      // `fetch` meets the same one and shows it.
      const isPlain = mode === 'read' && !options.profile && state.group === 'textbook' && !ERRANDS.some(name => query[name])
      if (isPlain && !text.article && isLinkValid()) await options.service.article(state.id, state.group).catch(() => {})
    },

    /** True when a text has arrived. `check` may refuse to begin. */
    async fetch(check: () => Promise<void>): Promise<boolean> {
      if (state.loading) return false
      if (!isLinkValid()) {
        refuseLink()
        return false
      }
      const token = session.captureOperation()
      state.loading = true
      state.failure = ''
      try {
        // `check` runs beside the requests, but its rejection still ends in the catch before any
        // text is opened.
        const [article, homework] = await Promise.all([
          options.service.article(state.id, state.group),
          state.homeworkId ? options.service.sections(state.homeworkId, isHomework(context) ? homeworkMember(context) : undefined) : undefined,
          check(),
        ])
        if (!session.validOperation(token)) return false
        text.homeworkConfig = homework?.config
        // Homework's own sections come first, then a duel's selection; otherwise the list is
        // empty.
        text.open(article, homework ? homework.sections : state.pk ? state.selected : [])
        state.showPy = article.text_py.length > 0
        return true
      }
      catch (error) {
        if (!session.validOperation(token)) return false
        noteFailure(state, reasonOf(error), '课文加载失败')
        tell(context, state.failure)
        return false
      }
      finally {
        if (session.validOperation(token)) state.loading = false
      }
    },
  }
}
