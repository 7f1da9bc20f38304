// What the pictures of the games are made of: cards with a character, stars, confetti. Letters are written with the app's own Kai font.
import { artwork, inside, KAI, savePng } from './drawing.mjs'

/** Paths count from the back end's folder of pictures. */
export const save = (path, width, height, scale, drawing) =>
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`, width * scale, `assets/${path}`, KAI)

export const letter = (x, y, size, colour, character, turn = 0) =>
  `<text transform="translate(${x} ${y}) rotate(${turn})" font-family="Voxbell Kai" font-size="${size}" fill="${colour}" text-anchor="middle">${character}</text>`

/** The Kai font has no bold letters. */
export const title = (x, y, size, colour, words) =>
  `<text x="${x}" y="${y}" font-family="Voxbell Kai" font-size="${size}" fill="${colour}" stroke="${colour}" stroke-width="${size / 22}" stroke-linejoin="round" text-anchor="middle">${words}</text>`

export const star = (x, y, scale, turn = 0) => `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale}) translate(-24 -24)">${inside(artwork('rewards/star-on'))}</g>`

/** The same confetti every time. */
export function confetti(width, height, count, isFree) {
  const colours = ['#ff7f6b', '#4fb3ef', '#00ba93', '#9b84e8', '#ffc53d']
  const places = Array.from({ length: count }, (_, i) => [Math.round(i * 0.7549 % 1 * width), Math.round(i * 0.5698 % 1 * height)])
  return places.filter(([x, y]) => isFree(x, y)).map(([x, y], i) => i % 2
    ? `<rect x="${x}" y="${y}" width="5" height="13" rx="2.5" fill="${colours[i % 5]}" transform="rotate(${i * 47} ${x} ${y})"/>`
    : `<circle cx="${x}" cy="${y}" r="4" fill="${colours[i % 5]}"/>`).join('')
}

export const card = (x, y, size, colour, character, turn = 0, ink = '#333') => `<g transform="translate(${x} ${y}) rotate(${turn})">
  <rect x="${-size / 2}" y="${-size / 2 + 2.5}" width="${size}" height="${size}" rx="${size / 5}" fill="#000" opacity=".13"/>
  <rect x="${-size / 2}" y="${-size / 2}" width="${size}" height="${size}" rx="${size / 5}" fill="${colour}"/>${letter(0, size * 0.27, size * 0.72, ink, character)}</g>`
