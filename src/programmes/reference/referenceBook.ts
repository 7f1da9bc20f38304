/*
 * Fetches one audio book as a JSON file and joins it with its textbook. book() goes through
 * rememberForAway, which gets the key, a time span and the fetching function; chapters() builds on
 * book(), then asks the learning service for the textbook named by chapters_book_id and pairs the
 * two lists by position.
 */
import { fetchJson } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'
import { learningService } from '@/core/learning'
import type { LearningService } from '@/core/learning/service'
import { storage } from '@/core/services'
import { rememberForAway } from '@/core/storage/remember'
import type { StorageService } from '@/core/storage/service'
import type { Chapter, ReferenceBook } from './answers'

export interface ReferenceChapter extends Chapter {
  author_name: string
  author_cover: string
  /** The textbook's text. Some chapters have none. */
  id?: number
}

const FILE = `${urlBases.static}/qz-config/vxbl/reference-book/1.json`
const KEY = 'reference_book_1'
const HOUR = 3_600_000

interface Parts {
  store?: Pick<StorageService, 'getCache' | 'setCache'>
  fetchFile?: (address: string) => Promise<unknown>
  learning?: Pick<LearningService, 'book'>
}

export function createReferenceBookService({ store = storage, fetchFile = fetchJson, learning = learningService }: Parts = {}) {
  async function fetchBook(): Promise<ReferenceBook> {
    const book = await fetchFile(FILE) as ReferenceBook | null
    // Throwing here, before anything is returned, keeps an answer without a list, such as an HTML
    // page, from being stored as the book.
    if (!Array.isArray(book?.list)) throw new Error('书本数据缺失')
    return book
  }
  // The span lies between one hour and just under two: a random 0.25 gives 4,500,000 ms.
  const book = () => rememberForAway(store, KEY, HOUR * (1 + Math.random()), fetchBook)

  return {
    book,
    async chapters(): Promise<ReferenceChapter[]> {
      const { list, audio_prefix, author_name, author_cover, chapters_book_id } = await book()
      const { chapter: texts } = await learning.book(chapters_book_id)
      // Both lists must have the same order. With two chapters and one text, the second gets id
      // undefined. Prefix 'x/' and audio '1' make 'x/1'.
      return list.map((chapter, index) => ({ ...chapter, audio: audio_prefix + chapter.audio, author_name, author_cover, id: texts[index]?.id }))
    },
  }
}

export const referenceBookService = createReferenceBookService()
