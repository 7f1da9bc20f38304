import { fileURLToPath } from 'node:url'
import { judgedIn } from '../../src/study/classes/homeworkKinds.ts'
import type { LatestHomework } from '../../src/home/shared/types.ts'
import type { HomeworkItem, HomeworkPage, HomeworkSections } from '../../src/study/classes/teachRecords.ts'
import { type Account, asDateTime } from '../accounts.ts'
import { withAddresses } from '../content/addresses.ts'
import { findText } from '../content/articles.ts'
import { wordCard } from '../content/vocabulary.ts'
import { type Call, defineFamily, type Params, Refusal, type Whole } from '../family.ts'
import { heardWord } from '../literacy/wordRecords.ts'
import { ids } from '../params.ts'
import { publicCard } from '../reading/report.ts'
import { belongsTo, classWith, isKeptFrom, ownPupil, type Pupil, pupils, pupilsOf } from './classes.ts'
import { isArcade, kindOf } from './kinds.ts'
import { keepPractice } from './practice.ts'
import { findRecord, type HomeworkRecord, isHandedIn, memberFor, type Standing, standings, submit } from './records.ts'
import { countsFrom } from '../workDates.ts'
import { fileAddress } from '../storage/rights.ts'
import type { World } from '../world.ts'
import { findHomework, hasEnded, type Homework, homeworks, timeStatus } from './tasks.ts'

const MOST_ROWS = 100

const minute = (time: number) => asDateTime(time).slice(0, 16)

/** The practice record opens the report of a reading or game; everything else is reported by the homework record itself. */
export const reportId = ({ id, recordId }: Pick<HomeworkRecord, 'id' | 'recordId'>) => recordId ?? id

function taskItem(homework: Homework, standing: Standing | undefined, since: number): HomeworkItem {
  return {
    ...taskCard(homework, since),
    is_done: standing ? 1 : 0,
    done_record: standing && { id: standing.record.id, record_id: reportId(standing.record), score: standing.record.score ?? 0, rank: standing.rank },
  }
}

type TaskCard = Whole<Omit<HomeworkItem, 'is_done' | 'done_record'>, 'chapter_id'> & { time_status: string }

/** What pupils and teachers see of a task in their lists. For who has begun it in time it isn't over. */
export function taskCard(homework: Homework, since = Date.now()): TaskCard {
  const { id, behavior, notice, title, desc = '', article, publishAt, endAt, isLateAllowed, mark } = homework
  const isOver = hasEnded(homework, since)
  return {
    id,
    behavior,
    behavior_cn: kindOf(homework).label,
    notice,
    title,
    desc,
    group: article ? 'textbook' : '',
    chapter_id: article,
    publish_at: minute(publishAt),
    end_at: minute(endAt),
    time_status_id: timeStatus(isOver),
    time_status: isOver ? '已截止' : '进行中',
    is_late_submit: isLateAllowed ? 1 : 0,
    submit_score: mark,
  }
}

/** The child that is asked about, and its tasks in that class. */
function tasksOf({ params, user, world }: Call) {
  const child = ownPupil(world, user, { student: params.student_id })
  const room = classWith({ roomId: Number(params.classroom_id) })
  if (!room || !child.classes.includes(room.id)) throw new Refusal(404, '学生已经不在这个班级')
  return { child, tasks: homeworks().filter(({ classId }) => classId === room.id) }
}

/** Apps until December 2026 say `begun`, also of half-read words, which aren't taken after the deadline. */
const earlierDate = ({ begun }: Params, { id, behavior }: Homework): unknown => judgedIn(behavior) === 'upload' ? begun?.[id] : undefined

function withResults({ params, world }: Call, tasks: Homework[], pupilId: number) {
  const all = standings(world, tasks)
  const standingIn = ({ id }: Homework) => all.get(id)!.find(({ pupil }) => pupil.id === pupilId)
  return tasks.map(task => taskItem(task, standingIn(task), countsFrom(params, params.counts_from?.[task.id] ?? earlierDate(params, task))))
}

function page(call: Call): Whole<HomeworkPage> {
  const { child, tasks } = tasksOf(call)
  const rows = Math.min(MOST_ROWS, Math.max(1, Number(call.params.rows) || 30))
  const start = (Math.max(1, Number(call.params.page) || 1) - 1) * rows
  return { list: withResults(call, tasks.slice(start, start + rows), child.id), has_more: tasks.length > start + rows }
}

function chosen(call: Call) {
  const { child, tasks } = tasksOf(call)
  const wanted = ids(call.params.homework_ids).flatMap(id => tasks.find(task => task.id === id) ?? [])
  return { list: withResults(call, wanted, child.id) }
}

/** Families of the class and its teacher see what a task holds. Who names a child is about to practise for it, and shouldn't do so in vain. */
function contentOf(call: Call): Homework {
  const { params, user, world } = call
  const homework = findHomework(params.homework_id)
  if (!homework || !belongsTo(world, user, homework.classId)) throw new Refusal(404, '没有找到这份作业')
  // Older apps send no name at all. An empty one is looked at, too: it could mean any of several children.
  if (params.memberid !== undefined) memberFor(call, homework)
  return homework
}

function sections(call: Call): HomeworkSections {
  const { behavior, words, wordGroup, paragraphs = [], reciteMode, format, media = [], title, desc = '', endAt } = contentOf(call)
  // Arcade games play these words as they are; the other practices fetch them by their ids.
  if (words && isArcade(behavior)) return withAddresses({ sections: words.map(wordCard), config: {} } satisfies HomeworkSections, call.world.origin)
  if (words) return { sections: wordGroup ? [] : words.map(({ id, value }) => ({ id, value })), config: {}, group_id: wordGroup }
  if (format === undefined) return { sections: paragraphs, config: reciteMode ? { recite_mode: reciteMode } : {} }
  return withAddresses({ title, desc, full_text: [desc], end_at: minute(endAt), submit_format: format, sections: media } satisfies HomeworkSections, call.world.origin)
}

function fullText(call: Call) {
  const { text } = contentOf(call)
  if (!text) throw new Refusal(404, '这份作业没有课文')
  return { title: text.title, full_text: text.lines }
}

/** Photos, films and files of a child, for those who may see its work. */
const withFiles = (world: World, { userid, sections }: HomeworkRecord): Params[] => sections.map(section => ({
  ...section,
  ...section.image && { image: fileAddress(world, userid, section.image) },
  ...section.files && { files: section.files.map((file: Params) => ({ ...file, url: fileAddress(world, userid, file.url) })) },
}))

/** Shared cards open reports of what was read or played, for everybody who has their id. Hand-ins are between the family and the teacher. */
function report({ params, user, world }: Call) {
  const record = findRecord(world, params.record_id)
  const homework = findHomework(record.homeworkId)
  if (!homework) throw new Refusal(404, '这份作业已经删除')
  const child = pupils(world).where('memberId', record.memberId)[0]
  if (child && isKeptFrom(user, child)) throw new Refusal(403, '该同学开启了练习隐私，朗读报告仅本人和老师可见哦')
  const isOwn = record.userid === user.userid || !!child?.accounts.includes(user.userid) || classWith({ id: homework.classId })!.teacher.userid === user.userid
  if (judgedIn(homework.behavior) === 'upload' && !isOwn) throw new Refusal(403, '提交的作业仅本人和老师可见哦')
  const { nickname, avatar } = publicCard(record.userid, world)
  // The form on which the family wrote it promises that only the class gets to know it.
  const realName = isOwn || belongsTo(world, user, homework.classId) ? child?.name : undefined
  const { behavior, title, article, text } = homework
  const address = (sound: unknown) => typeof sound === 'string' && sound ? new URL(sound, world.origin).href : ''
  return {
    id: record.id,
    record_id: reportId(record),
    homework_id: homework.id,
    product_user_id: record.userid,
    nickname: realName ?? nickname,
    avatar,
    chapter_id: article,
    chapter_title: article ? findText(article)!.text.title[0] : title,
    title,
    behavior,
    behavior_cn: kindOf(homework).label,
    score: record.score ?? 0,
    level: record.level ?? 1,
    duration: record.duration,
    audio_url: address(record.audioUrl),
    full_text: text?.lines ?? [],
    sections: withFiles(world, record).map((section): Params => 'overall' in section ? heardWord(world, section, record.userid) : { ...section, audio_url: address(section.audio_url) }),
  }
}

/** The tasks of a practice stand together in the list. */
const isSamePractice = (one: Homework, other: Homework) =>
  one.classId === other.classId && one.notice === other.notice && asDateTime(one.publishAt).slice(0, 10) === asDateTime(other.publishAt).slice(0, 10)

/** What the home page shows of the children's classes: the newest task that one of them still has to do. Nothing for those without a class. */
function latest({ user, world }: Call<Account | null>): Whole<LatestHomework, 'homework'> | null {
  const children = user ? pupilsOf(world, user).filter(({ classes }) => classes.length) : []
  if (!children.length) return null
  const isLacking = (child: Pupil, task: Homework) => !hasEnded(task) && child.classes.includes(task.classId) && !isHandedIn(world, child, task)
  const newest = homeworks().sort((a, b) => b.publishAt - a.publishAt).find(task => children.some(child => isLacking(child, task)))
  if (!newest) return { is_student: true, homework: undefined }
  // Who has done a part of the practice still looks for the rest.
  const practice = homeworks().filter(task => isSamePractice(task, newest))
  const nickname = children.filter(child => practice.some(task => isLacking(child, task))).map(({ name }) => name).join('、')
  return { is_student: true, homework: { class_id: newest.classId, notice: newest.notice, title: newest.title, nickname } }
}

/** What was practised is stored by the time the class looks at it: a refusal takes back only what the class would have got. */
async function handIn(call: Call): Promise<{ record_id: number }> {
  const { store } = call.world
  // What comes before the first `await` would be stored with the call itself: a full disk could lose it and still keep what follows.
  await undefined
  store.together(() => keepPractice(call))
  return store.together(() => submit(call))
}

/** Homework of the class: what is to be done, handing it in, and how it went. */
export const family = defineFamily({
  anyone: {
    '/api/teach/latest/homework': latest,
  },
  signedIn: {
    '/api/teach/homework/for/student/v2': page,
    '/api/teach/homework/for/student/query': chosen,
    '/api/teach/homework/sections': sections,
    '/api/teach/homework/full/text': fullText,
    '/api/teach/homework/submit/yw': handIn,
    '/api/teach/homework/record/item': report,
  },
  folders: {
    '/assets/vxbl/homework/': fileURLToPath(new URL('../assets/homework', import.meta.url)),
    '/cos/yw-static/documents/': fileURLToPath(new URL('../content/files/yw-static/documents', import.meta.url)),
  },
})
