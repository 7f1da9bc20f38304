/*
 * Translates between the recorded contest of a rival and the one being played. rehearseRival turns
 * the record into one answer per question before play begins, and recordOf joins both players'
 * answers into what is handed in.
 */
import type { IdiomPkAnswer, IdiomPkMatchData, IdiomPkRecord } from '../answers'
import { NO_OPTION, scoreOf, TIME_LIMIT } from '../rules'

/** What the rival will do: answer as fast and as well as in the recorded contest. Which wrong option was taken then isn't known. */
export function rehearseRival({ questions, share_record }: IdiomPkMatchData, random: () => number): IdiomPkAnswer[] {
  return questions.map(({ options }, place) => {
    // A question the record lacks counts as answered wrongly when the time is up.
    const { is_correct = 0, duration, ...more } = share_record.rb_record?.[place] ?? {}
    const fitting = options.filter(option => !!option.is_correct === !!is_correct)
    // With two wrong options, a random 0.9 gives floor(1.8) = 1, the second. If none fits, the
    // place is empty and NO_OPTION is taken.
    const choice = is_correct ? 0 : Math.floor(random() * fitting.length)
    // A negative time becomes 0, and one that isn't a number becomes the limit.
    const time = Number(duration ?? TIME_LIMIT)
    return { ...more, is_correct, option: fitting[choice]?.option ?? NO_OPTION, duration: Number.isFinite(time) ? Math.max(0, time) : TIME_LIMIT }
  })
}

/** The contest as it is handed in. */
export function recordOf(match: IdiomPkMatchData, grade_id: number, self: readonly IdiomPkAnswer[], rival: readonly IdiomPkAnswer[]): IdiomPkRecord {
  const { questions, share_record } = match
  return {
    grade_id,
    total: questions.length,
    score: scoreOf(self, questions.length),
    duration: self.reduce((sum, { duration }) => sum + duration, 0),
    share_avatar: match.share_avatar,
    share_nickname: match.share_nickname || '用户',
    share_record_id: share_record.id,
    share_score: share_record.score,
    share_duration: share_record.duration,
    pk_detail: questions.map(({ id, idiom, question, options, type }, place) => {
      // Both lists need an entry at every question's place, so the rival's whole script belongs
      // here, not just the answers seen so far.
      const [mine, theirs] = [self[place]!, rival[place]!]
      return {
        id, idiom, question, options, question_type: type,
        is_correct: mine.is_correct, duration: mine.duration, select_option: mine.option,
        share_is_correct: theirs.is_correct, share_duration: theirs.duration, share_select_option: theirs.option,
      }
    }),
  }
}
