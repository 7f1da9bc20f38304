import { urlBases } from '@/core/config/settings'
import { expectedUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { storageUploader } from '@/core/upload'
import { downloadFile } from '@/platform/download'
import { removeFile } from '@/platform/files'
import { Draft } from '../drafts/draft'

const DOWNLOAD_LIMIT = 10_000
const GONE = [404, 410]

/** There is nothing to copy any more: only another reading helps. */
export class RecordingLost extends Error {}

type Reader = UserRecord['userid'] | undefined

/** Copies a recording of the speech service to our own files, and gives its address there; nothing once nobody wants it any more. */
export const copyRecording = async (url: string, key: string, reader: Reader, isCurrent: () => boolean): Promise<string> =>
  upload(await download(url), key, reader, isCurrent)

/** What the outbox does with a copy that was left to it, in the session of whose recording it is. */
export async function copyLater({ url, key }: { url: string, key: string }): Promise<void> {
  const reader = expectedUser()?.userid
  const sound = soundOf(reader, key)
  const [kept] = await sound.pieces()
  try {
    await upload(kept?.tempPath ?? await download(url), key, reader, () => true)
  }
  catch (error) {
    if (!(error instanceof RecordingLost)) throw error
  }
  void sound.remove('sound')
}

/** What couldn't be uploaded yet: until then the speech service may have forgotten it. */
const soundOf = (reader: Reader, key: string) => new Draft<{ tempPath?: string }>(`${reader}/recordings/${key}/`)

async function download(url: string): Promise<string> {
  const { path, statusCode } = await downloadFile(url, { timeout: DOWNLOAD_LIMIT })
  if (path) return path
  // Whatever else the service answers, it may give the sound a minute later.
  throw new (GONE.includes(statusCode) ? RecordingLost : Error)('录音下载失败')
}

async function upload(path: string, key: string, reader: Reader, isCurrent: () => boolean): Promise<string> {
  try {
    if (!isCurrent()) return ''
    await storageUploader.upload(key, path)
    return isCurrent() ? `${urlBases.cos}/${key}` : ''
  }
  catch (error) {
    await soundOf(reader, key).keep('sound', { tempPath: path })
    throw error
  }
  finally {
    removeFile(path)
  }
}
