/**
 * What a request for upload rights yields: the bucket, its region and temporary keys.
 */
export interface StsCredentials {
  bucketName: string
  region: string
  credentials: { tmpSecretId: string, tmpSecretKey: string, sessionToken: string }
  /** Unix seconds. */
  expiredTime?: number
}
