import * as dialogs from '@/platform/dialogs'
import { reporter } from '../services'

/** Hides something that may be gone already: only a real failure reaches the log. */
export function callUiQuietly(name: 'hideLoading' | 'hideToast'): void {
  const nothingShown = new RegExp(`^${name}:fail:?\\s*toast can't be found$`)
  dialogs[name]({
    fail(error) {
      if (!nothingShown.test(error.errMsg)) void reporter.report({ error, data: name })
    },
  })
}
