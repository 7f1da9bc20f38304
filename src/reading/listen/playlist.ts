import { loopModes } from './choices'

/** An entry of a textbook's chapters. */
export interface PlaylistNode {
  id: number
  name?: string
  title?: string
  /** "disable" for what can't be played. */
  state?: string
  /** "unit" marks an extra article, whose id is the article's own. */
  catalog?: string
  /** The article behind a chapter. */
  aid?: number
  children?: PlaylistNode[]
}

interface CurrentText { id: number, group: string }

/** Books without units are shown as one unit of extra articles. */
export function toUnits(chapters: PlaylistNode[]): PlaylistNode[] {
  if (!chapters.length || chapters[0]!.children) return chapters
  const children = chapters.map(node => ({ ...node, name: String(node.title || node.name || ''), catalog: 'unit' }))
  return [{ id: 0, name: '', state: 'disable', children }]
}

const playable = (node: PlaylistNode): PlaylistNode[] =>
  node.children?.length ? node.children.flatMap(playable) : node.state === 'disable' ? [] : [node]

export const groupOf = ({ catalog }: PlaylistNode): string => catalog === 'unit' ? 'extra' : 'textbook'

const isCurrent = ({ id, aid }: PlaylistNode, current: CurrentText): boolean =>
  Number(id) === current.id || (current.group !== 'textbook' && Number(aid) === current.id)

/** What is played after the current text: the next of the whole list, or of its unit only. Both go round. */
export function nextInPlaylist(units: PlaylistNode[], current: CurrentText, loop: number): PlaylistNode | undefined {
  const playlist = units.map(playable).filter(leaves => leaves.length)
  const place = playlist.findIndex(leaves => leaves.some(leaf => isCurrent(leaf, current)))
  const unit = playlist[place]
  if (!unit) return
  const next = unit[unit.findIndex(leaf => isCurrent(leaf, current)) + 1]
  return next ?? (loop === loopModes.unit ? unit : playlist[(place + 1) % playlist.length]!)[0]
}
