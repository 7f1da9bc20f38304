import { getDeviceInfo } from './device'

export type Orientation = 'portrait' | 'landscape'

// Typed where browsers can't do it, too.
interface Turning { lock?(orientation: Orientation): Promise<void>, unlock?(): void }

const turning = () => screen.orientation as Turning | undefined

export const windowOrientation = (): Orientation => innerHeight > innerWidth ? 'portrait' : 'landscape'

async function lock(wanted: Orientation): Promise<void> {
  const device = turning()
  if (!device?.lock) throw new Error('this device turns nothing')
  await device.lock(wanted)
}

/** Android's browsers only turn what fills the screen, and only a tap allows that. Returns what gives the screen back. */
async function turn(wanted: Orientation): Promise<() => void> {
  try {
    await lock(wanted)
    return () => {}
  }
  catch (error) {
    if ((error as Error).name !== 'SecurityError') throw error
  }
  await document.documentElement.requestFullscreen()
  const leave = () => void document.exitFullscreen().catch(() => {})
  try {
    await lock(wanted)
    return leave
  }
  catch (error) {
    leave()
    throw error
  }
}

/** Questions and toasts lie as the page under them does, whichever way the window stands. */
export const layDialogsAcross = (isAcross: boolean): void => void document.documentElement.classList.toggle('across', isAcross)

let owner: object | undefined

/** Apple's devices leave that to whoever holds them. */
export const canTurnWindow = (): boolean => getDeviceInfo().platform !== 'ios'

/**
 * Turns the app and keeps it so until the returned function is called. A window that has the wanted shape already needs nothing.
 * `failed` hears when the device refuses.
 */
export function keepOrientation(wanted: Orientation, failed: () => void): () => void {
  if (!canTurnWindow() || windowOrientation() === wanted) return () => {}
  const mine = owner = {}
  const turned = turn(wanted).catch(() => {
    if (mine === owner) failed()
  })
  return () => {
    if (mine !== owner) return
    owner = undefined
    void turned.then((leave) => {
      // Another page may hold the screen by now.
      if (!leave || owner) return
      turning()?.unlock?.()
      leave()
    })
  }
}
