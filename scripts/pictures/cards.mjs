// Draws the pictures of the cards in the lower half of the home page:
//
//   node scripts/pictures/cards.mjs
//
// The results are committed. ffmpeg turns the poets into JPEG, which is what their address says.
import { spawnSync } from 'node:child_process'
import { rmSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { artwork, colours, drawing, inside, mascot, savePng, text } from './drawing.mjs'
import { poets, pupils } from './people.mjs'

/**
 * Builds each picture as an SVG string and hands it to savePng, which renders it to a PNG under
 * the back end's folder. Small helpers return SVG fragments, and larger ones such as the covers
 * and tiles wrap them in a canvas of fixed size. Within a picture the order of the fragments is
 * the stacking order, so what comes later covers what came before. The pictures don't depend on
 * each other; only the poets take a further step, from PNG to JPEG.
 */
const { green, sun, sky, grape, coral } = colours
/**
 * Only the viewBox is set. The width given to savePng decides the scale and the height follows: a
 * 300 by 400 cover saved at 450 becomes 450 by 600.
 */
const svg = (width, height, drawing) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`
const images = name => `assets/images/${name}`
/**
 * Taking off the outer tag also drops the artwork's own viewBox, so it is stated again here.
 * Artwork drawn on another grid than 96 by 96 would come out cropped or too small.
 */
const icon = (name, x, y, size) => `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 96 96">${inside(artwork(`png/static/home/${name}`))}</svg>`

for (const [id, drawing] of Object.entries(poets)) {
  const name = `assets/poets/${id}`
  const file = fileURLToPath(new URL(`../../backend/${name}`, import.meta.url))
  savePng(svg(160, 160, drawing), 240, name)
  // Reads the PNG that savePng has just written, so it must run after it and before the removal
  // below. The call blocks until ffmpeg ends, and -y replaces the committed JPEG without asking.
  spawnSync('ffmpeg', ['-v', 'error', '-y', '-i', `${file}.png`, '-q:v', '2', `${file}.jpg`], { stdio: 'inherit' })
  rmSync(`${file}.png`)
}
pupils.forEach((drawing, index) => savePng(svg(160, 160, drawing), 240, images(`pupil-${index + 1}`)))

/** The lowest quarter stays quiet: there stands the pupil's progress. */
const cover = (colour, [first, second], drawing) => svg(300, 400, `
  <rect width="300" height="400" fill="${colour.soft}"/>${drawing}
  ${text(150, 66, 50, colour.deep, first)}${text(150, 122, 50, colour.deep, second)}<path d="M0 0h9v400H0Z" opacity=".08"/>`)

/** The card on the home page, and the book in the library of poems. */
function saveCollection(picture, card, book) {
  savePng(picture, 450, images(card))
  savePng(picture, 300, `content/files/yw-static/images/extra/${book}`)
}

const goose = inside(drawing('goose'))
// The pale water comes after the goose and hides what lies below its edge, so the bird seems to
// swim. Moving the goose to the end would set it on top of the water.
saveCollection(cover(green, ['小学必背', '古诗'], `
  <path d="M0 216c70-36 130-32 180-14s90 4 120-10v208H0Z" fill="${green.mid}"/><path d="M0 250c80-16 220-16 300 0v150H0Z" fill="#8fd6f2"/>
  <g transform="translate(62 134) scale(.8)">${goose}</g><path d="M0 262c80-18 220-18 300 0v138H0Z" fill="#aedff5"/>`), 'xxbbgs', 93)

saveCollection(cover(sky, ['古诗', '三百首'], `
  <circle cx="214" cy="180" r="44" fill="#ffe08a"/><path d="M0 262l74-92 52 58 46-44 128 96v120H0Z" fill="${sky.mid}"/><path d="M0 256c90-14 210-14 300 0v144H0Z" fill="#7cc3ec"/>
  <path d="M104 240h96c-6 20-18 26-48 26s-42-6-48-26Z" fill="#a8683a"/><path d="M150 240v-66c26 10 36 32 38 56Z" fill="#fff"/><path d="M150 242v-72" stroke="#8a5200" stroke-width="5" stroke-linecap="round"/>`), 'gssbs', 88)

/** Bamboo slips, the first books. */
const slips = Array.from({ length: 7 }, (_, index) => `<rect x="${52 + index * 28}" y="${166 + index % 2 * 4}" width="24" height="150" rx="6" fill="${index % 2 ? '#e9b96b' : '#f2c987'}"/>
  <path d="M${64 + index * 28} ${206 + index % 3 * 8}v${62 - index % 3 * 14}" stroke="#8a5200" stroke-width="5" stroke-linecap="round" stroke-dasharray="9 13"/>`).join('')
// The seven slips start 28 apart, from x 52 to 220, and end at 244. The two red cords run from 48
// to 248, 4 beyond either side, and are drawn last so that they seem to bind the slips. This cover
// is saved as a card only, without a book.
savePng(cover(sun, ['国学', '经典'], `
  <circle cx="258" cy="178" r="58" fill="${sun.mid}"/><path d="M0 330c90-30 210-30 300 0v70H0Z" fill="${sun.mid}"/>${slips}
  <path d="M48 190h200M48 294h200" stroke="#e9614d" stroke-width="6" stroke-linecap="round"/><path d="M248 190c14 4 18 12 14 24M248 294c12 2 18 10 16 22" fill="none" stroke="#e9614d" stroke-width="5" stroke-linecap="round"/>`), 450, images('gxjd'))

savePng(svg(256, 276, `<g transform="translate(-4 26)">${inside(artwork('mascot/cheering'))}</g>
  <g transform="rotate(16 218 120)"><rect x="218" y="84" width="16" height="50" rx="8" fill="#7d62d0"/><circle cx="226" cy="72" r="21" fill="#9b82e6"/><path d="M210 66h32M208 76h36" stroke="#cbbcf5" stroke-width="4"/></g>
  <path d="M205 116c8-6 18-6 24 0" fill="none" stroke="#ee9a1e" stroke-width="15" stroke-linecap="round"/>`), 512, images('challenge_mascot'))

/** The title stands at the top left, which is kept free. */
const tile = (colour, drawing) => svg(331, 192, `<rect width="331" height="192" fill="${colour.soft}"/><circle cx="262" cy="150" r="104" fill="${colour.mid}" opacity=".55"/>${drawing}`)
/**
 * The marks count from the sheet's top left corner and turn with it, so they must fit into 92 by
 * 118.
 */
const sheet = (x, y, turn, marks) => `<g transform="translate(${x} ${y}) rotate(${turn})"><rect width="92" height="118" rx="12" fill="#fff"/>${marks}</g>`
const tick = (x, y) => `<path d="m${x} ${y} 7 7 12-13" fill="none" stroke="#00ba93" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"/>`
const rule = (x, y, length) => `<path d="M${x} ${y}h${length}" stroke="#d5dde3" stroke-width="7" stroke-linecap="round"/>`

/** A way up the hill: half of it at midterm, all of it at the end. */
const hill = ({ deep, mid }, [x, y]) => `<path d="M96 192c50-8 74-96 130-128 50 22 70 92 105 106v22Z" fill="${mid}"/>
  <path d="M150 192c60-6 90-20 74-40-14-16-40-10-34-30 6-16 28-20 38-42" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round" stroke-dasharray="1 17"/>
  <path d="M${x} ${y}V${y - 62}" stroke="${deep}" stroke-width="7" stroke-linecap="round"/><path d="M${x + 2} ${y - 62}l46 14-46 16Z" fill="#ff7f6b"/>`

/**
 * The position in this list becomes the number in the file name: the first tile is r_1. Putting a
 * tile in between renames those after it.
 */
const materials = [
  tile(sky, `${sheet(238, 66, 10, `${rule(16, 26, 60)}${rule(16, 48, 60)}${rule(16, 70, 40)}`)}${icon('ldcp', 160, 84, 108)}`),
  tile(coral, `${sheet(190, 72, -8, `${tick(14, 30)}${rule(46, 32, 30)}${tick(14, 60)}${rule(46, 62, 30)}${tick(14, 90)}${rule(46, 92, 30)}`)}<g transform="translate(292 78) rotate(28)"><rect width="20" height="70" fill="#ffc53d"/><path d="M0-14a6 6 0 0 1 6-6h8a6 6 0 0 1 6 6V0H0Z" fill="#ff7f6b"/><path d="M0 70h20l-10 22Z" fill="#ffe3c2"/><path d="m6 83 4 9 4-9Z" fill="#4b3a2f"/></g>`),
  tile(grape, hill(grape, [198, 132])),
  tile(green, `${hill(green, [226, 72])}${mascot('cheering', 236, 92, 0.4)}`),
]
materials.forEach((drawing, index) => savePng(drawing, 662, `content/files/yw-static/images/rdx/r_${index + 1}`))
