import type { WordUnit } from '@/literacy/chapters/answers'

type Id = number | string

/** A station of the road: a chapter's signpost, or a lesson to be played. */
export interface ChapterPathItem {
  id: Id
  name: string
  isChapter: boolean
  /** Place of the chapter that it belongs to, from 0. */
  parentChapterIndex: number
  /** The lesson is finished. */
  complete: boolean
  article_id?: Id
  /** Height within the stretch, in per cent. */
  bottom: number
}

/** A straight piece of the road. It leans to the side that it is named after. */
export interface ChapterPathSection { side: 'right' | 'left', list: ChapterPathItem[] }

const STATIONS = 5

/** The name without what follows its first blank. */
const shortName = (name: string) => name.split(' ')[0] || name

/** Lays a textbook's chapters and lessons along a road that climbs the screen; its topmost stretch comes first. */
export function buildChapterPathSections(chapters: readonly WordUnit[], finished: readonly Id[], idField: 'id' | 'article_id' = 'id'): ChapterPathSection[] {
  const done = new Set(finished.map(String))
  const stations = chapters.flatMap(({ id, name, children = [] }, parentChapterIndex) => [
    { id, name: shortName(name), isChapter: true, parentChapterIndex, complete: false },
    ...children.map(lesson => ({
      id: lesson.id,
      name: lesson.name,
      isChapter: false,
      parentChapterIndex,
      complete: done.has(String(lesson[idField])),
      article_id: lesson.article_id,
    })),
  ])
  const sections: ChapterPathSection[] = []
  for (let start = 0; start < stations.length; start += STATIONS) {
    const list = stations.slice(start, start + STATIONS).map((station, place) => ({ ...station, bottom: 20 * place - 2 }))
    sections.unshift({ side: sections.length % 2 ? 'left' : 'right', list: list.reverse() })
  }
  return sections
}
