// Draws everything that points are exchanged for, as PNG: gifts, coupons, and what pupils wear around their avatars.
//
//   node scripts/pictures/gifts.mjs
//
// The results are committed.
import { drawing, inside, savePng, text } from './drawing.mjs'
import { pupils } from './people.mjs'
import { star } from './scenes.mjs'

/**
 * Shared by eyes, mouths, outlines and most dark lettering, so a change here shows in nearly every
 * picture.
 */
const INK = '#4b3a2f'
/**
 * The keys are what callers pass to save as the ground. A key that is not here would end up as the
 * word undefined in the fill attribute.
 */
const grounds = { green: '#dcf5ee', sun: '#fff0c7', sky: '#e2f3fd', grape: '#eee9fc', coral: '#ffe9e4' }

/**
 * Round caps reach half the width past both ends of the path. What is passed as more is pasted in
 * as raw attributes, so it must not repeat one that is already set: a doubled attribute is
 * malformed XML.
 */
const line = (colour, width, path, more = '') => `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`
const fill = (colour, path, more = '') => `<path d="${path}" fill="${colour}" ${more}/>`
/**
 * x and y are the upper left corner, unlike dot, which takes its centre. The radius comes before
 * more, so a square box with extra attributes has to pass 0 for it.
 */
const box = (colour, x, y, width, height, radius = 0, more = '') => `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${colour}" ${more}/>`
const dot = (colour, x, y, radius, more = '') => `<circle cx="${x}" cy="${y}" r="${radius}" fill="${colour}" ${more}/>`
/**
 * Degrees run clockwise around the point (x, y). The parts keep the coordinates of the whole
 * picture, so they are drawn upright first and then tilted in place.
 */
const turned = (angle, x, y, ...parts) => `<g transform="rotate(${angle} ${x} ${y})">${parts.join('')}</g>`
/**
 * The parts are drawn around their own origin, scaled and then shifted: a point at -15 inside
 * moved(76, 152, 0.62) lands at 76 - 9.3 = 66.7. Line widths shrink along with the shapes.
 */
const moved = (x, y, scale, ...parts) => `<g transform="translate(${x} ${y}) scale(${scale})">${parts.join('')}</g>`
const shine = (path, width = 7) => line('#fff', width, path, 'opacity=".55"')
/**
 * SVG paints in the order of writing, so the shadow has to come before whatever stands on it. The
 * width is a radius: 62 darkens from 58 to 182.
 */
const floor = (width = 62, y = 208) => `<ellipse cx="120" cy="${y}" rx="${width}" ry="8" fill="#333" opacity=".08"/>`

/** Many things look back at the child. */
const face = (x, y, scale = 1) => moved(x, y, scale,
  dot(INK, -15, 0, 5.5), dot(INK, 15, 0, 5.5), dot('#fff', -13, -2, 2), dot('#fff', 17, -2, 2),
  line(INK, 4.5, 'M-7 10c4 6 10 6 14 0'), line('#ff9c86', 8, 'M-30 9h6M24 9h6', 'opacity=".8"'))

/**
 * Tips lie 12 from the centre and notches at 3. In path data a minus sign also separates numbers,
 * so 0-12 reads as the pair 0, -12.
 */
const sparkle = (x, y, colour, scale = 1) => moved(x, y, scale, fill(colour, 'M0-12 3-3 12 0 3 3 0 12-3 3-12 0-3-3Z'))

/**
 * Parts are laid over the ground and its pale disc in the order given, the last on top, in a
 * square of 240 units. Each picture below therefore lists its back layers first.
 */
const save = (name, ground, ...parts) => savePng(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 240"><rect width="240" height="240" fill="${grounds[ground]}"/><circle cx="120" cy="118" r="96" fill="#fff" opacity=".5"/>${parts.join('')}</svg>`,
  320, `assets/gifts/${name}`)

/** Drawn by hand; only the ground is ours. */
const saveDrawing = (name, ground) => save(name, ground, inside(drawing(`gifts/${name}`)))

saveDrawing('pencils', 'sky')
saveDrawing('notebook', 'green')
saveDrawing('stories', 'grape')
// The bell drawing is used again, shrunk, by the rope and by littleBell. Both cut out an ellipse
// by its cy of 210, so a redrawn bell must keep that value or the two patterns must follow it.
saveDrawing('bell', 'coral')

/**
 * Everything follows from the size, with x and y as the upper left corner. At 46 the character is
 * 38.6 large and its text is placed 37.3 below the top edge, which centres it on the dashed cross.
 */
const practiceSquare = (x, y, size, character, colour) => [
  box('#fff', x, y, size, size, 4, 'stroke="#ff9c86" stroke-width="3"'),
  line('#ffc5b8', 2, `M${x} ${y + size / 2}h${size}M${x + size / 2} ${y}v${size}`, 'stroke-dasharray="4 5"'),
  text(x + size / 2, y + size * 0.81, size * 0.84, colour, character),
].join('')

// The characters fill two columns and three rows: index 3 goes to column 1, row 1, at 68 + 54 =
// 122 and 46 + 50 = 96. The first two are in ink, the others pale, as if still to be traced.
save('copy-card', 'coral', floor(),
  turned(-7, 120, 120, box('#ffc5b8', 58, 40, 124, 160, 12)),
  turned(3, 120, 120, box('#fff', 56, 34, 128, 166, 12), ...['天', '地', '人', '你', '我', '他'].map((character, index) =>
    practiceSquare(68 + index % 2 * 54, 46 + Math.floor(index / 2) * 50, 46, character, index < 2 ? INK : '#ffb3a3'))),
  turned(38, 186, 168, fill('#ffe3c2', 'm186 204-10-20h20Z'), fill(INK, 'm186 204-4-8h8Z'), box('#00ba93', 176, 116, 20, 68), box('#fff', 176, 116, 7, 68, 0, 'opacity=".3"'), box('#ff7f6b', 176, 104, 20, 16, 6)))

/**
 * Drawn around the origin of the surrounding moved group, from 2 to 46 below it. It has to follow
 * the fruit, whose lower half it hides, and precede the face.
 */
const wrapper = colour => fill(colour, 'M-34 2h68v34a10 10 0 0 1-10 10h-48a10 10 0 0 1-10-10Z') + shine('M-24 14v18', 6)
// The third eraser is placed higher and comes last, so it overlaps the inner edges of the two in
// front of it in the list.
save('erasers', 'green', floor(78),
  moved(76, 152, 1, dot('#ff7f6b', -12, -6, 24), dot('#ff7f6b', 12, -6, 24), line(INK, 5, 'M0-28c0-8 3-12 8-16'), fill('#00ba93', 'M6-40c8-10 20-8 24-2-8 8-18 8-24 2Z'), wrapper('#fff'), face(0, -8, 0.62)),
  moved(164, 152, 1, dot('#f7a02c', 0, -8, 30), dot('#ffc53d', -2, -10, 25), fill('#00ba93', 'M-2-38c6-10 18-10 24-4-6 8-16 10-24 4Z'), wrapper('#fff'), face(0, -10, 0.62)),
  moved(120, 100, 1, ...[[-23, -28], [0, -32], [23, -28], [-12, -10], [12, -10]].map(([x, y], index) => dot(index % 2 ? '#8a6fdc' : '#9b82e6', x, y, 15)), line('#00a07e', 5, 'M0-46v-12'), fill('#00ba93', 'M0-52c12-10 24-5 26 2-10 8-22 5-26-2Z'), wrapper('#fff'), moved(0, 24, 0.62, face(0, 0))))

/**
 * All bookmarks turn around (120, 210), just below their lower end, so different angles open them
 * like a fan. The ornament is given in the coordinates of an upright bookmark and tilts along with
 * it.
 */
const bookmark = (angle, colour, deep, ornament) => turned(angle, 120, 210,
  box(colour, 94, 52, 52, 146, 12), box(deep, 94, 172, 52, 26, 0), box(deep, 94, 186, 52, 12, 12), dot('#fff', 120, 68, 6), line(deep, 4, 'M120 66c-4-18 8-22 4-38'), ornament)
// The upright bookmark comes last so that it covers the crossing of the two tilted ones.
save('bookmarks', 'sun', floor(),
  bookmark(-24, '#4fb3ef', '#3597d3', moved(120, 118, 0.8, star(0, 0, 1.5, '#ffc53d'))),
  bookmark(24, '#9b82e6', '#7e63d2', moved(120, 120, 1.1, fill('#fff', 'M0 14C-26-4-14-24 0-10 14-24 26-4 0 14Z'))),
  bookmark(0, '#ffc53d', '#f7b02c', face(120, 122, 0.8)))

/**
 * Here x and y are the middle of the sticker. The ornament is drawn around its own origin, reduced
 * to 0.6 and set 34 to the left, which leaves the right side for a name of two characters.
 */
const label = (x, y, angle, colour, name, ornament) => turned(angle, x, y,
  box('#fff', x - 62, y - 28, 124, 56, 18, 'stroke="#e7eaee" stroke-width="3"'), box(colour, x - 56, y - 22, 112, 44, 13), moved(x - 34, y, 0.6, ornament), text(x + 14, y + 9, 26, '#fff', name))
save('stickers', 'grape',
  label(112, 70, -8, '#ff7f6b', '小满', dot('#fff', 0, 0, 22) + face(0, -3, 0.6)),
  label(132, 124, 5, '#00ba93', '知远', fill('#fff', 'M0 18C-30-4-16-28 0-12 16-28 30-4 0 18Z')),
  label(110, 178, -4, '#4fb3ef', '朵朵', star(0, 0, 1.6, '#fff')))

/**
 * Every fifth mark is 15 long instead of 9, starting with the first. The 16 marks of the ruler,
 * 9.6 apart, run from 48 to 192, with long ones at 48, 96, 144 and 192.
 */
const ticks = (x, y, count, step) => line('#fff', 3, Array.from({ length: count }, (_, index) => `M${x + index * step} ${y}v${index % 5 ? 9 : 15}`).join(''))
// The even-odd rule keeps the inner triangle open whichever way its path runs. The opening of the
// protractor is not a hole but paint in the colour of the sky ground, so it has to change together
// with the ground named in this call.
save('rulers', 'sky', floor(70),
  `<path d="M62 46v128h128Zm28 66 40 38H90Z" fill="#00ba93" fill-opacity=".85" fill-rule="evenodd"/>`, line('#fff', 3, 'M62 64h9M62 80h14M62 96h9M62 112h9M62 128h9M62 144h14'),
  `<path d="M196 132a52 52 0 0 0-104 0Z" fill="#9b82e6" fill-opacity=".82"/>`, fill(grounds.sky, 'M164 120a20 20 0 0 0-40 0Z'), line('#fff', 3, 'M102 122l8 1M110 104l7 5M126 90l4 8M144 86v9M162 90l-4 8M178 104l-7 5M186 122l-8 1'),
  turned(-6, 120, 184, box('#ffc53d', 36, 162, 168, 38, 6), ticks(48, 165, 16, 9.6), face(120, 186, 0.5)))

/**
 * The card is centred on x and y, but the inner parts use the coordinates of the whole picture and
 * are not clipped. They must stay within the coloured area, which for the card at 72, 118 is 34 to
 * 110 across and 62 to 174 down.
 */
const poem = (x, y, angle, colour, ...inner) => turned(angle, x, y, box('#fff', x - 46, y - 64, 92, 128, 12, 'stroke="#e7eaee" stroke-width="3"'), box(colour, x - 38, y - 56, 76, 112, 7), ...inner)
/**
 * Sets one character under the other, 20 apart, so five characters starting at 78 end at 158.
 * Spreading the string splits it by code points, which keeps rare characters outside the basic
 * plane whole.
 */
const column = (x, y, words, colour) => [...words].map((character, index) => text(x, y + index * 20, 18, colour, character)).join('')
// The columns of the front card read from right to left, as in traditional vertical writing: the
// first line at 146, the second at 121 and the title at 97.
save('poem-cards', 'coral', floor(72),
  poem(72, 118, -16, '#2f5f8f', dot('#ffe08a', 84, 88, 16), fill('#5b88b5', 'M36 174v-28c18-20 32-16 42-2 10-10 22-10 32 4v26Z', '')),
  poem(168, 118, 16, '#a9e6d6', dot('#ff9c86', 150, 86, 13), fill('#00ba93', 'M130 174v-22c22-24 48-20 76 2v20Z'), fill('#00a07e', 'M130 174v-10c26-12 50-10 76 2v8Z')),
  poem(120, 114, 0, '#fff8e6', column(146, 78, '床前明月光', INK), column(121, 78, '疑是地上霜', INK), column(97, 88, '静夜思', '#d9553f')))

// The pencils reach down to about 110 and the case begins at 86. Painting the case afterwards
// makes them look stuck into it.
save('pencil-case', 'sky', floor(80),
  turned(-9, 96, 80, box('#ff7f6b', 84, 30, 14, 80, 3), fill('#ffe3c2', 'm84 32 7-18 7 18Z'), fill(INK, 'm88 22 3-8 3 8Z')), turned(4, 122, 80, box('#ffc53d', 112, 28, 14, 80, 3), fill('#ffe3c2', 'm112 30 7-18 7 18Z'), fill(INK, 'm116 20 3-8 3 8Z')), turned(14, 150, 80, box('#9b82e6', 142, 32, 14, 80, 3), fill('#ffe3c2', 'm142 34 7-18 7 18Z'), fill(INK, 'm146 24 3-8 3 8Z')),
  box('#00a07e', 32, 86, 176, 48, 18), box('#007a60', 42, 94, 156, 20, 10), box('#00ba93', 32, 114, 176, 90, 22), line('#fff', 4, 'M44 138h152', 'stroke-dasharray="9 7" opacity=".7"'), box('#ffc53d', 108, 128, 24, 20, 6), shine('M48 158v22'), face(120, 172, 1))

/**
 * The order is that of the fan of markers. The page background at the end also picks its sparkle
 * colours from this list, every second one, wrapping around at its end.
 */
const inks = ['#ff7f6b', '#f7a02c', '#ffc53d', '#8fd14f', '#00ba93', '#4fb3ef', '#5b7fe0', '#9b82e6', '#f28cc0']
// The pivot lies far below the picture, at 320, so steps of 5 degrees spread the markers into a
// shallow fan from -20 to 20. The 4 is the middle index of nine inks and has to change with their
// number.
save('markers', 'green', floor(80),
  ...inks.map((ink, index) => turned((index - 4) * 5, 120, 320, box('#fff', 111, 54, 18, 90, 5), box(ink, 111, 38, 18, 46, 6), box(ink, 111, 104, 18, 40), shine('M116 46v24', 3))),
  fill('#ffe9e4', 'M40 118h160l-8 78a12 12 0 0 1-12 10H60a12 12 0 0 1-12-10Z'), fill('#ff7f6b', 'M40 118h160l-3 24H43Z'), text(120, 137, 20, '#fff', '24 色'), face(120, 168, 1))

/**
 * The darker box is 22 wide and the lighter one over it 16, both starting at the same left edge,
 * so a strip of 6 remains as shade on the right.
 */
const grip = (x, colour, deep) => box(deep, x - 11, 136, 22, 68, 10) + box(colour, x - 11, 136, 16, 68, 8) + line('#fff', 4, `M${x - 6} 152h12M${x - 6} 164h12M${x - 6} 176h12`, 'opacity=".6"')
// The grips come after the rope to cover its ends at 138. At 0.36 the bell drawing is 86.4 wide,
// which from 77 centres it at 120. The pattern removes only the first ellipse with a cy of 210;
// without a match the drawing stays as it is.
save('rope', 'sun', floor(74),
  line('#4fb3ef', 9, 'M62 138C20 20 220 20 178 138'), line('#fff', 3, 'M62 138C20 20 220 20 178 138', 'stroke-dasharray="2 16" opacity=".8"'),
  grip(62, '#ff7f6b', '#e86450'), grip(178, '#ff7f6b', '#e86450'),
  moved(77, 81, 0.36, inside(drawing('gifts/bell')).replace(/<ellipse[^>]*cy="210"[^>]*>/, '')))

const knob = (x, y, colour) => dot(colour, x, y, 12)
// The knobs are painted after all three tiles because each one reaches over the seam into its
// neighbour. The fourth quarter stays white, and the loose piece with the face lies shifted and
// turned over it.
save('jigsaw', 'grape', floor(74),
  box('#fff', 44, 44, 152, 152, 18), box('#4fb3ef', 52, 52, 68, 68, 8), box('#ffc53d', 120, 52, 68, 68, 8), box('#00ba93', 52, 120, 68, 68, 8),
  knob(120, 86, '#4fb3ef'), knob(86, 120, '#00ba93'), knob(152, 112, '#ffc53d'), knob(128, 154, '#00ba93'),
  fill('#fff', 'M60 108c10-22 22-22 30-6 6-8 14-8 20 2v8H60Z', 'opacity=".85"'), dot('#fff', 154, 82, 13, 'opacity=".9"'), fill('#bdeee1', 'M62 176c2-24 16-34 40-36 0 24-14 38-40 36Z'),
  turned(12, 176, 176, moved(14, 16, 1, box('#ff7f6b', 124, 124, 66, 66, 9), dot('#ff7f6b', 157, 122, 12), dot('#ff7f6b', 122, 157, 12), face(158, 156, 0.8))))

save('cup', 'coral', floor(48),
  box('#e7eaee', 84, 40, 72, 26, 10), box('#ff7f6b', 78, 56, 84, 28, 10), line('#ff7f6b', 9, 'M150 46c26-6 38 8 30 28'), box('#4fb3ef', 74, 78, 92, 130, 26), box('#3597d3', 74, 176, 92, 10), box('#aedcf7', 74, 186, 92, 4), shine('M90 100v54', 8),
  dot('#fff', 120, 138, 32, 'opacity=".9"'), face(120, 134, 0.95), sparkle(52, 70, '#ffc53d'), sparkle(194, 122, '#9b82e6', 0.8))

/**
 * White hair and inked tip both end at 178, close to the pivot at 190. A larger angle therefore
 * swings the handle and leaves the tip nearly in place.
 */
const brush = (angle, x, colour) => turned(angle, x, 190, box(colour, x - 6, 24, 12, 108, 5), box('#ffc53d', x - 7, 120, 14, 14, 3), fill('#fff', `M${x - 9} 134h18c3 20-4 32-9 44-5-12-12-24-9-44Z`), fill(INK, `M${x - 8} 150h16c0 10-5 20-8 28-3-8-8-18-8-28Z`))
// The scale makes room for the tilted handles: turned by 25 degrees, the top of the second brush
// reaches about 254, past the edge at 240. Scaled by 0.88 and shifted by 4 it ends near 228.
save('brushes', 'green', moved(4, 16, 0.88, floor(80),
  turned(-3, 120, 130, box('#fff', 40, 62, 120, 128, 6), box('#e9c08c', 32, 54, 136, 12, 6), box('#e9c08c', 32, 186, 136, 12, 6), text(100, 156, 88, INK, '永')),
  brush(12, 164, '#c98a4b'), brush(25, 184, '#9a6534'),
  `<ellipse cx="176" cy="196" rx="38" ry="13" fill="#333d42"/><ellipse cx="176" cy="193" rx="28" ry="8" fill="#11181c"/>`, line('#5a6a72', 3, 'M158 191c6-4 14-5 20-4')))

// The canopy hides the upper part of the pole, so the tip above it is drawn separately. The
// scallops are 46 wide; the coral panel runs from 74 to 166, exactly the two middle ones, so its
// lower edge meets that of the yellow canopy.
save('umbrella', 'sky',
  ...[[40, 44], [74, 26], [200, 48], [168, 28], [212, 96], [26, 92]].map(([x, y]) => fill('#aedcf7', `M${x} ${y}c6 9 8 13 8 17a8 8 0 0 1-16 0c0-4 2-8 8-17Z`)), floor(40),
  line(INK, 8, 'M120 60v126c0 20-28 20-28 0'), line('#c98a4b', 10, 'M120 178v8c0 20-28 20-28 2'),
  fill('#ffc53d', 'M28 128c2-52 42-84 92-84s90 32 92 84c-14-14-34-14-46 0-12-14-34-14-46 0-12-14-34-14-46 0-12-14-32-14-46 0Z'),
  fill('#ff7f6b', 'M74 128c4-44 22-74 46-84 24 10 42 40 46 84-12-14-34-14-46 0-12-14-34-14-46 0Z'), line(INK, 7, 'M120 44V34'), shine('M52 98c6-16 16-26 28-33'), face(120, 90, 0.9))

/**
 * x and y are the upper left corner of the front, which is 62 wide and high. Side and top extend
 * it by 12 to the right and 10 upwards. The top gets white below the half-transparent colour,
 * which makes it lighter than the front.
 */
const block = (x, y, colour, deep, character) => [fill(deep, `M${x + 62} ${y}l12-10v62l-12 10Z`), fill('#fff', `M${x} ${y}l12-10h62l-12 10Z`, 'opacity=".7"'), fill(colour, `M${x} ${y}l12-10h62l-12 10Z`, 'opacity=".6"'), box(colour, x, y, 62, 62, 5), box('#fff', x + 7, y + 7, 48, 48, 6, 'opacity=".92"'), text(x + 31, y + 46, 42, deep, character)].join('')
// The upper block ends at 76 + 62 = 138, between 130 and 140 where the tops of the lower two lie,
// so it seems to stand on them. It has to come after them.
save('blocks', 'sun', floor(88),
  block(48, 140, '#00ba93', '#007a60', '木'), block(120, 140, '#4fb3ef', '#1f6391', '月'), block(84, 76, '#ff7f6b', '#a8402f', '日'), sparkle(52, 72, '#9b82e6'), sparkle(194, 66, '#00ba93', 1.1), sparkle(184, 108, '#ffc53d', 0.8))

save('schoolbag', 'green', floor(64),
  line('#e86450', 12, 'M96 50c0-26 48-26 48 0'), box('#e86450', 50, 96, 24, 84, 12), box('#e86450', 166, 96, 24, 84, 12),
  fill('#ff7f6b', 'M62 92c0-34 22-50 58-50s58 16 58 50v98a18 18 0 0 1-18 18H80a18 18 0 0 1-18-18Z'), line('#ffd9d1', 4, 'M76 98c0-26 14-40 44-40s44 14 44 40', 'stroke-dasharray="9 7"'), shine('M78 76c4-10 10-15 18-18'),
  box('#ffc53d', 78, 132, 84, 62, 16), box('#f7b02c', 78, 132, 84, 16, 8), box('#fff', 112, 140, 16, 14, 5), face(120, 168, 0.85), star(120, 98, 1.2, '#ffc53d'))

save('dictionary', 'coral', floor(66),
  fill('#007a60', 'M62 52a14 14 0 0 1 14-14h104v150H76a14 14 0 0 0-14 14Z'), box('#fff', 70, 184, 108, 16, 4), line('#d5dce2', 2, 'M74 189h102M74 194h102'), fill('#007a60', 'M62 196a14 14 0 0 1 14-14h104v6H78c-10 0-10 14 0 14h102v6H76a14 14 0 0 1-14-12Z'),
  fill('#00ba93', 'M76 38h104v144H76Z'), box('#fff', 92, 58, 72, 60, 10), text(128, 106, 48, '#007a60', '字'), text(128, 146, 20, '#fff', '学生字典'), line('#ffc53d', 5, 'M98 160h60'), fill('#ff7f6b', 'M146 182h16v32l-8-7-8 7Z'))

/**
 * White stones get a thin outline, without which they would fade into the light wood; black ones
 * need none.
 */
const stone = (x, y, isBlack) => dot(isBlack ? '#333d42' : '#fff', x, y, 11, isBlack ? '' : 'stroke="#d9c39b" stroke-width="1.5"') + shine(`M${x - 5} ${y - 3}c1-2 2-3 4-4`, 3)
/**
 * Six lines each way, 22 apart, cross at 56 to 166 and 62 to 172. Stones on the board have to sit
 * on these crossings: 144, 128 is 56 + 4 × 22 and 62 + 3 × 22.
 */
const grid = Array.from({ length: 6 }, (_, index) => `M56 ${62 + index * 22}h110M${56 + index * 22} 62v110`).join('')
// The stones in the bowl come between its dark opening and its front, which hides their lower
// parts.
save('go-set', 'grape', floor(84),
  box('#c98a4b', 40, 54, 142, 142, 12), box('#e9c08c', 40, 46, 142, 142, 12), line('#a8743e', 2, grid),
  stone(78, 84, true), stone(100, 84, false), stone(100, 106, true), stone(122, 106, false), stone(78, 106, false), stone(122, 84, true), stone(144, 128, true), stone(122, 128, false),
  moved(178, 172, 1, `<ellipse cy="-14" rx="32" ry="12" fill="#7a4d26"/>`, ...[[-14, -18], [2, -20], [16, -16], [-4, -12]].map(([x, y]) => stone(x, y, true)), fill('#9a6534', 'M-32-14c0 8 14 12 32 12s32-4 32-12c4 28-8 46-32 46s-36-18-32-46Z'), face(0, 12, 0.62)))

save('globe', 'sky', floor(52),
  line('#f7b02c', 9, 'M168 40a82 82 0 0 1-62 142'), line('#f7b02c', 10, 'M120 184v14'), box('#ffc53d', 78, 194, 84, 16, 8),
  dot('#4fb3ef', 114, 108, 64), fill('#00ba93', 'M66 88c6-22 26-36 46-36 4 10-8 14-6 24s-10 10-12 20-20 8-28-8ZM132 76c10-10 24-8 34-4 8 12 12 28 10 44-10 4-14-8-22-10s-28-14-22-30ZM84 132c14-6 30 0 34 10s-6 24-16 28c-12-6-22-22-18-38Z'),
  shine('M66 80c6-14 14-21 24-26'), face(120, 114, 1), sparkle(42, 48, '#ffc53d', 0.9), sparkle(200, 168, '#9b82e6', 0.9))

// The cone of light is painted twice, white and then yellow, both half-transparent, and before the
// lamp so that the shade covers its upper edge.
save('lamp', 'sun', floor(60),
  fill('#fff', 'M66 108 30 204h124l-32-100Z', 'opacity=".75"'), fill('#ffe08a', 'M66 108 30 204h124l-32-100Z', 'opacity=".55"'),
  box('#007a60', 134, 192, 74, 16, 8), line('#00a07e', 10, 'M172 194 190 116 128 60'), dot('#007a60', 190, 116, 9), turned(-14, 96, 84, fill('#00ba93', 'M50 108c0-36 20-54 46-54s46 18 46 54Z'), box('#fff', 48, 102, 96, 10, 5), face(96, 84, 0.8)), dot('#007a60', 126, 58, 9),
  fill('#fff', 'M52 204c14-9 28-9 40-2 12-7 26-7 40 2v4H52Z'), line('#4fb3ef', 4, 'M92 204v2'))

save('watch', 'grape', floor(34),
  box('#ff7f6b', 92, 22, 56, 60, 14), box('#ff7f6b', 92, 158, 56, 56, 14), line('#ffd9d1', 4, 'M104 36h32M104 200h32'), dot('#e86450', 120, 186, 4), dot('#e86450', 120, 174, 4), box('#ffc53d', 176, 110, 14, 20, 5),
  dot('#ffc53d', 120, 120, 62), dot('#fff', 120, 120, 50), ...[[12, 120, 88], [3, 154, 126], [6, 120, 161], [9, 86, 126]].map(([hour, x, y]) => text(x, y, 18, INK, hour)),
  line('#00ba93', 7, 'M120 120 104 102'), line('#4fb3ef', 5, 'M120 120l22-20'), dot(INK, 120, 120, 6), line(INK, 4, 'M112 134c5 6 11 6 16 0'), shine('M74 96c4-10 10-17 18-22', 6))

// The ears reach below the top of the head at 76 and come first, so that the head covers where
// they end.
save('story-player', 'coral', floor(62),
  fill('#fff', 'M78 92C66 46 74 26 88 26s20 28 18 62ZM162 92c12-46 4-66-10-66s-20 28-18 62Z'), fill('#ffc5b8', 'M84 84c-6-30-2-44 5-44s10 18 8 42ZM156 84c6-30 2-44-5-44s-10 18-8 42Z'),
  box('#fff', 54, 76, 132, 130, 46), box('#ffe9e4', 54, 168, 132, 38, 0, 'opacity="0"'), face(120, 122, 1.25), `<rect x="84" y="156" width="72" height="34" rx="17" fill="#ff7f6b"/>`, fill('#fff', 'm114 165 14 8-14 8Z'),
  line('#9b82e6', 5, 'M196 76V48l16-5v26'), `<ellipse cx="190" cy="77" rx="7" ry="5.5" fill="#9b82e6"/><ellipse cx="206" cy="70" rx="7" ry="5.5" fill="#9b82e6"/>`, line('#4fb3ef', 5, 'M38 84V60'), `<ellipse cx="32" cy="85" rx="7" ry="5.5" fill="#4fb3ef"/>`, line('#4fb3ef', 5, 'M38 60c8 2 10 6 10 12'))

// Both barrels come from one drawing, set 38 to either side of the middle at 120. The strap is
// painted first and disappears behind them.
save('binoculars', 'green', floor(76, 204),
  line('#ff7f6b', 7, 'M62 92C24 130 30 186 66 196M178 92c38 38 32 94-4 104'),
  ...[82, 158].map(x => [box('#333d42', x - 20, 44, 40, 30, 9), fill('#5b7fe0', `M${x - 22} 66h44l12 82h-68Z`), box('#333d42', x - 38, 142, 76, 56, 20), dot('#aedcf7', x, 170, 22), shine(`M${x - 12} 164c2-6 6-9 11-10`, 6)].join('')),
  box('#333d42', 106, 84, 28, 40, 8), dot('#ffc53d', 120, 104, 8), sparkle(40, 48, '#ffc53d'), sparkle(204, 44, '#ff9c86', 0.8))

/**
 * The rim is a full disc with a white one of 0.62 of its radius on top and a hub of 0.3, so the
 * proportions hold for both wheel sizes.
 */
const wheel = (x, y, radius, colour) => dot(INK, x, y, radius) + dot('#fff', x, y, radius * 0.62) + dot(colour, x, y, radius * 0.3)
save('scooter', 'sky', floor(82),
  line('#e86450', 10, 'M152 176 132 58'), line(INK, 9, 'M104 60l56-8'), line('#ffc53d', 11, 'M100 61l12-2M152 53l10-2'), fill('#ff7f6b', 'M54 168h96l8 14a6 6 0 0 1-5 8H56a11 11 0 0 1-2-22Z'), shine('M64 177h60', 5),
  wheel(166, 190, 19, '#ff7f6b'), wheel(62, 192, 15, '#ff7f6b'), moved(139, 100, 1, box('#ffc53d', -18, -14, 36, 32, 9), face(0, -1, 0.55)), line('#aedcf7', 6, 'M24 118h34M16 138h28M34 98h18'))

/**
 * The spokes stop 9 short of the radius so that they end within the thin inner ring: with a radius
 * of 38 at 66 they run from 37 to 95. The height of the axle is fixed at 164.
 */
const bike = (x, radius) => `<circle cx="${x}" cy="164" r="${radius}" fill="none" stroke="${INK}" stroke-width="9"/><circle cx="${x}" cy="164" r="${radius - 8}" fill="none" stroke="#d5dce2" stroke-width="3"/>` + line('#d5dce2', 2.5, `M${x - radius + 9} 164h${2 * radius - 18}M${x} ${164 - radius + 9}v${2 * radius - 18}`) + dot('#ffc53d', x, 164, 7)
// The frame starts and ends on the hubs, as 66 + 30 + 56 + 22 = 174, and its pedal dot sits where
// the tubes meet at 118, 164. Moving a wheel means changing these paths too.
save('bicycle', 'sun', floor(92),
  bike(66, 38), bike(174, 38), line('#ff7f6b', 10, 'M66 164l30-58h56l22 58M96 106l22 58 34-58M66 164h52'), line('#e86450', 9, 'M96 106l-6-18M152 106l-8-36'), box(INK, 70, 78, 40, 13, 7), line(INK, 8, 'M144 70h-16M144 70l14-6'),
  moved(176, 92, 1, box('#e9c08c', -24, -16, 48, 34, 8), line('#c98a4b', 3, 'M-22-4h44M-22 7h44M-10-14v30M4-14v30'), dot('#ff9c86', -8, -22, 9), dot('#fff', 8, -24, 9), dot('#ffc53d', 8, -24, 3.5)), dot('#00ba93', 118, 164, 9))

/**
 * The arcs of radius 20 span 40, so they are half circles, and their sweep flag of 0 bends them
 * inwards as the notches of a ticket. The same outline, 8 lower and faint, is the shadow. The
 * worth is part of the file name as well as of the print.
 */
const coupon = (worth, ground, colour, deep) => save(`coupon-${worth}`, ground,
  turned(-8, 120, 120, `<path d="M28 70h184v30a20 20 0 0 0 0 40v30H28v-30a20 20 0 0 0 0-40Z" fill="${deep}" opacity=".25" transform="translate(0 8)"/>`, fill(colour, 'M28 70h184v30a20 20 0 0 0 0 40v30H28v-30a20 20 0 0 0 0-40Z'), line('#fff', 4, 'M142 82v76', 'stroke-dasharray="7 8"'),
    text(92, 136, 48, '#fff', `¥${worth}`), text(92, 160, 15, '#fff', '和家人买书'), moved(169, 120, 0.66, fill('#fff', 'M-24-16c9-2 17-1 24 3 7-4 15-5 24-3v32c-9-2-17-1-24 3-7-4-15-5-24-3Z'), line(deep, 3, 'M0-12v30'))),
  sparkle(48, 48, '#ffc53d'), sparkle(196, 196, '#ff9c86'))
coupon(10, 'coral', '#ff7f6b', '#a8402f')
coupon(30, 'grape', '#9b82e6', '#5b3fb0')

/** As a decoration is worn. */
const saveCostume = (name, width, height, drawing) =>
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`, width, `content/files/yw-static/images/costumes/${name}`)

/**
 * x and y are the centre and size is the diameter. Pupils are taken as drawn on 160 units: a size
 * of 150 scales by 0.9375 and starts at 45 when centred on 120. The clip circle scales along,
 * since it applies inside the transformed group.
 */
const avatar = (pupil, x, y, size) => `<clipPath id="avatar"><circle cx="80" cy="80" r="80"/></clipPath><g transform="translate(${x - size / 2} ${y - size / 2}) scale(${size / 160})" clip-path="url(#avatar)">${pupils[pupil]}</g>`

/** Lies around an avatar, which is a little smaller. */
function frame(name, { ring, ground, pupil }, ornaments) {
  const drawing = `<circle cx="128" cy="128" r="106" fill="none" stroke="${ring}" stroke-width="12"/>${ornaments}`
  // Saved without ground or avatar, so that the middle stays open for the avatar it is worn on.
  saveCostume(name, 256, 256, drawing)
  // At 0.75 and shifted by 24, the centre of the ring falls on 24 + 96 = 120. Its inner edge, 106
  // - 6 = 100, becomes 75, exactly the radius of the avatar below it. These numbers only fit
  // together.
  save(name, ground, avatar(pupil, 120, 120, 150), moved(24, 24, 0.75, drawing))
}

/** Repeats an ornament along the ring, turned to its outside. */
const around = (angles, ornament) => angles.map(angle => `<g transform="rotate(${angle} 128 128) translate(128 26)">${ornament}</g>`).join('')

/**
 * Like the other ornaments for the ring, drawn around an origin that around puts on the ring, with
 * negative y pointing outwards.
 */
const leaves = '<path d="M0 12c-24 2-34-8-36-24 20-2 34 6 36 24ZM0 12c24 2 34-8 36-24-20-2-34 6-36 24Z" fill="#00ba93"/>'
/**
 * Five petals, each the same circle above the origin turned by another 72 degrees. The yellow
 * centre comes last to cover where they meet.
 */
const blossom = `<g fill="#ff9c86">${[0, 72, 144, 216, 288].map(turn => `<circle r="11" cy="-12" transform="rotate(${turn})"/>`).join('')}</g><circle r="8" fill="#ffc53d"/>`
/**
 * At 0.175 the 240 units of the drawing become 42, so the shift of -21 centres it on the ring.
 */
const littleBell = moved(-21, -24, 0.175, inside(drawing('gifts/bell')).replace(/<ellipse[^>]*cy="210"[^>]*>/, ''))
/**
 * Drawn in the coordinates of the whole frame, not of an ornament. The clip circle of 116 lets the
 * water reach 4 beyond the ring's outer edge of 112, and the water covers the ring's lower part.
 */
const sea = `<clipPath id="sea"><circle cx="128" cy="128" r="116"/></clipPath><g clip-path="url(#sea)">${fill('#aedcf7', 'M0 204c16-14 30-14 44 0s30 14 44 0 30-14 44 0 30 14 44 0 30-14 44 0 24 10 36 4v52H0Z')}${fill('#4fb3ef', 'M0 218c14-12 26-12 40 0s30 12 44 0 28-12 42 0 30 12 44 0 28-12 42 0 26 10 44 0v40H0Z')}</g>`

// An angle of 0 is the top and positive ones go clockwise, so pairs of opposite angles keep the
// garland symmetric. The blossoms follow the leaves in order to lie on top.
frame('frame-garland', { ring: '#7fd6c0', ground: 'green', pupil: 0 }, around([-62, -31, 31, 62], leaves) + around([-46, 0, 46], blossom))
frame('frame-stars', { ring: '#9b82e6', ground: 'grape', pupil: 2 }, around([-50, 50], star(0, 0, 0.9)) + around([0], star(0, 2, 1.3)) + around([-26, 26], '<circle r="6" fill="#fff"/>'))
frame('frame-sprout', { ring: '#a5dc7c', ground: 'sun', pupil: 1 }, around([0], line('#5aa83a', 7, 'M0 8V-4') + fill('#7cc653', 'M0-2C-26 0-32-12-30-22c18-2 30 6 30 20ZM0-2c26 2 32-10 30-20C12-24 0-16 0-2Z')))
// The sea is added as it is, while only the fish goes through around, which carries it to the
// right and tilts it by 42 degrees.
frame('frame-waves', { ring: '#4fb3ef', ground: 'sky', pupil: 3 }, sea + around([42], moved(0, 0, 0.9, fill('#ff7f6b', 'M-20 0c8-16 24-16 32 0l12-9v18L12 0c-8 16-24 16-32 0Z') + dot(INK, -8, -3, 3))))
frame('frame-bells', { ring: '#ffc53d', ground: 'coral', pupil: 4 }, around([-34, 34], fill('#00ba93', 'M-2 6C-26 10-34 0-34-10c16-4 32 2 32 16ZM2 6c24 4 32-6 32-16C18-14 2-8 2 6Z')) + around([0], moved(0, -4, 1.25, littleBell)) + around([-62, 62], dot('#ff7f6b', 0, 0, 8)))

/** A ribbon below an avatar. */
function honour(name, { paint, edge, ink, ground, pupil }, words) {
  // The tails reach 36 under the bar on both sides and are painted before it. At a size of 50,
  // four full-width characters take about 200 of the bar's 280.
  const drawing = `
    <path d="M6 30h70v58H6l20-29ZM354 30h-70v58h70l-20-29Z" fill="${edge}"/><rect x="40" y="6" width="280" height="72" rx="20" fill="${paint}"/>
    ${text(180, 60, 50, ink, words)}`
  saveCostume(name, 360, 96, drawing)
  // At 0.55 the ribbon is 198 wide, so starting at 21 centres it on 120. Its bar begins near 161
  // and overlaps the avatar, which ends at 108 + 75 = 183.
  save(name, ground, avatar(pupil, 120, 108, 150), moved(21, 158, 0.55, drawing))
}

honour('title-reader', { paint: '#ff7f6b', edge: '#d9553f', ink: '#fff', ground: 'coral', pupil: 0 }, '朗读之星')
// The light paints, here and for the bookworm, take a dark ink, as white words would hardly stand
// out on them.
honour('title-poet', { paint: '#ffc53d', edge: '#e08a12', ink: '#7a4700', ground: 'sun', pupil: 3 }, '小诗人')
honour('title-words', { paint: '#9b82e6', edge: '#6a4fc0', ink: '#fff', ground: 'grape', pupil: 2 }, '识字大王')
honour('title-bookworm', { paint: '#7cc653', edge: '#4f8f30', ink: '#1f4a0d', ground: 'green', pupil: 1 }, '小书虫')

/** Behind the avatar that is being dressed. */
savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 750 480"><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#bfeadf"/><stop offset="1" stop-color="#eefaf6"/></linearGradient><rect width="750" height="480" fill="url(#sky)"/>
  ${dot('#fff4d6', 610, 150, 64)}${dot('#ffe8a8', 610, 150, 44)}
  ${[[110, 170, 1], [560, 250, 0.8], [210, 300, 0.6]].map(([x, y, scale]) => moved(x, y, scale, fill('#fff', 'M-70 24a26 26 0 0 1 6-50 40 40 0 0 1 74-10 30 30 0 0 1 46 26 18 18 0 0 1 2 34Z', 'opacity=".8"'))).join('')}
  ${fill('#cdeee0', 'M0 400c120-90 260-80 380-20 120-70 260-60 370 0v100H0Z')}${fill('#b3e4d2', 'M0 440c150-60 300-40 420 0 110-40 230-40 330-6v46H0Z')}
  ${[[60, 110], [330, 90], [440, 160], [690, 260], [40, 290]].map(([x, y], index) => sparkle(x, y, inks[(index * 2) % inks.length], 0.9)).join('')}</svg>`,
750, 'content/files/yw-static/images/user_bg')
