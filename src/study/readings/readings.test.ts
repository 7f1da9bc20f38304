import { expect, test, vi } from 'vitest'
import { Draft } from '../drafts/draft'
import type { Paper } from './paper'
import type { ReadingTools } from './reading'
import { Readings } from './readings'

vi.mock('@/platform/database', async () => (await import('../drafts/testing')).databaseInMemory())

test('a window that stood still writes nothing over what another one has read since, but passes on what it had in hand', async () => {
  const draft = new Draft<Paper>('7/text/')
  const paper = (title: string): Paper => ({ userid: 7, title, selected: [], level: 1, texts: [], parts: [], passMark: 0, answers: {} })
  let hear = () => {}
  const passOn = vi.fn()
  const readings = new Readings({} as ReadingTools, {
    claim: async (_, lost) => {
      hear = lost
      return () => {}
    },
    claimed: async () => {
      hear()
      return new Set()
    },
    passOn,
    onPassedOn() {},
  })
  const reading = await readings.at('7/text/')
  await draft.keep('paper', paper('of the other window'))
  reading.takeOver(paper('of this one'))
  await vi.waitFor(() => expect(passOn).toHaveBeenCalledWith('7/text/', paper('of this one')))
  expect(await draft.first()).toEqual(paper('of the other window'))
})
