/*
 * Checks that a class just left cannot come back through an answer requested earlier. It opens the
 * question, renews the list beneath it, then confirms while a third request is still out.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createClassSetting } from './classSetting'

beforeEach(() => setActivePinia(createPinia()))

const club = { id: 62, class_id: 6002, name: '朗读社', can_exit: 1 }
const child = { id: 1, memberid: 11, nickname: '小语', classrooms: [club] }

test('a list that comes anew during the question, or was asked for before the answer, keeps no class that was left', async () => {
  const getStudents = vi.fn(async () => ({ list: [structuredClone(child)] }))
  const page = createClassSetting({ teach: { getStudents, leaveClassroom: vi.fn(async () => {}) } as never })
  await page.show()
  page.open('quit', page.state.rows[0]!)
  page.hide()
  await page.show()

  let arrive = () => {}
  // The third answer waits for arrive, so the confirmation falls between the request and its
  // answer.
  getStudents.mockReturnValueOnce(new Promise((resolve) => { arrive = () => resolve({ list: [child] }) }))
  page.hide()
  const renewed = page.show()
  await vi.waitFor(() => expect(getStudents).toHaveBeenCalledTimes(3))
  page.confirm()
  arrive()
  await renewed
  await vi.waitFor(() => expect(page.state.selected).toBeNull())
  // The child keeps its row, and the class name in it is emptied.
  expect(page.state.rows.map(({ className }) => className)).toEqual([''])
})
