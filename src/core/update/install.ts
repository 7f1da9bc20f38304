/*
 * Carries out an update that was agreed to: the version the browser has fetched takes over, a
 * store opens, or a package is downloaded and handed to the installer. Failures meet in `fail`,
 * which lifts the refusal that prompt.ts has just recorded and shows a toast. startUpdate returns
 * no outcome, so its caller can't tell success from failure.
 */
import { openInBrowser } from '@/platform/device'
import { showToast } from '@/platform/dialogs'
import { downloadFile } from '@/platform/download'
import { removeFile } from '@/platform/files'
import { takeNewVersion } from '@/platform/offline/registration'
import { installPackage, storeUpdatePlugin } from '@/platform/updates'
import { useLoadingToast } from '../ui/useLoadingToast'
import type { UpdateInfo } from './check'
import { rememberUpdateDismissal } from './refusals'

const DOWNLOAD_TIMEOUT = 300_000
const NO_STORE = '打不开应用商店，请稍后重试'

const showUpdateToast = (title: string): void => showToast({ title })

/** Brings the update on its way. After a failure it is offered again the next time. */
export async function startUpdate(update: UpdateInfo, isCurrent: () => boolean, signal: AbortSignal): Promise<void> {
  const fail = (text: string) => {
    rememberUpdateDismissal(update, 0)
    showUpdateToast(text)
  }
  if (update.provider === 'device') {
    if (!await takeNewVersion()) fail('请先关闭其他窗口，再更新')
    return
  }
  if (update.provider === 'apk') return installFromServer(update, isCurrent, signal, fail)
  if (update.provider === 'ios') {
    if (!openInBrowser(update.url!)) fail(NO_STORE)
    return
  }
  try {
    // The callback reports trouble on its own; startUpdate does not wait for it.
    storeUpdatePlugin()!.showStoreUpdate(update.nativeId!, error => error && fail(NO_STORE))
  }
  catch {
    fail(NO_STORE)
  }
}

async function installFromServer(update: UpdateInfo, isCurrent: () => boolean, signal: AbortSignal, fail: (text: string) => void): Promise<void> {
  const indicator = useLoadingToast()
  indicator.show('正在下载更新')
  try {
    // A failed download becomes an empty path, so that the checks for abort and page come before
    // any message.
    const { path } = await downloadFile(update.url!, { signal, timeout: DOWNLOAD_TIMEOUT }).catch(() => ({ path: '' }))
    // Giving up is no refusal, so the hour recorded on confirming is taken back.
    if (signal.aborted) rememberUpdateDismissal(update, 0)
    if (!isCurrent()) return removeFile(path)
    if (!path) return fail('更新包下载失败，请稍后重试')
    const accepted = await installPackage(path, `voxbell-${update.name || update.version}.apk`)
    if (!accepted) fail('未完成安装，可稍后重试')
  }
  catch {
    fail('无法打开系统安装程序')
  }
  finally {
    indicator.clear()
  }
}
