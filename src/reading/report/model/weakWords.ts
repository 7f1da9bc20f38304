import type { ViewToken } from '@/core/page/pageSession'
import type { TextbookArticle } from '@/study/lessons/article'
import type { Catalog, ChapterCatalog } from '@/study/lessons/catalog'
import { toneOf } from '@/study/text/tones'
import type { ReadReport, ScoredWord } from '../records'
import type { ReportContext } from './context'

/** A character to be practised again. */
export interface WeakWord {
  /** Among the lesson's new words; 0 when it isn't one of them. */
  id: number
  value: string
  py: string
  tone: number
  score: number
}

const MOST = 5
const WEAK_BELOW = 80
const ONE_HANZI = /^[\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff]$/

const isWeak = ({ Word, SuggestedScore: score, isUnreached }: ScoredWord) =>
  !isUnreached && ONE_HANZI.test(String(Word ?? '').trim()) && typeof score === 'number' && score >= 0 && score < WEAK_BELOW

function grouped<T>(entries: (readonly [string, T])[]): Map<string, T[]> {
  const groups = new Map<string, T[]>()
  for (const [key, value] of entries) {
    const group = groups.get(key)
    if (!group) groups.set(key, [value])
    else if (!group.includes(value)) group.push(value)
  }
  return groups
}

/** How each character is read in this text. Pinyin that doesn't fit the text says nothing. */
function readingsInText({ full_text = [], text_py = [] }: Partial<TextbookArticle>): Map<string, string[]> {
  const characters = Array.from(full_text.join(''))
  if (characters.length !== text_py.length) return new Map()
  return grouped(characters.map((character, index) => [character, text_py[index]!.normalize('NFC')] as const))
}

function newWords(catalog: Catalog | ChapterCatalog) {
  const entries = 'catalogs_arr' in catalog ? catalog.catalogs_arr : catalog.catalogs
  const words = entries.flatMap(({ type, data }) => type === 'new_words' ? [...data.level_one ?? [], ...data.level_two ?? []] : [])
  return grouped(words.filter(({ value, py }) => value && py).map(word => [word.value, word] as const))
}

function outsideTheLesson(word: ScoredWord, value: string, readings: readonly string[]): WeakWord {
  const py = word.rawPinyin || word.tonePinyin || word.pinyin || readings[0] || ''
  return { id: 0, value, py, tone: py ? toneOf(py) : Number(word.toneRef) || 0, score: word.SuggestedScore }
}

/** The characters that were read worst, each once, with the reading that they have in this text. */
export function pickWeakWords(words: readonly ScoredWord[], catalog: Catalog | ChapterCatalog, article: Partial<TextbookArticle>): WeakWord[] {
  const readings = readingsInText(article)
  const lesson = newWords(catalog)
  const taken = new Set<string | number>()
  const chosen: WeakWord[] = []
  const others: WeakWord[] = []

  for (const word of words.filter(isWeak).sort((a, b) => a.SuggestedScore - b.SuggestedScore)) {
    const value = word.Word.trim()
    if (taken.has(value)) continue
    const inText = readings.get(value) ?? []
    const known = lesson.get(value)
    if (!known) {
      taken.add(value)
      others.push(outsideTheLesson(word, value, inText))
      continue
    }
    const { id, py } = known.find(item => inText.includes(item.py.normalize('NFC'))) ?? known[0]!
    if (taken.has(id)) continue
    taken.add(value).add(id)
    chosen.push({ id, value, py, tone: toneOf(py), score: word.SuggestedScore })
    if (chosen.length === MOST) break
  }
  // A lesson of its own has words enough; a unit's further reading may bring others.
  return 'catalogs_arr' in catalog ? [...chosen, ...others].slice(0, MOST) : chosen
}

/** Finds the characters to be practised again. The mistake book learns of a reading by itself. */
export async function findWeakWords({ state, session, tools }: ReportContext, report: ReadReport, token: ViewToken): Promise<void> {
  const { wordscore = [], chapter_id, chapter } = report
  const catalogId = Number(chapter?.catalog_id)
  if (!wordscore.length || !(chapter_id || catalogId > 0)) return
  const isShown = () => session.valid(token)

  state.weakLoading = true
  try {
    const catalog = await (chapter_id ? tools.catalogs.article(chapter_id) : tools.catalogs.get(catalogId))
    if (isShown()) state.weakWords = pickWeakWords(wordscore, catalog, chapter ?? {})
  }
  catch {
    if (isShown()) state.weakWords = []
  }
  finally {
    if (isShown()) state.weakLoading = false
  }
}
