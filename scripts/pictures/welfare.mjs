// Draws the pictures of the welfare tasks as PNG:
//
//   node scripts/pictures/welfare.mjs
//
// The results are committed.
import { artwork, inside, mascot, savePng } from './drawing.mjs'

const save = (name, drawing) => savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">${drawing}</svg>`, 192, `assets/welfare/${name}`)

/** A card on which every day of reading fills a circle. */
const days = [0, 1, 2].flatMap(row => [0, 1, 2, 3].map(column =>
  `<circle cx="${25 + column * 13}" cy="${45 + row * 13}" r="4.6" fill="${row * 4 + column < 7 ? '#00ba93' : '#c4ecdf'}"/>`))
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
