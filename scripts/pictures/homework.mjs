// Draws the pictures of classes and homework: the icons of the tasks, the cards for chats, and the map of the summer plan:
//
//   node scripts/pictures/homework.mjs
//
// The results are committed.
import { copyFileSync } from 'node:fs'
import { artwork, card, colours, inside, mascot, savePng, text } from './drawing.mjs'

/**
 * Given to savePng without the leading backend/ and without an extension, while the copying below
 * adds both itself.
 */
const folder = 'assets/homework'
/**
 * Only a viewBox and no width or height, so the size in pixels is settled by the number that goes
 * to savePng.
 */
const sized = (width, height, content) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${content}</svg>`
/**
 * The drawing keeps its own units and scale only makes more pixels: an icon of 96 units at 2 is
 * 192 pixels wide, an intro page of 750 units at 1.5 is 1125.
 */
const save = (name, width, height, scale, content) => savePng(sized(width, height, content), width * scale, `${folder}/${name}`)
/**
 * Without fill="none" SVG would fill even an open path with black.
 */
const line = (colour, width, path) => `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
/**
 * Drawn around its own origin, about 26 units to each side, so x and y are the middle of the star
 * at any scale. The scale works before the move, so x and y stay in the units of the surrounding
 * drawing.
 */
const star = (x, y, scale, colour = '#ffc53d') =>
  `<path transform="translate(${x} ${y}) scale(${scale})" d="M-4-25a4.5 4.5 0 0 1 8 0l6 12 13 2a4.5 4.5 0 0 1 2.5 7.5L16 6l2 13a4.5 4.5 0 0 1-6.5 4.5L0 17.5l-11.5 6A4.5 4.5 0 0 1-18 19l2-13-9.5-9.5A4.5 4.5 0 0 1-23-11l13-2Z" fill="${colour}"/>`

// Tasks wear the drawing of the home page's way to the same practice, or of the game in the game hall.
const icons = { logo_read: ['ldcp', 'green'], logo_recite: ['bscp', 'coral'], logo_word_read: ['szgd_2', 'grape'], logo_write: ['zctx', 'sky'], logo_custom: ['icon_due', 'sun'] }
// The key becomes the file name, the value says which drawing goes on which soft ground. A drawing
// of 96 units shrinks to 72 and, moved by 12, keeps a margin of 12 on all sides.
for (const [name, [drawing, colour]] of Object.entries(icons)) {
  save(name, 96, 96, 2, `<rect width="96" height="96" rx="24" fill="${colours[colour].soft}"/><g transform="translate(12 12) scale(.75)">${inside(artwork(`png/static/home/${drawing}`))}</g>`)
}
const games = { 'logo_game': 'word', 'yw-game-balloon': 'balloonBattle', 'yw-game-mole': 'whackMole', 'yw-game-ninja': 'wordNinja' }
// These are copied and not drawn again, so after a change to a hall picture this script has to run
// once more.
for (const [name, game] of Object.entries(games)) {
  // Both paths start from this script and not from the working directory: yw-game-mole.png comes
  // from hall-whackMole.png. An older copy is overwritten; a missing hall picture throws and ends
  // the run before the cards and maps are drawn.
  copyFileSync(new URL(`../../backend/assets/games/hall-${game}.png`, import.meta.url), new URL(`../../backend/${folder}/${name}.png`, import.meta.url))
}

const cards = {
  'share-class': { colour: 'green', title: '加入我们班', mood: 'hello' },
  'share-homework': { colour: 'sky', title: '今天的练习', mood: 'writing' },
  'share-analysis-read': { colour: 'coral', title: '易读错的字', mood: 'thinking' },
  'share-analysis-recite': { colour: 'grape', title: '易背错的字', mood: 'thinking' },
  'share-summer': { colour: 'sun', title: '暑假闯关营', mood: 'cheering' },
}
// card() answers with width, height and drawing, but save() wants the scale between height and
// content, so the answer is taken apart. At scale 1 the card gets as many pixels as it has units.
for (const [name, content] of Object.entries(cards)) save(name, ...card(content).slice(0, 2), 1, card(content)[2])

/** A round stone on the way, seen a little from above. */
const stone = (side, top, rim, content) => `
  <ellipse cx="80" cy="92" rx="72" ry="60" fill="#000" opacity=".1"/><ellipse cx="80" cy="84" rx="72" ry="62" fill="${side}"/>
  <ellipse cx="80" cy="72" rx="72" ry="62" fill="${top}"/><ellipse cx="80" cy="72" rx="58" ry="49" fill="${rim}"/>${content}`
// The side of the stone lies 12 units lower than its top, and that strip is what gives it
// thickness. The top is centred on 80, 72, which is where content has to sit.
save('node-normal', 160, 160, 1.5, stone('#00856a', '#2fd0a9', '#00ba93', star(80, 74, 1.3)))
// The shackle comes before the body of the lock, so that its ends at y 68 disappear behind the
// body, which begins at 66.
save('node-lock', 160, 160, 1.5, stone('#9fb4bf', '#dbe6ec', '#c3d3db', `
  ${line('#fff', 9, 'M64 68V56a16 16 0 0 1 32 0v12')}<rect x="54" y="66" width="52" height="38" rx="10" fill="#fff"/><circle cx="80" cy="82" r="6" fill="#9fb4bf"/>${line('#9fb4bf', 5, 'M80 84v8')}`))
// The crown is drawn first and the stone over it, which hides the middle of the crown's lower
// edge. Moved by 20, the stone of 160 units stands in the middle of the 200; moved down by 44, its
// shadow ends at 196, just inside the picture.
save('node-boss', 200, 200, 1.5, `
  <path d="M38 66 24 26l36 20 40-34 40 34 36-20-14 40Z" fill="#ffc53d"/><g fill="#ff7f6b"><circle cx="100" cy="14" r="9"/><circle cx="24" cy="27" r="8"/><circle cx="176" cy="27" r="8"/></g>
  <g transform="translate(20 44)">${stone('#c7513c', '#ffb3a6', '#ff7f6b', `${star(80, 74, 1.45, '#fff')}`)}</g>`)
// Painted from back to front: shadow, hull, mast, the two sails, then the star on the right sail
// and the flag at the top of the mast.
save('start', 240, 200, 1.5, `
  <ellipse cx="120" cy="172" rx="108" ry="20" fill="#000" opacity=".1"/><path d="M22 118h196l-26 46a18 18 0 0 1-16 9H64a18 18 0 0 1-16-9Z" fill="#ff7f6b"/><path d="M14 106h212v16H14Z" fill="#ffd9d1"/>
  <path d="M116 22h8v86h-8Z" fill="#8a5a2b"/><path d="M130 28q66 22 60 72h-60Z" fill="#fff"/><path d="M110 40q-46 16-50 60h50Z" fill="#dcf5ee"/>${star(152, 76, 0.7)}<path d="M124 22V6l28 8-28 8Z" fill="#00ba93"/>`)
// At 0.4 a mascot of 240 units is 96 wide, so x 12 centres it on 60. The label comes last because
// it covers the mascot's lower edge.
save('help', 120, 132, 1.5, `<circle cx="60" cy="56" r="54" fill="#fff"/><circle cx="60" cy="56" r="48" fill="#fff0c7"/>${mascot('hello', 12, 8, 0.4)}
  <rect x="12" y="94" width="96" height="36" rx="18" fill="#00866a"/>${text(60, 120, 22, '#fff', '怎么玩')}`)
// There is no background, so the corners around the circle stay transparent. The mascot is 204
// units wide here, and x 58 puts its middle on that of the circle, at 160.
save('all-correct', 320, 260, 1.5, `<circle cx="160" cy="132" r="116" fill="#dcf5ee"/>${mascot('cheering', 58, 26, 0.85)}
  ${star(48, 70, 0.9)}${star(276, 60, 1.1)}${star(284, 190, 0.7, '#ff7f6b')}${star(34, 184, 0.7, '#4fb3ef')}`)

// The map repeats these downwards, so what leaves at the bottom comes back at the top.
const cloud = (x, y, scale, colour) => `<path transform="translate(${x} ${y}) scale(${scale})" d="M-58 24a22 22 0 0 1 4-43A36 36 0 0 1 12-33a27 27 0 0 1 39 18 20 20 0 0 1 6 39Z" fill="${colour}"/>`
/**
 * Three blades that all end at y, so x and y name the spot on the ground; the middle blade is 24
 * high, the outer ones 16.
 */
const tuft = (x, y, colour) => line(colour, 6, `M${x - 14} ${y - 16}q4 8 8 16M${x} ${y - 24}v24M${x + 14} ${y - 16}q-4 8-8 16`)
/**
 * The foot of the trunk stands at x, y and a bigger scale grows upwards from there. At scale 1 the
 * crown reaches 112 above that point.
 */
const tree = (x, y, scale, crown, light) => `<g transform="translate(${x} ${y}) scale(${scale})"><ellipse cy="4" rx="34" ry="8" fill="#000" opacity=".08"/><rect x="-6" y="-44" width="12" height="46" rx="5" fill="#a8734a"/>
  <circle cy="-74" r="38" fill="${crown}"/><circle cx="-12" cy="-84" r="14" fill="${light}"/></g>`
// Both edge shapes begin and end exactly on the side of the picture, at x 0 and x 750, so the last
// row of one copy meets the first row of the next without a step. Trees, tufts and dots keep away
// from y 0 and y 1000, where they would be cut through.
save('map-review', 750, 1000, 1, `<rect width="750" height="1000" fill="#c9f0d8"/>
  <path d="M0 0q120 120 60 300T110 640 0 1000ZM750 0q-140 130-80 330t-40 330 120 340Z" fill="#b4e7c8"/>
  ${tree(92, 214, 1, '#5ec48a', '#8fdcae')}${tree(668, 470, 1.15, '#5ec48a', '#8fdcae')}${tree(86, 820, 0.85, '#7bd3a0', '#a6e6c0')}${tree(690, 900, 0.8, '#7bd3a0', '#a6e6c0')}
  ${tuft(660, 160, '#8fdcae')}${tuft(70, 480, '#8fdcae')}${tuft(150, 620, '#8fdcae')}${tuft(610, 700, '#8fdcae')}
  <g fill="#fff"><circle cx="130" cy="380" r="7"/><circle cx="640" cy="300" r="7"/><circle cx="620" cy="820" r="7"/></g><g fill="#ffdf8f"><circle cx="60" cy="660" r="8"/><circle cx="700" cy="620" r="8"/></g>`)
// The ground is one flat colour, so only the clouds and stars have to stay clear of the upper and
// lower edge. join('') is needed because an array put into a template brings its commas along.
save('map-preview', 750, 1000, 1, `<rect width="750" height="1000" fill="#cfeafc"/>
  ${[[90, 150, 1.1], [660, 300, 1.3], [70, 520, 0.8], [690, 640, 0.9], [110, 830, 1.3], [640, 900, 0.8]].map(([x, y, scale]) => cloud(x, y, scale, '#fff')).join('')}
  ${star(640, 120, 0.6, '#ffdf8f')}${star(140, 340, 0.5, '#ffdf8f')}${star(70, 670, 0.6, '#ffdf8f')}${star(620, 500, 0.5, '#ffdf8f')}${star(680, 780, 0.6, '#ffdf8f')}`)

// What the plan is, how a level goes, and what families and classes have of it.
const panel = (y, height, content) => `<rect x="40" y="${y}" width="670" height="${height}" rx="36" fill="#fff"/>${content}`
/**
 * Everything hangs on y, the middle of the circle. The text baselines lie at y - 6 and y + 38, so
 * steps need more than the 80 units of the circle between them: intro-2 leaves 130, intro-3 leaves
 * 110. The number may also be a character, as in intro-3.
 */
const step = (y, number, colour, title, note) => `<circle cx="118" cy="${y}" r="40" fill="${colours[colour].soft}"/>${text(118, y + 16, 44, colours[colour].deep, number)}
  ${text(186, y - 6, 36, '#333', title, { anchor: 'start' })}${text(186, y + 38, 28, '#555d66', note, { anchor: 'start', weight: 'normal' })}`
// The hill runs down to the lower edge in #2fc7a2, the same green that fills intro-2 and intro-3,
// so the pages can follow one another without a change of colour.
save('intro-1', 750, 900, 1.5, `<rect width="750" height="900" fill="#7fdcc6"/><path d="M0 640q190-70 380-20t370-30v310H0Z" fill="#2fc7a2"/>
  ${cloud(120, 170, 1, '#a9e9d8')}${cloud(650, 250, 1.2, '#a9e9d8')}${text(375, 292, 72, '#005a46', '暑假学习闯关营')}
  <rect x="175" y="326" width="400" height="64" rx="32" fill="#ffc53d"/>${text(375, 370, 34, '#7a4a00', '每天一关，边玩边学')}
  ${mascot('cheering', 215, 420, 1.35)}`)
// The stones repeat the arguments of node-normal and node-lock, so new colours there have to be
// brought here too. At 0.9 their tops are centred on y 590 + 72 × 0.9, about 655, which is the
// height of the two joining lines.
save('intro-2', 750, 900, 1.5, `<rect width="750" height="900" fill="#2fc7a2"/>${panel(20, 850, `
  ${text(375, 104, 46, colours.green.deep, '一关怎么过？')}
  ${step(190, '1', 'coral', '先玩生字游戏', '消消乐、打地鼠，认识的字都来了')}${step(320, '2', 'sun', '再补一补错字', '游戏里错了的字，学会它再往前走')}${step(450, '3', 'sky', '最后读一读课文', '读完这一课，这一关就亮了')}
  <path d="M100 540h550" stroke="#e6eef0" stroke-width="4"/>
  <g transform="translate(95 590) scale(.9)">${stone('#00856a', '#2fd0a9', '#00ba93', star(80, 74, 1.3))}</g><g transform="translate(300 590) scale(.9)">${stone('#00856a', '#2fd0a9', '#00ba93', star(80, 74, 1.3))}</g>
  <g transform="translate(505 590) scale(.9)">${stone('#9fb4bf', '#dbe6ec', '#c3d3db', `${line('#fff', 9, 'M64 68V56a16 16 0 0 1 32 0v12')}<rect x="54" y="66" width="52" height="38" rx="10" fill="#fff"/>`)}</g>
  ${line('#a9e6d6', 8, 'M246 655h44M452 655h44')}${text(375, 790, 30, '#555d66', '过了一关，下一关才会打开', { weight: 'normal' })}`)}`)
// The two boxes wear the ground colours of map-review and map-preview, so those belong together.
// The panel ends at y 650, and the mascot is added after it and begins just there.
save('intro-3', 750, 900, 1.5, `<rect width="750" height="900" fill="#2fc7a2"/>${panel(10, 640, `
  ${text(375, 94, 46, colours.green.deep, '两座岛，一个暑假')}
  <rect x="76" y="136" width="285" height="210" rx="28" fill="#c9f0d8"/>${tree(218, 262, 1, '#5ec48a', '#8fdcae')}${text(218, 318, 34, colours.green.deep, '复习岛')}
  <rect x="389" y="136" width="285" height="210" rx="28" fill="#cfeafc"/>${cloud(532, 216, 1.2, '#fff')}${text(532, 318, 34, colours.sky.deep, '预习岛')}
  ${text(218, 392, 28, '#555d66', '上学期的字，再见一面', { weight: 'normal' })}${text(532, 392, 28, '#555d66', '新学期的课，先认识它', { weight: 'normal' })}
  ${step(476, '班', 'grape', '全班一起闯', '看看谁走得最远')}${step(586, '家', 'coral', '爸妈看得见', '每一关的进步都在这里')}`)}
  ${mascot('reading', 265, 650, 0.92)}`)
// Two equal bars, the lighter one 8 units higher, so that a strip of the darker one shows below as
// the button's edge.
save('intro-button', 520, 112, 1.5, `<rect y="8" width="520" height="104" rx="52" fill="#c77b00"/><rect width="520" height="104" rx="52" fill="#ffc53d"/>${text(260, 66, 42, '#6b3f00', '我知道了，出发！')}`)
