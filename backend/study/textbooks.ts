/*
 * Answers calls for textbooks, lessons, single texts and films, and offers the shelf and the media
 * folders. A handler turns the id it was sent into a number, looks it up in the content modules
 * and passes the result to `found`, which either refuses with 404 or fills in addresses from the
 * server's origin. Nothing is stored here; the number of learners is worked out from the world
 * when chapters are asked for.
 */
import { fileURLToPath } from 'node:url'
import type { CatalogBook, TextbookStage } from '../../src/core/books/answers.ts'
import type { BookChapters } from '../../src/core/learning/chapterItem.ts'
import { withAddresses } from '../content/addresses.ts'
import { article, findText, lesson, unitReading, wordCatalog } from '../content/articles.ts'
import { stages } from '../content/books.ts'
import { bookChapters } from '../content/chapters.ts'
import { defineFamily, Refusal, type Whole } from '../family.ts'
import type { World } from '../world.ts'
import { learnersOf } from './textbook-stars.ts'

/**
 * Gives one entry, from address prefix to a folder located relative to this module, not to the
 * working directory. `address` differs from `path` where the same readings are also served below
 * `editions/:edition`.
 */
const folder = (path: string, address = path) => ({ [`/cos/yw-static/${address}/`]: fileURLToPath(new URL(`../content/files/yw-static/${path}`, import.meta.url)) })

function found<T>(content: T | undefined, world: World, missing = '没有找到这篇课文') {
  // Only undefined counts as missing, so a lookup has to give undefined, not null, to be refused.
  if (content === undefined) throw new Refusal(404, missing)
  return withAddresses(content, world.origin)
}

const articleOf = (id: unknown) => {
  const place = findText(Number(id))
  return place && article(place.text, place.book)
}

function chapters(id: number, world: World): Whole<BookChapters, 'learn_num'> {
  const book = bookChapters(id)
  // Without `book &&`, spreading undefined would still make an object with `learn_num`, and an
  // unknown book would never be refused.
  return found(book && { ...book, learn_num: learnersOf(world, id) }, world, '没有找到这本教材')
}

type ShelfBook = Whole<Pick<CatalogBook, 'book_id' | 'book' | 'grade_id' | 'term' | 'cover'>>

const shelf = (world: World): TextbookStage[] => withAddresses(stages.map((stage): TextbookStage => ({
  ...stage,
  books: stage.books.map((book): ShelfBook => ({ ...book, cover: `/yw-static/images/book-images/${book.book_id}.png` })),
})), world.origin)

/** Textbooks, their chapters, texts and readings. They are the same for everybody, so guests get them too. */
export const family = defineFamily({
  anyone: {
    '/api/product/yw/chapters/get': ({ params, world }) => chapters(Number(params.book_id), world),
    '/api/product/yw/article/catalog/get': ({ params, world }) => found(lesson(Number(params.chapter_id)), world),
    '/api/product/yw/article/catalog/get/v2': ({ params, world }) => found(lesson(Number(params.article_id)), world),
    '/api/product/yw/catalog/get': ({ params, world }) => found(unitReading(Number(params.catalog_id)) ?? wordCatalog(Number(params.catalog_id)), world),
    '/api/product/yw/article/item/get': ({ params, world }) => found(articleOf(params.id), world),
    '/api/product/yw/article/video/url': ({ params, world }) => {
      // An unknown text and a text without a film both end as undefined, and so in the same
      // refusal.
      const video = findText(Number(params.article_id))?.text.video
      return found(video ? { video_url: `/yw-static/videos/${video}` } : undefined, world, '这一课还没有视频')
    },
  },
  files: { '/qz-config-build/vxbl/stagebook.json': shelf },
  // Pages that were open before an update know the readings by their plain addresses.
  folders: { ...folder('readings', 'editions/:edition'), ...folder('readings'), ...folder('videos'), ...folder('images/book-images'), ...folder('images/readers') },
})
