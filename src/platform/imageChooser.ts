import { keepFile } from './files'

const cancelled = { errMsg: 'chooseImage:fail cancel' }

/** Lets the user choose one picture, from the album or the camera, and resolves with its paths. Rejects when nothing was chosen. */
export function chooseImage(): Promise<string[]> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = 'image/*'
  input.hidden = true
  // Outside the document a browser may forget it before the user has chosen.
  document.body.append(input)
  const closed = new AbortController()
  const { signal } = closed

  return new Promise<string[]>((resolve, reject) => {
    const cancel = () => reject(cancelled)
    input.addEventListener('change', () => resolve(Array.from(input.files ?? [], keepFile)), { signal })
    input.addEventListener('cancel', cancel, { signal })
    // Older WebViews tell nobody that the chooser was closed. But then the next touch reaches the page again.
    addEventListener('focus', () => addEventListener('pointerdown', cancel, { signal, capture: true }), { signal })
    input.click()
  }).finally(() => {
    closed.abort()
    input.remove()
  })
}
