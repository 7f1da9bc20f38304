import { computed, reactive, shallowRef } from 'vue'
import type { BookChapters } from '@/core/learning/chapterItem'
import type { TaskCompletionResult } from '@/core/points/service'
import type { ArticleCatalogEntry, ReaderEntry, TextbookArticle } from '@/study/lessons/article'
import type { ReadingRankRow } from '@/study/lessons/rankRow'
import { tokenizeArticle } from '@/study/lessons/paragraphs'
import type { PinyinRow } from '@/study/text/cells'
import { indexTimings, type TimedText } from '@/study/text/timing'
import { toUnits } from './playlist'

type Timing = TimedText[][]

const VIDEO: ArticleCatalogEntry = { name: '视频', type: 'video' }
const TEXT: ArticleCatalogEntry = { name: '原文', type: 'full_text' }

/** The timed items carry the words; each takes the next entry of the text's pinyin. */
function timedRows(timing: Timing, pinyin: readonly string[] = []): PinyinRow[] {
  let next = 0
  return timing.map(items => items.map(({ text }) => ({ text, py: pinyin[next++] ?? '' })))
}

/** The text that is listened to: its words, who reads it, and where it stands in its book. */
export function createListeningText() {
  const article = shallowRef<TextbookArticle | null>(null)
  const book = shallowRef<BookChapters | null>(null)
  const krc = shallowRef<Timing>([])

  return reactive({
    article,
    book,
    /** The model readers, and who is heard. */
    examples: shallowRef<ReaderEntry[]>([]),
    current: shallowRef<ReaderEntry | null>(null),
    /** When the current reader reads what; empty when nobody has timed it. */
    krc,
    timings: computed(() => indexTimings(krc.value)),
    rows: computed(() => krc.value.length ? timedRows(krc.value, article.value?.text_py) : article.value ? tokenizeArticle(article.value) : []),
    /** The pupils who read it best. */
    ranks: shallowRef<ReadingRankRow[]>([]),
    reward: shallowRef<TaskCompletionResult | null>(null),
    /** The tabs. */
    catalogs: computed(() => article.value ? [...article.value.has_video === 1 ? [VIDEO] : [], TEXT, ...article.value.catalogs ?? []] : []),
    chapters: computed(() => toUnits(book.value?.chapter ?? [])),
  })
}

export type ListeningText = ReturnType<typeof createListeningText>
