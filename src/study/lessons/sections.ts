import { groupParagraphs, type PinyinRow } from '../text/cells'
import type { PinyinExercise, TextbookArticle } from './article'
import { oneSpaced, type PracticeParagraph, practiceParagraphs, tokenizeArticle } from './paragraphs'

/** One recording and its assessment. */
export interface AssessmentSection {
  refText: string
  /** From the words of the reference text to those that the pupil sees. */
  refMap: Record<string, string>
  /** Of a pinyin exercise; running text is assessed in the service's mode "chapter". */
  mode?: number
  zy_mode?: string
  /** The paragraphs as they are shown, and with pinyin. */
  s_arr: string[]
  s_text_py: PinyinRow[]
}

const MAPPED_MODE = 8

function exerciseSection({ text, refText, mode, zy_mode }: PinyinExercise, paragraph: PracticeParagraph): AssessmentSection {
  const reference = oneSpaced(String(refText ?? ''))
  const shown = paragraph.text.split(' ')
  const isMapped = mode === MAPPED_MODE || zy_mode === 'phoneme'
  return {
    refText: reference,
    refMap: isMapped ? Object.fromEntries(reference.split(' ').map((word, index) => [word, shown[index] ?? word])) : {},
    mode,
    zy_mode,
    s_arr: text,
    s_text_py: paragraph.rows ?? [],
  }
}

/** Divides what was chosen into recordings, in the order of the text. */
export function buildAssessmentSections(article: TextbookArticle, paragraphs: readonly PracticeParagraph[], selectedOrders: readonly number[]): AssessmentSection[] {
  const chosen = paragraphs.filter(({ order }) => selectedOrders.includes(order))
  const sections = article.pinyin_text?.length
    ? chosen.map(paragraph => exerciseSection(paragraph.exercise!, paragraph))
    : groupParagraphs(article.is_short_article ? tokenizeArticle(article) : chosen.map(({ tokens }) => tokens))
        .map(({ refText, s_arr, s_text_py }) => ({ refText, refMap: {}, s_arr, s_text_py }))
  // Where there is nothing to read, as in a last paragraph "……", a pupil could never finish.
  return sections.filter(({ refText }) => refText.trim())
}

/** The recordings in which the whole text is read. */
export function sectionsOfWhole(article: TextbookArticle): AssessmentSection[] {
  const paragraphs = practiceParagraphs(article)
  return buildAssessmentSections(article, paragraphs, paragraphs.map(({ order }) => order))
}
