/** Of all words, so many were answered without an error or a hint. */
const THREE = 0.9
const TWO = 0.6

/** Stars tell how well the words of a game are known, so that quick guessing earns few. */
export function knownStars(known: number, words: number): number {
  const share = known / words
  return share >= THREE ? 3 : share >= TWO ? 2 : 1
}
