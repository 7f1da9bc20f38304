export const recordPermissionMessages = Object.freeze({
  denied: '拒绝授权，您将无法使用录音功能哟',
  failed: '录音授权失败',
})

/** Why the microphone can't be used: somebody said no ("denied"), or finding out went wrong ("failed"). */
export class RecordPermissionError extends Error {
  override name = 'RecordPermissionError'

  constructor(message: string, public reason: 'denied' | 'failed', cause?: unknown) {
    super(message, { cause })
  }
}
