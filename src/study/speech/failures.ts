import { speechStatusMessages } from './status'

/** Why an attempt failed, and what the pupil is told when the cause brings no text of its own. */
export const attemptFailures = {
  permission_denied: speechStatusMessages[13002]!,
  permission_failed: speechStatusMessages[13002]!,
  record_start_failed: '录音启动失败，请重试',
  recorder_error: '录音失败，请检查麦克风后重试',
  record_stop_failed: '结束录音失败，请重试',
  read_timeout: '语音评测失败，请重试',
  read_format_invalid: '语音评测失败，请重试',
  read_failed: '语音评测失败，请重试',
  login_required: '请登录后重新操作',
  authorization_failed: '获取评测授权失败，请检查网络后重试',
  connect_failed: '无法连接语音评测，请检查网络后重试',
  connect_timeout: '连接语音评测超时，请检查网络后重试',
  send_timeout: '上传录音或等待评测超时，请重试',
  result_timeout: '上传录音或等待评测超时，请重试',
  send_failed: '发送录音失败，请重试',
  vendor_error: '语音评测失败，请重新录制',
  invalid_result: '语音评测结果无效，请重试',
  invalid_message: '无法读取语音评测结果，请重试',
  socket_error: '语音评测网络异常，请重试',
  socket_closed: '语音评测连接已断开，请重试',
}

export type FailureReason = keyof typeof attemptFailures

export interface Failure {
  /** For the pupil, in place of the reason's own text. */
  message?: string
  /** Status of the speech service. */
  status?: string | number
  cause?: unknown
}
