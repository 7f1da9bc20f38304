/** The melodies of the four tones in four steps, in semitones around a speaker's middle. */
const melodies = [[2, 2, 2, 2], [-2.5, -1.5, -0.5, 1], [-3.5, -4.5, -4.5, -4], [2, 1, -0.5, -2.5]]

const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/**
 * How far a heard melody is from each of the four tones, in semitones. Without a voice all the way there is nothing to compare.
 * A speaker's middle is known only after some syllables; before that the shape alone has to do.
 */
export function toneDistances(melody: number[], speakersMiddle?: number): number[] | undefined {
  if (melody.length < melodies[0].length) return
  const middle = speakersMiddle ?? mean(melody)
  return melodies.map((notes) => {
    const centre = speakersMiddle === undefined ? mean(notes) : 0
    return mean(notes.map((note, i) => Math.abs(note - centre - (melody[i] - middle))))
  })
}
