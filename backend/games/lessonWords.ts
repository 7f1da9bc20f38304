import { withAddresses } from '../content/addresses.ts'
import { wordLesson } from '../content/articles.ts'
import { phrasesFor, wordCard, wordsOf } from '../content/vocabulary.ts'
import { type Call, defineFamily, Refusal } from '../family.ts'

function lessonWords({ params, world }: Call) {
  const lesson = wordLesson(Number(params.article_id))
  if (!lesson) throw new Refusal(404, '没有找到这一课的生字')
  const { title, tables } = lesson
  return withAddresses({
    title,
    words: wordsOf({ ...tables, level_three: [] }).map(wordCard),
    phrases: phrasesFor(tables).map(wordCard),
  }, world.origin)
}

/** What the arcade games ask in a lesson: some its characters, others words of several characters. */
export const family = defineFamily({
  signedIn: { '/api/product/yw/article/words/get': lessonWords },
})
