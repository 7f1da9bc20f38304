import type { ApiClient } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import type { ReciteCell } from '@/reading/recite/blanks'
import { oneSpaced } from '@/study/lessons/paragraphs'
import type { AssessmentSection } from '@/study/lessons/sections'
import { groupByLength, zipPinyin } from '@/study/text/cells'
import { isHanzi } from '@/study/text/hanzi'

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

/** Letters and digits, unless they say how a character is to be read, as in 好(hao3). */
const FOREIGN = /([\u4e00-\u9fa5]\([a-zü]+[1-5]\))|(?![\u4e00-\u9fa5])[\p{L}\p{M}\p{N}]/gu

/** The speech service can't score what isn't Chinese. Here the marks are sent along, too. */
const toBeRead = (lines: readonly string[]) => lines.filter(isHanzi).join('').replace(FOREIGN, '$1')

/** What has no Chinese, such as pinyin, stays with the line below it, and the last lines with the one above. */
function bindForeign(lines: readonly string[]): string[][] {
  const groups: string[][] = []
  lines.forEach((line, index) => {
    if (!index || isHanzi(lines[index - 1]!) && lines.slice(index).some(isHanzi)) groups.push([])
    groups.at(-1)!.push(line)
  })
  return groups
}

/** Each is read in one go. */
export function practiceSections(lines: readonly string[]): AssessmentSection[] {
  if (!lines.some(isHanzi)) throw new DeadEnd('练习内容为空，请重新选择')
  const bound = bindForeign(lines.filter(line => line.trim()))
  return groupByLength(bound, group => Array.from(toBeRead(group)).length).map((groups) => {
    const s_arr = groups.flat()
    return { refText: toBeRead(s_arr), refMap: {}, s_arr, s_text_py: zipPinyin(s_arr, []) }
  })
}

const SHOWN = '，。()|'

/** A line as those see it who know it by heart: only what divides it stays. */
export const blankedLine = (line: string): ReciteCell[] =>
  [...oneSpaced(line)].map(character => SHOWN.includes(character) ? { text: character, hidden: false, space: false } : { text: '', hidden: true, space: false })
