import { computed, shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import { flattenStudentClassrooms, type StudentClassRow } from '../classHomework/homeworkGroups'

interface Parts {
  teach: Pick<TeachApi, 'getStudents' | 'renameStudent' | 'leaveClassroom'>
  user(): UserRecord | null
}

const LONGEST_NAME = 10

const mayLeave = (row: StudentClassRow): boolean => !!row.classId && [1, true].includes(row.canExit as number | boolean)

/** The account's children and their classes. */
export function createClassSetting({ teach, user }: Parts) {
  const session = new PageSession(user)
  const state = shallowReactive({
    visible: false,
    rows: [] as StudentClassRow[],
    loading: false,
    loaded: false,
    failure: '',
    dialog: '' as '' | 'rename' | 'quit',
    selected: null as StudentClassRow | null,
    input: '',
    busy: false,
  })
  let owner = user()?.userid
  /** What was confirmed is finished before the list is read again. */
  let confirming: Promise<void> = Promise.resolve()

  const load = () => loadPage(state, session, async (isWanted) => {
    const answer = await teach.getStudents({})
    if (isWanted()) Object.assign(state, { rows: flattenStudentClassrooms(answer?.list, true), loaded: true })
  }, '加载失败，请重试')

  async function change(row: StudentClassRow, name: string): Promise<void> {
    const isRename = state.dialog === 'rename'
    const operation = session.captureOperation()
    state.busy = true
    try {
      if (isRename) await teach.renameStudent({ memberid: row.memberId, nickname: name })
      else await teach.leaveClassroom({ class_id: row.classId, memberid: row.memberId })
      if (!session.validOperation(operation)) return
      const isSameChild = (other: StudentClassRow) => String(other.memberId) === String(row.memberId)
      const changed = (other: StudentClassRow) => isRename ? isSameChild(other) && { nickname: name } : other === row && { classId: '', className: '' }
      Object.assign(state, { rows: state.rows.map(other => ({ ...other, ...changed(other) })), dialog: '', selected: null })
      if (session.visible) showToast({ title: isRename ? '修改成功' : '退出成功', icon: 'success' })
    }
    catch (error) {
      if (session.validOperation(operation) && session.visible) showToast({ title: messageOf(error, isRename ? '修改失败' : '退出失败') })
    }
    finally {
      if (session.validOperation(operation)) state.busy = false
    }
  }

  return {
    state,
    mayLeave,
    isEmpty: computed(() => state.loaded && !state.failure && !state.rows.length),

    async show(): Promise<void> {
      session.show()
      state.visible = true
      await confirming
      await load()
    },
    hide(): void {
      session.hide()
      Object.assign(state, { visible: false, loading: false })
    },
    dispose: () => session.dispose(),
    identityChanged(): void {
      if (owner === user()?.userid) return
      owner = user()?.userid
      session.reset()
      Object.assign(state, { rows: [], loaded: false, loading: false, failure: '', busy: false, dialog: '', selected: null })
      if (session.visible) void load()
    },

    open(dialog: 'rename' | 'quit', row: StudentClassRow): void {
      if (!session.visible || state.busy || state.loading || (dialog === 'quit' && !mayLeave(row))) return
      Object.assign(state, { dialog, selected: row, input: '' })
    },
    close(): void {
      if (!state.busy) Object.assign(state, { dialog: '', selected: null })
    },
    confirm(): void {
      const { selected, dialog } = state
      if (!session.visible || state.busy || !selected) return
      const name = state.input.trim()
      if (dialog === 'rename' && !name) return showToast({ title: '请输入姓名' })
      if (dialog === 'rename' && name.length > LONGEST_NAME) return showToast({ title: `姓名长度不能超过${LONGEST_NAME}个字符` })
      confirming = change(selected, name)
    },

    async join(): Promise<void> {
      if (!session.visible || state.busy) return
      const { status } = await navigate('redirectTo', { url: '/pkgHomework/pages/classJoin/index' })
      if (status === 'failed') showToast({ title: '页面打开失败，请重试' })
    },
  } satisfies PageModel & Record<string, unknown>
}
