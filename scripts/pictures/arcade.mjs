// Draws the arcade games: what moves in them, their scenes, and the cards with which pupils invite each other.
//
//   node scripts/pictures/arcade.mjs
//
// The results are committed. ffmpeg gives the night its 255 colours, which make it a quarter of the size.
import { spawnSync } from 'node:child_process'
import { renameSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { mascot } from './drawing.mjs'
import { card, confetti, letter, save as savePicture, star, title } from './gameParts.mjs'

/**
 * Everything for the games goes below arcade/; the names in the calls are relative to it.
 */
const save = (name, width, height, scale, drawing) => savePicture(`arcade/${name}`, width, height, scale, drawing)
/**
 * SVG applies these from right to left: the drawing is scaled, then turned around its own origin,
 * then moved. So x and y say where its origin comes to lie, whatever the scale. The school, 184
 * wide and drawn around its foot, becomes about 147 wide at 0.8 and still stands on the given
 * point.
 */
const place = (x, y, scale, drawing, turn = 0) => `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${drawing}</g>`
/**
 * Without fill="none" SVG would fill an open path with black. A path may hold several strokes,
 * each with its own M, and all get round ends.
 */
const line = (path, colour, width) => `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

const INK = '#3a2414'

/** 200 wide, 190 high; the hole covers its feet. */
const mole = face => `
  <path d="M30 190V104a70 74 0 0 1 140 0v86Z" fill="#a8734a"/><path d="M140 50a70 74 0 0 1 30 54v86h-24V104q0-32-6-54Z" fill="#8f5d38"/>
  <circle cx="44" cy="58" r="15" fill="#a8734a"/><circle cx="44" cy="58" r="8" fill="#e7a98a"/><circle cx="156" cy="58" r="15" fill="#8f5d38"/><circle cx="156" cy="58" r="8" fill="#e7a98a"/>
  <path d="M60 190v-18a40 34 0 0 1 80 0v18Z" fill="#e7c39f"/>
  <ellipse cx="100" cy="126" rx="40" ry="27" fill="#f3dcc0"/>${face}
  <ellipse cx="100" cy="107" rx="14" ry="10" fill="#ff7f6b"/><ellipse cx="96" cy="104" rx="4.5" ry="2.6" fill="#fff" opacity=".7"/>
  ${line('M64 114l-18-5M64 124l-19 3M136 114l18-5M136 124l19 3', '#6b4325', 3)}
  ${[46, 154].map(x => `<ellipse cx="${x}" cy="172" rx="21" ry="17" fill="#f0b99a"/>${line(`M${x - 9} 160v-8M${x} 158v-9M${x + 9} 160v-8`, '#f0b99a', 9)}`).join('')}`

/**
 * A face is no picture of its own: mole() puts it over the muzzle and under the nose, so its
 * coordinates are those of the mole. The eyes at 72 and 128 lie 28 to either side of the middle at
 * 100.
 */
const awake = `<g fill="${INK}"><circle cx="72" cy="84" r="9.5"/><circle cx="128" cy="84" r="9.5"/></g><g fill="#fff"><circle cx="75" cy="80" r="3.4"/><circle cx="131" cy="80" r="3.4"/></g>
  <path d="M50 102h10M140 102h10" stroke="#ff9c86" stroke-width="11" stroke-linecap="round"/>
  <path d="M90 132h20v10a5 5 0 0 1-5 5H95a5 5 0 0 1-5-5Z" fill="#fff"/>${line('M100 133v12', '#d9c4ac', 2)}${line('M80 126q20 14 40 0', INK, 4.5)}`
/**
 * Two angles that point at each other stand for the eyes. They mirror each other around 100, at 61
 * and 139, and take the place of everything in the other face, the cheeks included.
 */
const dizzy = `${line('M61 74l20 10-20 10M139 74l-20 10 20 10', INK, 6)}<ellipse cx="100" cy="137" rx="11" ry="9" fill="#8f3f36"/><path d="M92 141q8-6 16 0-3 5-8 5t-8-5Z" fill="#ff7f6b"/>
  <path d="M50 106h10M140 106h10" stroke="#ff9c86" stroke-width="11" stroke-linecap="round"/>`
save('moles/mole', 200, 190, 1.5, mole(awake))
// Has the same size and body as the mole above, so one can replace the other on the spot without a
// jump. Bump and stars come last, because SVG paints in the order of the markup and they have to
// lie on the head.
save('moles/mole-hit', 200, 190, 1.5, `${mole(dizzy)}<ellipse cx="100" cy="28" rx="23" ry="16" fill="#ff9c86"/><ellipse cx="94" cy="22" rx="7" ry="4" fill="#fff" opacity=".6"/>${star(38, 24, 0.7, -16)}${star(164, 26, 0.6, 14)}${star(136, 9, 0.4)}`)

/** 120 by 120, coming down from the right. */
const hammer = `<g transform="rotate(-32 60 60)"><rect x="56" y="52" width="13" height="66" rx="6.5" fill="#e0a25c"/><rect x="56" y="52" width="5" height="66" rx="2.5" fill="#f0c084"/>
  <rect x="20" y="16" width="84" height="42" rx="12" fill="#ffc53d"/><rect x="20" y="16" width="18" height="42" rx="9" fill="#ff8a3d"/><rect x="86" y="16" width="18" height="42" rx="9" fill="#ff8a3d"/>${line('M46 25h30', '#fff', 6)}</g>`
save('moles/hammer', 120, 120, 1.5, hammer)

/** 120 by 156. Blue, because the game turns this hue into the others. */
const balloon = (colour = '#3d9be8', light = '#8cc8f7', deep = '#2a7fc9') => `
  ${line('M60 118c-8 12 8 18 0 36', colour, 2.6)}
  <path d="M60 4c31 0 50 23 50 50 0 29-26 52-50 56-24-4-50-27-50-56C10 27 29 4 60 4Z" fill="${colour}"/>
  <path d="M104 32q6 10 6 22c0 29-26 52-50 56 30-14 46-42 44-78Z" fill="${deep}"/><path d="m60 107 9 13q-9 4-18 0Z" fill="${deep}"/>
  <path d="M25 48c2-15 10-25 22-30" fill="none" stroke="${light}" stroke-width="8" stroke-linecap="round"/>`
save('scenes/qqdzz_qiqiu_v2', 120, 156, 2, balloon())

/** 220 by 220. */
const emblem = `<circle cx="110" cy="110" r="96" fill="#3f4f8f"/><circle cx="110" cy="110" r="82" fill="none" stroke="#ffc53d" stroke-width="5"/>
  ${[1, -1].map(side => `<g transform="translate(110 110) scale(${side} 1) rotate(45)"><path d="M-8 40V-74L0-92l8 18V40Z" fill="#e9f1f7"/><path d="M0-92l8 18V40H0Z" fill="#b9cbd9"/><rect x="-24" y="38" width="48" height="11" rx="5.5" fill="#ffc53d"/><rect x="-7" y="49" width="14" height="32" rx="6" fill="#ff7f6b"/><path d="M-7 58h14M-7 68h14" stroke="#c9503d" stroke-width="4"/></g>`).join('')}`
// Stays a vector, so it is written directly instead of through save. Line breaks stand only
// between elements here, so they can go together with the spaces after them. The viewBox has to
// match the 220 by 220 of the drawing.
writeFileSync(new URL('../../backend/assets/arcade/scenes/zcrz_sword_emblem_01.svg', import.meta.url), `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 220 220">${emblem.replace(/\n\s*/g, '')}</svg>\n`)

/**
 * The shape is drawn around its origin, so x and y lie near its middle, and a cloud may hang over
 * an edge. With scale 1.5 at 392, its foot at 20 comes to 422, below a picture 400 high.
 */
const cloud = (x, y, scale, colour = '#fff', opacity = 1) => place(x, y, scale, `<path d="M-58 20a22 22 0 0 1 6-43 34 34 0 0 1 62-10 26 26 0 0 1 40 15 20 20 0 0 1 4 38Z" fill="${colour}" opacity="${opacity}"/>`)
/**
 * The stalk grows upwards from y in pieces of 92, each 86 high with a gap of 6. The number is
 * rounded up, so 900 gives 10 pieces and 920 in height. Leaves sit at shares of the asked height.
 * A scale of -1 flips both axes: the leaves at 0.3 and 0.8 point left and down, the others right
 * and up.
 */
const bamboo = (x, y, height, colour, leaf) => `${Array.from({ length: Math.ceil(height / 92) }, (_, i) => `<rect x="${x - 9}" y="${y - (i + 1) * 92 + 4}" width="18" height="86" rx="6" fill="${colour}"/>`).join('')}
  ${[0.3, 0.55, 0.8, 0.95].map((at, i) => place(x, y - height * at, i % 2 ? 1 : -1, `<path d="M6 0q34-26 66-14-26 22-66 14ZM6 0q20-36 50-42-10 34-50 42Z" fill="${leaf}"/>`)).join('')}`

/** [x, y, radius] of so many stars, spread without a pattern. */
const stars = (count, height) => Array.from({ length: count }, (_, i) => [(i * 283 + 61) % 750, (i * i * 37 + i * 149 + 40) % height, 1 + i % 3 * 0.8])
/**
 * Runs from top to bottom, because x2 is 0 and y2 is 1; SVG's default would run from left to
 * right. A stop is an offset, a colour and, if wanted, an opacity: the mist goes from 0 to 0.3 and
 * back to 0. The id is what url(#…) asks for, so it must be unique within one picture.
 */
const fade = (id, ...stops) => `<linearGradient id="${id}" x2="0" y2="1">${stops.map(([offset, colour, opacity = 1]) => `<stop offset="${offset}" stop-color="${colour}" stop-opacity="${opacity}"/>`).join('')}</linearGradient>`

/** Dark enough at the top for white letters, calm in the middle, where the plaques fly. */
save('scenes/zcrz_bg_01', 750, 1624, 1, `
  ${fade('night', [0, '#232d63'], [0.35, '#35437f'], [0.62, '#5a68a8'], [0.76, '#8b8fc4'])}${fade('far', [0, '#6c7abb'], [1, '#7f8dc8'])}${fade('near', [0, '#4c5b9c'], [1, '#5f76ad'])}${fade('hill', [0, '#3f7683'], [1, '#2c5562'])}${fade('mist', [0, '#c3cbf0', 0], [0.5, '#c3cbf0', 0.3], [1, '#c3cbf0', 0])}
  <radialGradient id="glow"><stop offset=".45" stop-color="#aab6f2" stop-opacity=".4"/><stop offset="1" stop-color="#aab6f2" stop-opacity="0"/></radialGradient>
  <rect width="750" height="1624" fill="url(#night)"/><g fill="#dfe6ff">${stars(46, 860).map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}" opacity="${0.9 - y / 1200}"/>`).join('')}</g>
  <circle cx="560" cy="440" r="230" fill="url(#glow)"/><circle cx="560" cy="440" r="104" fill="#ffeebf"/><g fill="#f5dd9d"><circle cx="528" cy="412" r="16"/><circle cx="592" cy="470" r="24"/><circle cx="586" cy="398" r="9"/></g>
  <path id="range" d="M0 1160Q80 1040 168 1000t150 60 130-140q26-34 52 0 90 130 150 110t100 20v560H0Z" fill="url(#far)"/><clipPath id="summit"><use href="#range"/></clipPath><path clip-path="url(#summit)" d="M380 860h200v116l-34-22-26 26-32-24-28 28-30-30-50 22Z" fill="#e6ecff" opacity=".8"/>
  <path d="M0 1250q110-110 230-70t190 30 180-60 150 30v444H0Z" fill="url(#near)"/><rect y="1110" width="750" height="210" fill="url(#mist)"/>
  <path d="M0 1340q190-90 380-40t370-40v364H0Z" fill="#47808c"/><path d="M0 1430q230-70 420-20t330-20v234H0Z" fill="url(#hill)"/>
  ${bamboo(30, 1640, 900, '#4b9277', '#66b291')}${bamboo(80, 1640, 560, '#3b7c64', '#52a07f')}${bamboo(722, 1640, 740, '#4b9277', '#66b291')}
  ${place(560, 1450, 1, `<path d="M-120 0Q-70-14-62-46H62q8 32 58 46Z" fill="#28336b"/><path d="M-84-46Q-40-58-36-86h72q4 28 40 40Z" fill="#333f7c"/><rect x="-70" width="140" height="62" fill="#8a5a4b"/><rect x="-22" y="12" width="44" height="50" rx="4" fill="#ffd98a"/><rect x="-58" y="14" width="24" height="24" rx="3" fill="#ffd98a"/><rect x="34" y="14" width="24" height="24" rx="3" fill="#ffd98a"/>`)}`)

/**
 * Has to be the file that the save above has written. Whoever renames the background must change
 * both.
 */
const night = fileURLToPath(new URL('../../backend/assets/arcade/scenes/zcrz_bg_01.png', import.meta.url))
// The picture is read twice: one copy gives the palette, the other is drawn with it. Dithering is
// off, since its scattered pixels would pack badly. The result goes into a second file, because
// ffmpeg can't write to the one it is still reading. The call blocks, so the file is complete
// before the next step.
spawnSync('ffmpeg', ['-v', 'error', '-y', '-i', night, '-vf', 'split[a][b];[a]palettegen=reserve_transparent=0[p];[b][p]paletteuse=dither=none', '-compression_level', '9', `${night}.png`], { stdio: 'inherit' })
// Puts the smaller file in the place of the first. If ffmpeg wrote nothing there is nothing to
// rename, and the script stops here with an error.
renameSync(`${night}.png`, night)

/**
 * Stands on its origin, with the top 150 above it: at y 372 and scale 0.9 it reaches up to 237.
 * The lower triangle comes after the upper one and covers its base, which makes two layers of the
 * crown.
 */
const tree = (x, y, scale, colour = '#4fae6d', deep = '#3b9459') => place(x, y, scale, `<rect x="-7" y="-30" width="14" height="34" rx="5" fill="#94663f"/><path d="M0-150 46-72H-46Z" fill="${colour}"/><path d="M0-118 56-26H-56Z" fill="${deep}"/>`)
/**
 * Four circles around a fifth. The petals take the fill of the group, which changes with the place
 * in the list: white, pink, yellow, then white again. The middle has its own fill, which goes
 * before that of the group.
 */
const flowers = places => places.map(([x, y], i) => `<g transform="translate(${x} ${y})" fill="${['#fff', '#ffd0c6', '#ffe49a'][i % 3]}"><circle cx="-5" r="4"/><circle cx="5" r="4"/><circle cy="-5" r="4"/><circle cy="5" r="4"/><circle r="3" fill="#ffc53d"/></g>`).join('')
/**
 * Three strokes start from the same foot at x and y, to the left, straight up and to the right;
 * the middle one is 17 high, the others 13.
 */
const tufts = places => places.map(([x, y]) => line(`M${x} ${y}l-6-13M${x} ${y}v-17M${x} ${y}l6-13`, '#7fc572', 4)).join('')
/**
 * Like the trees it stands on its origin, so place() can set it on the ground by its foot, and the
 * flag reaches 162 above that. The roof's colour, at less than half opacity, also shades the right
 * side of the wall, so another roof changes the wall as well.
 */
const tower = (body = '#cbbcf5', roof = '#9b84e8', deep = '#5b3fb0') => `<path d="M-32-96v-34h16v13h9v-13h14v13h9v-13h16v34Z" fill="${roof}"/><path d="M-28-96h56l9 96h-74Z" fill="${body}"/><path d="M14-96h14l9 96H18Z" fill="${roof}" opacity=".4"/><path d="M-12 0v-26a12 12 0 0 1 24 0V0Z" fill="${deep}"/><path d="M0-130v-32l24 9-24 9" fill="#ff7f6b" stroke="${deep}" stroke-width="4" stroke-linejoin="round"/>`
/**
 * No function, because nothing in it varies: place() gives position and size. Its foot is at 0 and
 * the ridge at -152, and the clock is centred on the gable.
 */
const school = `<rect x="-92" y="-92" width="184" height="92" fill="#fff3dc"/><path d="M-108-88 0-152 108-88Z" fill="#ff7f6b"/><rect x="-18" y="-50" width="36" height="50" rx="5" fill="#8a5a2b"/><g fill="#8fd0f7">${[-74, -44, 28, 58].map(x => `<rect x="${x}" y="-62" width="18" height="22" rx="3"/>`).join('')}</g><circle cy="-108" r="14" fill="#fff"/>${line('M0-116v8l6 4', '#5c3a18', 3)}`
/** A monster that nobody is afraid of. */
const slime = (colour, deep) => `<path d="M-34 0q-8-48 34-50T34 0q-8 7-17 0-9 7-17 0-9 7-17 0-9 7-17 0Z" fill="${colour}"/><path d="M-12-49q-3-13-14-15M12-49q3-13 14-15" fill="none" stroke="${deep}" stroke-width="5" stroke-linecap="round"/><circle cx="-12" cy="-26" r="8" fill="#fff"/><circle cx="12" cy="-26" r="8" fill="#fff"/><circle cx="-10" cy="-25" r="4" fill="${INK}"/><circle cx="14" cy="-25" r="4" fill="${INK}"/>${line('M-7-11q7 5 14 0', INK, 3)}`
/**
 * Each pair holds the two arguments of slime() in their order, body first and then feelers, so
 * that it can be spread into the call.
 */
const slimes = { green: ['#8ed16a', '#5da63b'], coral: ['#ff9c86', '#d9604a'], grape: ['#b39cf0', '#7a5fd0'] }

/** The game itself puts trees, the way and the school on this meadow. */
save('pictures/wtd_bg_single_forest', 1170, 540, 1, `
  <rect width="1170" height="540" fill="#a6dc8f"/><path d="M0 0h1170v86q-160 34-330 12t-330 10T0 92Z" fill="#86cf85"/>
  <g fill="#b3e59c"><ellipse cx="180" cy="210" rx="170" ry="44"/><ellipse cx="620" cy="300" rx="210" ry="52"/><ellipse cx="1020" cy="190" rx="150" ry="40"/><ellipse cx="300" cy="440" rx="190" ry="44"/><ellipse cx="940" cy="450" rx="200" ry="48"/></g>
  ${tufts([[520, 300], [760, 190], [980, 260], [250, 400], [900, 440], [60, 330]])}`)

/** The start card stands in the middle. */
save('pictures/wtd_bg_instructions', 1170, 540, 1, `
  <rect width="1170" height="540" fill="#bfe6fb"/>${cloud(170, 92, 1)}${cloud(960, 74, 1.2)}${cloud(560, 50, 0.8)}
  <path d="M0 330q220-110 480-40t690-50v300H0Z" fill="#9bdba0"/><path d="M0 420q260-80 560-30t610-40v190H0Z" fill="#7cc981"/>
  ${tree(46, 372, 0.9)}${tree(262, 352, 0.7)}${tree(900, 350, 0.7)}${tree(1138, 376, 0.95)}${place(142, 424, 1.25, tower())}${place(1024, 420, 1.05, school)}
  ${place(70, 506, 0.9, slime(...slimes.green))}${place(212, 512, 0.75, slime(...slimes.coral))}${place(918, 508, 0.8, slime(...slimes.grape))}${flowers([[300, 470], [860, 470], [1080, 500], [400, 510], [760, 515]])}`)

/**
 * The darker shape lies 8 lower and shows as an edge below the button; that is why a button 100
 * high needs a picture of 108. With something in front, the words move 24 to the right of the
 * middle: to 224 instead of 200 at a width of 400.
 */
const pill = (width, colour, deep, words, more = '') => `<rect y="8" width="${width}" height="100" rx="50" fill="${deep}"/><rect width="${width}" height="100" rx="50" fill="${colour}"/><rect x="40" y="8" width="${width - 80}" height="7" rx="3.5" fill="#fff" opacity=".35"/>${title(width / 2 + (more ? 24 : 0), 66, 46, '#fff', words)}${more}`
// The sign is centred at 50, 50, the centre of the button's round left end, so it keeps the same
// distance from the rim all around. Its lines come before the dots, which cover their ends.
save('pictures/czyx_pop_btn_1_v260727', 400, 108, 1.5, pill(400, '#e8662e', '#b8481a', '考一考好友', `<g transform="translate(50 50)"><circle r="25" fill="#fff"/>${line('M-7 4l16-9M-7 4l15 10', '#e8662e', 4)}<g fill="#e8662e"><circle cx="-9" cy="3" r="6"/><circle cx="10" cy="-8" r="6"/><circle cx="9" cy="13" r="6"/></g></g>`))
save('pictures/czyx_pop_btn_2', 400, 108, 1.5, pill(400, '#00856a', '#00604c', '下一关'))
// Nine rays, 30 degrees apart, fan out from 280, 160 and leave the bottom free. Each is about 16
// degrees wide, so rays and gaps look alike. They run past the circle, and the clip cuts them
// round. The folded ends of the ribbon come before its middle part, which has to lie on top of
// them. The condition given to confetti holds only near the sides and the top, away from the
// mascot.
save('pictures/czyx_pop_logo', 560, 400, 1.25, `
  <clipPath id="glow"><circle cx="280" cy="160" r="158"/></clipPath><g clip-path="url(#glow)">${[-120, -90, -60, -30, 0, 30, 60, 90, 120].map(turn => `<path d="M280 160l-26-190h52Z" transform="rotate(${turn} 280 160)" fill="#ffe49a" opacity=".6"/>`).join('')}</g>
  ${confetti(560, 290, 60, (x, y) => x < 150 || x > 410 || y < 30)}${mascot('cheering', 148, 12, 1.1)}
  <path d="M30 290l60-14v84l-60 14 18-42ZM530 290l-60-14v84l60 14-18-42Z" fill="#d95f10"/><path d="M74 270q206-34 412 0v88q-206-34-412 0Z" fill="#ff8a3d"/>${title(280, 327, 60, '#fff', '过关啦')}${star(120, 312, 0.9, -10)}${star(440, 312, 0.9, 10)}`)

/** Behind a large character, which leaves only the edges free. */
save('pictures/czyx_share_bg', 500, 400, 2, `
  <rect width="500" height="400" fill="#ff9d6b"/><rect x="14" y="14" width="472" height="372" rx="26" fill="#fffaf3"/><rect x="24" y="24" width="452" height="352" rx="18" fill="none" stroke="#ffe2c9" stroke-width="4"/>
  <path d="M24 318q60 30 90 58H42a18 18 0 0 1-18-18ZM476 318q-60 30-90 58h72a18 18 0 0 0 18-18Z" fill="#ffe2c9"/>${card(62, 66, 48, '#ffe9a8', '拆', -12, '#8a5200')}${card(438, 66, 48, '#ffc5b8', '字', 12, '#a8402f')}${star(56, 342, 0.8, -14)}${star(444, 342, 0.8, 14)}`)

/** What a chat shows of a game: its name above what happens in it. */
const share = (name, words, ink, scene) => save(`pictures/${name}`, 500, 400, 1, `${scene}<rect x="${250 - words.length * 26 - 30}" y="22" width="${words.length * 52 + 60}" height="72" rx="36" fill="#fff"/>${title(250, 75, 50, ink, words)}`)

/**
 * x is the middle and y the upper edge, so both rectangles begin at half their width to the left:
 * 48 and 42.
 */
const board = (x, y, words) => `<rect x="${x - 48}" y="${y}" width="96" height="44" rx="10" fill="#c98d5a"/><rect x="${x - 42}" y="${y + 5}" width="84" height="34" rx="7" fill="#fff3dc"/>${letter(x, y + 31, 26, '#5c3a18', words)}`
/**
 * The order makes the depth: the dark hole, the creature in it, then the grass in front and the
 * board with the word. The creature is 200 wide, so 100 times the scale centres it, and 178 of its
 * 190 in height stand above y. At 322 and scale 0.86 it begins at about 169 and ends at about 332.
 * The board isn't scaled, so the words are equally large at every hole.
 */
const hole = (x, y, scale, creature, words) => `<ellipse cx="${x}" cy="${y}" rx="${88 * scale}" ry="${24 * scale}" fill="#6b4325"/>${place(x - 100 * scale, y - 178 * scale, scale, creature)}<path d="M${x - 92 * scale} ${y}q${92 * scale} ${40 * scale} ${184 * scale} 0v${26 * scale}q-${92 * scale} ${26 * scale}-${184 * scale} 0Z" fill="#8fd07c"/>${board(x, y + 4, words)}`
// The middle hole comes after its neighbours and is larger, so it seems nearer where they meet.
// The hammer comes after all three, because it must lie over the mole that it has hit.
share('dds', '打地鼠', '#3f7d2c', `<rect width="500" height="400" fill="#bfe6fb"/>${cloud(70, 130, 0.7)}${cloud(440, 120, 0.8)}<path d="M0 190q250-50 500 0v210H0Z" fill="#8fd07c"/>
  ${hole(92, 292, 0.68, mole(awake), '月亮')}${hole(410, 292, 0.68, mole(awake), '小船')}${hole(250, 322, 0.86, mole(dizzy), 'tiān')}${place(286, 104, 0.95, hammer)}${flowers([[40, 376], [150, 380], [356, 384], [470, 370]])}`)

/**
 * Here x and y are the upper left corner, since the balloon is drawn from 0; 60 is the middle of
 * its width. More than two characters get size 32 instead of 48, so that "niǎo" fits in, and a
 * higher baseline, 66 instead of 72, which keeps the smaller letters in the middle. The word is
 * part of the drawing and turns with the balloon.
 */
const flying = (x, y, scale, colours, words, turn = 0) => place(x, y, scale, `${balloon(...colours)}${letter(60, words.length > 2 ? 66 : 72, words.length > 2 ? 32 : 48, '#fff', words)}`, turn)
/**
 * In the order in which balloon() takes them: body, gleam, shade. Blue is the same as its
 * defaults, so a change there has to be made here, too.
 */
const [coral, blue, grape, green] = [['#ff7f6b', '#ffc2b6', '#e0604c'], ['#3d9be8', '#8cc8f7', '#2a7fc9'], ['#9b82e6', '#d6cbf7', '#7a5fd0'], ['#00ba93', '#8fe3d0', '#009678']]
// Two characters fly with their readings, 花 with huā and 鸟 with niǎo, each pair in two colours, so
// the colour doesn't give the answer away.
share('qqdzz', '气球大作战', '#1f6391', `<rect width="500" height="400" fill="#aedcf7"/>${cloud(66, 330, 1)}${cloud(430, 350, 1.2)}${cloud(250, 392, 1.5)}
  ${flying(28, 108, 1.1, coral, '花', -8)}${flying(340, 104, 1.15, grape, 'niǎo', 8)}${flying(178, 112, 1.2, blue, '鸟')}${flying(114, 236, 0.7, green, 'huā', -4)}${flying(322, 252, 0.66, coral, '鱼', 6)}${mascot('hello', 188, 274, 0.52)}`)

// The same card is drawn twice, and each copy is clipped to one side of the line from 500, 0 to 0,
// 460. The clip moves with its group, so the shifts to the upper left and the lower right open a
// gap along the cut. The bright blade comes last and lies over it. Both cards need the same
// arguments, or the halves won't fit together.
share('zcrz', '斩词忍者', '#3f4f8f', `<rect width="500" height="400" fill="#3a4a8a"/><circle cx="402" cy="160" r="58" fill="#ffe9b0"/><path d="M0 330q130-50 260-20t240-20v110H0Z" fill="#4b7f8f"/>${bamboo(32, 410, 290, '#4f9a7d', '#6fbf9a')}${bamboo(476, 410, 200, '#4f9a7d', '#6fbf9a')}
  <clipPath id="left"><path d="M0 0h500L0 460Z"/></clipPath><clipPath id="right"><path d="M500 0v400H0v60L500 0Z"/></clipPath>
  <g transform="translate(-12 -8)" clip-path="url(#left)">${card(250, 232, 160, '#fff', '明', 0)}</g><g transform="translate(12 10)" clip-path="url(#right)">${card(250, 232, 160, '#fff', '明', 0)}</g>
  <path d="M64 398Q270 260 440 42 300 290 64 398Z" fill="#e9f6ff"/>${star(120, 178, 0.8, -12)}${star(378, 300, 0.7, 10)}`)

/**
 * Only x can be chosen; the height is fixed, so all bins stand on one level. The body narrows from
 * 156 at the top to 124, and the lid comes after it to cover its upper edge.
 */
const bin = (x, colour, deep, words) => `<path d="M${x - 78} 270h156l-16 104a14 14 0 0 1-14 12H${x - 48}a14 14 0 0 1-14-12Z" fill="${colour}"/><rect x="${x - 86}" y="258" width="172" height="26" rx="13" fill="${deep}"/>${letter(x, 348, 44, '#fff', words)}`
// The two lines end at 138 and 362, the middles of the bins, so they have to move with them. The
// card comes after the lines and hides where they begin.
share('dyzfj', '多音字分拣', '#00735c', `<rect width="500" height="400" fill="#8fe0cd"/><circle cx="60" cy="180" r="40" fill="#a9e6d6"/><circle cx="452" cy="150" r="54" fill="#a9e6d6"/>
  ${line('M204 214q-50 10-66 34M296 214q50 10 66 34', '#fff', 9)}${card(250, 172, 116, '#fff', '乐', -4)}${bin(138, '#d9822b', '#b5651a', 'lè')}${bin(362, '#d9604a', '#b34632', 'yuè')}${star(88, 130, 0.7, -14)}${star(414, 206, 0.7, 12)}`)

// The large character falls into its two parts, 日 and 月, in their order from left to right. The
// lines are drawn before the small cards, whose middles at 128 and 372 lie further out than the
// ends of the lines.
share('czyx_share', '拆字', '#a8402f', `<rect width="500" height="400" fill="#ff9d6b"/><path d="M0 330q130-46 260-18t240-22v110H0Z" fill="#ffb48d"/>
  ${card(250, 176, 124, '#fff', '明')}${line('M212 250l-54 28M288 250l54 28', '#fff', 8)}${card(128, 316, 96, '#ffe9a8', '日', -8, '#8a5200')}${card(372, 316, 96, '#ffe9a8', '月', 8, '#8a5200')}${mascot('thinking', 198, 270, 0.45)}${star(82, 150, 0.8, -14)}${star(418, 150, 0.8, 14)}`)

// The way is a single stroke 50 wide. It begins at -20, so its round end stays outside the
// picture, runs level to 330 and then bends up to 380, 286, close to the foot of the school.
// School, tower and monsters come later, so they stand on it and not under it.
share('share_fsz_yw', '生字防守战', '#5b3fb0', `<rect width="500" height="400" fill="#bfe6fb"/>${cloud(76, 140, 0.8)}${cloud(420, 130, 0.7)}<path d="M0 230q250-50 500 0v170H0Z" fill="#8fd07c"/>${line('M-20 340H330q50 0 50-40v-14', '#f3dcae', 50)}
  ${tree(30, 270, 0.7)}${place(410, 282, 0.8, school)}${place(206, 290, 1.05, tower())}${place(60, 356, 0.9, slime(...slimes.green))}${place(148, 360, 0.8, slime(...slimes.coral))}${place(300, 358, 0.8, slime(...slimes.grape))}`)

// Calls savePicture itself, since save would put the button below arcade/ instead of images/.
savePicture('images/btn_invite_friend', 400, 108, 1.5, pill(400, '#00856a', '#00604c', '邀请好友玩', `<g transform="translate(50 50)"><circle r="25" fill="#fff"/><g fill="#00856a"><circle cy="-7" r="8"/><path d="M-14 14a14 12 0 0 1 28 0Z"/></g></g>`))
