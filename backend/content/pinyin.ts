/** The marks over the vowels, from the first tone. */
const MARKS = ['\u0304', '\u0301', '\u030c', '\u0300']

/** hǎo becomes hao3, lǜ becomes lv4, and the neutral tone has the number 5. */
export function toneDigits(syllable: string) {
  const parts = syllable.normalize('NFD')
  const tone = MARKS.findIndex(mark => parts.includes(mark)) + 1
  return parts.replace('u\u0308', 'v').replace(/\p{Mark}/gu, '') + (tone || 5)
}
