/** What the pupil is told for each status of the speech service. */
export const speechStatusMessages: Readonly<Record<string, string>> = Object.freeze({
  10002: '当前评测内容无法使用，请切换题目后重试',
  11011: '语音评测授权异常，请稍后重试',
  11012: '语音评测服务暂不可用，请稍后重试',
  11013: '语音评测服务暂不可用，请稍后重试',
  11014: '语音评测授权失败，请稍后重试',
  11015: '语音评测授权已失效，请重试',
  13002: '请在系统设置中允许Voxbell使用麦克风',
  13010: '请检查Voxbell的联网权限后重试',
  13011: '网络不可用，请检查网络后重试',
  23104: '声音过小，请大声朗读',
  23111: '网络不可用，请检查网络后重试',
  23121: '没听清是不是这一篇，再读一遍吧',
  23122: '这里有点吵，换个安静的地方再读一遍吧',
})

/** The code that a status, or an error that carries one, is logged under. */
export function statusCodeText(value: unknown): string | undefined {
  if (typeof value === 'number') return Number.isFinite(value) ? String(value) : undefined
  if (typeof value === 'string') return /^-?\d{1,10}$/.test(value) ? value : undefined
  if (typeof value !== 'object' || value === null) return undefined
  const { errCode, code, statusCode } = value as Record<string, unknown>
  const inner = errCode ?? code ?? statusCode
  return typeof inner === 'object' ? undefined : statusCodeText(inner)
}
