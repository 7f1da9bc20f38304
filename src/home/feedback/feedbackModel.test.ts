/*
 * Drives the feedback form through its public methods, with the upload, the picture chooser and
 * the server replaced by mocks and the drafts kept in memory. Each test starts with pupil 7, a
 * loaded text and a description already written. Promises from `later` hold an operation open, so
 * that a second tap, a change of pupil or the end of the page can fall in the middle of it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { database } from '@/platform/database'
import { dialogs } from '@/platform/dialogs'
import { FeedbackModel } from './feedbackModel'

// The helper is imported inside the factory, because vitest moves `vi.mock` above the imports of
// the file.
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

let user: { userid: number } | null
const submit = vi.fn()
const upload = vi.fn()
const pick = vi.fn()
let model: FeedbackModel

/**
 * Gives undefined while no toast is shown, which is what the tables below expect for silence.
 */
const toast = () => dialogs.toast?.title
/**
 * The user is changed first and the form is emptied afterwards, as `forget` alone doesn't look at
 * who is signed in.
 */
const signInAs = (userid: number | null) => {
  user = userid === null ? null : { userid }
  model.forget()
}
/** Something that ends when the test says so. */
function later<T>() {
  let resolve!: (value: T) => void
  let reject!: (error: unknown) => void
  // The executor runs at once, so both functions are set before `later` returns.
  const promise = new Promise<T>((yes, no) => [resolve, reject] = [yes, no])
  return { promise, resolve, reject }
}

beforeEach(async () => {
  await database.remove('')
  user = { userid: 7 }
  dialogs.toast = null
  submit.mockReset().mockResolvedValue(undefined)
  upload.mockReset().mockImplementation(async (_, path: string) => ({ url: `https://cos/${path}` }))
  let picked = 0
  pick.mockReset().mockImplementation(async () => `picture-${++picked}`)
  model = new FeedbackModel(() => user, { submit }, { upload }, pick)
  model.load({ book_name: '二年级上册', article_title: '静夜思' })
  model.state.description = ' 第二行少了一个字 '
})

test('a record holds what the pupil chose, wrote and left attached, and is sent once', async () => {
  for (const _ of [1, 2, 3, 4]) await model.addImage()
  // The fourth call is turned down before the chooser opens, because three pictures are attached.
  expect(pick).toHaveBeenCalledTimes(3)
  expect(upload.mock.calls[0]![0]).toMatch(/^private\/vxbl\/7\/feedback\/\d{8}\/\d{13}\.png$/)
  model.removeImage(1)
  // The chooser numbers its pictures by call, so after the second one is removed the next is
  // picture-4.
  await model.addImage()
  model.state.type = 3
  await model.submit()
  expect(submit).toHaveBeenCalledExactlyOnceWith({
    book_name: '二年级上册',
    article_title: '静夜思',
    type: 3,
    image_urls: ['https://cos/picture-1', 'https://cos/picture-3', 'https://cos/picture-4'],
    description: ' 第二行少了一个字 ',
  })
  expect(model.state).toMatchObject({ successVisible: true, submitting: false })
  // Only the first call finds the message open; the second has nothing left to dismiss.
  expect([model.dismissSuccess(), model.dismissSuccess()]).toEqual([true, false])

  model.removeImage(0)
  await model.submit()
  await model.addImage()
  // After a success neither sending nor choosing starts again, although the removal above has made
  // room for a picture.
  expect([submit.mock.calls.length, pick.mock.calls.length]).toEqual([1, 4])
})

test('one thing at a time: no second chooser, and nothing is sent or removed halfway', async () => {
  const [choice, address, answer] = [later<string>(), later<{ url: string }>(), later<void>()]
  pick.mockReturnValueOnce(choice.promise)
  upload.mockReturnValueOnce(address.promise)
  submit.mockReturnValueOnce(answer.promise)

  // Not awaited: `selecting` is set before the first await, so the calls that follow at once find
  // the form busy.
  const adding = model.addImage()
  void model.addImage()
  void model.submit()
  choice.resolve('picture')
  await vi.waitFor(() => expect(model.state.uploading).toBe(true))
  void model.addImage()
  void model.submit()
  expect([pick.mock.calls.length, submit.mock.calls.length]).toEqual([1, 0])
  address.resolve({ url: 'https://cos/picture' })
  await adding

  const sending = model.submit()
  model.removeImage(0)
  void model.addImage()
  void model.submit()
  answer.resolve()
  await sending
  // The picture is still there because removing is refused while the record is on its way.
  expect([pick.mock.calls.length, submit.mock.calls.length, model.state.images]).toEqual([1, 1, ['https://cos/picture']])
})

// A change of mind stays silent in each of its forms, and so does an empty path. Only a real
// failure gets a message.
test.each([
  ['a cancelled choice', () => pick.mockRejectedValue({ errMsg: 'chooseImage:fail cancel' }), undefined],
  ['a choice cancelled in Chinese', () => pick.mockRejectedValue(new Error('用户取消了')), undefined],
  ['a choice cancelled without a reason', () => pick.mockRejectedValue({ code: 0, errMsg: 'chooseImage:fail' }), undefined],
  ['no usable picture', () => pick.mockResolvedValue(''), undefined],
  ['a missing permission', () => pick.mockRejectedValue({ errMsg: 'chooseImage:fail no permission' }), '选取图片失败，请稍后重试'],
  ['a failed upload', () => upload.mockRejectedValue(new Error('COS 上传失败: HTTP 403')), '上传失败，请稍后重试'],
])('after %s the form goes on without a picture', async (_, prepare, message) => {
  prepare()
  await model.addImage()
  expect([toast(), model.state.images]).toEqual([message, []])
  await model.submit()
  expect(model.state.success).toBe(true)
})

test.each([
  ['the server refuses', new ApiError('今天已经反馈过了', 400), '今天已经反馈过了'],
  ['no answer comes', { errMsg: 'request:fail timeout' }, '网络不太好，请稍后再试'],
])('when %s the form stays and can be sent again', async (_, error, message) => {
  submit.mockRejectedValueOnce(error)
  await model.submit()
  // An `ApiError` is shown in the server's own words. The description stays in both cases, so the
  // second attempt needs no new typing.
  expect([toast(), model.state.success, model.state.description]).toEqual([message, false, ' 第二行少了一个字 '])
  await model.submit()
  expect(model.state.success).toBe(true)
})

test('a description of blanks is refused, and a guest sends nothing', async () => {
  // The last character is a full-width space, which `trim` removes as well.
  model.state.description = ' \n　'
  await model.submit()
  expect(toast()).toBe('请填写描述')
  signInAs(null)
  // Written after the sign-out, since `forget` has emptied the description.
  model.state.description = '少了一个字'
  await model.submit()
  await model.addImage()
  expect([submit.mock.calls, pick.mock.calls]).toEqual([[], []])
})

test('another pupil finds an empty form for the same text, whatever was under way', async () => {
  const [address, answer] = [later<{ url: string }>(), later<void>()]
  upload.mockReturnValueOnce(address.promise)
  model.state.type = 4
  const adding = model.addImage()
  await vi.waitFor(() => expect(model.state.uploading).toBe(true))
  signInAs(8)
  address.resolve({ url: 'https://cos/of-7' })
  await adding
  // The picture of pupil 7 arrives after the switch and is dropped. Book and article stay, while
  // the type goes back from 4 to 1.
  expect(model.state).toMatchObject({ book: '二年级上册', article: '静夜思', type: 1, description: '', images: [], uploading: false })

  submit.mockReturnValueOnce(answer.promise)
  model.state.description = '拼音不对'
  const sending = model.submit()
  signInAs(9)
  answer.reject(new ApiError('会话已变更', 601))
  await sending
  // The refusal belongs to pupil 8's record, so pupil 9 sees neither a toast nor a form that is
  // still busy.
  expect([toast(), model.state.success, model.state.submitting]).toEqual([undefined, false, false])
})

test('what ends after the page was left changes nothing', async () => {
  const choice = later<string>()
  pick.mockReturnValueOnce(choice.promise)
  const adding = model.addImage()
  model.dispose()
  choice.resolve('picture')
  await adding
  await model.submit()
  await model.addImage()
  expect([upload.mock.calls, submit.mock.calls, pick.mock.calls.length, model.state.selecting]).toEqual([[], [], 1, false])
})

test('what was written about a text waits there until it is sent', async () => {
  const reopen = async () => {
    model.hide()
    model.dispose()
    model = new FeedbackModel(() => user, { submit }, { upload }, pick)
    model.load({ book_name: '二年级上册', article_title: '静夜思' })
    // `load` doesn't wait for the draft, so the test gives the reading time to end.
    await new Promise(resolve => setTimeout(resolve))
    return model.state
  }
  const written = { description: ' 第二行少了一个字 ', images: ['https://cos/picture-1'] }
  await model.addImage()
  expect(await reopen()).toMatchObject(written)
  // The old model still writes to the draft it opened for pupil 7; only the new model asks who is
  // signed in now.
  user = { userid: 8 }
  expect(await reopen()).toMatchObject({ description: '', images: [] })
  user = { userid: 7 }
  expect(await reopen()).toMatchObject(written)
  await model.submit()
  // Hiding the form after the success must not write the draft again, or the sent text would
  // return here.
  expect(await reopen()).toMatchObject({ description: '', images: [] })
})
