import { isBrowsersOwn } from '@/platform/oldBrowser'
import { ApiError, objectionIn } from './api/errors'

/** How the platform writes down that no answer came. */
const NO_ANSWER = /^(?:request|uploadFile|downloadFile):fail/

export const NO_NETWORK = '网络不太好，请稍后再试'

/** No answer came: it may, as soon as the line is better. */
export const isNoAnswer = (error: unknown): boolean => NO_ANSWER.test(messageOf(error))

/** The text of whatever was thrown or refused: an error, a platform's {errMsg}, or a plain text. With a `fallback` it is fit for a pupil. */
export function messageOf(error: unknown, fallback = ''): string {
  if (typeof error === 'string') return error || fallback
  const { message, errMsg } = (error ?? {}) as { message?: unknown, errMsg?: unknown }
  const text = String(message || errMsg || fallback)
  if (!fallback) return text
  if (NO_ANSWER.test(text)) return NO_NETWORK
  // That is for the log, not for a pupil.
  return isBrowsersOwn(error) ? fallback : text
}

/** For a failure that is told in words of ours, whatever the server says. Only a missing network, and what is wrong with the device itself, have to be named. */
export const plainMessageOf = (error: unknown, text: string): string =>
  isNoAnswer(error) ? NO_NETWORK : error instanceof ApiError && objectionIn({ ...error.response as object, code: error.code, msg: error.message }) || text
