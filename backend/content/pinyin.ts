const marks = ['āáǎà', 'ēéěè', 'īíǐì', 'ōóǒò', 'ūúǔù', 'ǖǘǚǜ']

/** hǎo becomes hao3, lǜ becomes lv4, and the neutral tone has the number 5. */
export function toneDigits(syllable: string) {
  let tone = 5
  const letters = [...syllable.normalize('NFC')].map((char) => {
    const row = marks.findIndex(vowels => vowels.includes(char))
    if (row < 0) return char === 'ü' ? 'v' : char
    tone = marks[row].indexOf(char) + 1
    return 'aeiouv'[row]
  })
  return letters.join('') + tone
}
