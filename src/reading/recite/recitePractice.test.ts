/*
 * Plays whole recitals with RecitePractice and checks both the bodies that reach the server and
 * the help the pupil sees. openRecital gives every test its own stub for the stored choice, so no
 * choice carries over to the next. The usual path is start, read and then a look at what the
 * server took under a path.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { database } from '@/platform/database'
import { HAND_IN_HOMEWORK, STORE_RECITAL } from '@/study/outbox/paths'
import { openPractice, poem, story } from '../practice/testing'
import type { HintStorage } from './hintModes'
import { RecitePractice } from './recitePractice'

vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

beforeEach(async () => {
  vi.useFakeTimers()
  await database.remove('')
})

async function openRecital({ chosen, ...setting }: NonNullable<Parameters<typeof openPractice>[0]> & { chosen?: string } = {}) {
  // Plays the stored choice: null stands for a pupil who never chose, and setMark records what
  // would be written.
  const hints = { getCache: () => chosen ?? null, setMark: vi.fn() }
  const create = (...[options, device]: ConstructorParameters<typeof RecitePractice>) => new RecitePractice(options, device, hints as HintStorage)
  return { ...await openPractice({ ...setting, create }), hints }
}

test('a poem is stored as a recital of one section', async () => {
  const { start, read, server } = await openRecital({ query: { day: '3', book_id: '9', memberid: '70' } })
  await start()
  await read()
  const [body] = server.taken(STORE_RECITAL)
  expect(body).toMatchObject({ type: 'reciteV2', action: 'create', record_id: '', isend: 1, is_fulltext: 1, day: '3', book_id: '9', memberid: '70', reftext: poem.full_text })
  expect(body!.audio_url).toMatch(/^recite\/yw\/textbook\/7\/11\/\d+\.mp3$/)
  // The body is built from that of a reading, whose group must be taken out for a recital.
  expect(body).not.toHaveProperty('group')
})

test('a long text is recited section by section into one record', async () => {
  const { practice, start, read, server } = await openRecital({ article: story })
  await start()
  await read()
  // next also begins the section it moves to, so start is called just once for the whole text.
  for (const audioUrl of ['https://second', 'https://third']) {
    practice.next()
    await read(90, { audioUrl })
  }
  // The first body opens a record, and the later ones carry its id 1, so that three sections end
  // up in one. isend is 1 only with the last section.
  expect(server.taken(STORE_RECITAL)).toMatchObject([
    { sentence_index: 0, record_id: '', isend: '', audio_url: 'https://sound', reftext: [story.full_text[0]], memberid: '', day: '' },
    { sentence_index: 1, record_id: 1, isend: '', audio_url: 'https://second' },
    { sentence_index: 2, record_id: 1, isend: 1, audio_url: 'https://third' },
  ])
})

test.each([
  ['silence', 0, 100],
  ['a fraction of the text', 60, 4],
])('%s is not stored', async (_, overall, integrity) => {
  // One poor value is enough to refuse: 0 overall in spite of integrity 100, or integrity 4 in
  // spite of 60 overall. The phase goes back to ready, so the pupil can try again.
  const { state, start, read, server, toast } = await openRecital()
  await start()
  await read(overall, { integrity })
  expect([server.taken(STORE_RECITAL).length, state.phase, toast()]).toEqual([0, 'ready', '请认真背诵！'])
})

test('of two class members the record names the trial one, the homework the real one, from its first call on', async () => {
  // With both members in the link, 71 belongs in the stored record, while 70 is used for loading
  // the sections and handing in.
  const { practice, start, read, server, service } = await openRecital({ query: { homework_id: '5', memberid: '70', ty_memberid: '71' } })
  expect(service.sections).toHaveBeenCalledWith('5', '70')
  await start()
  await read()
  await practice.createReport()
  expect(server.taken(STORE_RECITAL)).toMatchObject([{ memberid: '71' }])
  expect(server.taken(HAND_IN_HOMEWORK)).toMatchObject([{ memberid: '70' }])
})

test('whoever recites a section again gets the same help', async () => {
  const { practice, start, read } = await openRecital({ article: story, chosen: 'romdom' })
  await start()
  // This mode draws at random, so finding the very same array after the second go proves that
  // nothing was drawn anew.
  const { blanks } = practice
  await read()
  void practice.next(true)
  await read()
  expect(practice.blanks).toBe(blanks)
})

test.each([
  ['nothing', undefined, 'no_look'],
  ['an unknown mode', 'all', 'no_look'],
  ['a mode', 'first_char', 'first_char'],
])('with %s chosen earlier', async (_, chosen, expected) => {
  // Opening the practice already writes the mode back, which renews its week of 7 × 86,400,000 =
  // 604,800,000 ms. An unknown type is replaced by no_look in the storage too.
  const { practice, hints } = await openRecital({ chosen })
  expect(practice.mode.type).toBe(expected)
  expect(hints.setMark).toHaveBeenCalledWith('text_hidden_type', expected, 604_800_000)
})

test.each([
  ['3', 'first_char', true],
  [7, 'romdom', false],
])('homework in mode %s shows %s, also to somebody who hands nothing in', async (recite_mode, expected, isFixed) => {
  // '3' is turned into a number and matches first_char, so the pupil's romdom is refused. No mode
  // has the number 7, so there the choice of the pupil counts.
  const { practice, service } = await openRecital({ query: { homework_id: '5' }, homeworkConfig: { recite_mode } })
  expect(service.sections).toHaveBeenCalledWith('5', undefined)
  practice.chooseMode('romdom')
  expect([practice.mode.type, practice.hasTeacherReciteMode]).toEqual([expected, isFixed])
})
