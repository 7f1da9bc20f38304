import type { ApiClient } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import { hanziOnly } from '@/study/text/hanzi'
import { groupParagraphs, zipPinyin } from '@/study/text/cells'

/** A text that a teacher wrote for the class. */
export interface CustomHomeworkText { title: string, full_text: string[] }

export class CustomHomeworkTextClient {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async article(homeworkId: string): Promise<CustomHomeworkText> {
    const { data } = await this.client.request<Partial<CustomHomeworkText> | null>('/api/teach/homework/full/text', { homework_id: homeworkId })
    if (!Array.isArray(data?.full_text)) throw new Error('练习内容加载失败，请重试')
    return { title: data.title ?? '', full_text: data.full_text.filter(line => typeof line === 'string') }
  }
}

/** What is read in one go. */
export interface PracticeSection { section: string, lines: string[] }

export function practiceSections(lines: readonly string[]): PracticeSection[] {
  const written = lines.filter(line => line.trim())
  const sections = groupParagraphs(zipPinyin(written, [])).map(({ section, s_arr }) => ({ section, lines: s_arr }))
  // The speech service can't score what has no Chinese.
  if (!sections.length || !sections.every(({ section }) => hanziOnly(section))) throw new DeadEnd('练习内容为空，请重新选择')
  return sections
}

const SHOWN = '，。()|'

/** A line as those see it who know it by heart: only what divides it stays. */
export const blankedLine = (line: string): string[] => [...line.replace(/\s+/g, ' ')].map(character => SHOWN.includes(character) ? character : '')
