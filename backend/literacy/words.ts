/*
 * Answers what the word pages ask for: chapters of a book, new words of a lesson, explanations,
 * and words by id, group or practice. The handlers turn loose params into numbers or text, look
 * the content up, and refuse with 404 what isn't there. Groups and practices are left to
 * `wordSets.ts`; whatever holds words gets the world's origin through `withAddresses`.
 */
import type { WordChapter } from '../../src/literacy/chapters/answers.ts'
import type { NewWordGroupAnswer, NewWordLessonAnswer } from '../../src/literacy/newWord/answers.ts'
import { withAddresses } from '../content/addresses.ts'
import { wordLesson } from '../content/articles.ts'
import { explanationOf, wordItem, wordsOf } from '../content/vocabulary.ts'
import { wordChapters } from '../content/wordChapters.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { practiceWords, storeGroup, wordsInGroup, wordsWithIds } from './wordSets.ts'

/**
 * Without `user`, a handler can't come to depend on who calls, so it also fits routes under
 * `anyone`.
 */
type Guest = Pick<Call, 'params' | 'world'>

function newWords({ params, world }: Guest): Whole<NewWordLessonAnswer> {
  const lesson = wordLesson(Number(params.catalog_id))
  if (!lesson) throw new Refusal(404, '没有找到这一课的生字')
  const items = new Map(wordsOf(lesson.tables).map(word => [word.id, wordItem(word)]))
  const { level_one, level_two, level_three } = lesson.tables
  // The tables give the order, the map gives the full items. The `!` relies on `wordsOf` covering
  // all three levels: an id that it left out would stand in the list as undefined.
  const level = (entries: { id: number }[]) => entries.map(({ id }) => items.get(id)!)
  return withAddresses({
    title: lesson.title,
    book_id: lesson.book_id,
    new_words: { level_one: level(level_one), level_two: level(level_two), level_three: level(level_three) } satisfies NewWordLessonAnswer['new_words'],
  }, world.origin)
}

function group({ params, world }: Guest): Whole<NewWordGroupAnswer, 'book_id'> {
  // An unknown group has already been refused in `wordsOfGroup`. Words that no single lesson
  // teaches come with a general title and without a book.
  const { words, ...about } = wordsInGroup(world, params.word_group_id)
  return withAddresses({ ...about, list: words }, world.origin)
}

function explanation({ params, world }: Guest) {
  const word = explanationOf(String(params.word ?? ''))
  if (!word) throw new Refusal(404, '这个词还没有解析')
  return withAddresses(word, world.origin)
}

function chapters({ params }: Guest): Whole<WordChapter> {
  const word_chapter = wordChapters(Number(params.book_id))
  // An unknown book is refused here, while `starsInBook` takes it for one without lessons.
  if (!word_chapter) throw new Refusal(404, '没有找到这本教材')
  return { word_chapter }
}

/** New characters and words with everything that the pages tell about them. */
export const family = defineFamily({
  anyone: {
    '/api/product/yw/book/word/chapters/get': chapters,
    '/api/product/yw/new/words/get': newWords,
    '/api/product/yw/new/word/item': explanation,
    '/api/product/yw/words/get/by/id': ({ params, world }) => withAddresses(wordsWithIds(params.word_ids), world.origin),
    '/api/product/yw/words/multi/get': ({ params, world }) => withAddresses(wordsWithIds(params.word_ids).words, world.origin),
  },
  signedIn: {
    '/api/product/yw/words/get': ({ params, world }) => withAddresses(practiceWords(params, world), world.origin),
    '/api/product/yw/words/details/by/group': group,
    '/api/product/yw/word/group/store': ({ params, user, world }) => storeGroup(world, user.userid, params.ids),
  },
})
