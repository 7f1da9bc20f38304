/*
 * Looks up one application to a class at each showing and acts on how it stands. An approved one
 * replaces the page with the class's homework, a refused one puts a question whose answer picks
 * the way on, and with any other status the page stays and has the date of applying to show. The
 * query's values must be stored by `load` before `show` runs, since the request is made from them.
 */
import { shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import type { TeachApi } from '@/study/classes/teachApi'

interface Parts {
  teach: Pick<TeachApi, 'getJoinAuditRecord'>
}

/** How an application to a class stands. */
export function createJoinAudit({ teach }: Parts) {
  const session = new PageSession()
  const state = shallowReactive({ createdAt: '', loading: false, failure: '' })
  let recordId = ''
  let code = ''

  async function lead(page: string, params: QueryValues): Promise<void> {
    const { status } = await navigate('redirectTo', { url: `/pkgHomework/pages/${page}/index`, params })
    if (status === 'failed') noteFailure(state, '页面打开失败，请重试')
  }

  async function tellRefusal(): Promise<void> {
    const view = session.capture()
    const isAgain = await session.ask({ title: '提示', content: '入班申请已被拒绝', showCancel: false, confirmText: '重新申请' })
    // A page that was hidden meanwhile asks anew.
    if (!session.valid(view)) return
    // What stands behind the question would tell the family to wait.
    if (!isAgain) await goBack()
    else if (code) await lead('createStudent', { code, from: 'audit' })
    else await lead('classJoin', {})
  }

  const load = () => loadPage(state, session, async (isWanted) => {
    if (!recordId) throw new DeadEnd('参数缺失')
    const detail = (await teach.getJoinAuditRecord({ record_id: recordId }))?.detail
    if (!isWanted()) return
    if (!detail) throw new DeadEnd('申请记录不存在')
    state.createdAt = detail.created_at ?? ''
    // The record's own code wins, and the link's code stays when the record has none. With
    // neither, applying again has to start at `classJoin`, where the code is typed.
    code = detail.code || code
    // Not awaited, so the loading task ends while the question is still open.
    if (detail.status === 'rejected') void tellRefusal()
    // Whoever comes back after the teacher agreed must not be told to wait.
    else if (detail.status === 'approved') await lead('classHomework', { class_id: detail.class_id, nickname: detail.nickname })
  }, '加载失败，请重试')

  return withSession(session, {
    state,
    load(query: Record<string, string>): void {
      recordId = query.record_id ?? ''
      code = query.code ?? ''
    },
    show: load,
    forget(): void {
      state.createdAt = ''
    },
  }) satisfies PageModel & Record<string, unknown>
}
