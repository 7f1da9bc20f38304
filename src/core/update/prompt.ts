/*
 * Asks whether to update and starts the update on a yes. promptAppUpdate allows one run at a time;
 * offerUpdate looks first for a version the browser has fetched, then at the store or server, and
 * puts the question only if that version isn't refused and the page still counts. The run and the
 * last result are kept in the module between calls; cancelUpdateCheck ends the run and drops a
 * result that holds a store request.
 */
import { getDeviceInfo } from '@/platform/device'
import { showModal } from '@/platform/dialogs'
import { isNewVersionHere, newVersionName } from '@/platform/offline/registration'
import { storeUpdatePlugin } from '@/platform/updates'
import { checkForUpdate, type UpdateInfo, type UpdateProvider } from './check'
import { startUpdate } from './install'
import { isUpdateRefused, rememberUpdateDismissal } from './refusals'

interface PromptOptions {
  /** Asked just before the question is shown: false while something else wants the pupil's attention. */
  canPrompt?(): boolean
}

const RESULT_LIFETIME = 300_000

let lastNumber = 0
let running: { answer: Promise<boolean>, stop: AbortController } | null = null
let last: { provider: UpdateProvider, update: UpdateInfo | null, expires: number } | null = null

/** Offers a newer version if there is one. True when the pupil chose to update. */
export function promptAppUpdate(isActive: () => boolean, options: PromptOptions = {}): Promise<boolean> {
  if (!isActive()) return Promise.resolve(false)
  // A second caller shares the running answer; its own isActive and options are not consulted.
  if (running) return running.answer
  const stop = new AbortController()
  const answer = offerUpdate(isActive, options, stop.signal).catch(() => false).finally(() => {
    // After a cancel a newer run may already stand here, which this late ending must leave alone.
    if (running?.stop === stop) running = null
  })
  running = { answer, stop }
  return answer
}

/** Whatever is still under way ends without effect. */
export function cancelUpdateCheck(): void {
  running?.stop.abort()
  running = null
  // The remembered result carries this request number, so the two go together; a result without
  // one stays usable.
  const request = last?.update?.nativeId
  if (request === undefined) return
  last = null
  storeUpdatePlugin()?.cancelStoreUpdate(request)
}

async function offerUpdate(isActive: () => boolean, { canPrompt = () => true }: PromptOptions, signal: AbortSignal): Promise<boolean> {
  const current = () => !signal.aborted && isActive()
  const update = (isNewVersionHere() && await findOnDevice()) || await findInStore(signal)
  if (!update || isUpdateRefused(update) || !current() || !canPrompt()) return false

  const { confirm, cancel } = await showModal({
    title: '发现新版本',
    content: update.name ? `新版本 ${update.name} 已发布，是否更新？` : '检测到新版本，是否更新？',
    cancelText: '稍后再说',
    confirmText: '去更新',
    isUnasked: true,
    signal,
  })
  // The page may have been left while the question stood; then not even a "later" is recorded.
  if (!current()) return false
  if (cancel) rememberUpdateDismissal(update, 24)
  if (!confirm) return false
  // The pupil soon comes back from the store: the question must not be there again at once.
  rememberUpdateDismissal(update, 1)
  // Has to follow the line above: a failure in here overwrites that hour with a refusal of 0
  // hours.
  await startUpdate(update, current, signal)
  return true
}

async function findOnDevice(): Promise<UpdateInfo | null> {
  const version = await newVersionName()
  const update = version ? { provider: 'device' as const, name: '', version } : null
  // A refused version counts as none, so offerUpdate goes on to the store.
  return update && !isUpdateRefused(update) ? update : null
}

async function findInStore(signal: AbortSignal): Promise<UpdateInfo | null> {
  if (signal.aborted) return null
  const provider = chooseProvider()
  const known = last?.provider === provider && Date.now() < last.expires
  const update = known ? last!.update : await checkForUpdate(provider, ++lastNumber, signal)
  // A check that was given up also yields null, and remembering that would pass for "no update".
  if (!signal.aborted) last = { provider, update, expires: Date.now() + RESULT_LIFETIME }
  return update
}

function chooseProvider(): UpdateProvider {
  const { platform, brand } = getDeviceInfo()
  if (platform === 'ios') return 'ios'
  return brand.trim().toLowerCase() === 'huawei' ? 'huawei' : 'apk'
}
