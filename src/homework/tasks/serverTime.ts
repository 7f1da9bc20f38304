const WEEKDAYS = '日一二三四五六'

/** Reads "2026-07-01 08:05" by the device's clock; an unreadable text gives null. */
export function parseHomeworkDate(text = ''): Date | null {
  const date = new Date(text.replaceAll('-', '/'))
  return text && !Number.isNaN(date.getTime()) ? date : null
}

/** "07-01（三）08:05" */
export function formatHomeworkTime(text = ''): string {
  const date = parseHomeworkDate(text)
  if (!date) return ''
  const two = (value: number) => String(value).padStart(2, '0')
  return `${two(date.getMonth() + 1)}-${two(date.getDate())}（${WEEKDAYS[date.getDay()]}）${two(date.getHours())}:${two(date.getMinutes())}`
}

const CHINESE_OFFSET = -8 * 60

/** Homework is due by Chinese time. Families in other time zones have to be told. */
export const zoneNote = (): string => new Date().getTimezoneOffset() === CHINESE_OFFSET ? '' : '（北京时间）'
