// Draws what the toolbox shows of each learning app as PNG:
//
//   node scripts/pictures/toolbox.mjs
//
// The results are committed.
import { artwork, colours, savePng, text } from './drawing.mjs'

const INK = '#4b3a2f'
const line = (colour, width, path) => `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
/**
 * Scales first, then turns, then moves, so a thing drawn around 0 0 has its middle at x and y.
 * Calls can be nested; their scales multiply.
 */
const at = (x, y, scale, drawing, turn = 0) => `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${drawing}</g>`
/**
 * The y grows with the size, so that large and small words both sit around the middle of the 96
 * square: size 46 gives 64.56, size 38 gives 61.68.
 */
const letters = (colour, words, size = 46) => text(48, 48 + size * 0.36, size, colours[colour].deep, words)

// Things that lie around their middle.
const sheet = `<rect x="-21" y="-27" width="42" height="54" rx="7" fill="#fff"/>${line('#bfe3f9', 5, 'M-11-14h22M-11-2h22M-11 10h10')}`
/**
 * The green cover is painted first and shows only where the two pages leave it free.
 */
const book = `<path d="M-33-14c12-3 23-2 33 3 10-5 21-6 33-3v36c-13-3-23-1-33 4-10-5-20-7-33-4Z" fill="#00ba93"/><path d="M0-14c-9-7-20-8-30-5v34c10-3 21-2 30 5Z" fill="#fff"/><path d="M0-14c9-7 20-8 30-5v34c-10-3-21-2-30 5Z" fill="#f3f6f9"/>${line('#4fb3ef', 4, 'M-22-7c5-1 10 0 14 2M-22 4c5-1 10 0 14 2M22-7c-5-1-10 0-14 2M22 4c-5-1-10 0-14 2')}`
const microphone = `${line('#7e63d2', 5, 'M-17-6a17 17 0 0 0 34 0M0 11v9M-9 21H9')}<rect x="-11" y="-32" width="22" height="37" rx="11" fill="#ff7f6b"/>${line('#ffd9d1', 3.5, 'M-4-22h8M-4-14h8')}`
/**
 * The cups come after the band and cover its open ends, which lie on the cups' middle lines at -24
 * and 24.
 */
const headphones = `${line('#9b82e6', 8, 'M-24 6C-26-34 26-34 24 6')}<rect x="-32" y="0" width="16" height="26" rx="8" fill="#7e63d2"/><rect x="16" y="0" width="16" height="26" rx="8" fill="#7e63d2"/>`
const note = `${line('#00ba93', 6, 'M-9 16V-16L17-23V9')}<ellipse cx="-16" cy="17" rx="9" ry="7.5" fill="#00ba93"/><ellipse cx="10" cy="10" rx="9" ry="7.5" fill="#00ba93"/>`
/**
 * Points straight down with its tip at 0 28. Turned by 32 degrees, the tip moves to the lower
 * left, as if writing.
 */
const pencil = `<path d="M0 28-8 10H8Z" fill="#ffe3c2"/><path d="M0 28-3 21.5h6Z" fill="${INK}"/><path d="M-8 10H8v-32H-8Z" fill="#ffc53d"/><path d="M1 10h7v-32H1Z" fill="#f7b02c"/><path d="M-8-22H8v-4a6 6 0 0 0-6-6h-4a6 6 0 0 0-6 6Z" fill="#ff7f6b"/>`
const star = '<path d="M-4-25a4.5 4.5 0 0 1 8 0l6 12 13 2a4.5 4.5 0 0 1 2.5 7.5L16 6l2 13a4.5 4.5 0 0 1-6.5 4.5L0 17.5l-11.5 6A4.5 4.5 0 0 1-18 19l2-13-9.5-9.5A4.5 4.5 0 0 1-23-11l13-2Z" fill="#ffc53d"/>'
const sun = `<circle r="13" fill="#ffc53d"/>${line('#ffc53d', 5, 'M0-22v-5M0 22v5M-22 0h-5M22 0h5M-16-16l-3-3M16 16l3 3M-16 16l-3 3M16-16l3-3')}`
const board = `<rect x="-28" y="-22" width="56" height="38" rx="6" fill="#fff"/><rect x="-23" y="-17" width="46" height="28" rx="3" fill="#00a07e"/><path d="M-5-10 8-3-5 4Z" fill="#fff"/>${line('#fff', 5, 'M-10 26l4-9M10 26 6 17')}`
const leaf = `<path d="M-22 20c-6-32 14-44 44-42 3 30-10 50-38 44Z" fill="#00ba93"/>${line('#bdeee1', 4, 'M-24 24C-14 6-4-4 10-12')}`
/**
 * The tail is painted before the body, which covers its point.
 */
const fish = `<path d="M12 0 27-14v28Z" fill="#f7b02c"/><path d="M-27 0c10-20 34-20 44 0-10 20-34 20-44 0Z" fill="#ff7f6b"/><circle cx="-13" cy="-4" r="3.5" fill="${INK}"/>${line('#ffd9d1', 4, 'M0-8c4 5 4 11 0 16')}`
/**
 * The ring is an open line, painted last. Its gap runs across the top of the planet, which makes
 * that part seem to pass behind.
 */
const planet = `<circle r="16" fill="#9b82e6"/><path d="M-14-7c10 4 20 4 28 0M-15 6c10 4 20 4 30 0" fill="none" stroke="#cbbcf5" stroke-width="4"/>${line('#ffc53d', 5, 'M-14-9c-26 12-16 22 4 14C8-2 34-18 24-22c-3-1-8 0-13 3')}`
/**
 * The white ends are as wide as the line, 14, and sit on its legs at -16 and 16. They begin at 12,
 * where the line stops, and reach 22, so they also cover its round caps, which go down to 19.
 */
const magnet = `${line('#ff7f6b', 14, 'M-16 12V-4a16 16 0 0 1 32 0v16')}<path d="M-23 12h14v10h-14ZM9 12h14v10H9Z" fill="#fff"/>`
const drop = `<path d="M0-28C13-11 20-2 20 7a20 20 0 0 1-40 0c0-9 7-18 20-35Z" fill="#4fb3ef"/>${line('#d3edfc', 5, 'M-10 8c0 5 3 9 8 10')}`
const lamp = `<path d="M-10 14c0-7-10-10-10-22a20 20 0 0 1 40 0c0 12-10 15-10 22Z" fill="#ffc53d"/><path d="M-9 17H9v4a7 7 0 0 1-7 7h-4a7 7 0 0 1-7-7Z" fill="#9aa4b0"/>${line('#fff', 5, 'M-10-9c1-5 4-8 8-9')}`
const drum = `<path d="M-23-10v22c0 14 46 14 46 0v-22Z" fill="#ff7f6b"/><ellipse cy="-10" rx="23" ry="10" fill="#fff"/>${line('#ffd9d1', 4, 'M-18 2l10 16M8 18 18 2M-8 18 0 4l8 14')}${line(INK, 4, 'M4-12 20-28M-6-13l-14-13')}`
const clipboard = `<rect x="-21" y="-23" width="42" height="50" rx="7" fill="#9b82e6"/><rect x="-15" y="-16" width="30" height="37" rx="3" fill="#fff"/><rect x="-10" y="-29" width="20" height="11" rx="5" fill="#7e63d2"/>${line('#00ba93', 5, 'M-8 2l6 6L9-5')}`
/**
 * All three columns start at 18 and differ in how far up they go: to 6, -8 and -20.
 */
const bars = `${line('#4fb3ef', 11, 'M-18 18V6')}${line('#00ba93', 11, 'M0 18V-8')}${line('#ffc53d', 11, 'M18 18v-38')}`
const clock = `<circle r="15" fill="#ff7f6b"/><circle r="10" fill="#fff"/>${line(INK, 3.5, 'M0-5v5h4')}`
const cross = `<circle r="14" fill="#ff7f6b"/>${line('#fff', 5, 'M-5-5 5 5M5-5-5 5')}`

/**
 * Things are drawn a little small for standing alone, so this enlarges them by 1.12 on top of the
 * given scale: 1.05 becomes 1.176.
 */
const middle = (thing, scale = 1, turn = 0) => at(48, 48, scale * 1.12, thing, turn)
/**
 * The thing is painted after the sheet and overlaps its lower right corner. It is always scaled by
 * 0.9; a smaller one is wrapped in its own call first, as the star is, which ends at 0.75 × 0.9 =
 * 0.675.
 */
const paperWith = thing => at(42, 46, 1, sheet) + at(67, 68, 0.9, thing)

/**
 * The outer keys have to exist in the colours, as they choose the background. The inner keys
 * become file names, so they must be unique across all groups, or a later picture replaces an
 * earlier one. Words are given their group's colour by hand: moving such an entry to another group
 * means changing it there too.
 */
const icons = {
  sky: {
    'english-words': letters('sky', 'Aa'),
    'english-texts': middle(book),
    'english-speaking': middle(microphone, 1.05),
    'english-songs': middle(note, 1.05),
    'english-listening': middle(headphones),
    'english-stories': at(48, 56, 0.95, book) + at(66, 30, 0.5, star),
    'papers-unit': at(48, 48, 1.05, sheet),
    'papers-middle': paperWith(clock),
    'papers-final': paperWith(at(0, 0, 0.75, star)),
    'papers-mistakes': paperWith(cross),
  },
  grape: {
    'lessons-texts': middle(board),
    'lessons-characters': letters('grape', '字'),
    'lessons-pinyin': letters('grape', 'ā', 56),
    'lessons-poems': letters('grape', '诗'),
    'lessons-reading': middle(book),
    'lessons-essays': middle(pencil, 1, 32),
    'teacher-homework': middle(clipboard),
    'teacher-marks': at(42, 46, 1, sheet) + at(64, 60, 0.72, pencil, 32),
    'teacher-progress': middle(bars),
  },
  coral: {
    'maths-add': letters('coral', '8+5', 38),
    'maths-subtract': letters('coral', '63−7', 32),
    'maths-times': letters('coral', '7×8', 38),
  },
  green: {
    'science-weather': middle(sun),
    'science-plants': middle(leaf),
    'science-animals': middle(fish),
    'science-sky': middle(planet),
    'science-magnets': middle(magnet),
    'science-water': middle(drop),
    'science-light': middle(lamp),
    'science-sound': middle(drum),
    'chinese-listening': middle(headphones),
    'chinese-reading': middle(microphone, 1.05),
    'chinese-reciting': middle(book),
    'chinese-words': letters('green', '字'),
  },
}

for (const [colour, drawings] of Object.entries(icons)) {
  for (const [name, drawing] of Object.entries(drawings)) {
    // The square of 96 units is drawn 144 wide, so one unit becomes 1.5 pixels. The background
    // goes first, as the drawings have none of their own.
    savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><rect width="96" height="96" rx="30" fill="${colours[colour].soft}"/>${drawing}</svg>`, 144, `assets/toolbox/${name}`)
  }
}

savePng(artwork('png/static/app/icons/192'), 288, 'assets/toolbox/vxbl')
// Each name is used twice, for the tile that is read and for the picture that is written, so a new
// app needs a tile of the same name.
for (const app of ['english', 'lessons', 'maths', 'writing', 'science', 'papers', 'teacher']) {
  savePng(artwork(`png/static/app/tiles/${app}`), 288, `assets/toolbox/${app}`)
}

/** A stroke of the brush in the square that children practise in. */
const strokes = {
  across: 'M26 51c16 1 28-1 46-5',
  down: 'M48 22c1 18 0 34 0 52',
  left: 'M60 22c-2 24-14 42-36 52',
  right: 'M34 24c6 22 18 38 40 48',
  dot: 'M42 34c8 6 13 13 16 24',
}
for (const [name, path] of Object.entries(strokes)) {
  // The paths in the list above use this square's units and have to stay inside the white field
  // from 9 to 87. The dashed guides cross at 48 48 and are painted before the stroke, so the ink
  // lies over them.
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><rect width="96" height="96" rx="16" fill="${colours.sun.soft}"/><rect x="9" y="9" width="78" height="78" rx="9" fill="#fff"/>
    <path d="M48 13v70M13 48h70" stroke="#ffc5b8" stroke-width="2" stroke-dasharray="5 5"/>${line(INK, 10, path)}</svg>`, 288, `assets/toolbox/writing-${name}`)
}
