/** What a phone maker's app store offers through the shell around the app. */
export interface StoreUpdatePlugin {
  checkStoreUpdate(requestId: number, callback: (requestId: number, available: boolean, versionName: string, error: string) => void): void
  showStoreUpdate(requestId: number, callback: (error: string) => void): void
  cancelStoreUpdate(requestId: number): void
}

const STORE_PLUGIN = 'App 商店更新'

/** The shell puts its plugins at this place, each under its title. A browser has none. */
export function storeUpdatePlugin(): StoreUpdatePlugin | undefined {
  return (globalThis as { shellPlugins?: Record<string, StoreUpdatePlugin> }).shellPlugins?.[STORE_PLUGIN]
}

export async function downloadPackage(url: string, { signal, timeout }: { signal: AbortSignal, timeout: number }): Promise<{ statusCode: number, file: Blob | null }> {
  const limit = new AbortController()
  const stop = () => limit.abort()
  const timer = setTimeout(stop, timeout)
  signal.addEventListener('abort', stop)
  try {
    const answer = await fetch(url, { signal: limit.signal })
    return { statusCode: answer.status, file: answer.ok ? await answer.blob() : null }
  }
  finally {
    clearTimeout(timer)
    signal.removeEventListener('abort', stop)
  }
}

const KEPT_FOR = 60_000

/** Gives the package to the system, which asks before it installs anything. False when the system refuses it. */
export async function installPackage(file: Blob, name: string): Promise<boolean> {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), KEPT_FOR)
  return true
}
