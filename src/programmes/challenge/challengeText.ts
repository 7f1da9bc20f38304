import { uniquePositiveIds } from '@/study/lessons/ids'
import type { PinyinRow } from '@/study/text/cells'
import { hanziOnly, isHanzi } from '@/study/text/hanzi'
import type { PkArticle } from './answers'

/** With fewer syllables than this part of the characters, most would stand above the wrong one. */
const ENOUGH = 0.8

const asList = <T>(value: T | T[] | undefined): T[] => value === undefined ? [] : [value].flat() as T[]

function syllablesOf(pinyin: unknown): string[] {
  return asList(pinyin).flatMap(entry => typeof entry === 'string' ? entry.split(/[\s,，]+/).filter(Boolean) : [''])
}

/** The paragraphs that were read, line by line with their pinyin. */
export function buildChallengeText(article: PkArticle | undefined): PinyinRow[] {
  const paragraphs = asList(article?.full_text ?? article?.content)
  const syllables = syllablesOf(article?.text_py)
  const count = hanziOnly(paragraphs.join('')).length
  const pinyin = syllables.length < ENOUGH * count ? [] : syllables
  const chosen = uniquePositiveIds(article?.read_sections)

  // The syllables run through the whole article, also through the paragraphs that weren't read.
  let next = 0
  const rows = paragraphs.map(paragraph => paragraph.split('\n').map(line =>
    Array.from(line, text => ({ text, py: isHanzi(text) ? pinyin[next++] ?? '' : '' }))))
  return rows.filter((_, index) => !chosen.length || chosen.includes(index + 1)).flat()
}
