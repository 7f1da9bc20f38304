import { reactive } from 'vue'

// One toast, one loading overlay and one dialog at a time, as on a phone.

interface Toast { id: number, title: string, icon: 'none' | 'success' | 'error' }
interface Loading { title: string, mask: boolean }
interface Dialog {
  id: number
  kind: 'modal' | 'sheet' | 'choice'
  title: string
  content: string
  buttons: string[]
  /** The next step can't be taken back. */
  isDangerous?: boolean
  /** It comes by itself, and takes no tap in its first second. */
  isUnasked?: boolean
  /** What a back press or a tap beside the dialog answers. */
  dismissed: number
  answer(index: number): void
}

interface Report { fail?(error: { errMsg: string }): void }

export const dialogs = reactive({
  toast: null as Toast | null,
  loading: null as Loading | null,
  queue: [] as Dialog[],
})

let lastId = 0
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Long enough for a child of seven, who reads five characters a second. */
const readingTime = (text: string) => Math.max(1500, 200 * text.length)

export function showToast({ title, icon = 'none', duration = readingTime(title) }: { title: string, icon?: Toast['icon'], duration?: number }): void {
  clearTimeout(toastTimer)
  // Said twice, it only stays longer.
  if (dialogs.toast?.title !== title) dialogs.toast = { id: ++lastId, title, icon }
  toastTimer = setTimeout(() => { dialogs.toast = null }, duration)
}

export function hideToast({ fail }: Report = {}): void {
  if (!dialogs.toast) return fail?.({ errMsg: 'hideToast:fail:toast can\'t be found' })
  clearTimeout(toastTimer)
  dialogs.toast = null
}

export function showLoading({ title = '', mask = false }: { title?: string, mask?: boolean } & Report = {}): void {
  dialogs.loading = { title, mask }
}

export function hideLoading({ fail }: Report = {}): void {
  if (!dialogs.loading) return fail?.({ errMsg: 'hideLoading:fail:toast can\'t be found' })
  dialogs.loading = null
}

function ask(dialog: Omit<Dialog, 'id' | 'answer'>, signal?: AbortSignal): Promise<number> {
  return new Promise((resolve) => {
    const id = ++lastId
    const answer = (index: number) => {
      const at = dialogs.queue.findIndex(open => open.id === id)
      if (at < 0) return
      dialogs.queue.splice(at, 1)
      resolve(index)
    }
    dialogs.queue.push({ ...dialog, id, answer })
    signal?.addEventListener('abort', () => answer(dialog.dismissed), { once: true })
  })
}

export interface ModalOptions {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
  isDangerous?: boolean
  isUnasked?: boolean
  /** Takes the question back, as a back press does. */
  signal?: AbortSignal
}

/** Tells which button was tapped; after a back press neither was. */
export async function showModal({ title = '', content = '', confirmText = '确定', cancelText = '取消', showCancel = true, isDangerous, isUnasked, signal }: ModalOptions): Promise<{ confirm: boolean, cancel: boolean }> {
  const buttons = showCancel ? [cancelText, confirmText] : [confirmText]
  const tapped = buttons[await ask({ kind: 'modal', title, content, buttons, isDangerous, isUnasked, dismissed: -1 }, signal)]
  return { confirm: tapped === confirmText, cancel: tapped === cancelText }
}

/** Resolves with the index of the chosen item, or -1 when nothing was chosen. */
export function showActionSheet(items: string[], title = ''): Promise<number> {
  return ask({ kind: 'sheet', title, content: '', buttons: items, dismissed: -1 })
}

/** A question with several answers one below the other; resolves with the index of the tapped one, -1 when dismissed. */
export function showChoice({ title, content, buttons }: { title: string, content: string, buttons: string[] }): Promise<number> {
  return ask({ kind: 'choice', title, content, buttons, dismissed: -1 })
}

/** Takes a back press when a dialog is open. */
export function dismissDialog(): boolean {
  const open = dialogs.queue[0]
  open?.answer(open.dismissed)
  return !!open
}
