import type { AssessedWord } from '../speech/result'
import { phrasesIn } from './cells'
import { escapeRichText } from './richText'

type Rating = 'error' | 'warn' | 'normal' | 'excellent'

/** What the reports colour of a text. */
export interface AssessedArticle {
  title?: string
  author?: string
  author_age?: string
  category?: string
  style?: string
  full_text?: readonly string[]
  /** The lines of each exercise, which then count as one paragraph. */
  pinyin_text?: readonly { text: readonly string[] }[]
}

type Word = Pick<AssessedWord, 'Word' | 'SuggestedScore'> & Partial<AssessedWord>

export interface AssessedTextAnalysis {
  /** Markup of the whole text. */
  content: string
  /** The words that were read just well enough, each once. */
  warn: string[]
  error_count: number
  warn_count: number
  normal_count: number
  excellent_count: number
}

interface Mark { start: number, end: number, rating: Rating, word: Word }

export const ratingColors = Object.freeze({ error: '#EB4713', warn: '#F2B501', normal: '#03D16B', excellent: '#000000' })

export const leftOutColor = '#7B8794'

const looks: Record<string, [letters: string, line: string]> = {
  [ratingColors.error]: ['var(--wrong)', 'solid'],
  [ratingColors.normal]: ['var(--green-deep)', 'dotted'],
  [leftOutColor]: ['var(--ink-faint)', 'dashed'],
}

/** How a character is shown that was rated: as in `ratings.css`, but an underline would run below its pinyin, too. */
export function ratingStyle(color?: string) {
  const look = color && looks[color]
  return look ? { color, '-webkit-text-fill-color': look[0], borderBottom: `.08em ${look[1]}`, marginBottom: '-.08em' } : undefined
}

/** For the remarks on tone and rhythm of a poem. */
export const reportCommentColors = Object.freeze({ good: '#00A887', fair: '#F2B501', poor: '#EB4713' })

const SHOWN_AS_WRONG_BELOW = 80

const rate = (score: number): Rating => score <= 60 ? 'error' : score <= 70 ? 'warn' : score <= 85 ? 'normal' : 'excellent'

/** The order of the paragraph that each line of the text belongs to, as the pupil chose from them. Empty lines can't be chosen. */
function ordersOf({ full_text = [], pinyin_text }: AssessedArticle): number[] {
  if (pinyin_text?.length) return pinyin_text.flatMap(({ text }, index) => text.map(() => index + 1))
  let order = 0
  return full_text.map(line => line ? ++order : 0)
}

/** The text with blanks in place of what wasn't read, so that no word is found there. */
function textThatWasRead(article: AssessedArticle, chosen: readonly number[]): string {
  const orders = ordersOf(article)
  return (article.full_text ?? [])
    .map((line, index) => !chosen.length || chosen.includes(orders[index]!) ? line : '\0'.repeat(line.length))
    .join('\n')
}

/** Finds each word behind the one before it. A word that is missing once isn't searched again. */
function createFinder(text: string) {
  const missing = new Set<string>()
  let cursor = 0
  return (word: string): number => {
    const start = missing.has(word) ? -1 : text.indexOf(word, cursor)
    if (start < 0) missing.add(word)
    else cursor = start + word.length
    return start
  }
}

function appearance({ rating, word }: Mark, mode: string): { name: string, style: string, isWrong?: boolean } {
  const score = Number(word.SuggestedScore)
  if (word.type === 'delete') return { name: 'missing-char', style: `color:${leftOutColor};border-bottom:2px dashed #9AA7B2;` }
  if (word.type === 'replace' || (score >= 0 && score < SHOWN_AS_WRONG_BELOW)) return { name: 'wrong-char', style: `color:${ratingColors.error}`, isWrong: true }
  const isPlain = mode === 'recite' && (rating === 'warn' || rating === 'normal')
  return { name: rating, style: `color:${isPlain ? 'inherit' : ratingColors[rating]}` }
}

function markHtml(text: string, mark: Mark, mode: string, isPoem: boolean): string {
  const { name, style, isWrong } = appearance(mark, mode)
  const { rawPinyin, tonePinyin, pinyin } = mark.word
  const reading = rawPinyin || tonePinyin || pinyin
  const attributes = `class="${name}" style="${style}"`
  if (isWrong && isPoem && reading) return `<ruby ${attributes}>${escapeRichText(text)}<rt>${escapeRichText(reading)}</rt></ruby>`
  return `<span ${attributes}>${escapeRichText(text)}</span>`
}

function headHtml({ title, author, author_age }: AssessedArticle): string {
  const line = (name: string, style: string, text: string) => `<p class="${name}" style="${style}">${escapeRichText(text)}</p>`
  const era = author_age ? `【${author_age}】` : ''
  return (title ? line('title', 'font-size:44rpx;margin-bottom:5rpx;text-align:center', title) : '')
    + (author ? line('author', 'font-size:28rpx;margin-bottom:20rpx;text-align:center;color:#666', era + author) : '')
}

interface Reading {
  words?: readonly Word[]
  /** Orders of the paragraphs that were read; none for the whole text. */
  chosen?: readonly number[]
  mode?: 'read' | 'recite'
}

/** Colours a text by the scores of its characters and counts them by rating. */
export function renderAssessedText(article: AssessedArticle | null | undefined, { words = [], chosen = [], mode = 'read' }: Reading = {}): AssessedTextAnalysis {
  const { full_text: paragraphs = [], category = '', style } = article ?? {}
  const counts = { error: 0, warn: 0, normal: 0, excellent: 0 }
  const warn = new Set<string>()
  const marks: Mark[] = []
  const find = createFinder(textThatWasRead(article ?? {}, chosen))

  for (const word of words) {
    const text = String(word.Word ?? '').trim()
    const score = Number(word.SuggestedScore)
    if (!text || text === '*' || !Number.isFinite(score)) continue
    const rating = rate(score)
    counts[rating]++
    if (rating === 'warn') warn.add(text)
    const start = find(text)
    if (start >= 0) marks.push({ start, end: start + text.length, rating, word })
  }

  const isPoem = ['古诗', '古诗词'].includes(category)
  const isCentered = category === '古诗' || style === 'center'
  const look = (isCentered ? 'text-align:center;' : '') + (words.length ? '' : `color:${ratingColors.error};`)
  let begin = 0
  /** The next piece of the text. */
  function color(piece: string): string {
    let html = ''
    let written = 0
    for (const mark of marks.filter(({ start, end }) => end > begin && start < begin + piece.length)) {
      const from = Math.max(mark.start - begin, 0)
      const to = Math.min(mark.end - begin, piece.length)
      html += escapeRichText(piece.slice(written, from)) + markHtml(piece.slice(from, to), mark, mode, isPoem)
      written = to
    }
    begin += piece.length
    return html + escapeRichText(piece.slice(written))
  }
  const body = paragraphs.map((paragraph) => {
    const html = isCentered ? phrasesIn(paragraph).map(phrase => `<span class="phrase">${color(phrase)}</span>`).join('') : color(paragraph)
    begin++
    return `<p class="one_p" style="${look}">${html}</p>`
  })

  return {
    content: headHtml(article ?? {}) + body.join(''),
    warn: [...warn],
    error_count: counts.error,
    warn_count: counts.warn,
    normal_count: counts.normal,
    excellent_count: counts.excellent,
  }
}
