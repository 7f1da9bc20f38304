import { isHanzi, type Text } from '../content/texts.ts'
import { line, page, write } from './documents/drawing.ts'

const [WIDTH, HEIGHT] = [104, 128]
const CLOTHS = ['#2f9d84', '#4a8fc2', '#8a74cf', '#d9803f', '#cf6a5c']
/** The most characters that one column of the label takes. */
const COLUMN = 5

/** A poem as an old book, bound with thread, its title on a white label. So no two in a list look the same. */
export function coverOf({ id, title }: Text): string {
  const characters = [...title[0].split(/[·（]/)[0]!].filter(isHanzi)
  const columns = characters.length > COLUMN ? 2 : 1
  const rows = Math.ceil(characters.length / columns)
  // As large as the label allows.
  const room = Math.min(24, 34 / columns, 100 / rows)
  // The first column stands on the right.
  const place = (index: number) => [34 + ((columns - 1) / 2 - Math.floor(index / rows)) * room, 64 + (index % rows - rows / 2 + 0.82) * room] as const
  const stitches = [20, 49, 78, 107].map(y => line(86, y, WIDTH, y, '#ffffff', 1.5)).join('')
  return page(WIDTH, HEIGHT, `<rect x="16" y="12" width="36" height="104" rx="3" fill="#fffdf6"/>
    ${characters.map((character, index) => write(...place(index), character, { size: room - 1, anchor: 'middle' })).join('')}
    ${line(86, 0, 86, HEIGHT, '#ffffff', 1.5)}${stitches}`, CLOTHS[id % CLOTHS.length])
}
