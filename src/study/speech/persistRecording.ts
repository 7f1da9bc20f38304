import { urlBases } from '@/core/config/settings'
import { expectedUser } from '@/core/session/currentUser'
import { storageUploader } from '@/core/upload'
import { downloadFile } from '@/platform/download'
import { removeFile } from '@/platform/files'
import { Draft } from '../drafts/draft'
import { outbox } from '../outbox'
import { COPY_RECORDING } from '../outbox/paths'

const DOWNLOAD_LIMIT = 10_000

/** There is nothing to copy any more: only another reading helps. */
export class RecordingLost extends Error {}

/**
 * The speech service keeps a recording for a short time only: this copies it to where our own files are.
 * Gives its lasting address, or an empty text once nobody wants it any more. A copy that fails is left to the outbox: the work
 * that names it is stored without waiting for it.
 */
export async function persistRecording(url: string, key: string, isCurrent: () => boolean): Promise<string> {
  try {
    return await upload(await download(url), key, isCurrent)
  }
  catch (error) {
    const isSettled = error instanceof RecordingLost || outbox.isExpected(COPY_RECORDING, copy => copy.key === key)
    if (!isSettled) outbox.leave(COPY_RECORDING, { url, key }).catch(() => {})
    throw error
  }
}

/** What the outbox does with a copy that was left to it. */
export async function copyLater({ url, key }: { url: string, key: string }): Promise<void> {
  const [kept] = await soundOf(key).pieces()
  try {
    await upload(kept?.tempPath ?? await download(url), key, () => true)
  }
  catch (error) {
    if (!(error instanceof RecordingLost)) throw error
  }
  soundOf(key).remove('sound')
}

/** What couldn't be uploaded yet: until then the speech service may have forgotten it. */
const soundOf = (key: string) => new Draft<{ tempPath?: string }>(`${expectedUser()?.userid}/recordings/${key}/`)

async function download(url: string): Promise<string> {
  const { path } = await downloadFile(url, { timeout: DOWNLOAD_LIMIT })
  if (!path) throw new RecordingLost('录音下载失败')
  return path
}

async function upload(path: string, key: string, isCurrent: () => boolean): Promise<string> {
  try {
    if (!isCurrent()) return ''
    await storageUploader.upload(key, path)
    return isCurrent() ? `${urlBases.cos}/${key}` : ''
  }
  catch (error) {
    await soundOf(key).keep('sound', { tempPath: path })
    throw error
  }
  finally {
    removeFile(path)
  }
}
