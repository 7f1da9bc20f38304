import { shallowReactive } from 'vue'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { whileBusy } from '@/core/ui/whileBusy'
import { readClipboard } from '@/platform/clipboard'
import { showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'

interface Parts {
  teach: Pick<TeachApi, 'queryClassroom' | 'getStudents'>
  clipboard?: typeof readClipboard
}

const CODE = /^\d{6}$/
const CODE_IN_TEXT = /(?:^|\D)(\d{6})(?!\d)/
const TIP_TIME = 10_000

/** The six digits by which a family finds its teacher's class. */
export function createClassJoin({ teach, clipboard = readClipboard }: Parts) {
  const session = new PageSession()
  const state = shallowReactive({ value: '', busy: false, /** A code from the clipboard, offered for a while. */ offered: '' })
  /** The link's code: the account may have applied to that class already. */
  let linkCode = ''
  let tip: ReturnType<typeof setTimeout> | undefined

  function offer(code: string): void {
    session.cancel(tip)
    state.offered = code
    if (code) tip = session.later(() => { state.offered = '' }, TIP_TIME)
  }

  const work = (task: (isWanted: () => boolean) => Promise<void>) => whileBusy(state, 'busy', session, task, '系统异常，请稍后重试')

  async function lead(page: string, params: Record<string, string | number>): Promise<boolean> {
    const { status } = await navigate('redirectTo', { url: `/pkgHomework/pages/${page}/index`, params })
    return status !== 'failed'
  }

  function submit(): Promise<void> | void {
    const code = state.value
    if (!CODE.test(code)) return showToast({ title: '请输入6位数口令' })
    return work(async (isWanted) => {
      const found = await teach.queryClassroom({ code })
      if (!isWanted() || state.value !== code) return
      if (!found?.class_id) throw new Error('没有找到这个班级，请核对口令')
      await lead('createStudent', { code })
    })
  }

  /** Who has applied already sees how that stands. */
  const checkApplication = () => work(async (isWanted) => {
    const code = linkCode
    const [latest] = (await teach.getStudents({ class_code: code }))?.apply_records ?? []
    if (!isWanted()) return
    linkCode = ''
    if (latest && !await lead('joinClassAudit', { record_id: latest.id, code, from: 'class_join' })) linkCode = code
  })

  function type(digits: string): void {
    if (digits === state.value) return
    linkCode = ''
    offer('')
    state.value = digits
    // What is asked about the digits before no longer counts.
    session.reset()
    if (digits.length === 6) void submit()
  }

  return withSession(session, {
    state,

    load(query: Record<string, string>): void {
      linkCode = query.code ?? ''
      // A teacher's card names the class: the family needn't type it.
      state.value = (query.class_code ?? '').slice(0, 6)
    },
    async show(): Promise<void> {
      if (linkCode) await checkApplication()
    },
    hide(): void {
      state.offered = ''
    },
    forget(): void {
      state.value = ''
    },
    fallback: '系统异常，请稍后重试',

    /** Takes what was typed or pasted, and gives back the digits that count. */
    input(text: string): string {
      const digits = text.replace(/\D/g, '').slice(0, 6)
      type(digits)
      return digits
    },
    next: () => linkCode && !state.value ? checkApplication() : submit(),

    async longPress(): Promise<void> {
      const view = session.capture()
      const text = await clipboard().catch(() => '')
      const [, code] = CODE_IN_TEXT.exec(text) ?? []
      if (code && session.valid(view)) offer(code)
    },
    paste(): void {
      // The code may stand there already, from a try that failed.
      if (state.offered !== state.value) return type(state.offered)
      offer('')
      void submit()
    },
  }) satisfies PageModel & Record<string, unknown>
}
