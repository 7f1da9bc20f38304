import { type Account, PUPIL, TEACHER } from '../accounts.ts'
import { Refusal } from '../family.ts'
import { defineSeededCollection } from '../store.ts'
import type { World } from '../world.ts'

/** A teacher's class. Teachers found and fill them in their own app, so here they are given. */
export interface SchoolClass {
  /** The `class_id` of the calls. */
  id: number
  /** The `classroom_id`: the same class, as homework lists know it. */
  roomId: number
  name: string
  /** The six digits with which families join. */
  code: string
  teacher: { name: string, /** Their account, if they use this app. */ userid?: number }
  grade: number
  /** The teacher looks at each application first. */
  isReviewed?: boolean
  /** The pupils of the school class stay in it. */
  isBinding?: boolean
}

const MISS_LIN = { name: '林老师', userid: TEACHER }

export const classes: SchoolClass[] = [
  { id: 6001, roomId: 61001, name: '二年级（3）班', code: '318206', teacher: MISS_LIN, grade: 2, isBinding: true },
  { id: 6002, roomId: 61002, name: '晨光朗读社', code: '527419', teacher: MISS_LIN, grade: 2 },
  { id: 6003, roomId: 61003, name: '二年级（1）班', code: '481930', teacher: MISS_LIN, grade: 2 },
  { id: 6004, roomId: 61004, name: '三年级（2）班', code: '700316', teacher: { name: '周老师' }, grade: 3, isReviewed: true },
]

/** A child. Several accounts may look after it, such as those of both parents. */
export interface Pupil {
  /** The `student_id` of the calls. */
  id: number
  /** The `memberid`: the child as a member of its classes. */
  memberId: number
  name: string
  accounts: number[]
  /** Ids of classes. */
  classes: number[]
  /** Classmates don't see this child's reports. */
  isPrivate?: boolean
}

const pupil = (id: number, name: string, accounts: number[], classes: number[], more: Partial<Pupil> = {}): [number, Pupil] =>
  [id, { id, memberId: id + 2000, name, accounts, classes, ...more }]

export const pupils = defineSeededCollection<Pupil>('pupils', [
  pupil(5001, '小语', [PUPIL], [6001, 6002]),
  pupil(5002, '小声', [PUPIL], []),
  // Children of the made-up classmates, whose results fill ranks and reports.
  pupil(5101, '小满', [200001], [6001, 6002, 6003]),
  pupil(5102, '阿禾', [200002], [6001, 6003]),
  pupil(5103, '朵朵', [200003], [6001], { isPrivate: true }),
  pupil(5104, '知远', [200004], [6001]),
  pupil(5105, '星星', [200005], [6001]),
], ['memberId', 'isPrivate'])

const FIRST_NEW_ID = 10_000

export const newPupilId = (world: World) => pupils(world).nextId(FIRST_NEW_ID)

export function addPupil(world: World, name: string, account: number, classId: number, id = newPupilId(world)): void {
  pupils(world).put(...pupil(id, name, [account], [classId]))
}

export const pupilsOf = (world: World, { userid }: Pick<Account, 'userid'>) => pupils(world).holding('accounts', userid)
export const pupilsIn = (world: World, { id }: Pick<SchoolClass, 'id'>) => pupils(world).holding('classes', id)

/** Families of the class and its teacher. */
export const belongsTo = (world: World, user: Pick<Account, 'userid'>, classId: number) =>
  classWith({ id: classId })?.teacher.userid === user.userid || pupilsOf(world, user).some(({ classes }) => classes.includes(classId))

/** Whether what the child practised is kept from this user. */
export const isKeptFrom = (user: Pick<Account, 'userid'>, { isPrivate, accounts, classes: ids }: Pupil) =>
  !!isPrivate && !accounts.includes(user.userid) && !ids.some(id => classWith({ id })?.teacher.userid === user.userid)

/** A child counts only for the accounts that look after it, whoever else may know its ids. */
export function ownPupil(world: World, user: Pick<Account, 'userid'>, ids: { student?: unknown, member?: unknown }): Pupil {
  const found = pupilsOf(world, user).find(({ id, memberId }) => id === Number(ids.student) || memberId === Number(ids.member))
  if (!found) throw new Refusal(404, '没有找到这个学生')
  return found
}

export const classWith = (wanted: Partial<SchoolClass>) =>
  classes.find(known => Object.entries(wanted).every(([field, value]) => known[field as keyof SchoolClass] === value))
