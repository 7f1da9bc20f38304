import { urlBases } from '@/core/config/settings'
import { storageUploader } from '@/core/upload'
import { downloadFile } from '@/platform/download'
import { removeFile } from '@/platform/files'

const DOWNLOAD_LIMIT = 10_000

/** There is nothing to copy any more: only another reading helps. */
export class RecordingLost extends Error {}

/**
 * The speech service keeps a recording for a short time only: this copies it to where our own files are.
 * Gives its lasting address, or an empty text once nobody wants it any more.
 */
export async function persistRecording(url: string, key: string, isCurrent: () => boolean): Promise<string> {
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
