import { HEIGHT, ink, line, shaded, shape, WIDTH } from './ink.ts'

/** A wall, and the floor from `y` down. */
export const room = (wall = '#fdeccb', floor = '#e3b47c', y = 250) => `<rect width="${WIDTH}" height="${HEIGHT}" fill="${wall}"/>${shape(`M0 ${y}H${WIDTH}V${HEIGHT}H0Z`, floor)}`

/** What is seen through an opening, measured from its own corner; nothing of it stands out. */
export const view = (x: number, y: number, width: number, height: number, ...parts: string[]) =>
  `<svg x="${x}" y="${y}" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${parts.join('')}</svg>`

/** A window with two panes, and what is seen through it. */
export const windowPane = (x: number, y: number, width: number, height: number, ...parts: string[]) =>
  view(x, y, width, height, ...parts) + line(`M${x} ${y}h${width}v${height}h${-width}ZM${x + width / 2} ${y}v${height}`, ink.plank, 8)

/** A table from edge to edge, with whoever sits at it behind. */
export const counter = (y: number, colour: string = ink.plank) => shape(`M0 ${y}H${WIDTH}V${HEIGHT}H0Z`, shaded(colour)) + shape(`M0 ${y}H${WIDTH}v14H0Z`, colour)
