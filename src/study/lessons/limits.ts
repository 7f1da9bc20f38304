import type { TextbookArticle } from './article'

/** The longest recording of one section, in milliseconds. */
export function assessmentDurationMs({ pinyin_text, is_short_article }: Pick<TextbookArticle, 'pinyin_text' | 'is_short_article'>): number {
  if (pinyin_text?.length) return 59_000
  return is_short_article ? 119_000 : 239_000
}
