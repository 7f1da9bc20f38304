import { readFile, removeFile } from '@/platform/files'
import { isTimeout, withinTime } from '@/platform/timeLimit'
import { audioOffset, checkMp3Header } from './mp3Header'

const READ_LIMIT = 4000

export class RecordingReadError extends Error {
  override name = 'RecordingReadError'

  constructor(message: string, public reason: 'read_timeout' | 'read_format_invalid') {
    super(message)
  }
}

async function withinLimit<T>(reading: Promise<T>): Promise<T> {
  try {
    return await withinTime(READ_LIMIT, reading)
  }
  catch (cause) {
    if (isTimeout(cause)) throw new RecordingReadError('读取录音超时，请重新录制', 'read_timeout')
    throw new Error('无法读取录音，请重试', { cause })
  }
}

/** Takes the bytes out of a finished recording; the file is gone afterwards, whatever comes of it. */
export async function readRecording(path: string): Promise<Uint8Array<ArrayBuffer>> {
  try {
    const bytes = await withinLimit(readFile(path))
    if (!checkMp3Header(bytes)) throw new RecordingReadError('录音格式异常，请重新录制', 'read_format_invalid')
    return bytes
  }
  finally {
    removeRecordingFile(path)
  }
}

/** Rejects unless the file begins as the speech service expects it. */
export async function verifyRecording(path: string): Promise<void> {
  if (!checkMp3Header(await withinLimit(readFrameHeader(path)))) throw new Error('录音格式异常')
}

/** Reads no more than the two headers it needs, however long the recording is. */
async function readFrameHeader(path: string): Promise<Uint8Array> {
  const head = await readFile(path, 0, 10)
  const start = audioOffset(head)
  return start ? readFile(path, start, start + 5) : head
}

export function removeRecordingFile(path: string): void {
  removeFile(path)
}
