/*
 * Runs the home page's loader against mocked answers and a real page session, and checks what
 * reaches its state and how often each service is asked. The user, the readiness flag, the current
 * book and the session are shared variables that are set afresh before each test; a test changes
 * them first and then calls the loader. Some answers are held back by hand, so that a test decides
 * in which order they arrive.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref, shallowRef } from 'vue'
import type { Textbook } from '@/core/books/textbook'
import { PageSession } from '@/core/page/pageSession'
import type { UserRecord } from '@/core/session/user'
import type { HomeDataService } from '../shared/homeDataService'
import type { createHomeBook } from './homeBook'
import { createHomeLoads } from './homeLoads'

const first: Textbook = { book_id: 1, stage_id: 1, grade_id: 2, term: 1 }
const second: Textbook = { book_id: 2, stage_id: 1, grade_id: 2, term: 2 }

/**
 * Made anew for each test, because some tests queue one-time answers or replace a return value.
 * The summary carries the asked id in its name, which shows whose answer ended up in the state,
 * and its `pv_book_id` spares the detour through the catalog.
 */
const answers = () => ({
  book: vi.fn(async (id: number) => ({ book_name: `book ${id}`, pv_book_id: id })),
  morning: vi.fn().mockResolvedValue({ done_day: 3 }),
  challenge: vi.fn().mockResolvedValue({ total: 5 }),
  poetry: vi.fn().mockResolvedValue(null),
  homework: vi.fn().mockResolvedValue({ is_student: true }),
  knownHomework: vi.fn().mockReturnValue(null),
  share: vi.fn().mockResolvedValue({ content: '一起读' }),
  reference: vi.fn().mockResolvedValue({ book_title: '儿歌' }),
  handleEntry: vi.fn().mockResolvedValue(undefined),
})

const user = ref<UserRecord | null>(null)
const ready = ref(true)
let data: ReturnType<typeof answers>
let current: ReturnType<typeof shallowRef<Textbook | null>>
let page: PageSession
const greet = vi.fn()
const refreshPoints = vi.fn().mockResolvedValue(undefined)

function createLoads(firstRender: Promise<unknown> = Promise.resolve()) {
  // `update` leaves `current` alone, so the book is the one that the test has put there.
  const book = { current, update: async () => {}, refreshCover: async () => undefined } as unknown as ReturnType<typeof createHomeBook>
  return createHomeLoads({ page, book, firstRender, greet, refreshPoints, audience: { user, ready, channel: ref(''), isPartner: ref(false) } as never, data: data as unknown as HomeDataService })
}

/** An answer that comes when the test says so. */
function late<Answer>(mock: { mockReturnValueOnce(answer: Promise<Answer>): unknown }) {
  // Replaced at once, since a promise runs its executor synchronously; the returned function
  // therefore has the real resolver.
  let arrive = (_: Answer) => {}
  mock.mockReturnValueOnce(new Promise<Answer>((resolve) => { arrive = resolve }))
  return async (answer: Answer) => {
    arrive(answer)
    // A timer fires after the pending promise callbacks, so the loader has dealt with the answer
    // before the test looks.
    await new Promise(resolve => setTimeout(resolve))
  }
}

beforeEach(() => {
  setActivePinia(createPinia())
  // Clearing forgets the calls but keeps the implementations: `refreshPoints` goes on resolving.
  vi.clearAllMocks()
  data = answers()
  current = shallowRef(first)
  user.value = { userid: 7 }
  ready.value = true
  page = new PageSession(() => user.value)
  page.show()
})

// The two simultaneous loads share one run. The third load, after its end, is a new run, yet
// summary, entry, share and reading book are not asked for again.
test('everything is asked once, and what lies below waits for the first picture', async () => {
  let render = () => {}
  const loads = createLoads(new Promise<void>((resolve) => { render = resolve }))
  loads.enter({ invite_user: '9' })
  const done = Promise.all([loads.load(), loads.load()])
  await vi.waitFor(() => expect(loads.state.homework).toEqual({ is_student: true }))
  expect(data.morning).not.toHaveBeenCalled()
  render()
  await done
  expect(loads.state).toMatchObject({ summary: { book_name: 'book 1' }, morning: { done_day: 3 }, challenge: { total: 5 }, poetry: {}, share: { content: '一起读' }, reference: { book_title: '儿歌' } })
  await loads.load()
  expect(data.book).toHaveBeenCalledOnce()
  expect(data.handleEntry).toHaveBeenCalledExactlyOnceWith({ invite_user: '9' }, { userid: 7 })
  expect(data.share).toHaveBeenCalledOnce()
  expect(data.reference).toHaveBeenCalledOnce()
})

// The numbers count the requests for summary and homework. A guest causes neither; without `ready`
// the run ends after the summary, which needs only the pupil and the book.
test.each([
  ['a guest', null, true, 0, 0],
  ['a pupil whose entry is not known yet', { userid: 7 }, false, 1, 0],
  ['a pupil', { userid: 7 }, true, 1, 1],
])('%s gets what can be known', async (_, who, known, summaries, homeworks) => {
  user.value = who
  ready.value = known
  await createLoads().load()
  expect(data.book).toHaveBeenCalledTimes(summaries)
  expect(data.homework).toHaveBeenCalledTimes(homeworks)
})

test.each<[string, (loads: ReturnType<typeof createLoads>) => void]>([
  ['another book', (loads) => {
    // The new id empties the cards at once, and `reload(true)` asks for summary and cards again.
    current.value = second
    loads.reload(true)
  }],
  ['a later showing', (loads) => {
    // The key of the run is the same as before, so without `loads.hide()` the second load would
    // join the first one and its held answers.
    page.hide()
    loads.hide()
    page.show()
    void loads.load()
  }],
  ['another pupil', (loads) => {
    user.value = { userid: 8 }
    loads.forgetUser()
    void loads.load()
  }],
])('late answers change nothing for %s', async (_, change) => {
  // Only the first request of each kind is held; the one that follows the change gets the ordinary
  // answer.
  const summary = late(data.book as never)
  const morning = late(data.morning)
  const loads = createLoads()
  void loads.load()
  // Morning is the later of the two requests, so both are under way when the change comes.
  await vi.waitFor(() => expect(data.morning).toHaveBeenCalled())
  change(loads)
  await vi.waitFor(() => expect(loads.state.morning).toEqual({ done_day: 3 }))
  await summary({ book_name: 'late' })
  await morning({ done_day: 99 })
  expect(loads.state.summary.book_name).toBe(`book ${current.value!.book_id}`)
  expect(loads.state.morning).toEqual({ done_day: 3 })
})

test('until the server has answered, the way to the homework is the one that it gave last', async () => {
  const known = { is_student: true, homework: { class_id: 6001 } }
  data.knownHomework.mockReturnValue(known)
  // The first load fails and leaves the remembered homework standing; the second brings null,
  // which is an answer, too, and replaces it.
  data.homework.mockRejectedValueOnce(new Error('offline')).mockResolvedValue(null)
  const loads = createLoads()
  await loads.load()
  expect(loads.state.homework).toEqual(known)
  await loads.load()
  expect(loads.state.homework).toBeNull()
})

// Stage 3 leaves out the morning card, which is for stage 1 alone, and the challenge; the poems
// are asked for at every stage.
test('older pupils get no cards that are not for them', async () => {
  current.value = { ...first, stage_id: 3 }
  await createLoads().load()
  expect([data.morning, data.challenge, data.poetry].map(load => load.mock.calls.length)).toEqual([0, 0, 1])
})

// A failed request is not kept as the book's summary, so the same pupil and book lead to a second
// request.
test('a summary that fails is asked for again on the next showing', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  data.book.mockRejectedValueOnce(new Error('offline'))
  const loads = createLoads()
  await loads.load()
  expect(loads.state.summary).toEqual({})
  await loads.load()
  expect(loads.state.summary.book_name).toBe('book 1')
})
