// Draws the pictures of the welfare tasks as PNG:
//
//   node scripts/pictures/welfare.mjs
//
// The results are committed.
import { artwork, colours, inside, mascot, savePng, text } from './drawing.mjs'

/**
 * Drawings use a square of 96 units without a background; at a width of 192, each unit becomes 2
 * pixels.
 */
const save = (name, drawing) => savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">${drawing}</svg>`, 192, `assets/welfare/${name}`)

/** A card on which every day of reading fills a circle. */
const days = [0, 1, 2].flatMap(row => [0, 1, 2, 3].map(column =>
  `<circle cx="${25 + column * 13}" cy="${45 + row * 13}" r="4.6" fill="${row * 4 + column < 7 ? '#00ba93' : '#c4ecdf'}"/>`))
// The first rectangle lies 4 lower than the second and shows as the card's bottom edge. The
// circles are joined with an empty separator, since an array put into a template would bring
// commas along. Seven of the twelve are filled: the first row and three of the second.
save('reading-card', `
  <rect x="12" y="16" width="66" height="68" rx="10" fill="#8fe0cb"/><rect x="12" y="12" width="66" height="68" rx="10" fill="#ecf9f6"/>
  <path d="M12 34V22a10 10 0 0 1 10-10h46a10 10 0 0 1 10 10v12Z" fill="#00ba93"/><path d="M24 23h24" stroke="#fff" stroke-width="5" stroke-linecap="round"/>${days.join('')}
  <g transform="translate(48 46) scale(.92)">${inside(artwork('rewards/star-on'))}</g>`)

/** News from us in the messaging app. */
save('follow', `
  <path d="M20 14h56a10 10 0 0 1 10 10v36a10 10 0 0 1-10 10H44L28 84a2.5 2.5 0 0 1-4-2V70h-4a10 10 0 0 1-10-10V24a10 10 0 0 1 10-10Z" fill="#4fb3ef"/>
  <circle cx="48" cy="42" r="23" fill="#e2f3fd"/>${mascot('hello', 27, 19.5, 0.175)}
  <circle cx="80" cy="20" r="11" fill="#ff7f6b"/><path d="M80 15v10M75 20h10" stroke="#fff" stroke-width="3.5" stroke-linecap="round"/>`)

/** A text a day, and mirel for it. */
save('daily-text', `
  ${inside(artwork('png/static/home/icon_due')).replaceAll('#4fb3ef', '#ff7f6b')}
  <g transform="translate(50 50) scale(.92)">${inside(artwork('rewards/points'))}</g>`)

/** A study material: its name on paper, four to three. */
function cover(name, colour, title, drawing) {
  // Titles of more than 5 characters are set at 33 instead of 38 to fit the sheet. The drawing
  // comes last and isn't clipped, so it has to keep within the white sheet, from 110 to 370 across
  // and 36 to 336 down, below the title.
  const { soft, mid, deep } = colours[colour]
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 480 360">
    <rect width="480" height="360" fill="${soft}"/><circle cx="420" cy="60" r="90" fill="${mid}"/><circle cx="40" cy="330" r="70" fill="${mid}"/>
    <rect x="118" y="46" width="260" height="290" rx="18" fill="${mid}" transform="rotate(5 248 190)"/><rect x="110" y="36" width="260" height="300" rx="18" fill="#fff"/>
    ${text(240, 98, title.length > 5 ? 33 : 38, deep, title)}${drawing}</svg>`, 480, `assets/welfare/${name}`)
}
/**
 * Draws a frame with a cross through its middle. The inner drawing isn't moved along with the
 * square, so the caller places it in the picture's own units.
 */
const square = (x, y, size, { soft, mid }, inner = '') => `<rect x="${x}" y="${y}" width="${size}" height="${size}" rx="6" fill="none" stroke="${mid}" stroke-width="4"/><path d="M${x} ${y + size / 2}h${size}M${x + size / 2} ${y}v${size}" stroke="${soft}" stroke-width="3"/>${inner}`
const characters = [['山', '水'], ['日', '月']]
// Squares of 88 stand 100 apart across and 98 down. Each character's x is its square's middle, 146
// + 44 = 190.
cover('copybook', 'green', '生字描红本', characters.flatMap((row, y) => row.map((character, x) =>
  square(146 + x * 100, 122 + y * 98, 88, colours.green, text(190 + x * 100, 190 + y * 98, 66, '#7fcfbb', character, { weight: 'normal' })))).join(''))
cover('poems', 'grape', '古诗卡片', ['床前明月光', '疑是地上霜', '举头望明月', '低头思故乡'].map((line, index) => text(240, 156 + index * 46, 34, '#5b3fb0', line, { weight: 'normal' })).join(''))
// Each syllable stands over the middle of its square, 164 + 28 = 192. The squares get no inner
// drawing and stay empty for writing.
cover('spelling', 'sky', '看拼音写词语', [['shān', 'shuǐ'], ['rì', 'yuè']].flatMap((row, y) => row.map((syllable, x) =>
  text(192 + x * 96, 142 + y * 106, 28, '#1f6391', syllable, { weight: 'normal' }) + square(164 + x * 96, 152 + y * 106, 56, colours.sky))).join(''))
// The line to write on lies 10 below the y of its words and moves down with them, by 84 for each
// row.
cover('gaps', 'coral', '课文填空', ['举头望', '低头思'].map((words, index) =>
  `${text(208, 184 + index * 84, 38, '#a8402f', words, { weight: 'normal' })}<path d="M272 ${194 + index * 84}h72" stroke="#a8402f" stroke-width="4"/>`).join(''))
