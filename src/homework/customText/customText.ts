import type { ApiClient } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import type { ReciteCell } from '@/reading/recite/blanks'
import { oneSpaced } from '@/study/lessons/paragraphs'
import type { AssessmentSection } from '@/study/lessons/sections'
import { groupParagraphs, zipPinyin } from '@/study/text/cells'

/** A text that a teacher wrote for the class. */
export interface CustomHomeworkText { title: string, full_text: string[] }

export class CustomHomeworkTextClient {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async article(homeworkId: string): Promise<CustomHomeworkText> {
    const { data } = await this.client.request('/api/teach/homework/full/text', { homework_id: homeworkId })
    if (!Array.isArray(data?.full_text)) throw new Error('练习内容加载失败，请重试')
    return { title: data.title ?? '', full_text: data.full_text.filter(line => typeof line === 'string') }
  }
}

/** What such a text earns once it is handed in. */
export const customPointsTask = (mode: string) => mode === 'recite' ? 'teach_yw_custom_recite' : 'teach_yw_custom_read'

/** Each is read in one go. Here the marks are sent along, too. */
export function practiceSections(lines: readonly string[]): AssessmentSection[] {
  const sections = groupParagraphs(zipPinyin(lines.filter(line => line.trim()), []))
  // The speech service can't score what has no Chinese.
  if (!sections.length || !sections.every(({ refText }) => refText)) throw new DeadEnd('练习内容为空，请重新选择')
  return sections.map(({ section, s_arr, s_text_py }) => ({ refText: section, refMap: {}, s_arr, s_text_py }))
}

const SHOWN = '，。()|'

/** A line as those see it who know it by heart: only what divides it stays. */
export const blankedLine = (line: string): ReciteCell[] =>
  [...oneSpaced(line)].map(character => SHOWN.includes(character) ? { text: character, hidden: false, space: false } : { text: '', hidden: true, space: false })
