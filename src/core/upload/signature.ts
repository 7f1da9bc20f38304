import { hmac } from '@noble/hashes/hmac.js'
import { sha1 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

const A_DAY = 24 * 60 * 60

const hmacSha1 = (key: string, text: string) => bytesToHex(hmac(sha1, utf8ToBytes(key), utf8ToBytes(text)))

/**
 * The storage service's signature for a form post to the root of a bucket. Like all other calls it allows the clocks to differ by a day;
 * the service ends it sooner, with the credentials.
 */
export function signFormPost(secretId: string, secretKey: string, now: number): string {
  const time = Math.floor(now)
  const keyTime = `${time - A_DAY};${time + A_DAY}`
  const request = 'post\n/\n\n\n'
  const text = `sha1\n${keyTime}\n${bytesToHex(sha1(utf8ToBytes(request)))}\n`
  return [
    'q-sign-algorithm=sha1',
    `q-ak=${secretId}`,
    `q-sign-time=${keyTime}`,
    `q-key-time=${keyTime}`,
    'q-header-list=',
    'q-url-param-list=',
    `q-signature=${hmacSha1(hmacSha1(secretKey, keyTime), text)}`,
  ].join('&')
}
