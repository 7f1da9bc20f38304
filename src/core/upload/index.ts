/*
 * Builds the one uploader that the app shares; its credentials count only for the current
 * `auth.revision`, and clearing `auth` drops them as well.
 */
import { uploadFile } from '@/platform/upload'
import { uploadEndpoint } from '../config/settings'
import { api, auth } from '../services'
import { StsCredentialCache } from './credentials'
import { StorageUploader } from './uploader'

const credentials = new StsCredentialCache(api, () => auth.revision)
auth.onCleared(() => credentials.clear())

export const storageUploader = new StorageUploader({
  credentials,
  uploadTransport: { upload: uploadFile },
  endpoint: uploadEndpoint,
})
