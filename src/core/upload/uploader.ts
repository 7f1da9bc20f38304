import type { FileUpload, UploadOptions } from '@/platform/upload'
import { ApiError, isRefusal } from '../api/errors'
import type { StsCredentialCache } from './credentials'
import { signFormPost } from './signature'

interface UploaderParts {
  credentials: Pick<StsCredentialCache, 'get' | 'clear'>
  uploadTransport: { upload(file: FileUpload): Promise<{ statusCode: number }> }
  /** Address of the bucket, with a slash at its end. */
  endpoint(bucketName: string, region: string): string
  /** Unix seconds. */
  clock?: () => number
}

/** Sends files from the device straight to the object storage. */
export class StorageUploader {
  constructor(private parts: UploaderParts) {}

  async upload(key: string, filePath: string, options: UploadOptions = {}): Promise<{ url: string }> {
    if (!key || !filePath) throw new Error('COS 上传路径和本地文件不能为空')
    const { credentials, uploadTransport, endpoint, clock = () => Date.now() / 1000 } = this.parts
    const { bucketName, region, credentials: { tmpSecretId, tmpSecretKey, sessionToken } } = await credentials.get()
    try {
      const url = endpoint(bucketName, region)
      const { statusCode } = await uploadTransport.upload({
        url,
        filePath,
        name: 'file',
        formData: {
          'key': key,
          'success_action_status': 200,
          'Signature': signFormPost(tmpSecretId, tmpSecretKey, clock()),
          'x-cos-security-token': sessionToken,
          'Content-Type': '',
        },
        ...options,
      })
      if (statusCode === 200) return { url: url + encodeKey(key) }
      const reason = `COS 上传失败: HTTP ${statusCode}`
      // What is too large, for example, won't be taken the next time either.
      const refusal = new ApiError(reason, statusCode)
      throw statusCode < 500 && isRefusal(refusal) ? refusal : new Error(reason)
    }
    catch (error) {
      // The storage may have refused the credentials: the next upload asks for new ones.
      credentials.clear()
      throw error
    }
  }
}

function encodeKey(key: string): string {
  return encodeURIComponent(key)
    .replace(/[!'()*]/g, character => `%${character.charCodeAt(0).toString(16).toUpperCase()}`)
    .replaceAll('%2F', '/')
}

export function buildObjectKey(userId: number | string, type: string, fileName: string, date = new Date()): string {
  // As a number, 5 January 2024 is 20240105.
  const day = date.getFullYear() * 10_000 + (date.getMonth() + 1) * 100 + date.getDate()
  return `private/vxbl/${userId}/${type}/${day}/${fileName}`
}
