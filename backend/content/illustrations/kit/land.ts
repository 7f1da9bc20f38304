import { at, disc, HEIGHT, line, oval, shape, WIDTH } from './ink.ts'

interface Light { sky: string, glow: string, far: string, mid: string, near: string, water: string, ripple: string }

/** The colours of a season or an hour, which go together. */
export const light = {
  spring: { sky: '#dff3fa', glow: '#fff3c9', far: '#c3e9e0', mid: '#98dec6', near: '#62cba6', water: '#9adcf2', ripple: '#ffffff' },
  summer: { sky: '#d3f0f7', glow: '#ffe08a', far: '#a5dfd0', mid: '#66cbae', near: '#2fb592', water: '#7fd0ee', ripple: '#ffffff' },
  autumn: { sky: '#fff1d6', glow: '#ff9c7a', far: '#f3d3ae', mid: '#ecb77c', near: '#dc9a55', water: '#a6d7e0', ripple: '#ffffff' },
  winter: { sky: '#d5e8f3', glow: '#ffffff', far: '#e3f0f7', mid: '#eef6fa', near: '#ffffff', water: '#9fcbe2', ripple: '#ffffff' },
  dawn: { sky: '#ffe9dc', glow: '#ff8f70', far: '#f6c9bd', mid: '#a9dccb', near: '#6bc9a8', water: '#f6d5c3', ripple: '#ffffff' },
  dusk: { sky: '#ffdcc0', glow: '#f2674c', far: '#e8a78f', mid: '#b58a92', near: '#7b7a8f', water: '#f7b899', ripple: '#fff0d8' },
  rain: { sky: '#d3dfe4', glow: '#eef3f5', far: '#b7cfd0', mid: '#93c0b5', near: '#62ab95', water: '#a9cbd8', ripple: '#eaf4f7' },
  night: { sky: '#34447f', glow: '#ffe49a', far: '#46579a', mid: '#3d5485', near: '#2f5a72', water: '#4a64a8', ripple: '#ffe9b0' },
} satisfies Record<string, Light>

export const sky = ({ sky }: Light) => `<rect width="${WIDTH}" height="${HEIGHT}" fill="${sky}"/>`

/** Land from one edge to the other: it stands `left`, `middle` and `right` high and runs down to the picture's foot. */
export const ground = (colour: string, left: number, middle: number, right: number) =>
  shape(`M0 ${left}C100 ${left} 190 ${middle} 300 ${middle}S500 ${right} 600 ${right}V300H0Z`, colour)

/** A steep mountain with a rounded top, as they stand beside southern rivers. */
export const peak = (x: number, y: number, width: number, height: number, colour: string) =>
  shape(`M${x - width / 2} ${y}C${x - width * 0.4} ${y - height * 0.5} ${x - width * 0.22} ${y - height} ${x} ${y - height}S${x + width * 0.4} ${y - height * 0.5} ${x + width / 2} ${y}Z`, colour)

/** A pointed mountain, with snow on it if that has a colour. */
export function summit(x: number, y: number, width: number, height: number, colour: string, snow?: string): string {
  const cap = snow ? shape(`M${x} ${y - height}l${width * 0.15} ${height * 0.3}-${width * 0.07}-${height * 0.05}-${width * 0.07} ${height * 0.09}-${width * 0.08}-${height * 0.08}-${width * 0.08} ${height * 0.04}Z`, snow) : ''
  return shape(`M${x - width / 2} ${y}L${x - 6} ${y - height + 8}Q${x} ${y - height - 2} ${x + 6} ${y - height + 8}L${x + width / 2} ${y}Z`, colour) + cap
}

export const water = ({ water }: Light, y: number) => `<rect y="${y}" width="${WIDTH}" height="${HEIGHT - y}" fill="${water}"/>`

/** Short strokes of light on the water: x, y and length. */
export const ripples = (colour: string, ...places: [x: number, y: number, length: number][]) =>
  line(places.map(([x, y, length]) => `M${x} ${y}h${length}`).join(''), colour, 3.5)

/** Rings around something that swims or falls into the water. */
export const rings = (x: number, y: number, width: number, colour: string) =>
  [1, 0.6].map(part => `<ellipse cx="${x}" cy="${y}" rx="${width * part}" ry="${width * part * 0.26}" fill="none" stroke="${colour}" stroke-width="3"/>`).join('')

export const sun = (x: number, y: number, radius: number, colour: string) => disc(x, y, radius, colour)
export const moon = (x: number, y: number, radius = 30) => disc(x, y, radius + 12, '#52639f') + disc(x, y, radius, '#ffe49a')
export const crescent = (x: number, y: number, size = 1) => at(x, y, shape('M6-28A28 28 0 1 0 28 10 24 24 0 0 1 6-28Z', '#ffe49a'), size)

export const stars = (...places: [x: number, y: number, radius?: number][]) => places.map(([x, y, radius = 2.4]) => disc(x, y, radius, '#fff3c9')).join('')
/** A star with five points, for where stars are what is told of. */
export const star = (x: number, y: number, size = 1, turn = 0) =>
  at(x, y, '<path d="m0-12 3.6 7.6 8.4 1.1-6.1 5.8 1.5 8.3L0 6.8l-7.4 4 1.5-8.3L-12-3.3l8.4-1.1Z" fill="#ffe08a" stroke="#ffe08a" stroke-width="4" stroke-linejoin="round"/>', size, turn)

export const cloud = (x: number, y: number, size = 1, colour = '#ffffff') =>
  at(x, y, shape('M-46 0a17 17 0 0 1 2-34 30 30 0 0 1 54-12 23 23 0 0 1 34 14 16 16 0 0 1 2 32Z', colour), size)
/** Mist, or a long thin cloud. */
export const mist = (x: number, y: number, width: number, colour = '#ffffff', height = 14) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${height / 2}" fill="${colour}"/>`

const scattered = (count: number) => Array.from({ length: count }, (_, index) => [(index * 137.5 + 23) % WIDTH, (index * 83.3 + 17) % HEIGHT] as const)

export const rain = (colour = '#ffffff', count = 34) => line(scattered(count).map(([x, y]) => `M${x.toFixed(0)} ${y.toFixed(0)}l-5 15`).join(''), colour, 2.5)
export const snowfall = (count = 34) => scattered(count).map(([x, y], index) => disc(Math.round(x), Math.round(y), index % 3 ? 3 : 4.5, '#ffffff')).join('')

/** Leaves or petals in the air. */
export const drifting = (colour: string, ...places: [x: number, y: number, turn?: number][]) => places.map(([x, y, turn = 20]) => oval(x, y, 6, 3, colour, turn)).join('')

/** Tufts of grass on the ground. */
export const grass = (colour: string, ...places: [x: number, y: number, size?: number][]) =>
  places.map(([x, y, size = 1]) => at(x, y, line('M-7-11Q-5-4-2 0M0-15V0M8-11Q5-4 2 0', colour, 3.5), size)).join('')

export const rock = (x: number, y: number, size = 1, colour = '#b9c3c7') =>
  at(x, y, shape('M-34 0C-36-16-24-28-8-28 10-32 34-20 34 0Z', colour) + shape('M-8-28C10-32 34-20 34 0H12C16-14 6-24-8-28Z', '#a3b0b5'), size)

export const path = (d: string, colour = '#fff0cf') => shape(d, colour)

/** A row of waves from one edge to the other. */
export const waves = (y: number, colour = '#ffffff', width = 5) => line(`M-20 ${y}q20-16 40 0${'t40 0'.repeat(15)}`, colour, width)

/** The river of stars across the night. */
export const milkyWay = `${shape('M190 0H330C300 70 350 130 400 190 420 220 420 260 420 300H290C290 250 270 220 240 180 200 130 180 70 190 0Z', '#52639f')}${shape('M220 0H296C276 70 320 130 366 190 386 220 390 260 390 300H322C322 250 300 216 270 180 230 130 206 70 220 0Z', '#7283bd')}${stars([250, 40], [262, 110, 3], [300, 160], [340, 220, 3], [350, 270], [280, 76], [330, 190], [236, 66], [310, 130], [372, 244], [296, 200])}`
