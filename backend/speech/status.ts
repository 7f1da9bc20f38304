/** How the service says that it can't score a reading; `src/study/speech/status.ts` has what the pupil is told. */
export const speechStatus = {
  unfitText: 10002,
  tokenSpent: 11015,
  wrongFormat: 13021,
  inaudible: 23104,
  anotherText: 23121,
  tooNoisy: 23122,
  broken: 20000,
} as const

export class SpeechRefusal extends Error {
  constructor(readonly status: number) {
    super(`speech status ${status}`)
  }
}
