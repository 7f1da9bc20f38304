/*
 * Reads a request to share a child and sends the family's answer. `load` takes the id, `show`
 * reads the request, and `handle` sends an answer, after which `disabled` blocks another one.
 * Reading and answering share `state` and the session, whose checks drop results that are no
 * longer wanted. `show` first waits for an answer under way, so it doesn't read a status that is
 * about to change.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { webPages } from '@/core/config/settings'
import { ExternalOpener } from '@/core/external/opener'
import { messageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import type { StudentShareInfo } from '@/study/classes/teachRecords'

interface Parts {
  teach: Pick<TeachApi, 'getStudentShareInfo' | 'handleStudentShare'>
}

type Answer = 'approved' | 'rejected'

/** Long enough to read why the answer wasn't taken. */
const LONG = 5000

/** A relative asks to look after a child, too; the child's family decides. */
export function createJoinFamilyModel({ teach }: Parts) {
  const session = new PageSession()
  const state = shallowReactive({
    info: null as StudentShareInfo | null,
    loading: false,
    /** An answer is on its way. */
    saving: false,
    /** An answer was taken on this page. */
    handled: false,
    failure: '',
  })
  let id = ''
  /** The request is read again only when it is known how an answer ended. */
  let answering: Promise<void> | null = null

  // Blocks an answer while there is no id, nothing was read, a read or an answer is under way, or
  // the request is already decided.
  const disabled = computed(() => !id || !state.info || state.loading || state.saving || state.handled || ['approved', 'rejected'].includes(state.info.status))

  const read = () => loadPage(state, session, async (isWanted) => {
    if (!id) throw new DeadEnd('参数缺失')
    const info = await teach.getStudentShareInfo({ apply_id: id })
    if (!isWanted()) return
    if (!info?.status) throw new DeadEnd('共享申请不存在')
    state.info = info
    if (info.status === 'rejected') showToast({ title: '已被拒绝加入' })
    // An approved request leaves nothing to answer, so the page moves on; if that fails, the error
    // is treated like a failed load.
    if (info.status !== 'approved') return
    const { status } = await navigate('switchTab', { url: '/pages/user/index' })
    if (status === 'failed') throw new Error('页面打开失败，请重试')
  }, '加载失败，请重试')

  async function send(status: Answer): Promise<void> {
    const operation = session.captureOperation()
    const isWanted = () => session.validOperation(operation)
    const tell = (toast: Parameters<typeof showToast>[0]) => isWanted() && session.visible && showToast(toast)
    // Set before the first await, so a second tap in the same tick is already blocked by
    // `disabled`.
    state.saving = true
    try {
      await teach.handleStudentShare({ apply_id: id, status })
      if (isWanted()) state.handled = true
      tell({ title: '操作成功' })
    }
    catch (error) {
      tell({ title: messageOf(error, '操作失败，请重试'), duration: LONG })
    }
    finally {
      if (isWanted()) state.saving = false
    }
  }

  return withSession(session, {
    state,
    disabled,
    load(query: Record<string, string>): void {
      id = query.apply_id ?? ''
    },
    async show(): Promise<void> {
      // Captured before the wait, so that nothing is read for a view that ended meanwhile. `send`
      // catches a failed answer itself, so it doesn't reject here.
      const view = session.capture()
      await answering
      if (session.valid(view)) await read()
    },
    // The id stays, so the next `show` reads the same request again.
    forget(): void {
      session.reset()
      answering = null
      Object.assign(state, { info: null, saving: false, handled: false, failure: '' })
    },

    handle(status: Answer): void {
      if (session.visible && !disabled.value) answering = send(status)
    },
    help: () => void ExternalOpener.openWebview(webPages.help),
  }) satisfies PageModel & Record<string, unknown>
}
