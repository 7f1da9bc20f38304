import { JOINED_BEFORE, LONGEST_NEW_NAME, NAME_TAKEN } from '../../src/homework/joining/rules.ts'
import type { ClassStudentInfo, Classroom, JoinAnswer, JoinApplication, JoinApplyRecord, StudentClassroom, StudentList, StudentRecord } from '../../src/study/classes/teachRecords.ts'
import { asDateTime } from '../accounts.ts'
import { Brake } from '../brake.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { looksOf, nameFrom } from '../names.ts'
import { publicCard } from '../reading/report.ts'
import { defineCollection } from '../store.ts'
import type { World } from '../world.ts'
import { addPupil, classWith, newPupilId, ownPupil, type Pupil, pupils, pupilsIn, pupilsOf, type SchoolClass } from './classes.ts'

const LONGEST_NAME = 50
/** Those of a large family, and the ones whose names were mistyped. */
const MOST_CHILDREN = 20

/** A family asks to join a class whose teacher looks first. */
export interface Application {
  id: number
  userid: number
  classId: number
  /** The child's id. One who isn't in a class yet gets it together with the first class. Older applications only know the name. */
  childId?: number
  name: string
  status: 'pending' | 'approved' | 'rejected'
  at: number
}

export const applications = defineCollection<Application>('class-applications', ['userid'])

/** Whose code the account has looked up, and when: only that opens a class to it. */
const lookedUp = defineCollection<{ at: number }>('looked-up-classes')
const guessing = new Brake()
const DAY = 24 * 60 * 60 * 1000

function classByCode({ params, user, world }: Call): Whole<Classroom> {
  guessing.check(world, user.userid)
  const found = classWith({ code: String(params.code) })
  if (!found) {
    guessing.failed(world, user.userid)
    throw new Refusal(404, '没有找到这个班级，请核对口令')
  }
  lookedUp(world).put(`${user.userid}-${found.id}`, { at: Date.now() })
  return { class_id: found.id, code: found.code, name: found.name, teacher_name: found.teacher.name, teacher_avatar: '' }
}

function classLookedUp({ params, user, world }: Call): SchoolClass {
  const found = classWith({ id: Number(params.class_id) })
  const at = lookedUp(world).get(`${user.userid}-${found?.id}`)?.at ?? 0
  if (!found || at + DAY < Date.now()) throw new Refusal(404, '请先输入班级口令')
  return found
}

function asStudent({ id, memberId, name, classes: ids }: Pupil): StudentRecord {
  const classrooms = ids.flatMap(id => classWith({ id }) ?? []).map(({ id, roomId, name, isBinding }): StudentClassroom => ({ id: roomId, class_id: id, name, can_exit: isBinding ? 0 : 1 }))
  return { id, memberid: memberId, nickname: name, classrooms }
}

/** What the account still waits for or has to know, of one class or of all. After a joining older refusals tell nothing any more. */
function openApplications({ user, world }: Call, wanted?: SchoolClass) {
  const own = applications(world).where('userid', user.userid).filter(({ classId }) => !wanted || classId === wanted.id).sort((a, b) => b.id - a.id)
  const joined = own.findIndex(({ status }) => status === 'approved')
  return own.slice(0, joined < 0 ? undefined : joined).map(({ id, classId, status }): JoinApplyRecord => ({ id, class_id: classId, status }))
}

function students(call: Call): StudentList {
  const list = pupilsOf(call.world, call.user).map(asStudent)
  const { class_code } = call.params
  if (class_code) {
    const wanted = classWith({ code: String(class_code) })
    return { list, apply_records: wanted ? openApplications(call, wanted) : [] }
  }
  // Apps show an application in place of the homework: it must not stand in the way of a sibling's.
  return list.some(({ classrooms }) => classrooms.length) ? { list } : { list, apply_records: openApplications(call) }
}

/** The child of that name in the class, whoever looks after it. */
const namesake = (world: World, wanted: SchoolClass, name: string) => pupilsIn(world, wanted).find(pupil => looksOf(pupil.name) === looksOf(name))

/** Looks after a child under this id from now on, if it doesn't yet, and lets it into the class. */
function enter(world: World, wanted: SchoolClass, child: Pick<Pupil, 'id' | 'name'>, userid: number): void {
  const known = pupils(world).get(child.id)
  if (!known) addPupil(world, child.name, userid, wanted.id, child.id)
  else if (!known.classes.includes(wanted.id)) pupils(world).put(known.id, { ...known, classes: [...known.classes, wanted.id] })
}

const waitingOf = (world: World, userid: number) => applications(world).where('userid', userid).filter(({ status }) => status === 'pending')

/** The names of all children whom the account looks after, by their ids. Some still wait for their first class. */
const childrenOf = (world: World, userid: number) => new Map([
  ...waitingOf(world, userid).flatMap(({ childId, name }) => childId ? [[childId, name] as const] : []),
  ...pupilsOf(world, { userid }).map(({ id, name }) => [id, name] as const),
])

const childNamed = (children: Map<number, string>, wanted: string) => [...children].find(([, name]) => looksOf(name) === looksOf(wanted))?.[0]

function apply(world: World, asked: Pick<Application, 'userid' | 'classId' | 'childId' | 'name'>): Application {
  const id = applications(world).nextId()
  return applications(world).put(id, { ...asked, id, status: 'pending', at: Date.now() })
}

function join(call: Call): JoinAnswer {
  const { params, user: { userid }, world } = call
  const wanted = classLookedUp(call)
  const name = nameFrom(params.nickname, LONGEST_NAME)
  const known = namesake(world, wanted, name)
  if (known) throw known.accounts.includes(userid) ? new Refusal(JOINED_BEFORE, '学生已加入') : new Refusal(NAME_TAKEN, '班级里已有同名学生')
  const children = childrenOf(world, userid)
  const ownId = childNamed(children, name)
  if (!ownId && children.size >= MOST_CHILDREN) throw new Refusal(403, `一个账号最多添加${MOST_CHILDREN}个孩子`)
  const childId = ownId ?? newPupilId(world)
  if (!wanted.isReviewed) {
    enter(world, wanted, { id: childId, name }, userid)
    return { is_join_review: 0 }
  }
  const { id, status } = waitingOf(world, userid).find(other => other.classId === wanted.id && other.childId === childId)
    ?? apply(world, { userid, classId: wanted.id, childId, name })
  return { is_join_review: 1, apply_record: { id, status } }
}

/** The child's name may have been corrected since then. */
export const nameIn = (world: World, { childId, name }: Application) => (childId && pupils(world).get(childId)?.name) || name

/** Since the family applied, another child of that name may have joined: then the family has to look again. */
export function decide(world: World, id: unknown, isAgreed: boolean): void {
  const application = applications(world).get(String(id))
  if (application?.status !== 'pending') return
  const { userid, classId } = application
  const wanted = classWith({ id: classId })!
  const childId = application.childId ?? childNamed(childrenOf(world, userid), application.name) ?? newPupilId(world)
  const name = nameIn(world, { ...application, childId })
  const known = namesake(world, wanted, name)
  const isLetIn = isAgreed && (!known || known.accounts.includes(userid))
  applications(world).put(application.id, { ...application, status: isLetIn ? 'approved' : 'rejected' })
  if (isLetIn && !known) enter(world, wanted, { id: childId, name }, userid)
}

function application({ params, user, world }: Call): { detail?: JoinApplication } {
  const found = applications(world).get(String(params.record_id))
  if (found?.userid !== user.userid) return {}
  const { id, classId, status, at } = found
  return { detail: { id, class_id: classId, code: classWith({ id: classId })?.code, nickname: nameIn(world, found), status, created_at: asDateTime(at).slice(0, 16) } }
}

function whoHasTheName(call: Call): Whole<ClassStudentInfo> {
  const { params, world } = call
  const known = namesake(world, classLookedUp(call), nameFrom(params.nickname, LONGEST_NAME))
  if (!known) throw new Refusal(404, '班级里没有这个学生')
  const { userid, nickname, avatar } = publicCard(known.accounts[0]!, world)
  return { nickname: known.name, user: { id: userid, nickname, avatar } }
}

function rename({ params, user, world }: Call): void {
  const child = ownPupil(world, user, { member: params.memberid })
  const name = nameFrom(params.nickname, LONGEST_NEW_NAME)
  const others = child.classes.flatMap(id => pupilsIn(world, { id })).filter(({ id }) => id !== child.id)
  if (others.some(other => looksOf(other.name) === looksOf(name))) throw new Refusal(NAME_TAKEN, '班级里已有同名学生')
  pupils(world).put(child.id, { ...child, name })
}

function leave({ params, user, world }: Call): void {
  const child = ownPupil(world, user, { member: params.memberid })
  const left = classWith({ id: Number(params.class_id) })
  if (left?.isBinding) throw new Refusal(403, '请联系老师退出这个班级')
  pupils(world).put(child.id, { ...child, classes: child.classes.filter(id => id !== left?.id) })
}

/** Families join classes and look after their children there. */
export const family = defineFamily({
  signedIn: {
    '/api/teach/classroom/query': classByCode,
    '/api/teach/students/get': students,
    '/api/teach/classroom/join/apply': join,
    '/api/teach/classroom/join/apply/record/item': application,
    '/api/teach/classroom/student/info': whoHasTheName,
    '/api/teach/student/rename': rename,
    '/api/teach/student/drop/out/classroom': leave,
  },
})
