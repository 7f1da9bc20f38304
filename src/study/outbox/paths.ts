import type { CallPath } from '@/core/api/client'

/** Sets a reading against the one with which somebody challenged the pupil. */
export const ANSWER_CHALLENGE = '/api/product/yw/record/pk/submit'
/** Takes what a pupil did to the class. */
export const HAND_IN_HOMEWORK = '/api/teach/homework/submit/yw'
/** No call of the server's, though the outbox carries it like one: a recording goes from the speech service to where our own files are. */
export const COPY_RECORDING = 'copy-recording' as CallPath
/** Completes a task of the class's summer plan. */
export const HAND_IN_LEVEL_TASK = '/api/teach/student/level/task/submit'
/** Completes a task of a study plan. */
export const PLAN_DONE = '/api/product/yw/pre/study/done'
/** Completes a day of the plan for going over texts that are known by heart. */
export const REVIEW_DAY_DONE = '/api/product/yw/roda/plan/done'
/** Stores the reading of a text that stands in no textbook, such as one of the morning plan. */
export const STORE_MATERIAL = '/api/product/yw/material/record/store'
/** Stores an arcade game that was played, and with it the level. */
export const STORE_GAME = '/api/product/yw/game/report/create'
export const STORE_ELIMINATION = '/api/product/yw/game/xxl/create'
export const STORE_TYPO_GAME = '/api/product/yw/typo/record/store'
/** Stores the reading of a text from a textbook, or from beside it. */
export const STORE_RECITAL = '/api/product/yw/recite/record/store'
export const STORE_READING = '/api/product/yw/read/record/store'
/** Puts what a pupil got wrong into the mistake book: single words, or what a reading's record says. */
export const NOTE_MISTAKES = '/api/product/yw/word/mistake/store'
/** What stores a reading part by part. */
export type StoringPath = typeof STORE_READING | typeof STORE_RECITAL | typeof STORE_MATERIAL
/** Notes that a text was listened to. */
export const STORE_LISTENING = '/api/product/yw/learning/store'
/** What lights the stars of texts. */
export const TEXT_STARS: CallPath[] = [STORE_LISTENING, STORE_READING, STORE_RECITAL]
/** Notes that a lesson's words were looked at. */
export const STORE_WORD_STUDY = '/api/product/yw/word/learning/store'
export const STORE_WORD_READING = '/api/product/yw/word/read/record/store'
export const STORE_DICTATION = '/api/product/yw/word/write/record/store'
/** What lights the stars of a lesson's words. */
export const WORD_STARS: CallPath[] = [STORE_WORD_STUDY, STORE_WORD_READING, STORE_DICTATION]
/** Makes a reading the pupil's entry in the contest of the day. */
export const ENTER_CONTEST = '/api/product/yw/poem/challenge/store'
/** Lets the counters of the day know of a text that was read or recited. */
export const COUNT_STUDY = '/api/product/user/statistic'
