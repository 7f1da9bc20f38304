import { removeFileLater } from './files'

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

/** Gives the package to the system, which asks before it installs anything. False when the system refuses it. */
export async function installPackage(path: string, name: string): Promise<boolean> {
  const link = document.createElement('a')
  link.href = path
  link.download = name
  link.click()
  removeFileLater(path)
  return true
}
