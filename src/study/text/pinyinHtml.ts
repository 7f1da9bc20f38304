import { annotateLine, groupParagraphs, type PinyinRow, type TextSection, zipPinyin } from './cells'
import { isHanzi } from './hanzi'
import { escapeRichText } from './richText'

/** Title and author lines, and how the text is set. */
export interface PinyinHtmlOptions {
  title?: string
  titlePinyin?: readonly string[]
  author?: string
  authorPinyin?: readonly string[]
  authorAge?: string
  authorAgePinyin?: readonly string[]
  centered?: boolean
}

interface PinyinArticle extends PinyinHtmlOptions { fullText: readonly string[], textPinyin: readonly string[] }

export interface PinyinSection extends Omit<TextSection, 's_text_py'> { checked: true, section_html: string }

const block = (classes: string, content: string) => `<div class="${classes}">${content}</div>`

// Whether a text is Chinese is asked before it is escaped: the entities are not.
export function pinyinCellHtml(text: string, pinyin = ''): string {
  if (!isHanzi(text)) return block('item symbol', block('sup', '&nbsp;') + block('sub', escapeRichText(text)))
  return block('item', block(pinyin.length > 4 ? 'sup-long' : 'sup', escapeRichText(pinyin)) + block('sub', escapeRichText(text)))
}

const cellsHtml = (cells: PinyinRow) => cells.map(({ text, py }) => pinyinCellHtml(text, py)).join('')

/** A title, an author or an era. Only its Chinese characters take entries of the pinyin list. */
export function pinyinTextHtml(text = '', pinyin: readonly string[] = [], bracketed = false): string {
  if (!text) return ''
  if (!pinyin.length) return escapeRichText(bracketed ? `【${text}】` : text)
  const cells = cellsHtml(annotateLine(text, pinyin))
  return bracketed ? pinyinCellHtml('【') + cells + pinyinCellHtml('】') : cells
}

/** A text with pinyin above its characters, as markup for pages that show rich text. */
export function renderPinyinHtml(rows: readonly PinyinRow[], options: PinyinHtmlOptions = {}): string {
  const { title, titlePinyin, author, authorPinyin, authorAge, authorAgePinyin, centered } = options
  const heading = title ? block('chap title', pinyinTextHtml(title, titlePinyin)) : ''
  const byline = author ? block('chap author', pinyinTextHtml(authorAge, authorAgePinyin, true) + pinyinTextHtml(author, authorPinyin)) : ''
  const indent = centered ? '' : block('indent', '')
  return heading + byline + rows.map(row => block('chap', indent + cellsHtml(row))).join('')
}

/** Without a limit the whole text is one section. The first one carries title and author. */
export function buildPinyinSections(article: PinyinArticle, limit = 999_999): PinyinSection[] {
  const { fullText, textPinyin, ...options } = article
  return groupParagraphs(zipPinyin(fullText, textPinyin), limit).map(({ s_text_py, ...section }, index) => ({
    ...section,
    checked: true,
    section_html: renderPinyinHtml(s_text_py, index ? { centered: options.centered } : options),
  }))
}
