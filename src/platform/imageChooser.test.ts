/*
 * Plays the user's part on the file input that stands in the document while a choice is pending:
 * events are dispatched by hand, then the promise and the removal of the input are checked.
 */
import { expect, test, vi } from 'vitest'
import { resolveLocalFile } from './files'
import { chooseImage } from './imageChooser'

const chooser = () => document.querySelector<HTMLInputElement>('input[type=file]')!
const tell = (target: EventTarget, name: string) => target.dispatchEvent(new Event(name))

test('the chosen picture is kept as it is', async () => {
  const open = vi.spyOn(HTMLInputElement.prototype, 'click')
  const choice = chooseImage()
  expect(open).toHaveBeenCalledOnce()
  const picture = new File(['picture'], 'a.png')
  // No test can pick a real file, so the list is put on the element itself, before the event that
  // makes it count.
  Object.defineProperty(chooser(), 'files', { value: [picture] })
  tell(chooser(), 'change')
  const [path] = await choice
  expect(resolveLocalFile(path!)).toBe(picture)
  expect(chooser()).toBeNull()
})

test.each([
  ['that says so', () => tell(chooser(), 'cancel')],
  ['that only gives the page back', () => ['focus', 'pointerdown'].forEach(name => tell(window, name))],
])('a cancelled chooser %s is over; a quick second tap changes nothing', async (_, cancel) => {
  const settled = vi.fn()
  const choice = chooseImage()
  choice.catch(settled)
  tell(window, 'pointerdown')
  // A timer runs after pending promise callbacks, so a rejection caused by the tap would already
  // have reached `settled`.
  await new Promise(resolve => setTimeout(resolve))
  expect(settled).not.toHaveBeenCalled()
  cancel()
  await expect(choice).rejects.toEqual({ errMsg: 'chooseFile:fail cancel' })
  expect(chooser()).toBeNull()
})
