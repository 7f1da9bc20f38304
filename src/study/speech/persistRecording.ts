import { urlBases } from '@/core/config/settings'
import { storageUploader } from '@/core/upload'
import { downloadFile } from '@/platform/download'
import { removeFile } from '@/platform/files'

const DOWNLOAD_LIMIT = 10_000
const PAUSES = [5000, 30_000, 120_000]

/** There is nothing to copy any more: only another reading helps. */
export class RecordingLost extends Error {}

/**
 * The speech service keeps a recording for a short time only: this copies it to where our own files are.
 * Gives its lasting address, or an empty text once nobody wants it any more. A copy that fails is made later: the work that
 * names it is stored without waiting for it.
 */
export async function persistRecording(url: string, key: string, isCurrent: () => boolean): Promise<string> {
  try {
    return await copy(url, key, isCurrent)
  }
  catch (error) {
    if (!(error instanceof RecordingLost)) void copyLater(url, key)
    throw error
  }
}

async function copyLater(url: string, key: string): Promise<void> {
  for (const pause of PAUSES) {
    await new Promise(resolve => setTimeout(resolve, pause))
    try {
      return void await copy(url, key, () => true)
    }
    catch (error) {
      if (error instanceof RecordingLost) return
    }
  }
}

async function copy(url: string, key: string, isCurrent: () => boolean): Promise<string> {
  const { path } = await downloadFile(url, { timeout: DOWNLOAD_LIMIT })
  if (!path) throw new RecordingLost('录音下载失败')
  try {
    if (!isCurrent()) return ''
    await storageUploader.upload(key, path)
    return isCurrent() ? `${urlBases.cos}/${key}` : ''
  }
  finally {
    removeFile(path)
  }
}
