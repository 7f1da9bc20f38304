import type { ScoredWord } from '@/reading/report/records'
import { phrasesIn } from '@/study/text/cells'

/** Old records lack some of the scores. */
type Word = Partial<ScoredWord>

export type WordLevel = 'error' | 'warn' | 'normal' | 'excellent'

export interface WordScoreMarks {
  /** The text with its words marked. */
  text: string
  /** Words that were read just well enough, each once. */
  warn: string[]
  error_count: number
  warn_count: number
  normal_count: number
  excellent_count: number
}

export type ScoredArticle = Omit<WordScoreMarks, 'text'> & { /** Markup for a rich text. */ content: string }

interface Article {
  title?: string
  author?: string
  author_age?: string
  full_text?: readonly string[]
  category?: string
  style?: string
}

/** A word without a score counts as read well. */
function wordLevel(score: number): WordLevel {
  if (score <= 60) return 'error'
  if (score <= 70) return 'warn'
  return score <= 85 ? 'normal' : 'excellent'
}

/** Marks each word behind the one before it. What isn't found there doesn't count. */
export function markWordScores(text: string, words: readonly Word[]): WordScoreMarks {
  const counts = { error: 0, warn: 0, normal: 0, excellent: 0 }
  const warn = new Set<string>()
  // The search only moves on, so what is missing once stays missing.
  const missing = new Set<string>()
  const pieces: string[] = []
  let cursor = 0
  for (const { Word, SuggestedScore } of words) {
    const word = String(Word ?? '').trim()
    if (!word || word === '*' || missing.has(word)) continue
    const start = text.indexOf(word, cursor)
    if (start < 0) {
      missing.add(word)
      continue
    }
    const level = wordLevel(Number(SuggestedScore))
    counts[level]++
    if (level === 'warn') warn.add(word)
    pieces.push(text.slice(cursor, start), `<span class="${level}">${word}</span>`)
    cursor = start + word.length
  }
  return {
    text: pieces.join('') + text.slice(cursor),
    warn: [...warn],
    error_count: counts.error,
    warn_count: counts.warn,
    normal_count: counts.normal,
    excellent_count: counts.excellent,
  }
}

/** Stands between paragraphs while they are marked, so that no word reaches over their border. */
const BORDER = '\0'
/** The same between the phrases of a verse, where a line that is too long for the page breaks. */
const JOINT = '\x01'

const paragraph = (name: string, content = '') => content && `<p class="${name}">${content}</p>`

/** A text as it was read, every word in the colour of its level. */
export function buildScoredArticle({ title, author, author_age, full_text = [], category, style }: Article, words: readonly Word[]): ScoredArticle {
  const isCentered = category === '古诗' || style === 'center'
  const lines = isCentered ? full_text.map(line => phrasesIn(line).join(JOINT)) : full_text
  const { text, ...marks } = markWordScores(lines.join(BORDER), words)
  if (!words.length) return { ...marks, content: `<div class="error">${full_text.map(line => `<p>${line}</p>`).join('')}</div>` }
  const head = paragraph('title', title) + paragraph('author', author && (author_age ? `【${author_age}】` : '') + author)
  const phrases = (line: string) => line.split(JOINT).map(phrase => `<span class="phrase">${phrase}</span>`).join('')
  const body = text.split(BORDER).map(line => `<p class="one_p">${isCentered ? phrases(line) : line}</p>`).join('')
  return { ...marks, content: `${head}<div class="${isCentered ? 'chap-content' : ''}">${body}</div>` }
}

const entities: Record<string, string> = { lt: '<', gt: '>', nbsp: ' ', amp: '&', quot: '"' }

/** Texts that the server keeps as markup. */
export function markScoredMarkup(markup: string, words: readonly Word[]): ScoredArticle {
  const decoded = markup.replace(/&(lt|gt|nbsp|amp|quot);/gi, (_, name: string) => entities[name.toLowerCase()]!)
  const { text, ...marks } = markWordScores(decoded, words)
  return { ...marks, content: words.length ? text : `<div class="error">${decoded}</div>` }
}
