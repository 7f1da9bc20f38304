/*
 * Fetches the book list from a static file, checks its shape and keeps it in storage for a number
 * of hours drawn at each call. A malformed list throws before it can be stored. The loader made at
 * the end uses the app's own storage and fetch, and a caller can pass others.
 */
import { fetchJson } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'
import { storage } from '@/core/services'
import { rememberForAway } from '@/core/storage/remember'
import type { StorageService } from '@/core/storage/service'
import type { ExtraBookList } from './answers'

const FILE = `${urlBases.static}/qz-config/vxbl/extraBooks.json`
const KEY = 'extraBooks:list'
/**
 * In milliseconds. `load` multiplies it by a whole number from 4 to 8.
 */
const HOUR = 3_600_000

export const extraCover = (bookId: number): string => `${urlBases.cos}/yw-static/images/extra/${bookId}.png`

interface Parts {
  store?: Pick<StorageService, 'getCache' | 'setCache'>
  fetchFile?: (address: string) => Promise<unknown>
  random?: () => number
}

/** The list of books for reading outside school, kept for some hours. */
export function createExtraBooksLoader({ store = storage, fetchFile = fetchJson, random = Math.random }: Parts = {}) {
  async function fetchList(): Promise<ExtraBookList> {
    const list = await fetchFile(FILE) as ExtraBookList | null
    // Null is refused here too. Whoever gets the list can rely on both groups being arrays.
    if (!Array.isArray(list?.must_read) || !Array.isArray(list.classical)) throw new Error('课外阅读书单无效')
    return list
  }

  // Not everybody's copy ends at the same time.
  return { load: () => rememberForAway(store, KEY, HOUR * Math.floor(5 * random() + 4), fetchList) }
}

export const extraBooksLoader = createExtraBooksLoader()
