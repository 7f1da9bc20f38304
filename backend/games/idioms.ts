import type { IdiomAnalysis, IdiomPkAnswer, IdiomPkMatchData, IdiomPkReport } from '../../src/games/idiom/answers.ts'
import { NO_OPTION, scoreOf, TIME_LIMIT } from '../../src/games/idiom/rules.ts'
import { type Call, defineFamily, type Params, Refusal, type Whole } from '../family.ts'
import { ids } from '../params.ts'
import { publicCard } from '../reading/report.ts'
import { defineSeededCollection } from '../store.ts'
import { newRecordId } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { askSet, type IdiomQuestion, idiomQuestions, idiomSets } from './idiomQuestions.ts'

/** The number of the chosen option, or `NO_OPTION`, and the milliseconds that it took. */
interface Answer { option: number, duration: number }

interface Contest {
  id: number
  userid: number
  grade_id: number
  /** The questions' ids. */
  questions: number[]
  answers: Answer[]
  /** The contest that was played against. Those who were first had nobody. */
  rival?: number
  at: number
}

const FIRST_SEED = 920_000_000
/** So many of the last contests are looked through for a rival. Those who play first in a grade are always there. */
const MOST_RIVALS = 200
const MINUTE = 60_000

const won = { pupil: 1, rival: 2, nobody: 3 }

/** Who plays a grade's first, second and third set, and then the next ones in turn: how quickly, and every how many questions something goes wrong. */
const firstPlayers = [
  { userid: 200005, pace: 5000, errorEvery: 2 },
  { userid: 200004, pace: 4200, errorEvery: 3 },
  { userid: 200001, pace: 3400, errorEvery: Infinity },
]
/** For whom the whole time wasn't enough. */
const SLOW = { grade: 4, set: 0, place: 6, duration: 16_400 }

const optionOf = ({ options }: IdiomQuestion, isCorrect: boolean) => options.find(({ is_correct }) => !!is_correct === isCorrect)!.option

function firstContest(grade: number, set: number, questions: number[]): Contest {
  const { userid, pace, errorEvery } = firstPlayers[set % firstPlayers.length]!
  const isSlow = (place: number) => grade === SLOW.grade && set === SLOW.set && place === SLOW.place
  return {
    // Ten of each grade, then the next ten of each: those of the first sets are named in stored contests.
    id: FIRST_SEED + Math.floor(set / 10) * 100 + grade * 10 + set % 10,
    userid,
    grade_id: grade,
    questions,
    answers: askSet(questions).map((question, place) => ({
      option: optionOf(question, (place + 1) % errorEvery !== 0),
      duration: isSlow(place) ? SLOW.duration : pace + (place * 7 + grade) % 5 * 500,
    })),
    // The newest is met first: the one who is easiest to beat.
    at: -set,
  }
}

const firstContests = [...idiomSets].flatMap(([grade, sets]) => sets.map((questions, set) => firstContest(grade, set, questions)))

const contests = defineSeededCollection<Contest>('idiom-contests', firstContests.map(contest => [contest.id, contest]), ['grade_id', 'userid'])

function resultOf(contest: Contest): { answers: IdiomPkAnswer[], score: number, duration: number } {
  const answers = askSet(contest.questions).map(({ options }, place) => {
    const { option, duration } = contest.answers[place]!
    return { option, duration, is_correct: options.find(known => known.option === option)?.is_correct ?? 0 }
  })
  return { answers, score: scoreOf(answers, answers.length), duration: answers.reduce((sum, { duration }) => sum + duration, 0) }
}

/** Milliseconds. Nobody reads a question and finds its answer sooner. */
const QUICKEST = 300
const isPlayed = ({ answers }: Contest) => answers.every(({ duration }) => duration >= QUICKEST)

/** A contest with the fewest questions that the pupil knows, then the set that was asked longest ago or never, of whom was met longest ago or never. The newest comes first. */
function findRival({ params, user, world }: Call): Contest | undefined {
  const grade = Number(params.grade_id)
  const rivals = [...contests(world).newest({ grade_id: grade }, MOST_RIVALS), ...firstContests.filter(({ grade_id }) => grade_id === grade)]
    .filter(contest => contest.userid !== user.userid && isPlayed(contest))
  const own = contests(world).where('userid', user.userid)
  const contestMet = new Map(own.map(({ rival, at }) => [rival, at]))
  const setMet = new Map(own.map(({ questions, at }) => [String(questions), at]))
  const known = new Set(own.flatMap(({ questions }) => questions))
  const pupilMet = new Map<number, number>()
  for (const { id, userid } of rivals) pupilMet.set(userid, Math.max(pupilMet.get(userid) ?? 0, contestMet.get(id) ?? 0))
  const knownPart = ({ questions }: Contest) => questions.filter(question => known.has(question)).length / questions.length
  const asked = ({ questions }: Contest) => setMet.get(String(questions)) ?? 0
  return rivals.sort((one, other) => knownPart(one) - knownPart(other) || asked(one) - asked(other) || pupilMet.get(one.userid)! - pupilMet.get(other.userid)! || other.at - one.at)[0]
}

function match(call: Call): Whole<IdiomPkMatchData> | { questions: [], share_record?: undefined } {
  const rival = findRival(call)
  if (!rival) return { questions: [] }
  const { answers, score, duration } = resultOf(rival)
  const [self, other] = [publicCard(call.user.userid, call.world), publicCard(rival.userid, call.world)]
  return {
    questions: askSet(rival.questions).map(({ desc: _, ...question }) => question),
    share_record: { id: rival.id, score, duration, rb_record: answers },
    share_avatar: other.avatar,
    share_nickname: other.nickname,
    user_avatar: self.avatar,
    user_nickname: self.nickname,
  }
}

function answerOf(given: Params[], question: number): Answer {
  const answer = given.find(entry => Number(entry?.id) === question)
  if (!answer) throw new Refusal(400, '对战记录不完整，请重新提交')
  const { select_option, duration } = answer
  return {
    option: Number.isInteger(select_option) ? select_option : NO_OPTION,
    duration: Math.min(TIME_LIMIT, Math.max(0, Number(duration) || 0)),
  }
}

/** Only what the pupil answered is taken from the app; what is right and who won is known here. */
function store({ params, user, world }: Call): { id: number } {
  const rival = contests(world).get(String(params.share_record_id))
  if (!rival) throw new Refusal(404, '对手的记录已失效')
  const given = Array.isArray(params.pk_detail) ? params.pk_detail : []
  const answers = rival.questions.map(question => answerOf(given, question))

  // Whoever didn't hear the answer tells the same contest again.
  const told = contests(world).newest({ userid: user.userid }, 3).find(({ at, ...contest }) =>
    contest.rival === rival.id && Date.now() - at < MINUTE && JSON.stringify(contest.answers) === JSON.stringify(answers))
  if (told) return { id: told.id }

  const id = newRecordId(world)
  contests(world).put(id, { id, userid: user.userid, grade_id: rival.grade_id, questions: rival.questions, answers, rival: rival.id, at: Date.now() })
  return { id }
}

function outcome(own: number, other: number): number {
  if (own === other) return won.nobody
  return own > other ? won.pupil : won.rival
}

function findContest(world: World, id: unknown): [own: Contest, rival: Contest] {
  const own = contests(world).get(String(id))
  const rival = own?.rival && contests(world).get(own.rival)
  if (!own || !rival) throw new Refusal(404, '报告不存在')
  return [own, rival]
}

/** Shared cards open reports, so others may read them. */
function report({ params, world }: Call): Whole<IdiomPkReport> {
  const [own, rival] = findContest(world, params.id)
  const [self, other] = [resultOf(own), resultOf(rival)]
  const [owner, opponent] = [publicCard(own.userid, world), publicCard(rival.userid, world)]
  return {
    id: own.id,
    grade_id: own.grade_id,
    total: own.questions.length,
    score: self.score,
    duration: self.duration,
    share_score: other.score,
    share_duration: other.duration,
    pk_result: outcome(self.score, other.score),
    user_avatar: owner.avatar,
    user_nickname: owner.nickname,
    share_avatar: opponent.avatar,
    share_nickname: opponent.nickname,
    pk_detail: askSet(own.questions).map(({ id, idiom, question, options, type }, place) => {
      const [mine, theirs] = [self.answers[place]!, other.answers[place]!]
      return {
        id, idiom, question, options, question_type: type,
        is_correct: mine.is_correct, duration: mine.duration, select_option: mine.option,
        share_is_correct: theirs.is_correct, share_duration: theirs.duration, share_select_option: theirs.option,
      }
    }),
  }
}

function explain({ params }: Call) {
  return { idioms: ids(params.ids).flatMap(id => idiomQuestions.get(id) ?? []).map(({ id, idiom, desc }): Whole<IdiomAnalysis> => ({ id, idiom, desc })) }
}

/** The contest with idioms, in which every contest that was played becomes a rival for others. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/idiom/pk/loading': match,
    '/api/product/yw/idiom/pk/record/create': store,
    '/api/product/yw/idiom/pk/record/detail': report,
    '/api/product/yw/idiom/query': explain,
  },
})
