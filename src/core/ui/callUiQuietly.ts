import { hideLoading, hideToast } from '@/platform/dialogs'
import { reporter } from '../services'

const functions = { hideLoading, hideToast }

/** Hides something that may be gone already: only a real failure reaches the log. */
export function callUiQuietly(name: keyof typeof functions): void {
  const nothingShown = new RegExp(`^${name}:fail:?\\s*toast can't be found$`)
  functions[name]({
    fail(error) {
      if (!nothingShown.test(error.errMsg)) void reporter.report({ error, data: name })
    },
  })
}
