// Draws the pictures of the games: the hall's banner and icons, the diplomas, the shared cards and the seal.
//
//   node scripts/pictures/games.mjs
//
// The results are committed.
import { mascot } from './drawing.mjs'
import { card, confetti, letter, save as savePicture, star } from './gameParts.mjs'
import { pupils } from './people.mjs'

/**
 * Composes the pictures as SVG strings from the shared parts and from shapes drawn here, and
 * writes each through this wrapper, which puts it into the games folder. Width and height set the
 * grid of the drawing, while scale only multiplies the pixels: 96 at scale 2 gives a PNG 192 wide.
 * Later shapes cover earlier ones, so backgrounds and confetti come first and the mascot and stars
 * near the end. Letters are rendered with the Kai font alone, as system fonts are not loaded.
 */
const save = (name, width, height, scale, drawing) => savePicture(`games/${name}`, width, height, scale, drawing)

/**
 * The key ends up in the file names, as in diploma-1. Deep colours the lower edge and the laurel,
 * pale the thin inner line and the wave, and paper the sheet itself.
 */
const grades = {
  1: { frame: '#4fb3ef', deep: '#2b86c4', pale: '#dcf0fc', paper: '#f8fcff' },
  2: { frame: '#ffc53d', deep: '#e39a12', pale: '#fff0c7', paper: '#fffdf6' },
  3: { frame: '#ff8a3d', deep: '#d95f10', pale: '#ffe2c9', paper: '#fffaf3' },
}

/**
 * Draws one branch to the right of x and mirrors it with a negative horizontal scale, so x is the
 * middle of the wreath. Each triple holds a point along the stem and a turn; the two leaves there
 * stand 100 degrees apart. The first, with turn 70, gives leaves at 8 and 108 degrees.
 */
const laurel = (x, y, scale, colour) => [1, -1].map(side => `<g transform="translate(${x} ${y}) scale(${side * scale} ${scale})">
  <path d="M14 118Q78 104 84 14" fill="none" stroke="${colour}" stroke-width="5" stroke-linecap="round"/>
  ${[[26, 112, 70], [46, 101, 50], [62, 84, 32], [74, 62, 16], [81, 38, 2]].map(([lx, ly, turn]) =>
    `<path d="M0 0q-10-13 0-27 10 14 0 27Z" transform="translate(${lx} ${ly}) rotate(${turn - 62})" fill="${colour}"/><path d="M0 0q-10-13 0-27 10 14 0 27Z" transform="translate(${lx} ${ly}) rotate(${turn + 38})" fill="${colour}"/>`).join('')}</g>`).join('')

for (const [grade, { frame, deep, pale, paper }] of Object.entries(grades)) {
  // The deep rectangle ends at y 848 and the frame at 836, which leaves an edge of 12 showing
  // below. The confetti is tested in its own coordinates, before the shift by 62 and 150: its
  // middle, 248, lands on 310, the middle of the picture. Pieces stay only at the sides and in the
  // top strip, more than 130 from that middle, so the 110 asked for are places tried, not pieces
  // drawn.
  save(`diploma-${grade}`, 620, 860, 1, `
    <rect x="14" y="104" width="592" height="744" rx="44" fill="${deep}"/><rect x="14" y="96" width="592" height="740" rx="44" fill="${frame}"/>
    <rect x="40" y="122" width="540" height="688" rx="28" fill="${paper}"/><rect x="54" y="136" width="512" height="660" rx="20" fill="none" stroke="${pale}" stroke-width="5"/>
    <g transform="translate(62 150)">${confetti(490, 600, 110, (x, y) => x < 24 || x > 466 || (y < 44 && Math.abs(x - 248) > 130))}</g>
    <path d="M54 742q128-52 256-14t256-20v68a20 20 0 0 1-20 20H74a20 20 0 0 1-20-20Z" fill="${pale}"/>
    ${laurel(310, 18, 1.35, deep)}${mascot('cheering', 214, 0, 0.8)}`)

  // Here the confetti isn't shifted, so the test uses the picture's own coordinates. It keeps the
  // side columns and the top corners: (150, 80) passes, while (150, 200) is dropped to leave the
  // middle empty.
  save(`award-share-${grade}`, 500, 400, 2, `
    <rect width="500" height="400" fill="${frame}"/><rect x="16" y="16" width="468" height="368" rx="26" fill="${paper}"/><rect x="26" y="26" width="448" height="348" rx="18" fill="none" stroke="${pale}" stroke-width="4"/>
    ${confetti(500, 400, 90, (x, y) => y > 36 && y < 330 && x > 38 && x < 462 && (x < 100 || x > 400 || (y < 100 && (x < 190 || x > 310))))}
    <path d="M26 346q112-26 224-8t224-12v30a18 18 0 0 1-18 18H44a18 18 0 0 1-18-18Z" fill="${pale}"/>
    ${mascot('cheering', 194, 8, 0.47)}${star(64, 336, 1, -14)}${star(436, 336, 1, 14)}`)
}

/**
 * Eighteen circles, 20 degrees apart on a radius of 82. Neighbouring centres are about 28.5 apart,
 * less than the diameter of 32, so they overlap, and with the disc of radius 84 they form one
 * scalloped shape without gaps. They reach out to 98, just inside the 200 wide picture.
 */
const petals = Array.from({ length: 18 }, (_, i) => `<circle cx="${100 + 82 * Math.cos(i * Math.PI / 9)}" cy="${100 + 82 * Math.sin(i * Math.PI / 9)}" r="16"/>`)
save('seal', 200, 200, 1, `<g fill="#e8604c">${petals.join('')}<circle cx="100" cy="100" r="84"/></g>
  <circle cx="100" cy="100" r="72" fill="none" stroke="#fff" stroke-width="4"/><circle cx="100" cy="100" r="64" fill="none" stroke="#ffb3a6" stroke-width="2" stroke-dasharray="6 7" stroke-linecap="round"/>`)

/**
 * Each drawing fills a 96 by 96 grid and leaves out its background. White strokes, such as the
 * balloons' strings, count on the coloured ground that is put beneath them when saving.
 */
const icons = {
  demolition: `${card(30, 42, 36, '#fff', '日', -12)}${card(67, 54, 36, '#fff', '月', 10)}
    <path d="M50 16l-4 12 7 5-8 14 7 6-6 13 6 12" fill="none" stroke="#ffc53d" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/>`,
  typo: `${card(42, 44, 52, '#fff', '字')}<path d="M22 26l40 38M62 26L22 64" stroke="#ff7f6b" stroke-width="6" stroke-linecap="round" opacity=".85"/>
    <g transform="translate(68 66) rotate(-38)"><rect x="-19" y="-11" width="38" height="22" rx="6" fill="#4fb3ef"/><path d="M5-11h8a6 6 0 0 1 6 6V5a6 6 0 0 1-6 6H5Z" fill="#fff"/></g>`,
  idiom: `<path d="M8 22a8 8 0 0 1 8-8h32a8 8 0 0 1 8 8v20a8 8 0 0 1-8 8H28l-12 10V50a8 8 0 0 1-8-8Z" fill="#ff7f6b"/>
    <path d="M88 44a8 8 0 0 0-8-8H50a8 8 0 0 0-8 8v20a8 8 0 0 0 8 8h18l12 10V72a8 8 0 0 0 8-8Z" fill="#4fb3ef"/>${letter(32, 41, 26, '#fff', 'P')}${letter(65, 63, 26, '#fff', 'K')}`,
  word: `${card(30, 30, 32, '#fff', '山')}${card(67, 30, 32, '#ffe9a8', '水')}${card(30, 67, 32, '#ffe9a8', '月')}${card(67, 67, 32, '#fff', '日')}${star(48, 48, 0.5)}`,
  whackMole: `<ellipse cx="48" cy="76" rx="36" ry="11" fill="#8a5a2b"/><ellipse cx="48" cy="74" rx="28" ry="8" fill="#5c3a18"/>
    <path d="M26 74V50a22 22 0 0 1 44 0v24q-22 7-44 0Z" fill="#a8734a"/><ellipse cx="48" cy="62" rx="13" ry="9" fill="#e7c39f"/><ellipse cx="48" cy="56" rx="4.6" ry="3.4" fill="#ff7f6b"/>
    <circle cx="39" cy="47" r="3.2" fill="#3a2414"/><circle cx="57" cy="47" r="3.2" fill="#3a2414"/><path d="M44 63q4 4 8 0" fill="none" stroke="#5c3a18" stroke-width="2" stroke-linecap="round"/>
    <g transform="rotate(28 72 20)"><rect x="68.5" y="20" width="7" height="30" rx="3" fill="#e0a25c"/><rect x="56" y="6" width="32" height="19" rx="6" fill="#ffc53d"/></g>`,
  balloonBattle: `<path d="M31 58q-6 16 3 28M65 54q5 18-4 32" fill="none" stroke="#fff" stroke-width="2.4" stroke-linecap="round"/>
    <path d="M31 12a19 22 0 0 1 4 43.6l3 5H24l3-5A19 22 0 0 1 31 12Z" fill="#ff7f6b"/><path d="M65 8a19 22 0 0 1 4 43.6l3 5H58l3-5A19 22 0 0 1 65 8Z" fill="#4fb3ef"/>
    ${letter(31, 43, 24, '#fff', '大')}${letter(65, 39, 24, '#fff', '小')}`,
  wordNinja: `${card(48, 52, 50, '#fff', '力', -8)}<path d="M12 74Q48 58 86 16q-8 46-70 64Z" fill="#e6eef2"/><path d="M12 74Q48 58 86 16" fill="none" stroke="#9fb4bf" stroke-width="2"/>
    <g transform="translate(13 78) rotate(-24)"><rect x="-12" y="-4" width="18" height="8" rx="3" fill="#3d4f66"/><rect x="4" y="-8" width="5" height="16" rx="2" fill="#ffc53d"/></g>`,
  wordTowerDefense: `<path d="M24 40V20h10v8h9v-8h10v8h9v-8h10v20Z" fill="#9b84e8"/><path d="M28 40h40l5 44H23Z" fill="#cbbcf5"/><path d="M40 84V68a8 8 0 0 1 16 0v16Z" fill="#5b3fb0"/>
    <path d="M48 20V6l16 5-16 6" fill="#ff7f6b" stroke="#5b3fb0" stroke-width="2.4" stroke-linejoin="round"/>${letter(48, 59, 17, '#5b3fb0', '守')}`,
  polyphoneSort: `${card(48, 24, 34, '#fff', '长')}<path d="M38 46L26 56M58 46l12 10" stroke="#fff" stroke-width="4" stroke-linecap="round"/>
    <path d="M8 58h34l-4 26H12Z" fill="#ffc53d"/><path d="M54 58h34l-4 26H58Z" fill="#ff7f6b"/>${letter(25, 75, 11, '#7a4a00', 'cháng')}${letter(71, 75, 11, '#fff', 'zhǎng')}`,
}
/**
 * Needs the same keys as the icons. An icon without an entry here would get the word undefined as
 * its fill.
 */
const grounds = { demolition: '#ff9d6b', typo: '#7fd4c1', idiom: '#ffd98a', word: '#00ba93', whackMole: '#9bd86b', balloonBattle: '#8fd0f7', wordNinja: '#6f8fc9', wordTowerDefense: '#efe8ff', polyphoneSort: '#5ec4b0' }
for (const [name, drawing] of Object.entries(icons)) save(`hall-${name}`, 96, 96, 2, `<rect width="96" height="96" rx="24" fill="${grounds[name]}"/>${drawing}`)

// The pale wave at the bottom covers the lower part of the green one. A card's x and y are its
// centre, and the gap between 222 and 560 is left for the mascot.
save('hall-banner', 750, 420, 1, `
  <defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#00a585"/><stop offset="1" stop-color="#7fdcc6"/></linearGradient></defs>
  <rect width="750" height="420" fill="url(#sky)"/><g fill="#fff" opacity=".22"><ellipse cx="110" cy="150" rx="70" ry="20"/><ellipse cx="150" cy="134" rx="44" ry="22"/><ellipse cx="640" cy="118" rx="74" ry="20"/><ellipse cx="606" cy="102" rx="42" ry="21"/></g>
  <path d="M0 330q190-70 375-30t375-26v146H0Z" fill="#58cbb0"/><path d="M0 372q200-48 400-18t350-26v92H0Z" fill="#f5f6f8"/>
  ${card(120, 260, 84, '#fff', '玩', -14, '#00856a')}${card(222, 196, 70, '#ffe9a8', '中', 9, '#8a5200')}${card(560, 190, 70, '#ffc5b8', '学', -8, '#a8402f')}${card(652, 262, 84, '#fff', '字', 12, '#00856a')}
  ${mascot('cheering', 252, 116, 1.02)}${star(196, 108, 0.8, -12)}${star(590, 112, 0.8, 12)}`)

// The gradient may use the banner's id again because each picture is an SVG of its own. The cards
// mirror each other around x 250: 84 with 416, and 128 with 372.
save('share', 500, 400, 1, `
  <defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#00a585"/><stop offset="1" stop-color="#7fdcc6"/></linearGradient></defs>
  <rect width="500" height="400" fill="url(#sky)"/><path d="M0 338q130-52 260-24t240-20v106H0Z" fill="#58cbb0"/>${confetti(500, 330, 60, (x, y) => y < 90 || x < 90 || x > 410)}
  ${card(84, 238, 92, '#fff', '玩', -14, '#00856a')}${card(128, 116, 78, '#ffe9a8', '中', 9, '#8a5200')}${card(372, 112, 78, '#ffc5b8', '学', -8, '#a8402f')}${card(416, 238, 92, '#fff', '字', 12, '#00856a')}
  ${mascot('cheering', 126, 96, 1.04)}`)

/**
 * The clip's id carries the number because two faces share one picture, and with equal ids both
 * could end up with the same clip. The white disc is 8 units wider than the clipped portrait and
 * shows as a ring. x is the left side of the 160 unit portrait, so 38 puts the centre at 38 + 80 ×
 * 0.9 = 110.
 */
const face = (number, x) => `<g transform="translate(${x} 150) scale(.9)"><circle cx="80" cy="80" r="88" fill="#fff"/><clipPath id="face-${number}"><circle cx="80" cy="80" r="80"/></clipPath><g clip-path="url(#face-${number})">${pupils[number]}</g></g>`
// The slanted white band lies over the seam of the two colours, which runs from x 290 at the top
// to 190 at the bottom. The title is split into characters 88 apart, from 118 to 382, so four of
// them are centred on 250. The first two are white, the others yellow, and the tilt alternates.
// The faces are centred at 110 and 390, which leaves room for the badge between them.
save('share-idioms', 500, 400, 1, `
  <rect width="500" height="400" fill="#00a585"/><path d="M290 0h210v400H190Z" fill="#ff8a6b"/><path d="M278 0h24L202 400h-24Z" fill="#fff"/>
  ${[...'成语对决'].map((character, i) => card(118 + 88 * i, 76, 76, i < 2 ? '#fff' : '#ffe9a8', character, i % 2 ? 6 : -6, i < 2 ? '#00856a' : '#8a5200')).join('')}
  ${face(1, 38)}${face(0, 318)}
  <circle cx="246" cy="226" r="46" fill="#ffc53d" stroke="#fff" stroke-width="7"/>${letter(246, 245, 52, '#5f3c00', 'VS')}
  ${star(66, 352, 0.8, -14)}${star(434, 352, 0.8, 14)}`)
