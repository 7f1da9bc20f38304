// What everything else is drawn with. A picture is 600 units wide and 300 high.

export const [WIDTH, HEIGHT] = [600, 300]

export const line = (d: string, colour: string, width = 4) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
export const shape = (d: string, colour: string) => `<path d="${d}" fill="${colour}"/>`
export const disc = (x: number, y: number, radius: number, colour: string) => `<circle cx="${x}" cy="${y}" r="${radius}" fill="${colour}"/>`
export const oval = (x: number, y: number, rx: number, ry: number, colour: string, turn = 0) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${colour}"${turn ? ` transform="rotate(${turn} ${x} ${y})"` : ''}/>`

/** Puts a part down where its foot stands. With a negative size it looks the other way. */
export const at = (x: number, y: number, part: string, size = 1, turn = 0) =>
  `<g transform="translate(${x} ${y})${turn ? ` rotate(${turn})` : ''}${size === 1 ? '' : ` scale(${size} ${Math.abs(size)})`}">${part}</g>`

/** The same part in several places: x, y, and its size where it differs. */
export const each = (places: [x: number, y: number, size?: number][], part: string) => places.map(([x, y, size]) => at(x, y, part, size)).join('')

export const faint = (part: string, opacity = 0.5) => `<g opacity="${opacity}">${part}</g>`

/** A line of dashes: how long they are, and how far apart. */
export const dashed = (d: string, colour: string, width: number, dash: number, gap = dash) =>
  line(d, colour, width).replace('/>', ` stroke-dasharray="${dash} ${gap}"/>`)

/** A colour with some black in it, or with white where `amount` is negative. */
export function shaded(colour: string, amount = 0.12): string {
  const target = amount < 0 ? 255 : 0
  const parts = [1, 3, 5].map(place => Number.parseInt(colour.slice(place, place + 2), 16))
  return `#${parts.map(part => Math.round(part + (target - part) * Math.abs(amount)).toString(16).padStart(2, '0')).join('')}`
}

export const ink = { hair: '#4b3a2f', dark: '#333d42', skin: '#ffd9b8', cheek: '#ffb59f', white: '#ffffff', snow: '#f7fbfd', bark: '#8a5a33', wood: '#a8683a', plank: '#c98a4b', straw: '#e5b566', stone: '#b9c3c7', wall: '#fff6e4', roof: '#5d6f7a' }
export const cloth = { coral: '#ee6f5b', rose: '#ff9c86', sun: '#ffc53d', green: '#00a07e', mint: '#7fd6c0', sky: '#4f9fd6', navy: '#46629c', grape: '#8a72d3', white: '#fdfdfb', grey: '#8aa0ae', earth: '#b98a5c' }
export const leaf = { deep: '#007a60', full: '#00a07e', fresh: '#34c19c', light: '#8fdcb8', lime: '#b5dd7a', gold: '#ffc53d', orange: '#f59a3e', red: '#e9614d' }
export const petal = { rose: '#ff9c86', pale: '#ffd2c8', coral: '#ee6f5b', white: '#ffffff', gold: '#ffc53d' }
