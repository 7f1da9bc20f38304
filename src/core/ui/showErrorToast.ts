import { showToast } from '@/platform/dialogs'

interface Explained { data?: { msg?: string } | null, msg?: string, message?: string }

/** Tells what went wrong in the server's words, else in the error's own. */
export function showErrorToast(error: unknown, fallback = '加载失败，请稍后重试'): void {
  const { data, msg, message } = (error ?? {}) as Explained
  showToast({ title: data?.msg || msg || message || fallback })
}
