/*
 * Lets several callers share the app's single loading indicator, with the module-level `current`
 * naming the one whose showing counts.
 */
import { showLoading } from '@/platform/dialogs'
import { callUiQuietly } from './callUiQuietly'

interface Indicator { owner: symbol, title: string, mask: boolean }

// The whole app has one indicator. Only who showed it last may hide it.
let current: Indicator | null = null

export function useLoadingToast() {
  const owner = Symbol('loading owner')

  function show(title: string, mask = true): void {
    if (current?.owner === owner && current.title === title && current.mask === mask) return
    const mine = current = { owner, title, mask }
    showLoading({
      title,
      mask,
      // A late failure of an older showing must not erase a newer one, even of the same owner, so
      // the objects are compared.
      fail() {
        if (current === mine) current = null
      },
    })
  }

  function clear(): void {
    if (current?.owner !== owner) return
    current = null
    callUiQuietly('hideLoading')
  }

  return { show, clear }
}
