/*
 * Checks which classes a share page picks, the exact words of its cards and copied texts, what a
 * reporter hears, and the invitation to a single class. `open` builds the share model with faked
 * parts, loads the address and shows the page, so each test starts with the classes fetched. The
 * clock stands still at a fixed day because the texts name today's date.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { createHomeworkShare } from './homeworkShare'
import { teacherShareTiers } from './shareReport'
import { createTeacherInviteModel } from './teacherInvite'

/**
 * The counts and grades are chosen for the tiers: classes 1 and 2 have 3 and 1 pieces of homework,
 * and the first class decides the grade.
 */
const classes = [
  { class_id: 1, name: '二（3）班', code: '318206', homework_count: 3, grade_id: 2 },
  { class_id: 2, name: '三（1）班', code: '318207', homework_count: 1, grade_id: 3 },
  { class_id: 3, name: '四（1）班', code: '318208', homework_count: 0, grade_id: 4 },
]

beforeEach(() => {
  setActivePinia(createPinia())
  // Months count from 0, so this is 1 July 2026, a Wednesday: '7月1日 (周三)' in the texts.
  vi.useFakeTimers({ now: new Date(2026, 6, 1) })
  dialogs.toast = null
})

async function open(query: Record<string, string>, summer = false) {
  const copied: string[] = []
  const link = vi.fn(async () => 'https://link')
  // Answers true, meaning that the event was taken; with false the model would offer the view
  // again and hold back the clicks.
  const report = vi.fn(() => true)
  const model = createHomeworkShare({
    teach: { getBridgeClassrooms: async () => ({ list: classes }) } as never,
    links: { buildMiniProgramLink: link },
    // Waits for the text like a real clipboard, so a link that fails rejects here and nothing is
    // copied.
    writeClipboard: async text => void copied.push(await text),
    report,
  }, summer)
  model.load(query)
  await model.show()
  // Ids in a dataset are text, though the classes have numbers.
  const share = (classId = '1') => model.share({ target: { dataset: { classId } } as never })
  return { model, copied, link, report, share }
}

test('the classes are those that the address names, once each and in the server\'s order', async () => {
  // Holds an encoded comma, a blank, a repeated 2 and an unknown 9; what remains comes in the
  // order 1, 2 of the server's list.
  const { model } = await open({ class_ids: '2%2C,1,2,9' })
  expect(model.state.classes.map(({ class_id }) => class_id)).toEqual([1, 2])
})

// The three cases are an ordinary day, the winter holidays with an encoded deadline, and the
// summer page, which speaks of summer although its address says 2.
test.each([
  [false, {}, '【二（3）班】请同学们完成7月1日 (周三)的班级练习。', '班级口令：318206,https://link 请同学们完成7月1日 (周三)班级练习，点击链接查看和提交班级练习！'],
  [false, { vacation: '2', end_at: '2%E6%9C%88' }, '请【二（3）班】的同学们在2月前，完成今年的寒假班级练习。', '班级口令：318206,https://link 请同学们在2月前，完成今年的寒假班级练习。'],
  [true, { vacation: '2', end_at: '8月' }, '口令: 318206,请同学们在8月前，完成今年的暑假班级练习。', '班级口令：318206,https://link 请同学们在8月前，完成今年的暑假班级练习。'],
])('card and link of a class (summer page: %s, %j)', async (summer, query, title, text) => {
  const { model, share, copied, link } = await open({ class_ids: '1', ...query }, summer)
  expect(share()).toMatchObject({ title, params: summer ? { class_id: 1 } : { class_id: 1, class_code: '318206' } })
  await model.copy(classes[0]!)
  expect(copied).toEqual([text])
  expect(link).toHaveBeenCalledWith('/pkgHomework/pages/classHomework/index', { class_id: 1 })
  expect(dialogs.toast?.title).toBe('复制成功')
})

test('one link at a time; a class whose link failed stays marked', async () => {
  const { model, link, copied } = await open({ class_ids: '1,2' })
  // Just the first link fails; a second request would get one.
  link.mockRejectedValueOnce(new Error('断网'))
  // Both calls start before either link is made. The first sets `copying` at once, so the second
  // returns without marking class 2 or asking for a link.
  await Promise.all([model.copy(classes[0]!), model.copy(classes[1]!)])
  expect([copied, dialogs.toast?.title, model.state.copiedMap, model.state.copying]).toEqual([[], '断网', { 1: true }, ''])
})

test('a reporter hears of the view once, and then of every share', async () => {
  const { model, report } = await open({ class_ids: '1,2', from: 'twk', vacation: '1' })
  // The classes are already there, so this second `show` could at most report the view again,
  // which the list of calls below rules out.
  model.hide()
  await model.show()
  model.markCardClicked(classes[1]!)
  // Worked out from classes 1 and 2: the higher count is 3, hence 2至3次, and grade 2 falls into
  // 1-2年级. The scale counts all three classes.
  const about = {
    entry_source: 'Tutorwick跳转', task_type: '暑假练习', class_count_tier: '2个班', publish_exp_tier: '试用期_2至3次',
    teacher_class_scale: '3班及以上多班老师', grade_tier: '小学1-2年级',
  }
  expect(report.mock.calls).toEqual([['ch_hw_share_view', about], ['ch_hw_share_click', { ...about, action_type: '转发微信卡片' }]])
  expect(teacherShareTiers([], [])).toEqual({ class_count_tier: '未知', publish_exp_tier: '未知', teacher_class_scale: '未知', grade_tier: '未知' })
})

test('only an own class can be invited to', async () => {
  const model = createTeacherInviteModel({ getBridgeClassrooms: async () => ({ list: classes }) } as never)
  // No class has the id 9, so `info` stays null and the next `show` fetches again with the new id.
  model.load({ class_id: '9' })
  await model.show()
  expect(model.state.failure).toBe('班级不存在或无权限')
  model.load({ class_id: '2' })
  await model.show()
  expect(model.share()).toMatchObject({ title: '口令【318207】请同学们点击加入【三（1）班】', params: { class_id: 2 } })
})
