/*
 * Plays the whole update flow through promptAppUpdate, with the platform's downloads, stores and
 * installer mocked and the real dialog queue answered by the test. beforeEach sets up an Android
 * device and a server that offers version 230; a test then changes only what it is about. `prompt`
 * runs one round and tells a question that was answered from one that was never put. The last two
 * tests check version comparison and link patterns directly.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { getDeviceInfo, openInBrowser } from '@/platform/device'
import { dialogs } from '@/platform/dialogs'
import { downloadFile } from '@/platform/download'
import { httpRequest } from '@/platform/http'
import { isNewVersionHere, newVersionName, takeNewVersion } from '@/platform/offline/registration'
import { installPackage, storeUpdatePlugin } from '@/platform/updates'
import { appUpdates } from '../config/settings'
import { api } from '../services'
import { cancelUpdateCheck, promptAppUpdate } from './prompt'
import { isNewerVersion, trustedLinkPattern } from './versions'

vi.mock('@/platform/updates')
vi.mock('@/platform/offline/registration')
vi.mock('@/platform/http')
vi.mock('@/platform/download')
// Only these two are replaced; check.ts goes on comparing with the real appVersion.
vi.mock('@/platform/device', async actual => ({ ...await actual<object>(), getDeviceInfo: vi.fn(), openInBrowser: vi.fn() }))

const DAY = 24 * 3_600_000
const LINK = 'https://dl.voxbell.example/voxbell.apk'
const active = () => true
const plugin = { checkStoreUpdate: vi.fn(), showStoreUpdate: vi.fn(), cancelStoreUpdate: vi.fn() }
let request: MockInstance
let offer: Record<string, unknown>
/**
 * Stands outside beforeEach so that it only moves forward: prompt.ts keeps its last result for
 * 300,000 ms across tests, and an earlier date would make that valid again.
 */
let time = new Date('2025-03-07').getTime()

const device = (platform: string, brand = '') => vi.mocked(getDeviceInfo).mockReturnValue({ platform, brand } as never)
const question = () => vi.waitFor(() => {
  // waitFor tries again as long as this throws.
  if (!dialogs.queue[0]) throw new Error('no question')
  return dialogs.queue[0]
})
/** Answers the question, if there is one: 0 is later, 1 is now. */
async function prompt(answer: 0 | 1): Promise<boolean | 'not asked'> {
  const result = promptAppUpdate(active)
  const asked = await Promise.race([question(), result])
  // A boolean means that the run ended before any question was queued.
  if (typeof asked === 'boolean') return 'not asked'
  asked.answer(answer)
  return result
}

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  dialogs.queue.splice(0)
  dialogs.toast = null
  // What an earlier test learnt is out of date.
  vi.useFakeTimers({ toFake: ['Date'], now: time += 7 * DAY })
  vi.clearAllMocks()
  device('android')
  offer = { version_code: '230', version_name: ' 2.3.0 ', download_link: LINK }
  request = vi.spyOn(api, 'request').mockImplementation(async () => ({ code: 200, msg: '', data: offer }) as never)
  vi.mocked(storeUpdatePlugin).mockReturnValue(plugin)
  vi.mocked(isNewVersionHere).mockReturnValue(false)
  vi.mocked(downloadFile).mockResolvedValue({ statusCode: 200, path: 'blob:package' })
  vi.mocked(installPackage).mockResolvedValue(true)
})

test('"later" holds for a day and for that version only', async () => {
  expect(await prompt(0)).toBe(false)
  expect(await prompt(0)).toBe('not asked')
  // The refusal recorded at the start runs for 24 hours, so one millisecond before its end it
  // still holds.
  vi.setSystemTime(time + DAY - 1)
  expect(await prompt(0)).toBe('not asked')
  offer.version_code = 240
  // 400,000 ms are more than the 300,000 for which a result is remembered, so the server is asked
  // again and 240 is seen.
  vi.setSystemTime(time + DAY - 1 + 400_000)
  expect(await prompt(0)).toBe(false)
})

test('"now" downloads the package and gives it to the system', async () => {
  expect(await prompt(1)).toBe(true)
  expect(downloadFile).toHaveBeenCalledWith(LINK, expect.anything())
  expect(installPackage).toHaveBeenCalledOnce()
  expect(dialogs).toMatchObject({ loading: null, toast: null })
  // Confirming recorded a refusal for one hour, and without a failure it stays.
  expect(await prompt(1)).toBe('not asked')
})

test('a version that the browser has fetched comes first, and takes over only while no other page is open', async () => {
  vi.mocked(isNewVersionHere).mockReturnValue(true)
  vi.mocked(newVersionName).mockResolvedValue('second')
  vi.mocked(takeNewVersion).mockResolvedValue(false)
  expect(await prompt(1)).toBe(true)
  expect(dialogs.toast?.title).toBe('请先关闭其他窗口，再更新')
  // The failed takeover reset the refusal to 0 hours, so the same version is offered again, and
  // this time declined for a day.
  expect(await prompt(0)).toBe(false)
  expect(request).not.toHaveBeenCalled()

  // The refusal is only for this one: the store may have another.
  expect(await prompt(0)).toBe(false)
  // The earlier rounds never got as far as the server, since the browser's version was found
  // first.
  expect(request).toHaveBeenCalledOnce()
})

test.each<[string, () => void]>([
  ['更新包下载失败，请稍后重试', () => vi.mocked(downloadFile).mockResolvedValue({ statusCode: 404, path: '' })],
  ['更新包下载失败，请稍后重试', () => vi.mocked(downloadFile).mockRejectedValue(new Error('offline'))],
  ['未完成安装，可稍后重试', () => vi.mocked(installPackage).mockResolvedValue(false)],
  ['无法打开系统安装程序', () => vi.mocked(installPackage).mockRejectedValue(new Error('no installer'))],
])('a failure says "%s" and the question comes back', async (text, prepare) => {
  prepare()
  // True tells that the update was chosen, not that it succeeded.
  expect(await prompt(1)).toBe(true)
  expect(dialogs.toast?.title).toBe(text)
  expect(dialogs.loading).toBeNull()
  // The failure replaced the one-hour refusal with one that ends at once, so the question is put
  // again.
  expect(await prompt(0)).toBe(false)
})

test.each([
  ['not newer', { version_code: 100 }],
  ['plain http', { download_link: 'http://dl.voxbell.example/a.apk' }],
  ['another domain', { download_link: 'https://voxbell.example.evil.test/a.apk' }],
  ['a space in the link', { download_link: 'https://voxbell.example/a b.apk' }],
  ['no answer', { download_link: undefined }],
])('nothing is offered: %s', async (_, answer) => {
  // Each row spoils one field of an otherwise valid offer, so that field alone decides.
  Object.assign(offer, answer)
  expect(await prompt(1)).toBe('not asked')
})

test('a page that is left while the question is open starts nothing', async () => {
  let shown = true
  const result = promptAppUpdate(() => shown)
  const asked = await question()
  // Nothing is aborted here: isActive alone turns false, and offerUpdate asks it again after the
  // answer, before anything is recorded or started.
  shown = false
  asked.answer(1)
  expect(await result).toBe(false)
  expect(downloadFile).not.toHaveBeenCalled()
})

test('cancelling ends the running check, and the next one is its own', async () => {
  const first = promptAppUpdate(active)
  // The very same promise, not just an equal answer.
  expect(promptAppUpdate(active)).toBe(first)
  cancelUpdateCheck()
  expect(await first).toBe(false)
  expect(await prompt(0)).toBe(false)
  // The aborted check did not store its result, so the next one had to ask the server itself.
  expect(request).toHaveBeenCalledTimes(2)
})

test('the phone\'s own store is asked where there is one', async () => {
  // The spaces and capitals check that the brand is trimmed and lowercased before it is compared.
  device('android', ' HUAWEI ')
  plugin.checkStoreUpdate.mockImplementation((id, answer) => {
    // The number is one too low, so this answer is ignored; if it counted, its "not available"
    // would settle the check with null.
    answer(id - 1, false, '', 'late')
    answer(id, true, '', '')
  })
  // Any error text from the store leads to the toast, though the prompt still resolves with true.
  plugin.showStoreUpdate.mockImplementation((_, answer) => answer('closed'))
  expect(await prompt(1)).toBe(true)
  expect(dialogs.toast?.title).toBe('打不开应用商店，请稍后重试')
  cancelUpdateCheck()
  // The run is over by now; the number comes from the remembered result.
  expect(plugin.cancelStoreUpdate).toHaveBeenCalledWith(plugin.checkStoreUpdate.mock.calls[0]![0])
})

test('a store that never answers is given up after 15 seconds', async () => {
  // From here setTimeout is faked too, not only Date, so the store's time limit can be stepped
  // through.
  vi.useFakeTimers()
  device('android', 'huawei')
  // clearAllMocks may leave an answer from the test before in place; here the store has to stay
  // silent.
  plugin.checkStoreUpdate.mockReset()
  const result = promptAppUpdate(active)
  await vi.advanceTimersByTimeAsync(14_999)
  expect(plugin.cancelStoreUpdate).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(await result).toBe(false)
  // The time limit rejects and also cancels the request at the store; the rejection becomes false
  // in promptAppUpdate.
  expect(plugin.cancelStoreUpdate).toHaveBeenCalledOnce()
})

test('an Apple device goes to its store', async () => {
  device('ios')
  vi.mocked(openInBrowser).mockReturnValue(true)
  const { appStoreId, bundleId, appStorePageUrl } = appUpdates
  // The first entry has the right bundleId and a higher version but another trackId, so it must be
  // passed over. The second has its trackId as a number, while the settings hold text.
  const results = [{ trackId: 1, bundleId, version: '9.0' }, { trackId: Number(appStoreId), bundleId, version: '1.0.1' }]
  vi.mocked(httpRequest).mockResolvedValue({ statusCode: 200, data: { results } })
  const result = promptAppUpdate(active)
  const asked = await question()
  expect(asked.content).toBe('新版本 1.0.1 已发布，是否更新？')
  asked.answer(1)
  expect(await result).toBe(true)
  expect(openInBrowser).toHaveBeenCalledWith(appStorePageUrl)
})

// Parts compare as numbers, so 2.10 is above 2.9.5, and a trailing zero adds nothing. A suffix or
// a lone number is not accepted as newer, even where it looks higher.
test.each([
  ['2.10', '2.9.5', true],
  ['2.10.0', '2.10', false],
  ['2.10.0.1', '2.10', true],
  ['2.9', '2.10', false],
  ['2.11-beta', '2.10', false],
  ['3', '2.10', false],
])('version %s against %s is newer: %s', (offered, installed, newer) => {
  expect(isNewerVersion(offered, installed)).toBe(newer)
})

// Unescaped, the dot would match any character and let "filesXexample" through. The domain also
// has to end the host, and upper case makes no difference.
test('a dot in a trusted domain is a dot', () => {
  const pattern = trustedLinkPattern(['files.example'])
  expect(['https://a-b.files.example/x', 'HTTPS://FILES.example'].every(link => pattern.test(link))).toBe(true)
  expect(['https://filesXexample/x', 'https://files.example.test/x', 'https://evil.test/files.example/'].some(link => pattern.test(link))).toBe(false)
})
