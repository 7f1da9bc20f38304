/** The marked vowels a, e, i, o, u and ü of each tone, from the first. */
const toneMarkRows: readonly string[] = Object.freeze(['āēīōūǖ', 'áéíóúǘ', 'ǎěǐǒǔǚ', 'àèìòùǜ'])

const PLAIN = 'aeiouv'

/** The plain letter and the tone of each marked vowel. The letter v stands for ü. */
const toneMarkLetters: Readonly<Record<string, { letter: string, tone: number }>> = Object.freeze({
  ...Object.fromEntries(toneMarkRows.flatMap((row, index) => Array.from(row, (mark, place) => [mark, { letter: PLAIN[place]!, tone: index + 1 }]))),
  ü: { letter: 'v', tone: 0 },
})

/** Longer initials come before the ones that they begin with. */
const pinyinInitials: readonly string[] = Object.freeze('zh ch sh b p m f d t n l g k h j q x r z c s y w'.split(' '))

const TONE_NAMES = ['轻声', '一声', '二声', '三声', '四声']

const normalize = (syllable?: string | null) => (syllable ?? '').normalize('NFC').toLowerCase().trim()

/** Letters without marks and the tone, which is 0 where neither a mark nor a digit tells it. */
function readSyllable(syllable?: string | null): { letters: string, tone: number } {
  const text = normalize(syllable)
  const withDigit = /^([a-z]+)([1-5])$/.exec(text)
  if (withDigit) return { letters: withDigit[1]!, tone: Number(withDigit[2]) % 5 }
  let letters = ''
  let tone = 0
  for (const character of text) {
    const marked = toneMarkLetters[character]
    if (marked) tone = marked.tone || tone
    letters += marked?.letter ?? (/[a-z]/.test(character) ? character : '')
  }
  return { letters, tone }
}

export function splitPinyin(syllable?: string | null): { initial: string, final: string } {
  const { letters } = readSyllable(syllable)
  const initial = pinyinInitials.find(begin => letters.startsWith(begin)) ?? ''
  return { initial, final: letters.slice(initial.length) }
}

/** 0 is the neutral tone. Of several marks the lowest tone counts. */
export function toneOf(syllable?: string | null): number {
  const text = normalize(syllable)
  const digit = /[1-5]$/.exec(text)
  if (digit) return Number(digit[0]) % 5
  return toneMarkRows.findIndex(row => Array.from(row).some(mark => text.includes(mark))) + 1
}

export function toneName(tone: unknown): string {
  const isMissing = tone === undefined || tone === null || tone === ''
  return (!isMissing && TONE_NAMES[Number(tone)]) || '声调'
}

/** Tells the speech service how a single character is to be read, as 好(hao3). Everything else is assessed as plain text. */
export function withToneMark(word: string, pinyin?: string | null): string {
  const text = word.trim()
  const { letters, tone } = readSyllable(pinyin)
  return letters && tone && Array.from(text).length === 1 ? `${text}(${letters}${tone})` : text
}
