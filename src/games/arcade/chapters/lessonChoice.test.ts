/*
 * Checks the lesson choice with made-up chapters and a stubbed source of finished lessons: which
 * lessons a game is offered, where the road scrolls to, and what failure is shown.
 */
import { expect, it, vi } from 'vitest'
import { createLessonChoice } from './lessonChoice'

/**
 * The number of phrases decides which games can use a lesson, and finished lessons are told by
 * `article_id`, so 101 in a test means lesson 1.
 */
const lesson = (id: number, phrases: number) => ({ id, name: `第${id}课`, article_id: 100 + id, phrases: Array(phrases).fill('词') })
const CHAPTERS = [{ id: 1, name: '第一单元', children: [lesson(1, 3), lesson(2, 1)] }, { id: 2, name: '第二单元', children: [lesson(3, 0), lesson(4, 2)] }]

async function open(game: string, completed: number[] | Error) {
  const reports = { completed: vi.fn(async () => { if (completed instanceof Error) throw completed; return completed }) }
  const choice = createLessonChoice({
    user: () => ({ userid: 1 }),
    chapters: { chapters: async () => ({ word_chapter: CHAPTERS }) },
    books: { book: async () => ({ book_id: 5 }) as never },
    reports,
  })
  choice.load({ book_id: '5', game })
  await choice.show()
  const lessons = () => choice.sections.value.flatMap(({ list }) => list).filter(({ isChapter }) => !isChapter).map(({ id }) => Number(id)).sort()
  return { choice, lessons, reports }
}

// Lessons 1 to 4 have 3, 1, 0 and 2 phrases: whackMole drops those with fewer than two, wordNinja
// just the empty one.
it.each([['wordNinja', [1, 2, 4]], ['whackMole', [1, 4]], ['balloonBattle', [1, 2, 3, 4]]])('%s offers the lessons that it can be played with', async (game, expected) => {
  const { lessons } = await open(game, [])
  expect(lessons()).toEqual(expected)
})

// The second `show` has to ask for the finished lessons again, or the target would stay at lesson
// 1.
it('goes on behind the last finished lesson, also after a game', async () => {
  const { choice, reports } = await open('balloonBattle', [101])
  expect(choice.state).toMatchObject({ scrollTarget: '#catalog_1', layout: 1 })
  reports.completed.mockResolvedValue([101, 103])
  choice.hide()
  await choice.show()
  expect(choice.state).toMatchObject({ scrollTarget: '#catalog_3', layout: 2 })
})

it('shows the road without its marks, but says when it has no game', async () => {
  expect((await open('wordNinja', new Error('x'))).choice.state).toMatchObject({ failure: '', scrollTarget: '#bottom-path-section' })
  expect((await open('chess', [])).choice.state.failure).toBe('缺少课本或游戏信息')
})
