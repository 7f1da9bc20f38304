import { chooseImage } from '@/platform/imageChooser'

/** Resolves with the path of the chosen picture, or an empty text. */
export async function pickOneImage(choose = chooseImage): Promise<string> {
  const [path] = await choose()
  return path || ''
}

/** Whether the pupil only changed their mind. One platform says so by code 0 and no reason. */
export function isCancelled(error: unknown): boolean {
  const { errMsg, message, code } = (error ?? {}) as { errMsg?: string, message?: string, code?: unknown }
  const text = String(errMsg || message || error)
  return /\bcancel/i.test(text) || text.includes('取消') || (code === 0 && text === 'chooseImage:fail')
}
