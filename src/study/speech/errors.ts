/*
 * Turns a failure into an Error that carries its code as text and the words to show for it.
 */
import { speechStatusMessages } from './status'

/** A failure of the speech assessment. `speechReported` keeps the error log from telling it twice. */
class SpeechEngineError extends Error {
  override name = 'SpeechEngineError'
  speechReported?: true

  constructor(message: string, public code: string, reported: boolean) {
    super(message)
    if (reported) this.speechReported = true
  }
}

export function speechEngineError(code: unknown, message: string, reported: boolean): SpeechEngineError {
  const text = String(code ?? '')
  return new SpeechEngineError(failureText(text, message), text, reported)
}

function failureText(code: string, message: string): string {
  // The three listed codes replace the given message; any other code keeps it, and an empty one
  // becomes the general network text with the code in brackets.
  switch (code) {
    case '13002': return speechStatusMessages[code]!
    case '23104': return `声音过小，请大声朗读 (${code})`
    case '23111': return `当前网络不可用,请检查网络后重试 (${code})`
    default: return message || `网络异常...请稍后重新朗读 (${code})`
  }
}
