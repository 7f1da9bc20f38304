import { getDeviceInfo } from './device'

export interface FileChoice {
  /** Kinds and endings, as an input field of the browser takes them. */
  accept: string
  multiple?: boolean
  /** Opens the camera at once, on devices that have one. */
  camera?: boolean
}

const cancelled = { errMsg: 'chooseFile:fail cancel' }

const LONGEST_CONVERSION = 15_000

/** The chooser is closed, and nothing was heard of it. */
function touchedAgain(cancel: () => void): void {
  if (getDeviceInfo().platform !== 'ios') return cancel()
  // An iPhone may still be converting a photo. Since 16.4, which brought this interface, it says by itself when nothing was chosen.
  if (!('userActivation' in navigator)) setTimeout(cancel, LONGEST_CONVERSION)
}

/** Lets the user choose files. Rejects when nothing was chosen. */
export function chooseFiles({ accept, multiple = false, camera = false }: FileChoice): Promise<File[]> {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept, multiple, hidden: true })
  if (camera) input.setAttribute('capture', 'environment')
  // Outside the document a browser may forget it before the user has chosen.
  document.body.append(input)
  const closed = new AbortController()
  const { signal } = closed

  return new Promise<File[]>((resolve, reject) => {
    const cancel = () => reject(cancelled)
    input.addEventListener('change', () => resolve([...input.files ?? []]), { signal })
    input.addEventListener('cancel', cancel, { signal })
    // Older WebViews tell nobody that the chooser was closed. But then the next touch reaches the page again.
    addEventListener('focus', () => addEventListener('pointerdown', () => touchedAgain(cancel), { signal, capture: true }), { signal })
    input.click()
  }).finally(() => {
    closed.abort()
    input.remove()
  })
}
