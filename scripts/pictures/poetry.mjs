// Draws the themes of the library of poems, also for the pages of textbooks, and the picture that shares it:
//
//   node scripts/pictures/poetry.mjs
//
// The results are committed.
import { writeFileSync } from 'node:fs'
import { card, colours, savePng } from './drawing.mjs'

/**
 * Each set has the shades soft, mid and deep. A theme names one set as its first entry, and the
 * loop at the end uses the soft shade of it for the ground of the picture.
 */
const { green, sun, sky, grape, coral } = colours
const images = name => `assets/images/poetry/${name}`

/**
 * The fill is switched off because svg would otherwise close an open curve and fill it with black.
 */
const line = (d, colour, width = 7) => `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
const disc = (x, y, radius, colour) => `<circle cx="${x}" cy="${y}" r="${radius}" fill="${colour}"/>`
/**
 * The left and right edges lie at 300 minus the height, and the curve swells about 20 above them
 * in the middle. With a height of 70 the edges are at 230 and the top is near 210. The sides go
 * down by the same height, so the shape ends exactly at the lower border of 300.
 */
const ground = (colour, height = 70) => `<path d="M0 ${300 - height}c90-26 210-26 300 0v${height}H0Z" fill="${colour}"/>`
/**
 * One petal stands above the centre and is turned around it in steps of 72 degrees. A petal is
 * twice the size long, so a blossom of size 13 reaches 26 from its centre. The yellow disc comes
 * last to cover the spot where the petals meet.
 */
const blossom = (x, y, size, colour) => [0, 72, 144, 216, 288]
  .map(turn => `<ellipse cx="${x}" cy="${y - size}" rx="${size * .7}" ry="${size}" fill="${colour}" transform="rotate(${turn} ${x} ${y})"/>`).join('') + disc(x, y, size * .55, '#ffc53d')
/**
 * The position is the tip of the left wing and not the middle. Each wing is 26 wide, so a bird at
 * 206 ends at 258.
 */
const bird = (x, y, colour) => line(`M${x} ${y}c8-12 20-12 26 0 6-12 18-12 26 0`, colour, 5)
/**
 * The position is the left end of the deck, which is 92 wide. The mast stands 44 further in and
 * rises 70, so the boat at 130, 210 has its mast at 174 with the top at 140. The mast is drawn
 * after the sail to cover its straight edge.
 */
const boat = (x, y) => `<path d="M${x} ${y}h92c-6 18-18 24-46 24s-40-6-46-24Z" fill="#a8683a"/><path d="M${x + 44} ${y - 6}v-62c26 10 34 30 36 56Z" fill="#fff"/>${line(`M${x + 44} ${y}v-70`, '#8a5200', 5)}`
/**
 * The twig hangs from the upper border, so there is no y to pass. Leaves sit at fixed parts of its
 * length: at 30, 50, 70 and 90 for a length of 100. The upper two lean out to the left and the
 * lower two to the right, because the twig bends on its way down.
 */
const willow = (x, length) => line(`M${x} 0c6 ${length / 2}-10 ${length * .7} 2 ${length}`, '#00a07e', 4) + [.3, .5, .7, .9]
  .map(part => `<ellipse cx="${x + (part > .6 ? 4 : -4)}" cy="${length * part}" rx="5" ry="13" fill="#00ba93" transform="rotate(${part > .6 ? -24 : 24} ${x} ${length * part})"/>`).join('')

/**
 * Each theme is a colour set and the markup of a scene on a grid of 300 by 300. Later shapes cover
 * earlier ones, so skies and grounds come before what stands on them. The scenes home and
 * festivals paint a full background of their own, which hides the soft ground. The keys become
 * file names, and reading-books.mjs opens several of these files by name, so renaming a key such
 * as village means changing its list too.
 */
const themes = {
  spring: [green, `${disc(236, 60, 28, sun.mid)}${ground(green.mid, 90)}${line('M-6 150c60-10 100-40 190-30', '#8a5200', 9)}${line('M90 128c16-24 18-36 40-50', '#8a5200', 6)}
    ${blossom(60, 140, 13, '#ff9c86')}${blossom(132, 74, 15, '#ff9c86')}${blossom(184, 118, 12, '#ffc5b8')}${blossom(112, 126, 9, '#ffc5b8')}${bird(206, 160, '#333d42')}`],
  mountains: [sky, `${disc(224, 70, 30, '#fff')}<path d="M0 250 92 84l66 110 40-50 102 106Z" fill="#5aa7d6"/><path d="m92 84 30 50-20 12-14-14-24 10Z" fill="#fff"/>${ground(sky.mid, 74)}${line('M40 262h70M150 276h100', '#fff', 5)}`],
  summer: [green, `<path d="M0 170h300v130H0Z" fill="#8fd6f2"/><ellipse cx="84" cy="226" rx="70" ry="20" fill="#00a07e"/><ellipse cx="228" cy="256" rx="64" ry="18" fill="#00ba93"/>
    ${line('M150 250V140', '#007a60', 8)}<path d="M150 60c34 26 40 62 0 90-40-28-34-64 0-90Z" fill="#ff9c86"/><path d="M104 92c34 4 50 28 46 58-34 0-54-24-46-58ZM196 92c-34 4-50 28-46 58 34 0 54-24 46-58Z" fill="#ffc5b8"/>`],
  autumn: [sun, `${disc(210, 84, 40, '#fff')}${ground('#e0a050', 80)}${line('M70 240V120', '#8a5200', 12)}<g fill="#e9614d">${disc(70, 96, 44, '#e9614d')}${disc(36, 124, 28, '#f0654f')}${disc(106, 126, 30, '#ff7f6b')}</g>
    <path d="m176 190 8-14 10 12ZM216 214l10-12 6 16ZM140 206l12-8 2 14Z" fill="#e9614d"/>`],
  winter: [sky, `${[[40, 50], [110, 30], [250, 60], [200, 120], [70, 120], [270, 150]].map(([x, y]) => disc(x, y, 6, '#fff')).join('')}${ground('#fff', 84)}
    <path d="M150 150h96v70h-96Z" fill="#c98a4b"/><path d="m132 156 66-54 66 54Z" fill="#fff"/><path d="M184 180h28v40h-28Z" fill="#ffdf8f"/>${line('M30 236c20-40 10-70 50-100', '#8a5200', 7)}${blossom(80, 134, 14, '#fff')}${blossom(48, 176, 12, '#fff')}`],
  home: [grape, `<path d="M0 0h300v300H0Z" fill="#3f4f8f"/>${disc(214, 78, 44, '#ffe49a')}<path d="M0 224c90-30 210-30 300 0v76H0Z" fill="#56679f"/>
    <path d="M44 172h92v62H44Z" fill="#c98a4b"/><path d="m28 178 62-50 62 50Z" fill="#6f80b6"/><path d="M78 196h26v38H78Z" fill="#ffe49a"/>${bird(150, 120, '#fff')}${bird(110, 84, '#fff')}`],
  farewell: [green, `<path d="M0 196h300v104H0Z" fill="#8fd6f2"/>${line('M30 236h60M200 270h70', '#fff', 5)}${boat(130, 210)}${willow(34, 170)}${willow(68, 140)}${willow(100, 100)}`],
  frontier: [sun, `${disc(216, 96, 36, '#e9614d')}<path d="M0 210c60-40 110-44 170-14 50 20 90 10 130-10v114H0Z" fill="#e0b068"/><path d="M0 262c90-34 210-30 300 0v38H0Z" fill="#c98a4b"/>
    <path d="M36 130h14v12h14v-12h14v12h14v-12h14v92H36Z" fill="#a8683a"/><path d="M62 190a10 10 0 0 1 20 0v32H62Z" fill="#6b3f00"/>${line('M71 130V74', '#6b3f00', 5)}<path d="m74 76 42 12-42 14Z" fill="#e9614d"/>`],
  village: [green, `${disc(60, 62, 26, sun.mid)}${ground(green.mid, 96)}<path d="M120 214c-16-6-26-50 16-58 34-6 70-4 92 8 22 10 20 44 6 50Z" fill="#6f7b83"/><path d="M228 160c24-14 44-2 46 18 0 18-18 24-36 18Z" fill="#6f7b83"/>${line('M252 158c4-16 16-20 26-16', '#4c5a61', 7)}
    ${line('M138 212v34M162 214v32M204 214v32M224 212v34', '#4c5a61', 12)}<circle cx="170" cy="104" r="18" fill="#ffd9b8"/><path d="M150 98c2-22 38-22 40 0Z" fill="#4b3a2f"/>${disc(166, 105, 2.6, '#4b3a2f')}${disc(178, 105, 2.6, '#4b3a2f')}${line('M168 113c3 3 6 3 9 0', '#4b3a2f', 2.6)}${disc(252, 168, 3.6, '#fff')}<path d="M148 156c0-26 10-34 22-34s24 8 24 34Z" fill="#e9614d"/>${line('M186 118l34-10', '#8a5200', 5)}`],
  things: [coral, `${ground(coral.mid, 70)}${line('M88 260V30M88 110l-30-26M88 170l28-24', '#00a07e', 12)}${line('M78 90h20M78 150h20M78 210h20', '#dcf5ee', 4)}<path d="M58 84c-30 0-40-16-44-30 26-4 42 8 44 30ZM116 146c28 0 40-14 44-28-26-6-42 6-44 28Z" fill="#00ba93"/>
    <ellipse cx="214" cy="128" rx="34" ry="24" fill="#ffc53d"/>${line('M204 108v40M222 106v44', '#4b3a2f', 8)}<ellipse cx="206" cy="92" rx="16" ry="24" fill="#fff" transform="rotate(-24 206 92)"/><ellipse cx="228" cy="92" rx="14" ry="22" fill="#fff" transform="rotate(20 228 92)"/>`],
  country: [coral, `<path d="M0 216c50-50 110-60 160-30s90 20 140-20v134H0Z" fill="${green.mid}"/><path d="M0 262c80-30 210-36 300-6v44H0Z" fill="#7fd6c0"/>
    ${line('M-6 232 40 202l50 10 46-34 58 12 44-30 70 6', '#a8683a', 16)}<path d="M122 136h34v46h-34ZM228 118h34v44h-34Z" fill="#c98a4b"/><path d="M118 128h42v12h-42ZM224 110h42v12h-42Z" fill="#a8683a"/>${disc(60, 76, 30, '#e9614d')}`],
  festivals: [coral, `<path d="M0 0h300v300H0Z" fill="#ffe0d8"/>${[[84, 70, 1], [204, 96, 1.2]].map(([x, y, scale]) => `<g transform="translate(${x} ${y}) scale(${scale})">${line('M0-90v60M0 62v44', '#8a5200', 5)}
    <ellipse cx="0" cy="16" rx="46" ry="42" fill="#e9614d"/><path d="M-18-24h36v10h-36ZM-18 48h36v10h-36Z" fill="#ffc53d"/>${line('M-20-18c-14 20-14 48 0 68M20-18c14 20 14 48 0 68', '#ffc5b8', 4)}${line('M-8 76v24M8 76v24', '#ffc53d', 4)}</g>`).join('')}`],
  wisdom: [grape, `<path d="M60 300V120h180v180Z" fill="#fff" opacity=".6"/><path d="M40 130 150 62l110 68Z" fill="${grape.mid}"/>${disc(150, 100, 10, '#fff')}
    <path d="M150 190c-30-18-60-18-84-8v72c24-8 54-8 84 10 30-18 60-18 84-10v-72c-24-10-54-10-84 8Z" fill="#fff"/>${line('M150 190v74', grape.deep, 5)}${line('M84 204c16-4 32-2 48 6M84 226c16-4 32-2 48 6M216 204c-16-4-32-2-48 6M216 226c-16-4-32-2-48 6', grape.mid, 5)}`],
}

// Only the soft shade is taken from the set; the scenes have already worked their other colours
// into the markup.
for (const [name, [{ soft }, drawing]] of Object.entries(themes)) {
  // The same string serves both results, so the PNG and the svg can't drift apart. It includes the
  // ground, which therefore also comes along when a book cover takes over the inside of the svg.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 300"><rect width="300" height="300" fill="${soft}"/>${drawing}</svg>`
  // One pixel per unit, since the viewBox is 300 wide as well.
  savePng(svg, 300, images(`theme-${name}`))
  // The path is resolved from the place of this module, so the script may be started from any
  // folder. The covers folder must exist, because writeFileSync doesn't create it. Run this script
  // before reading-books.mjs, which reads these files and trims the newline added here.
  writeFileSync(new URL(`../../backend/content/covers/theme-${name}.svg`, import.meta.url), `${svg}\n`)
}

/**
 * A card comes back as width, height and bare markup without an svg element, so the next statement
 * has to wrap it.
 */
const [width, height, drawing] = card({ colour: 'green', title: '一起来背古诗', mood: 'reading' })
// The width of the card is used for the viewBox and for the pixels alike, so a card that changes
// its size is still saved at one pixel per unit.
savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`, width, images('share'))
