import type { WordSet } from '../../src/literacy/words/wordItem.ts'
import { type WordLesson, wordLesson } from '../content/articles.ts'
import { knownWord, type Word, wordItem, wordsOf, wordWithId } from '../content/vocabulary.ts'
import { lessonsWithWords } from '../content/wordChapters.ts'
import { wordId } from '../content/words.ts'
import { type Params, Refusal, type Whole } from '../family.ts'
import { ids } from '../params.ts'
import { defineSeededCollection } from '../store.ts'
import type { World } from '../world.ts'

/** Words that somebody put together to practise or to share. */
interface WordGroup { id: number, userid: number, wordIds: number[] }

const MOST_WORDS = 1000

/** Words that a teacher chose for homework. */
export const TEACHERS_GROUP = 900_001
export const TEACHERS_WORDS = '上下来山水天日月手'

const groups = defineSeededCollection<WordGroup>('word-groups', [
  [TEACHERS_GROUP, { id: TEACHERS_GROUP, userid: 0, wordIds: [...TEACHERS_WORDS].map(wordId) }],
])

export function storeGroup(world: World, userid: number, wanted: unknown) {
  const wordIds = ids(wanted).filter(wordWithId).slice(0, MOST_WORDS)
  if (!wordIds.length) throw new Refusal(400, '请先选择字词')
  const id = groups(world).nextId()
  groups(world).put(id, { id, userid, wordIds })
  return { id }
}

function wordsOfGroup(world: World, id: unknown) {
  const group = groups(world).get(String(id))
  if (!group) throw new Refusal(404, '这组字词不存在或已失效')
  return group.wordIds
}

const idsOf = (lesson: WordLesson) => new Set(wordsOf(lesson.tables).map(word => word.id))
const teaches = (lesson: WordLesson, wordIds: number[]) => {
  const taught = idsOf(lesson)
  return wordIds.every(id => taught.has(id))
}

/** The words with these ids in their order. A lesson gives them its own readings. */
function wordsIn(lesson: WordLesson | undefined, wordIds: number[]): Word[] {
  const own = new Map(lesson ? wordsOf(lesson.tables).map(word => [word.id, word]) : [])
  return wordIds.flatMap(id => own.get(id) ?? knownWord(id) ?? [])
}

/** The lesson that is asked about if it teaches all these words, else the first one that does. */
const homeOf = (wordIds: number[], asked?: WordLesson) =>
  [asked, ...lessonsWithWords].find(lesson => lesson && wordIds.length && teaches(lesson, wordIds))

export function wordSet(wanted: number[], asked?: WordLesson): Whole<Omit<WordSet, 'catalog_id' | 'book_id'>> & Record<'catalog_id' | 'book_id', number | undefined> {
  const wordIds = wanted.filter(wordWithId)
  const home = homeOf(wordIds, asked)
  return {
    title: home?.title ?? '字词练习',
    catalog_id: home?.id,
    book_id: home?.book_id,
    words: wordsIn(home ?? asked, wordIds).map(wordItem),
  }
}

/** Words that were practised, read as in the lesson from which they came. */
export const wordsAsRead = (wordIds: number[], asked?: WordLesson) => wordsIn(homeOf(wordIds.filter(wordWithId), asked) ?? asked, wordIds)

/** The textbook that teaches all these words. */
export const bookOfWords = (wordIds: number[]) => homeOf(wordIds)?.book_id

export const wordsWithIds = (wanted: unknown) => wordSet(ids(wanted))
export const wordsInGroup = (world: World, id: unknown) => wordSet(wordsOfGroup(world, id))

/** What a practice is about: a group, else certain words, else the characters of a lesson. */
export function practiceWords({ word_group_id, word_ids, catalog_id, article_id }: Params, world: World) {
  const lesson = wordLesson(Number(catalog_id) || Number(article_id))
  const wanted = word_group_id ? wordsOfGroup(world, word_group_id) : ids(word_ids)
  if (wanted.length) return wordSet(wanted, lesson)
  if (!lesson) throw new Refusal(404, '没有找到这一课的生字')
  return wordSet([...lesson.tables.level_one, ...lesson.tables.level_two].map(({ id }) => id), lesson)
}
