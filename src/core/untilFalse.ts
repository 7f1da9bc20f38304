import { watch } from 'vue'

/** Resolves once what is asked is no longer so. */
export const untilFalse = (isSo: () => boolean) => new Promise<void>((resolve) => {
  if (isSo()) watch(isSo, () => resolve(), { once: true, flush: 'sync' })
  else resolve()
})
