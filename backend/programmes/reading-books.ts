/*
 * Answers three configuration files from the book content, each with a function instead of a
 * stored file. The two book lists cut their books down to identifiers, names and, for the school
 * stage, grade and term. The audio book goes deeper: its chapters are flattened into texts, and
 * each text becomes a title with a recording. Only that one needs the world, for the origin in its
 * addresses.
 */
import type { ReferenceBookCard } from '../../src/home/shared/types.ts'
import type { ExtraBook, ExtraBookList } from '../../src/programmes/extra/answers.ts'
import type { Chapter, ReferenceBook } from '../../src/programmes/reference/answers.ts'
import type { ListedBook, ListedStage } from '../../src/programmes/sync/answers.ts'
import { textsOf } from '../content/books.ts'
import { extraBooks, referenceBook, syncBooks } from '../content/readingBooks.ts'
import { readingsOf } from '../content/readings.ts'
import { texts } from '../content/texts.ts'
import { defineFamily, type Whole } from '../family.ts'
import type { World } from '../world.ts'

const cards = (books: typeof syncBooks) => books.map(({ book_id, book_name }): ExtraBook => ({ book_id, name: book_name }))

/**
 * The first reading of a text supplies the sound, so every text passed in needs at least one.
 */
const audioOf = (text: typeof texts[number]): Chapter => ({ title: text.title[0], audio: readingsOf(text)[0].audio })

/** The audio book beside the first textbook. Its last chapter is only for listening. */
function audioBook({ origin }: World): ReferenceBook & Whole<ReferenceBookCard> {
  const chapters = referenceBook.chapters.flatMap(textsOf)
  // The reader of the first text is named as author of the whole book, so the chapters must not be
  // empty.
  const [reader] = readingsOf(chapters[0])
  // The list keeps bare audio paths, with their common beginning in audio_prefix; cover and
  // portrait are full addresses.
  return {
    book_name: referenceBook.book_name,
    book_cover: `${origin}/assets/orvl/images/rhymes.png`,
    book_title: '拼音儿歌',
    book_desc: '一天一首，边听边跟着念',
    audio_prefix: `${origin}/cos`,
    author_name: reader.name,
    author_cover: `${origin}/cos${reader.avatar}`,
    chapters_book_id: referenceBook.book_id,
    list: [...chapters, texts.find(text => text.name === 'pin-yin-fu-xi')!].map(audioOf),
  }
}

/** Lists of books that are no textbooks. What stands in them comes with the calls for textbooks. */
export const family = defineFamily({
  files: {
    '/qz-config/vxbl/extraBooks.json': (): ExtraBookList => ({ must_read: cards(extraBooks.must_read), classical: cards(extraBooks.classical) }),
    '/qz-config/vxbl/sync-unit-books.json': (): Whole<ListedStage>[] => [{
      stage_id: 1,
      stage: '小学',
      books: syncBooks.map(({ book_id, book_name, grade_id, term }): ListedBook => ({ book_id, name: book_name, show_book: book_name.replace('同步阅读', ''), grade_id, term })),
    }],
    '/qz-config/vxbl/reference-book/1.json': audioBook,
  },
})
