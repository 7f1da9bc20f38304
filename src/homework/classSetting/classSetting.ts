/*
 * Shows the children with their classes and lets one be renamed or taken out of a class through a
 * dialog. A confirmed change goes to the server first and is then worked into the rows at hand,
 * without reading the list again. The session tells whether a late answer still counts, and busy
 * holds back a second change while one is under way. A new view waits for a confirmed change
 * before it loads, so that its list already contains the result.
 */
import { computed, shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import { dropLoad, loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import { flattenStudentClassrooms, isSameRow, type StudentClassRow } from '../classHomework/homeworkGroups'
import { LONGEST_NEW_NAME } from '../joining/rules'

interface Parts {
  teach: Pick<TeachApi, 'getStudents' | 'renameStudent' | 'leaveClassroom'>
}

/**
 * The comparison is strict: 1 and true allow it, while '1' or a missing value does not.
 */
const mayLeave = (row: StudentClassRow): boolean => !!row.classId && [1, true].includes(row.canExit as number | boolean)

/** The account's children and their classes. */
export function createClassSetting({ teach }: Parts) {
  const session = new PageSession()
  const state = shallowReactive({
    rows: [] as StudentClassRow[],
    loading: false,
    loaded: false,
    failure: '',
    /** What the dialog asks, or asked last: it is still seen while it closes. */
    dialog: 'rename' as 'rename' | 'quit',
    /** The dialog is open for this one. */
    selected: null as StudentClassRow | null,
    input: '',
    busy: false,
  })
  /** What was confirmed is finished before the list is read again. */
  let confirming: Promise<void> | null = null

  const load = () => loadPage(state, session, async (isWanted) => {
    const answer = await teach.getStudents({})
    // Asked after the answer has come, as a change may have dropped this load meanwhile.
    if (isWanted()) Object.assign(state, { rows: flattenStudentClassrooms(answer?.list, true), loaded: true })
  }, '加载失败，请重试')

  async function change(row: StudentClassRow, name: string): Promise<void> {
    // Read before the first wait: forget clears busy, so another dialog may be opened while this
    // request is still out.
    const isRename = state.dialog === 'rename'
    const operation = session.captureOperation()
    // An older list would bring back the old name or class.
    dropLoad(state)
    state.busy = true
    try {
      if (isRename) await teach.renameStudent({ memberid: row.memberId, nickname: name })
      else await teach.leaveClassroom({ class_id: row.classId, memberid: row.memberId })
      if (!session.validOperation(operation)) return
      const isSameChild = (other: StudentClassRow) => String(other.memberId) === String(row.memberId)
      // A rename applies to each row of the child, leaving a class to that one row. If child 11
      // has rows for two classes, both get the new name, but one class is emptied. Where the
      // result is false, the spread adds nothing.
      const changed = (other: StudentClassRow) => isRename ? isSameChild(other) && { nickname: name } : isSameRow(other, row) && { classId: '', className: '' }
      Object.assign(state, { rows: state.rows.map(other => ({ ...other, ...changed(other) })), selected: null })
      if (session.visible) showToast({ title: isRename ? '修改成功' : '退出成功', icon: 'success' })
    }
    catch (error) {
      // A failure leaves selected as it is, so the dialog stays open for another try.
      if (session.validOperation(operation) && session.visible) showToast({ title: messageOf(error, isRename ? '修改失败' : '退出失败') })
    }
    finally {
      // After a reset, busy may belong to a newer change, which this one must not release.
      if (session.validOperation(operation)) state.busy = false
    }
  }

  return withSession(session, {
    state,
    mayLeave,
    isEmpty: computed(() => state.loaded && !state.failure && !state.rows.length),

    async show(): Promise<void> {
      const view = session.capture()
      // A failed change handles its error itself, so the list is still loaded afterwards.
      await confirming
      if (session.valid(view)) await load()
    },
    forget(): void {
      session.reset()
      confirming = null
      Object.assign(state, { rows: [], loaded: false, failure: '', busy: false, selected: null })
    },

    open(dialog: 'rename' | 'quit', row: StudentClassRow): void {
      if (!session.visible || state.busy || (dialog === 'quit' && !mayLeave(row))) return
      Object.assign(state, { dialog, selected: row, input: '' })
    },
    close(): void {
      // While a request is out the dialog can't be closed.
      if (!state.busy) state.selected = null
    },
    confirm(): void {
      const { selected, dialog } = state
      if (!session.visible || state.busy || !selected) return
      const name = state.input.trim()
      if (dialog === 'rename' && !name) return showToast({ title: '请输入姓名' })
      // The length counts UTF-16 units, so an emoji outside the basic plane takes two. A name of
      // exactly the limit passes.
      if (dialog === 'rename' && name.length > LONGEST_NEW_NAME) return showToast({ title: `姓名长度不能超过${LONGEST_NEW_NAME}个字符` })
      // change sets busy before its first wait, so a second tap is turned away above.
      confirming = change(selected, name)
    },

    join(): void {
      if (session.visible && !state.busy) void navigate('redirectTo', { url: '/pkgHomework/pages/classJoin/index' })
    },
  }) satisfies PageModel & Record<string, unknown>
}
