import { at, cloth, disc, ink, line } from './ink.ts'

// What is heard, thought or written.

/** A noise, from the middle of three strokes to the right. */
export const noise = (x: number, y: number, size = 1, turn = 0, colour: string = cloth.coral) => at(x, y, line('M0-14 16-24M4 0H24M0 14 16 24', colour, 5), size, turn)

export const snoring = (x: number, y: number, colour: string = cloth.grey) => line(`M${x} ${y}h14l-14 16h14M${x + 24} ${y - 30}h20l-20 22h20`, colour, 4.5)

/** Two quavers. */
export const music = (x: number, y: number, size = 1, colour: string = ink.white) => at(x, y, line('M0 0V-30L24-36V-6', colour, 5) + disc(-5, 0, 7, colour) + disc(19, -6, 7, colour), size)

/** Characters, with the middle of their foot at this place. */
export const writing = (x: number, y: number, size: number, words: string, colour: string = ink.dark) => `<text x="${x}" y="${y}" font-size="${size}" fill="${colour}" text-anchor="middle">${words}</text>`
