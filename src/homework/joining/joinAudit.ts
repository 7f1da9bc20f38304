import { shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { showModal } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'

interface Parts {
  teach: Pick<TeachApi, 'getJoinAuditRecord'>
  ask?: typeof showModal
}

/** How an application to a class stands. */
export function createJoinAudit({ teach, ask = showModal }: Parts) {
  const session = new PageSession()
  const state = shallowReactive({ createdAt: '', loading: false, failure: '' })
  let recordId = ''
  let code = ''
  let isAsking = false

  async function lead(page: string, params: QueryValues): Promise<void> {
    const { status } = await navigate('redirectTo', { url: `/pkgHomework/pages/${page}/index`, params })
    if (status === 'failed') noteFailure(state, '页面打开失败，请重试')
  }

  async function tellRefusal(): Promise<void> {
    isAsking = true
    const { confirm } = await ask({ title: '提示', content: '入班申请已被拒绝', showCancel: false, confirmText: '重新申请' })
    isAsking = false
    if (!confirm || !session.visible) return
    // The list opens this page without a code of its own; the family then types it once more.
    if (code) await lead('createStudent', { code, from: 'audit' })
    else await lead('classJoin', {})
  }

  const load = () => loadPage(state, session, async (isWanted) => {
    if (!recordId) throw new DeadEnd('参数缺失')
    const detail = (await teach.getJoinAuditRecord({ record_id: recordId }))?.detail
    if (!isWanted()) return
    if (!detail) throw new DeadEnd('申请记录不存在')
    state.createdAt = detail.created_at ?? ''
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
    async show(): Promise<void> {
      if (!isAsking) await load()
    },
    forget(): void {
      state.createdAt = ''
    },
  }) satisfies PageModel & Record<string, unknown>
}
