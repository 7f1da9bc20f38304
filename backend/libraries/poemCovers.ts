import { isHanzi, type Text } from '../content/texts.ts'
import { line, page, write } from './documents/drawing.ts'

const [WIDTH, HEIGHT] = [104, 128]
const CLOTHS = ['#2f9d84', '#4a8fc2', '#8a74cf', '#d9803f', '#cf6a5c']
/** Longer titles end with their first words. */
const MOST = 4
const SIZE = 23

/** A poem as an old book, bound with thread, its title on a white label. So no two in a list look the same. */
export function coverOf({ id, title }: Text): string {
  const characters = [...title[0].split(/[·（]/)[0]!].filter(isHanzi).slice(0, MOST)
  const stitches = [20, 49, 78, 107].map(y => line(86, y, WIDTH, y, '#ffffff', 1.5)).join('')
  return page(WIDTH, HEIGHT, `<rect x="16" y="12" width="36" height="104" rx="3" fill="#fffdf6"/>
    ${characters.map((character, index) => write(34, 64 + (index - characters.length / 2 + 0.82) * (SIZE + 1), character, { size: SIZE, anchor: 'middle' })).join('')}
    ${line(86, 0, 86, HEIGHT, '#ffffff', 1.5)}${stitches}`, CLOTHS[id % CLOTHS.length])
}
