import { at, disc, each, ink, leaf, line, oval, petal, shaded, shape } from './ink.ts'

/** A round tree; with another colour it is a maple or stands in blossom. */
export const tree = (colour = leaf.full, dots = '') => `${line('M0 0V-62M0-34-16-56M0-40 15-60', ink.bark, 9)}
  ${disc(-24, -74, 25, shaded(colour, 0.07))}${disc(24, -76, 24, shaded(colour, 0.07))}${disc(0, -94, 31, colour)}${disc(-8, -68, 20, colour)}
  ${dots && each([[-26, -78], [-8, -104], [14, -88], [30, -74], [-6, -72], [18, -110]], disc(0, 0, 4.5, dots))}`

export const pine = (colour = leaf.deep) => `${line('M0 0C4-30-8-50 2-100', ink.bark, 10)}${line('M-2-52-34-62M0-72 34-82', ink.bark, 5)}
  ${oval(-36, -68, 32, 10, colour)}${oval(36, -88, 32, 10, colour)}${oval(2, -110, 36, 13, shaded(colour, -0.12))}`

/** A small fir, as on far slopes. */
export const fir = (colour = leaf.deep) => line('M0 0V-12', ink.bark, 6) + shape('M0-62 18-30H11L22-8H-22L-11-30H-18Z', colour)

const strand = (x: number, y: number, length: number, bend: number, colour: string) =>
  line(`M${x} ${y}q${bend} ${length * 0.4} ${bend * 0.6} ${length}`, colour, 4) + [0.35, 0.6, 0.85].map((part, index) =>
    oval(x + bend * (0.35 + part * 0.3) + (index % 2 ? 5 : -5), y + length * part, 3.2, 8, colour, index % 2 ? -30 : 30)).join('')

/** A whole willow; its twigs hang to the right when the wind comes from the left. */
export const willow = (colour = leaf.fresh, wind = 6) => `${line('M0 0C-6-40 6-70 0-110M0-70Q14-100 32-112M0-80Q-14-104-30-112', ink.bark, 9)}
  ${oval(-24, -114, 30, 17, shaded(colour, 0.06))}${oval(26, -114, 28, 16, shaded(colour, 0.06))}${oval(0, -122, 36, 22, colour)}${[[-46, -116, 66], [-32, -108, 84], [-15, -106, 66], [12, -106, 72], [28, -108, 88], [45, -116, 70]].map(([x, y, length]) => strand(x!, y!, length!, wind, colour)).join('')}`

/** Willow twigs that hang into the picture from above. */
export const twigs = (colour = leaf.fresh, lengths = [90, 130, 104, 70]) => lengths.map((length, index) => strand(index * 26, -4, length, 5, colour)).join('')

export const flower = (colour: string, heart = petal.gold) =>
  [0, 72, 144, 216, 288].map(turn => `<ellipse cy="-7" rx="5.5" ry="7" fill="${colour}" transform="rotate(${turn})"/>`).join('') + disc(0, 0, 4, heart)

/** A branch that grows from the left edge, with flowers on it. */
export const branch = (colour: string) => `${line('M0 0C40-8 70-34 130-30M62-20Q76-52 104-62M28-5Q50 12 84 10', ink.bark, 7)}
  ${each([[34, -12, 1.2], [62, -26, 1.5], [104, -62, 1.6], [130, -30, 1.4], [84, 10, 1.3], [88, -40, 1]], flower(colour))}`

/** A small flower on its stem. */
export const bloom = (colour: string, heart?: string) => line('M0 0V-18', leaf.full, 3.5) + shape('M0-4Q8-12 13-9 10-1 0-2Z', leaf.full) + at(0, -22, flower(colour, heart), 0.8)

export const bamboo = (height = 150, colour = leaf.full) => {
  const knots = Array.from({ length: Math.floor(height / 32) }, (_, index) => -26 - index * 32)
  return `${line(`M0 0V${-height}`, colour, 7)}${line(knots.map(y => `M-4 ${y}h8`).join(''), '#d8f3e6', 2.5)}
    ${knots.slice(1).map((y, index) => at(0, y, shape('M0 0Q14-14 32-6 18 6 0 0ZM0 0Q12 6 22 20 6 18 0 0Z', leaf.fresh), index % 2 ? -1 : 1)).join('')}`
}

/** A leaf of the lotus that lies on the water. */
export const pad = (colour = leaf.full) => `${oval(0, 0, 44, 13, colour)}${line('M-22 0H22M0-7V7', shaded(colour, 0.1), 2.5)}`
/** Where a stem comes out of the water. */
const waterline = '<ellipse rx="13" ry="3.5" fill="#fff" opacity=".5"/>'

/** A leaf of the lotus that stands above the water. */
export const lotusLeaf = (height = 70, colour = leaf.full) => `${waterline}${line(`M0 0V${-height}`, leaf.deep, 5)}
  <g transform="translate(0 ${-height})">${shape('M-46 2C-40-22 40-22 46 2 30 14 20 6 0 12-20 6-30 14-46 2Z', colour)}${line('M0 10V-8M0 10-24-4M0 10 24-4', shaded(colour, 0.12), 2.5)}</g>`
export const lotusFlower = (colour = petal.rose) => `${shape('M-30-24C-10-24 0-8 0 6-20 6-32-8-30-24ZM30-24C10-24 0-8 0 6 20 6 32-8 30-24Z', shaded(colour, -0.35))}${shape('M0-42C16-26 18-6 0 6-18-6-16-26 0-42Z', colour)}`
export const lotus = (height = 80, colour = petal.rose) => waterline + line(`M0 0V${-height}`, leaf.deep, 5) + at(0, -height, lotusFlower(colour))
export const bud = (height = 50, colour = petal.rose) => `${waterline}${line(`M0 0V${-height}`, leaf.deep, 5)}${shape(`M0 ${-height - 32}Q14 ${-height - 10} 0 ${-height + 4}Q-14 ${-height - 10} 0 ${-height - 32}Z`, colour)}`

/** Reeds or tall grass, bent by the wind. */
export const reeds = (colour = leaf.full, bend = 10) =>
  line(`M-14 0Q-14-30 ${bend - 16}-46M-5 0Q-4-40 ${bend}-66M5 0Q6-30 ${bend + 14}-54M13 0Q14-20 ${bend + 26}-32`, colour, 4.5)

/** Rice or wheat with full ears. */
export const grain = (colour = leaf.lime, ear = leaf.gold) => `${line('M-8 0Q-10-20-16-34M0 0V-40M8 0Q10-20 16-34', colour, 3.5)}${oval(-18, -38, 3.6, 9, ear, -24)}${oval(0, -46, 3.6, 9, ear)}${oval(18, -38, 3.6, 9, ear, 24)}`
/** It grows with its root in the earth. */
export const radish = `${shape('M-13 4C-14 24-4 34 0 52 4 34 14 24 13 4Z', '#fff3ee')}${shape('M-13 4Q0-4 13 4L12 14Q0 18-12 14Z', petal.rose)}${line('M0 2Q-2-16-16-24M0 2V-30M0 2Q2-16 16-24', leaf.full, 6)}`

/** A young plant with two leaves. */
export const seedling = (colour = leaf.fresh) => line('M0 0V-16', colour, 4) + shape('M0-14C0-28 12-34 24-32 24-20 14-12 0-14ZM0-14C0-26-10-32-21-30-21-20-12-12 0-14Z', colour)

/** A twig with red berries, worn on the day of the double ninth. */
export const dogwood = `${line('M0 0Q4-12 0-24M2-10 12-18', leaf.full, 3.5)}${disc(0, -24, 5, '#e0402c')}${disc(-7, -17, 5, '#e0402c')}${disc(13, -19, 5, '#e0402c')}`
