import type { ActionRecord, ActionRecordGroup, FamilyMember, PkInfo } from '../../src/records/answers.ts'
import { asDateTime } from '../accounts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { challengeOf } from '../programmes/challenges.ts'
import { likesOf } from '../reading/likes.ts'
import { publicCard } from '../reading/report.ts'
import { lookUpReading } from '../reading/store.ts'
import { totals } from '../reading/record.ts'
import { isHidden, practiceLog, type RecordedPractice } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { normalDay, practiceDays, recordsOn } from './practices.ts'
import { familyOf, sharedRecords, shareKeyOf } from './readers.ts'

const kinds = [['read', '朗读'], ['recite', '背诵'], ['listen', '听课文'], ['word_read', '生字跟读'], ['word_write', '生字听写']] as const

const ownFamily = ({ user, world }: Call): { members: FamilyMember[] } => ({ members: familyOf(user.userid).map(member => ({ ...publicCard(member.userid, world), ...member })) })

const WON = 1
const LOST = 2

/** Of a challenge whose reading is gone there is nothing to tell. */
function challengeInfo(world: World, recordId: number): PkInfo | null {
  const challenge = challengeOf(world, recordId)
  const challenger = challenge && lookUpReading(world, challenge.challengerRecordId)
  const sharer = challenge && lookUpReading(world, challenge.sharerRecordId)
  if (!challenger || !sharer) return null
  const [challenger_score, sharer_score] = [totals(challenger).score, totals(sharer).score]
  return {
    pk_id: challenge.id,
    challenger_user_id: challenger.userid,
    sharer_user_id: sharer.userid,
    challenger_score,
    sharer_score,
    status: challenger_score === sharer_score ? 0 : challenger_score > sharer_score ? WON : LOST,
  }
}

/** A text that was finished on another day than it was begun has two rows with one `record_id`. Each is deleted by an id of its own. */
const halfId = (id: number) => -id

type Row = ActionRecord & Whole<Pick<ActionRecord, 'time' | 'score' | 'pk_info'>, 'score'>

const row = (world: World, viewer: number) => ({ userid: _, hidden: __, has_flower: ___, is_unheard: ____, complete, at, score, ...practice }: RecordedPractice): Row => ({
  ...practice,
  id: complete ? practice.id : halfId(practice.id),
  record_id: practice.id,
  time: asDateTime(at).slice(11, 16),
  // Without a score the app says that the text wasn't read to its end.
  score: complete ? score : 0,
  ...likesOf(world, practice.id, viewer),
  pk_info: challengeInfo(world, practice.id),
})

const daysOf = (call: Call) => practiceDays(call.world, sharedRecords(call).userid, normalDay(call.params.start_date), normalDay(call.params.end_date))

function recordsOfDay(call: Call): { list: ActionRecordGroup[] } {
  const { params, user, world } = call
  const done = recordsOn(world, sharedRecords(call).userid, normalDay(params.date))
  return { list: kinds.map(([key, name]): ActionRecordGroup => ({ key, name, records: done.filter(({ action }) => action === key).map(row(world, user.userid)) })) }
}

/** Takes the row out of the records; the report, its stars and the counters stay. */
function remove({ params, user, world }: Call): void {
  const id = Number(params.id)
  const isHalf = id < 0
  const record = practiceLog(world).get(isHalf ? halfId(id) : id)
  if (!record || isHidden({ ...record, complete: record.complete && !isHalf })) throw new Refusal(404, '记录不存在或已删除')
  if (record.userid !== user.userid) throw new Refusal(403, '这不是你的记录')
  practiceLog(world).put(record.id, { ...record, hidden: isHalf ? 'half' : true })
}

/** What a pupil did, day by day. */
export const family = defineFamily({
  signedIn: {
    '/api/product/family/for/inviter': ownFamily,
    '/api/product/yw/user/learning/date/query': daysOf,
    '/api/product/yw/user/action/record/query': recordsOfDay,
    '/api/product/yw/user/action/record/delete': remove,
  },
  controls: {
    'share-key': ({ userid }, world) => shareKeyOf(world, Number(userid)),
  },
})
