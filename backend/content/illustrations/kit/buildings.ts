/*
 * Draws buildings as strings of SVG markup, with the ground at y 0 and everything above it
 * negative. They are centred on x 0, except for `wall` and `fence`, which start there and run to
 * the right for the width they are given. Parts are painted from back to front, so roofs usually
 * come after walls and posts and cover their upper ends. `eaves` is the shared roof of tower,
 * temple and city gate.
 */
import { cloth, disc, ink, line, shaded, shape } from './ink.ts'

/** A cottage, 100 wide and 88 high. By night its window is lit. */
export const house = ({ wall = ink.wall, roof = ink.roof, window = '#8a5a33', door = ink.wood }: { wall?: string, roof?: string, window?: string, door?: string } = {}) =>
  `${shape('M-44-50H44V0H-44Z', wall)}${shape('M-62-46Q-40-54-30-86H30Q40-54 62-46Z', roof)}${line('M-32-86H32', shaded(roof, 0.2), 6)}${shape('M-32-34H-8V-14H-32Z', window)}${line('M-20-34V-14M-32-24H-8', wall, 2.5)}${shape('M8-36H32V0H8Z', door)}${disc(27, -17, 2, '#ffdf8f')}`

/** A hut with a roof of straw. */
export const hut = (window = '#8a5a33') => house({ wall: '#f3dcb4', roof: '#d9a556', window })

/**
 * The roof reaches 12 beyond `width` on either side, from 24 above `y` to 3 below it. For y -46
 * and width 112 it is 136 wide, from -70 to -43, with a ridge of 80. The width must exceed 32, or
 * the ridge turns inside out.
 */
const eaves = (y: number, width: number, roof: string) => shape(`M${-width / 2 - 12} ${y - 4}Q${-width / 2 + 6} ${y - 8} ${-width / 2 + 16} ${y - 24}H${width / 2 - 16}Q${width / 2 - 6} ${y - 8} ${width / 2 + 12} ${y - 4}L${width / 2 + 8} ${y + 3}H${-width / 2 - 8}Z`, roof)

/** A tower with as many storeys as wanted, each 44 high. */
export function tower(storeys = 3, roof = '#2f7f74', wall: string = ink.wall): string {
  // Index 0 is the lowest storey, so each one is painted over the roof beneath it.
  const drawn = Array.from({ length: storeys }, (_, index) => {
    // The third storey has y -104 and width 64. Six storeys fit this narrowing; a seventh would be
    // only 8 wide, less than the posts' margins.
    const [y, width] = [-16 - index * 44, 92 - index * 14]
    // Four posts, 7 in from the edges: for width 92 at -39, -13, 13 and 39.
    const posts = [0, 1 / 3, 2 / 3, 1].map(part => `M${-width / 2 + 7 + part * (width - 14)} ${y}v-24`).join('')
    // The roof comes last, to hide the tops of the posts.
    return shape(`M${-width / 2} ${y}v-24h${width}v24Z`, wall) + line(posts, cloth.coral, 4.5) + line(`M${-width / 2 - 2} ${y - 3}h${width + 4}`, cloth.coral, 3.5) + eaves(y - 22, width + 12, roof)
  })
  // For three storeys -148, while the highest roof ends at -150: the tip starts at -146, sunk into
  // it.
  const top = -16 - storeys * 44
  return `${shape('M-60-18H60L68 0H-68Z', ink.stone)}${drawn.join('')}${shape(`M-14 ${top + 2}L0 ${top - 16}L14 ${top + 2}Z`, roof)}`
}

export const pavilion = (roof = '#2f7f74') => `${shape('M-46-6H46V0H-46Z', ink.stone)}${line('M-32-6V-44M32-6V-44M-12-6V-44M12-6V-44', cloth.coral, 5)}${line('M-32-16H32', cloth.coral, 3.5)}${shape('M-54-40Q-18-50 0-78 18-50 54-40L48-34H-48Z', roof)}${disc(0, -80, 5, cloth.sun)}`

/**
 * The upper roof reaches down to -63 and the lower one up to -70, so the upper must be painted
 * last.
 */
export const temple = (wall = '#f0c16a', roof = '#4c5f6a') => `${shape('M-60-8H60V0H-60Z', ink.stone)}${shape('M-48-48H48V-8H-48Z', wall)}${shape('M-10-36H10V-8H-10Z', '#8c4636')}${line('M-30-46V-8M30-46V-8', '#b5523f', 5)}${eaves(-46, 112, roof)}${shape('M-30-70H30V-62H-30Z', wall)}${eaves(-66, 72, roof)}`

/** A bridge with one arch, 160 wide. The water stands at its foot. */
export const bridge = (colour = '#e9e4d8') => `${shape('M-84 0C-60-44-30-56 0-56S60-44 84 0H40C34-24 18-34 0-34S-34-24-40 0Z', colour)}${line('M-76-14C-54-50-28-64 0-64S54-50 76-14', shaded(colour, 0.14), 5)}`

export const wall = (width: number, colour = '#fff6e4', height = 44) => `${shape(`M0 ${-height}H${width}V0H0Z`, colour)}${line(`M-4 ${-height}H${width + 4}`, ink.roof, 9)}`

/**
 * A post every 18: width 100 gives six, the last at 90, while the rails run on to 100.
 */
export const fence = (width: number, colour: string = ink.plank) =>
  line(Array.from({ length: Math.floor(width / 18) + 1 }, (_, index) => `M${index * 18} 0V-32`).join(''), colour, 5) + line(`M-4-23H${width}M-4-10H${width}`, shaded(colour, 0.1), 4)

/** The round tent of the grasslands, 110 wide. */
export const yurt = `${shape('M-50-36H50V0H-50Z', '#fffaf0')}${shape('M-56-34C-40-62-20-72 0-72S40-62 56-34Z', '#fffaf0')}${line('M-54-34H54', cloth.coral, 5)}${line('M-50-8H50', cloth.sky, 4)}${line('M-32-58Q0-50 32-58', cloth.sky, 4)}${shape('M-13-30H13V0H-13Z', '#b5523f')}${shape('M-12-72H12L8-80H-8Z', '#d9a556')}`

/** The gate of an old town between its walls, 200 wide. */
export const cityWall = `${shape('M-100-30H-90V-36H-78V-30H-66V-36H-54V-30H-42V-46H42V-30H54V-36H66V-30H78V-36H90V-30H100V0H-100Z', '#c9b08c')}${shape('M-14 0V-16A14 14 0 0 1 14-16V0Z', '#7a5f49')}${shape('M-30-62H30V-46H-30Z', '#b5523f')}${eaves(-58, 70, '#5d6f7a')}`

/** A soldier's tent with a light in it. */
export const tent = `${shape('M-50 0Q-14-30 0-74 14-30 50 0Z', '#e9dcc0')}${shape('M-16 0Q-4-24 0-50 4-24 16 0Z', '#ffc861')}${line('M0-74V-86', ink.wood, 4)}`

/** On its rock by the sea, 170 high. By night it shines. */
export const lighthouse = (lamp = '#8fd0e8') => `${shape('M-26 0-17-118H17L26 0Z', ink.white)}${shape('M-24-30-22-58H22L24-30ZM-19.5-88-17.5-116H17.5L19.5-88Z', cloth.coral)}${shape('M-14-124H14V-148H-14Z', lamp)}${line('M-24-120H24M-14-124V-148M14-124V-148M0-124V-148', ink.roof, 5)}${shape('M-21-146Q0-178 21-146Z', cloth.coral)}${shape('M-7 0V-14A7 7 0 0 1 7-14V0Z', ink.wood)}`
