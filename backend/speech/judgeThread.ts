import { assess, type Figures } from './assessment.ts'
import type { Answer, Question } from './judge.ts'
import { ANOTHER_SYLLABLE, ANOTHER_WORD, ENOUGH_SYLLABLES, QUIET_ROOM } from './limits.ts'
import { SpeechRefusal } from './status.ts'

export async function answer({ task, recording, order }: Question): Promise<Answer> {
  let figures: Figures | undefined
  try {
    const result = await assess(task, recording, order, (noted) => { figures = noted })
    if (figures) log(figures, `scored ${result.overall}${result.ifBelieved ? `, or ${result.ifBelieved} if believed` : ''}`)
    return { result }
  }
  catch (error) {
    if (!(error instanceof SpeechRefusal)) return { error }
    if (figures) log(figures, `refused with ${error.status}`)
    return { status: error.status }
  }
}

/** Never the sound: these lines are for looking at how real readings lie to the limits. */
function log({ expected, heard, loudness, contrast, certainty, certaintyByEar, enough, behind }: Figures, outcome: string) {
  const [what, limit] = expected === 1 ? ['character', ANOTHER_SYLLABLE[0]] : ['word', ANOTHER_WORD]
  if (behind !== undefined) console.log(`${what} ${outcome}: another one fits better by ${behind.toFixed(1)} (doubted from ${limit})`)
  if (expected < ENOUGH_SYLLABLES) return
  console.log(`reading ${outcome}: ${heard} syllables heard of ${expected}, own text ${certainty?.toFixed(1) ?? 'not asked'}, by the ear ${certaintyByEar?.toFixed(1) ?? 'not asked'} (from ${enough.toFixed(1)}), `
    + `contrast ${contrast.toFixed()} dB (from ${QUIET_ROOM}), loudness ${loudness.toFixed()} dB`)
}
