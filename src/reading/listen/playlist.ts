import type { ChapterItem } from '@/core/learning/chapterItem'
import { loopModes } from './choices'

interface CurrentText { id: number, group: string }

/** Books without units are shown as one unit of extra articles. */
export function toUnits(chapters: ChapterItem[]): ChapterItem[] {
  if (!chapters.length || chapters[0]!.children) return chapters
  const children = chapters.map(node => ({ ...node, name: String(node.title || node.name || ''), catalog: 'unit' }))
  return [{ id: 0, name: '', state: 'disable', children }]
}

const playable = (node: ChapterItem): ChapterItem[] =>
  node.children?.length ? node.children.flatMap(playable) : node.state === 'disable' ? [] : [node]

export const groupOf = ({ catalog }: ChapterItem): string => catalog === 'unit' ? 'extra' : 'textbook'

const isCurrent = ({ id, aid }: ChapterItem, current: CurrentText): boolean =>
  Number(id) === current.id || (current.group !== 'textbook' && Number(aid) === current.id)

/** What is played after the current text: the next of the whole list, or of its unit only. Both go round. */
export function nextInPlaylist(units: ChapterItem[], current: CurrentText, loop: number): ChapterItem | undefined {
  const playlist = units.map(playable).filter(leaves => leaves.length)
  const place = playlist.findIndex(leaves => leaves.some(leaf => isCurrent(leaf, current)))
  const unit = playlist[place]
  if (!unit) return
  const next = unit[unit.findIndex(leaf => isCurrent(leaf, current)) + 1]
  return next ?? (loop === loopModes.unit ? unit : playlist[(place + 1) % playlist.length]!)[0]
}
