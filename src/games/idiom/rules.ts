// What holds for every contest, in the app and on the server.

/** Milliseconds for a question. */
export const TIME_LIMIT = 15_000
/** The option of those who chose none. */
export const NO_OPTION = -1

/** The share of right answers among all questions, in whole per cent. */
export const scoreOf = (answers: readonly { is_correct?: number | boolean }[], total: number): number =>
  Math.floor(100 * answers.filter(answer => answer.is_correct).length / total)
