/*
 * Composes the scenes for a set of reading texts as arrays of SVG fragments, on an area whose
 * backdrops span 600 by 300. Kit helpers turn path data and colours into strings, the constants
 * before the export join such strings into reusable props, and the scenes place those props by
 * position and size. It is all evaluated once, top to bottom, when the module loads, so a prop
 * must be declared before whatever uses it. Within a scene, order is depth: in SVG a later element
 * covers an earlier one, so entries run from backdrop to foreground. The scenes are keyed by text
 * name, and a key with a number after a slash gives the same text a further picture.
 */
import type { Illustrations } from './index.ts'
import * as animal from './kit/animals.ts'
import { bridge, fence, house, lighthouse } from './kit/buildings.ts'
import { at, cloth, disc, each, ink, leaf, line, oval, shape } from './kit/ink.ts'
import { cloud, crescent, grass, ground, light, path, peak, ripples, rock, sky, snowfall, stars, sun, water } from './kit/land.ts'
import { grandfather, grandmother, head, person } from './kit/people.ts'
import { grain, radish, seedling, tree } from './kit/plants.ts'
import { basket, book, familyBicycle, pumpkin, sailboat, wateringCan } from './kit/things.ts'

/**
 * Each of these is a palette used in two ways: handed over whole, as in sky(summer), or read for
 * one colour, as in summer.far or spring.near. Mind the two uses of water: water(night, 130) calls
 * the imported helper, while night.water is a colour in the palette. A scene that shows the
 * outdoors only through a window skips the sky helper and fills the pane itself; the rice bowl
 * scene does this with autumn.sky in the rectangle from 40,30 to 200,150. Changing a palette value
 * therefore also recolours such hand-drawn shapes.
 */
const { spring, summer, autumn, dusk, night } = light

/**
 * The origin is the middle of the foot, and y grows downwards, so the sheaf stands from 0 up to
 * the ears at -62. The outline narrows to x -6 and 6 at y -22, where the coral band runs from -8
 * to 8 and so sticks out a little on both sides. Keep the band on the waist if the outline
 * changes. The y given when placing it is thus the ground line: in the wheat field the sheaves
 * lower in the picture, at 246 and 260, are drawn larger than those at 196 and 200, which makes
 * them look nearer.
 */
const sheaf = `${shape('M-20 0-6-22-24-50H24L6-22 20 0Z', '#e5b040')}${line('M-16-48V-58M0-48V-62M16-48V-58', leaf.gold, 6)}${line('M-8-22H8', cloth.coral, 5)}`
/**
 * Four bars give eight teeth, because each bar runs through the centre and shows at both ends;
 * turns of 180 and more would only repeat them. The rotation has no centre of its own and so turns
 * around the origin, which is why the bar must be centred there: x -28 with width 56, y -6 with
 * height 12. The disc of radius 20 covers the crossing and leaves 28 - 20 = 8 units of tooth. The
 * hub is painted in leaf.fresh, the colour of the leaf behind it, so that it looks like a hole;
 * recolour both together. Without join the template would put commas between the bars.
 */
const cog = `${[0, 45, 90, 135].map(turn => `<rect x="-28" y="-6" width="56" height="12" rx="3" fill="${cloth.sun}" transform="rotate(${turn})"/>`).join('')}${disc(0, 0, 20, cloth.sun)}${disc(0, 0, 8, leaf.fresh)}`

/**
 * The origin lies inside the case, not at its foot, which is at y 84. To stand the clock
 * somewhere, work back from there: placed at 126 with size 1.25, the foot comes to 126 + 84 × 1.25
 * = 231, just above the floor edge at 238. The face is centred on 0,-28, and both hands start
 * there: the long one points straight up, the short one to the lower right, so it shows about four
 * o'clock. The pendulum comes after its dark window, which would otherwise hide it. In the
 * farewell scene the child's raised hand is set to reach this face, so move both together.
 */
const clock = `${shape('M-40 84V-30C-40-86 40-86 40-30V84Z', ink.wood)}${disc(0, -28, 31, '#fffaf0')}${line('M0-54V-50M0-6V-2M-26-28H-22M22-28H26', ink.hair, 3)}${line('M0-28V-46M0-28 12-22', ink.hair, 4)}${shape('M-24 16H24V74H-24Z', '#7a4a2c')}${line('M0 16 8 54', cloth.sun, 3.5)}${disc(9, 58, 9, cloth.sun)}`

/** The van that brings books to the mountains, 150 long; it drives to the right. */
const bookVan = `${shape('M-76-12V-74Q-76-84-66-84H30Q44-84 54-62L60-48 76-42V-12Z', leaf.full)}${shape('M36-78 50-48H16V-78Z', '#d3f0f7')}${at(31, -59, head({ looks: [1, 0] }), 0.5)}${shape('M-68-74H8V-34H-68Z', ink.wall)}
  ${[cloth.coral, cloth.sun, cloth.sky, cloth.grape, cloth.rose, cloth.mint, cloth.coral, cloth.navy].map((colour, index) => shape(`M${-65 + index * 9}-${index % 3 ? 66 : 70}h7V-36h-7Z`, colour)).join('')}${line('M-70-34H10', ink.wood, 4)}${disc(-44, -10, 15, ink.dark)}${disc(-44, -10, 6, ink.stone)}${disc(46, -10, 15, ink.dark)}${disc(46, -10, 6, ink.stone)}${disc(72, -30, 4, cloth.sun)}`

/** One grain, and it can tell of itself. */
const riceGrain = `${oval(0, 0, 15, 23, '#fffdf6', 16)}${disc(-5, -3, 2.4, ink.hair)}${disc(6, -3, 2.4, ink.hair)}${line('M-3 5q4 4 8 0', ink.hair, 2.2)}${disc(-9, 3, 2.8, ink.cheek)}${disc(10, 3, 2.8, ink.cheek)}`

/**
 * The origin is near the middle of the glass, and the hanger reaches up to y -34. For the lamp to
 * hang, its x must be that of the arm's end and its top must meet the arm: at 246,128 with size 1
 * the top is at 128 - 34 = 94, within the stroke of 7 around y 92. With size 0.9 at y 70 it is 70
 * - 30.6 = 39.4, right under the arm at 36. The bars follow the glass so that they stay visible,
 * and lid and base come last to cover the bar ends. The glow is not included; the scenes paint it
 * as discs before the lamp.
 */
const lamp = `${line('M0-34V-22', ink.bark, 4)}${shape('M-13-18H13L17 12H-17Z', cloth.sun)}${line('M-13-18-17 12M13-18 17 12M0-18V12', '#7a5640', 3)}${shape('M-18-16Q0-34 18-16ZM-19 10H19V17H-19Z', '#7a5640')}`
/**
 * The origin is the middle of the bottom. On the rice cart the listed heights are 30 less than the
 * real ones, as the scene adds 30: 196 becomes 226 for the lower row and 166 becomes 196 for the
 * upper. The cart's side, from 222 to 240, is painted after the sacks and hides their lowest 4
 * units, so they seem to stand inside it. The upper sacks come later in the list and overlap the
 * ties of the lower ones, at 226 - 33 = 193, so nothing seems to float.
 */
const sack = `${shape('M-22 0C-28-24-16-32-8-34H8C16-32 28-24 22 0Z', '#f0dcb4')}${line('M-8-33H8', cloth.coral, 4)}`
/**
 * The origin is the middle of the bottom edge; the body is 72 wide and 40 high, and the handle
 * adds 12 above it. The handle is drawn first so that the body covers the ends of its stroke at y
 * -40. The straps have a fixed darker red, not a palette colour, so they won't follow if
 * cloth.coral changes. On the mountain road it is placed at size 0.72, which makes it about 52
 * wide, and after the teacher, so it lies in front of him.
 */
const suitcase = `${line('M-12-40V-52H12V-40', ink.hair, 5)}${shape('M-36-40H36V0H-36Z', cloth.coral)}${line('M-20-40V0M20-40V0', '#b5523f', 5)}`
/**
 * Eight of these form the ring on the misted window of the porridge scene. There the angle is
 * index × π/4, with sine for x and minus cosine for y, so the ring starts at the top and runs
 * clockwise around 430,110: index 0 gives 430,64, index 1 gives 463,77 and index 2 gives 476,110.
 * The radius of 15 is tied to that ring: 46 + 15 = 61 stays within the round pane of 70, and
 * neighbouring centres are about 35 apart, which leaves some 5 between faces. A larger face or a
 * ninth one needs these sums redone.
 */
const steamFace = `${disc(0, 0, 15, '#eef6fa')}${disc(-5, -2, 2, '#6f8a9a')}${disc(5, -2, 2, '#6f8a9a')}${line('M-4 4q4 4 8 0', '#6f8a9a', 2)}`

/** The road between the trees that he names. */
const upTheHill = [
  sky(summer), cloud(150, 50, 0.6), ground(summer.far, 190, 130, 96), at(90, 232, tree(leaf.full), 1.5), at(430, 190, tree('#7fcf8f'), 1.4), at(550, 170, tree(leaf.full), 1.3), shape('M0 226C200 216 420 180 600 150V300H0Z', '#8ccf9a'), shape('M0 252C200 250 420 216 600 186V232C420 262 200 292 0 296Z', '#f3e3bd'),
]
/**
 * Both riding pictures share this one bicycle, so saddle, pedals and handlebar lie at the same
 * points in each. The enlargement is applied here, inside; the legs, shoes and riders in the two
 * strings below use coordinates outside it. Changing 1.45 therefore moves the bicycle away from
 * under them, and their numbers must be adjusted too. The scenes then scale the finished group by
 * 1.08, which keeps the parts together and makes the bicycle 1.45 × 1.08, about 1.57 times its kit
 * size.
 */
const bigBicycle = at(0, 0, familyBicycle, 1.45)
/**
 * Holds the picture in which the father rides and the child sits behind. The child comes first, so
 * the bicycle and the father overlap the child. Both figures are legless, because the legs have to
 * bend to the bicycle: the father's is the line through hip, knee and foot, with the oval as shoe,
 * in the same navy as his trousers. The child's leg is missing from this string on purpose of
 * order: the scene 'che-hou-zuo/2' appends it after everything else, in the child's coral, so that
 * it lies on top. Use the string elsewhere and that leg must be added again.
 */
const father = `${at(-66, -52, person({ hair: 'short', robe: cloth.sun, trousers: cloth.coral, legless: true, looks: [1, 0], hands: [null, [34, -36]] }), 0.8)}${bigBicycle}${line('M-18-92 14-74 8-34', cloth.navy, 14)}${oval(14, -30, 11, 5, ink.dark)}${at(-18, -66, person({ hair: 'short', robe: cloth.sky, trousers: cloth.navy, legless: true, looks: [1, 0], hands: [null, [49, -26]] }), 1.15)}`
/**
 * The same two figures with places changed; the clothes tell who is who, so keep the colours in
 * step with the string above. The father stays at 1.15, while the child has grown from 0.8 to
 * 0.95. Here the passenger is painted after the bicycle with his leg included, so the scene has
 * nothing to append. The rider's hand offset depends on his size: 54,-28 × 0.95 from -14,-70 ends
 * near 37,-97, and above 49,-26 × 1.15 from -18,-66 ends near 38,-96, the same grip. Resizing a
 * rider means recalculating that offset.
 */
const son = `${bigBicycle}${line('M-64-62-34-46-26-6', cloth.navy, 14)}${oval(-18, -3, 12, 5, ink.dark)}${at(-66, -36, person({ hair: 'short', robe: cloth.sky, trousers: cloth.navy, legless: true, looks: [1, 0], hands: [null, [34, -40]] }), 1.15)}${line('M-16-92 12-72 8-34', cloth.coral, 11)}${oval(13, -30, 9, 4.5, ink.dark)}${at(-14, -70, person({ hair: 'short', robe: cloth.sun, trousers: cloth.coral, legless: true, looks: [1, 0], hands: [null, [54, -28]] }), 0.95)}`

/** Texts of the books for reading beside the lessons of grades 4 to 6. */
export const stories4to6: Illustrations = {
  // 听海的石头: the sea tells of ships, of shining fish, and of lighthouses in the night.
  'ting-hai-de-shi-tou/2': [
    sky(night), shape('M520 48L0 4V104Z', '#46579a'), stars([70, 120], [250, 112], [330, 30], [420, 90], [580, 40]), water(night, 130),
    ripples('#7f93d0', [60, 156, 50], [330, 150, 50], [430, 200, 50]), shape('M600 110C560 112 500 124 480 150H600Z', '#27325f'),
    at(540, 122, lighthouse('#ffe49a'), 0.62), at(150, 160, sailboat('#cfd8f0'), 0.72), at(330, 186, animal.fish('#ffd75e'), 0.9),
    at(400, 222, animal.fish('#8fe8d8'), -0.9), at(290, 226, animal.fish('#ff9c86'), 0.8),
    shape('M0 226C80 210 170 220 230 250S330 288 420 274 540 262 600 268V300H0Z', '#7d8cc4'),
    shape('M0 238C80 222 170 232 230 262S330 300 420 286 540 274 600 280V300H0Z', '#c9b99a'),
    shape('M70 280C60 226 96 196 136 198 180 198 208 232 196 282Z', '#a3b0b5'),
    line('M104 236q6 5 12 0M142 236q6 5 12 0M122 250q8 6 16 0', ink.hair, 3.5), disc(100, 248, 6, ink.cheek), disc(160, 248, 6, ink.cheek),
  ],

  // 听海的石头: the sea can be heard in the stone that has listened to it for so long.
  'ting-hai-de-shi-tou': [
    sky(summer), cloud(110, 60, 0.8), water(summer, 126), ripples(summer.ripple, [60, 150, 60], [250, 146, 50], [420, 168, 60]),
    at(210, 150, sailboat(), 0.6), shape('M600 96C540 100 480 112 462 150H600Z', '#8fa5ad'), at(530, 108, lighthouse(), 0.55),
    shape('M0 196C60 182 100 210 160 196S260 210 320 194 420 208 480 194 560 204 600 196V300H0Z', ink.white),
    shape('M0 206C60 192 100 220 160 206S260 220 320 204 420 218 480 204 560 214 600 206V300H0Z', '#f3ddae'),
    at(310, 288, person({ hair: 'short', robe: cloth.coral, trousers: cloth.navy, looks: [1, -1], sings: true, hands: [[-34, -62], [31, -72]] }), 1.3),
    oval(346, 182, 12, 15, '#8d9ca5', 10), rock(120, 268, 0.8), oval(190, 280, 16, 9, '#b9c3c7'), oval(440, 270, 18, 10, '#a3b0b5'),
    oval(474, 282, 12, 7, '#c9d3d8'),
  ],

  // 爷爷的菜园: cucumbers climb, radishes hide in the earth, pumpkins lie in the sun.
  'ye-ye-de-cai-yuan/2': [
    sky(summer), sun(70, 60, 28, '#ffd25e'), ground(summer.far, 120, 100, 130), ground(leaf.lime, 190, 180, 186),
    shape('M0 236H600V300H0Z', '#a5764a'), line('M0 236H600', '#8a6240', 7),
    line('M430 236L456 80 482 236M510 236L536 80 562 236M436 84H556M444 150H550', ink.plank, 5),
    line('M456 234C430 190 480 170 456 120M536 234C560 190 512 170 536 110M456 120Q500 90 536 110', leaf.full, 4.5),
    each([[440, 196, 1], [474, 168, 1.1], [444, 132, 1], [500, 100, 1.1], [552, 190, 1], [520, 160, 1.1], [548, 126, 1]], disc(0, 0, 12, leaf.full)),
    line('M466 188V214M492 112V138M530 176V202M554 140V164', '#5aa83a', 10), ...[196, 240, 284].map(x => at(x, 236, radish)),
    at(390, 236, pumpkin, 1), at(414, 240, pumpkin, 0.7),
    at(76, 236, person({ hair: 'short', hairColour: '#e9edf0', beard: '#ffffff', robe: cloth.sky, trousers: cloth.earth, looks: [1, 1], hands: [[-20, -30], [36, -44]] }), 1.25),
    at(124, 180, wateringCan(leaf.full)),
    at(340, 236, person({ hair: 'buns', robe: cloth.coral, trousers: cloth.navy, looks: [-1, 0], hands: [[-34, -58], [20, -30]] }), 0.9),
  ],
  // "It is with vegetables as with reading: don't hurry, and don't be lazy."
  'ye-ye-de-cai-yuan': [
    sky(summer), cloud(460, 60, 0.9), ground(summer.far, 130, 110, 130), ground(leaf.lime, 190, 176, 186), at(90, 232, tree(), 1.8),
    at(400, 208, fence(200), 1), ground(summer.near, 236, 226, 234), line('M206 262H400', ink.plank, 12),
    line('M222 266V290M384 266V290', ink.wood, 8),
    at(262, 262, person({ ...grandfather, sits: true, looks: [1, 0], hands: [[-20, -26], [30, -36]] }), 1.2),
    at(346, 262, person({ hair: 'buns', robe: cloth.coral, trousers: cloth.navy, sits: true, looks: [0, 1], hands: [[-18, -30], [18, -30]] }), 0.95),
    at(346, 242, book, 1), at(470, 284, pumpkin, 1.3), at(520, 288, pumpkin, 0.9), at(150, 288, basket, 0.9),
    grass(leaf.full, [60, 284], [430, 286], [570, 280]),
  ],

  // 桥上的灯: it snows, and he has lit the lamp for whoever comes home tonight.
  'qiao-shang-de-deng/5': [
    sky(night), ground('#46579a', 150, 130, 140), ground('#c3cde6', 190, 200, 186), shape('M0 214H220C250 240 250 270 230 300H0Z', night.water),
    at(112, 232, bridge('#aab4d6'), 1.35), disc(268, 120, 84, '#56619a'), disc(268, 120, 56, '#7a7f9e'), ground('#e9eefa', 300, 234, 236),
    line('M268 250V84M268 92H246', '#7a5640', 7), at(246, 128, lamp, 1),
    at(330, 268, person({ ...grandfather, hair: 'hood', trim: cloth.navy, robe: cloth.navy, looks: [1, 0], hands: [[-20, -30], [34, -68]] }), 1.2),
    shape('M306 156Q330 130 354 156 330 146 306 156Z', ink.white),
    at(470, 282, person({ hair: 'lady', robe: cloth.coral, trousers: cloth.grey, looks: [-1, 0], hands: [[-24, -36], [20, -30]] }), 1.2),
    at(418, 284, person({ hair: 'hood', trim: cloth.sun, robe: cloth.sun, trousers: cloth.navy, looks: [-1, -1], sings: true, hands: [[-32, -70], [28, -36]] }), 0.85),
    snowfall(40),
  ],
  // Today it is the child's turn, and a second lamp shines in the river.
  'qiao-shang-de-deng': [
    sky(dusk), crescent(90, 60, -0.8), ground('#b58a92', 150, 130, 146),
    at(60, 150, house({ wall: '#e9cbb8', roof: '#6b5a70', window: '#ffdf8f' }), 0.7),
    at(540, 150, house({ wall: '#e9cbb8', roof: '#6b5a70', window: '#ffdf8f' }), 0.8), shape('M0 170H600V300H0Z', '#7f8fb8'),
    shape('M0 166H120C100 200 60 230 0 236ZM600 166H480C500 200 540 230 600 236Z', '#7b7a8f'), disc(374, 62, 42, '#fff0cf'),
    line('M400 136V28M400 36H374', '#7a5640', 6), at(374, 70, lamp, 0.9),
    at(316, 112, person({ hair: 'short', robe: cloth.coral, trousers: cloth.navy, looks: [1, -1], hands: [[-20, -30], [44, -58]] }), 0.85),
    at(300, 232, bridge('#d9cbc4'), 2.4), oval(372, 262, 30, 16, '#b7a9a8'), oval(372, 262, 15, 10, '#ffd27a'),
    ripples('#ffe6b0', [330, 280, 40], [382, 288, 36], [352, 246, 26]), ripples('#a9b5d6', [60, 262, 60], [470, 270, 60]),
  ],

  // 一粒米的旅行: in its golden clothes the rice leaves the field on a cart.
  'yi-li-mi-de-lu-xing/2': [
    sky(autumn), sun(500, 58, 30, '#ffb27a'), ground(autumn.far, 130, 112, 130), shape('M0 156C200 140 400 144 600 156V300H0Z', '#f3c75a'),
    ...[[182, 0.8], [212, 0.95]].flatMap(([y, size]) => Array.from({ length: 15 }, (_, index) => at(14 + index * 41 + (y! % 4) * 9, y!, grain('#d9a03f', '#f5b02e'), size))),
    path('M0 232C200 214 400 214 600 228V300H0Z', '#ecd3a0'), at(440, 268, animal.ox('#c98f52'), 1.2), line('M280 232H392', ink.wood, 7),
    ...[[176, 196], [222, 194], [268, 196], [200, 166], [246, 166]].map(([x, y]) => at(x!, y! + 30, sack)), shape('M140 222H306V240H140Z', ink.plank),
    disc(222, 250, 27, ink.wood), disc(222, 250, 19, '#ecd3a0'), line('M222 228V272M200 250H244', ink.wood, 5), at(246, 150, riceGrain, 0.95),
    at(80, 284, person({ hair: 'hat', robe: cloth.sky, trousers: cloth.earth, looks: [1, 0], hands: [[-20, -30], [36, -74]] }), 1.15),
  ],
  // Now it lies in the bowl: "Please leave nothing of me."
  'yi-li-mi-de-lu-xing': [
    shape('M0 0H600V300H0Z', '#fdebc8'), shape('M40 30H200V150H40Z', autumn.sky), shape('M40 104C90 92 150 96 200 106V150H40Z', '#f3c75a'),
    line('M40 30H200V150H40ZM120 30V150', ink.wood, 8),
    at(440, 282, person({ hair: 'buns', robe: cloth.coral, looks: [-1, 1], legless: true, trousers: cloth.navy, hands: [[-46, -40], [24, -26]] }), 1.9),
    shape('M0 226H600V300H0Z', ink.plank), line('M0 228H600', ink.wood, 6), shape('M176 168C190 108 320 108 334 168Z', '#fffdf6'),
    line('M204 146l8 6M230 132l8-4M266 128l8 5M296 142l6 6', '#e9e0cf', 4), shape('M160 166H350C346 226 310 250 255 250S164 226 160 166Z', cloth.sky),
    line('M176 186Q255 206 334 186', '#cfe6f7', 5), shape('M222 248H288V258H222Z', '#3f86b8'), at(254, 108, riceGrain, 1.5),
    line('M358 214 296 130M368 206 314 122', '#b5523f', 5),
  ],

  // 外婆的老钟: father would like to buy a new one, but she likes it slow.
  'wai-po-de-lao-zhong/2': [
    shape('M0 0H600V300H0Z', '#f7e3c8'), shape('M0 238H600V300H0Z', '#c99a68'), at(300, 92, clock, 1.05),
    shape('M60 160C60 136 84 130 120 130S180 136 180 160V270H60Z', '#b5644c'), shape('M46 206H74V276H46ZM166 206H194V276H166Z', '#9c5340'),
    at(120, 268, person({ ...grandmother, sits: true, looks: [1, 0], hands: [[-20, -26], [36, -66]] }), 1.3),
    at(480, 286, person({ hair: 'short', robe: cloth.green, trousers: cloth.grey, looks: [-1, 0], hands: [[-34, -52], [20, -30]] }), 1.45),
    disc(420, 196, 27, cloth.sky), disc(420, 196, 20, ink.white), line('M420 196V184M420 196H429', ink.hair, 3.5),
    at(338, 288, person({ hair: 'plaits', robe: cloth.sun, trousers: cloth.coral, looks: [-1, -1] }), 0.85),
  ],
  // Before each farewell I turn it back by five minutes.
  'wai-po-de-lao-zhong': [
    shape('M0 0H600V300H0Z', '#f7e3c8'), shape('M0 238H600V300H0Z', '#c99a68'), at(300, 126, clock, 1.25), shape('M470 70H570V244H470Z', '#dff3fa'),
    shape('M470 200H570V244H470Z', spring.near), line('M470 244V70H570V244', ink.wood, 9), at(530, 276, suitcase, 1),
    line('M178 232H252M188 234V286M242 234V286', ink.wood, 9),
    at(216, 228, person({ hair: 'plaits', robe: cloth.sun, trousers: cloth.coral, looks: [1, -1], hands: [[-20, -30], [60, -114]] }), 1.15),
    at(86, 282, person({ ...grandmother, away: true }), 1.2),
  ],

  // 山里的书车: thirty-six bends, and behind each of them a child who likes to read.
  'shan-li-de-shu-che/2': [
    sky(spring), peak(110, 200, 280, 150, spring.far), peak(330, 200, 300, 170, spring.mid), peak(530, 200, 260, 140, spring.far),
    line('M330 46C380 60 270 76 300 92S420 100 390 124 230 130 260 152 420 160 440 190', '#fff0cf', 11), ground(spring.near, 200, 186, 200),
    path('M0 262C200 240 420 250 600 232V274C420 292 200 284 0 300Z', '#f3e3bd'), at(240, 270, bookVan, 1.35),
    at(430, 272, person({ hair: 'buns', robe: cloth.coral, trousers: cloth.navy, looks: [-1, 0], sings: true, hands: [[-34, -78], [30, -78]] }), 0.95),
    at(490, 280, person({ hair: 'short', robe: cloth.sun, trousers: cloth.navy, looks: [-1, 0], hands: [[-34, -74], [20, -30]] }), 0.95),
    at(548, 270, person({ hair: 'plaits', robe: cloth.sky, trousers: cloth.grape, looks: [-1, 0] }), 0.85),
    each([[60, 214, 0.7], [130, 206, 0.6]], tree()),
  ],
  // Years later I take the same road, as a teacher.
  'shan-li-de-shu-che': [
    sky(spring), sun(90, 60, 28, '#ffd98a'), peak(120, 210, 300, 130, spring.far), peak(480, 230, 360, 176, spring.mid),
    ground(spring.mid, 230, 230, 212), at(488, 62, house({ wall: ink.wall, roof: cloth.coral }), 0.5),
    line('M494 64C560 74 430 84 460 102S570 116 540 140 360 146 400 172 540 190 470 214 300 226 310 250', '#fff0cf', 12),
    shape('M0 228C120 214 260 220 320 246S420 280 600 262V300H0Z', spring.near),
    path('M298 244H326C330 262 300 280 270 300H190C240 284 300 266 298 244Z', '#fff0cf'),
    at(190, 284, person({ hair: 'short', robe: cloth.green, trousers: cloth.navy, looks: [1, -1], hands: [[-22, -34], [34, -58]] }), 1.3),
    shape('M222 190h22v32h-22Z', cloth.coral), line('M228 198h10', ink.white, 3), at(158, 278, suitcase, 0.72), at(70, 258, tree(), 1.1),
    grass(leaf.full, [120, 280], [380, 276], [500, 284]),
  ],

  // 麦田里的钟: the field is his clock: it is green, it is gold, it is mown, and now he writes to his grandchild.
  'mai-tian-li-de-zhong': [
    sky(summer), sun(500, 60, 32, '#ffd25e'), ground(summer.far, 120, 104, 126), shape('M0 160H190L150 300H0Z', '#9ed48a'),
    shape('M190 160H410L450 300H150Z', '#f3c75a'), shape('M410 160H600V300H450Z', '#eedaa2'),
    ...[176, 204, 236, 272].flatMap((y, row) => [0, 1, 2, 3].map(place => at(20 + place * (42 - row * 2), y, seedling(leaf.full), 0.6 + row * 0.12))),
    ...[190, 222, 260, 300].flatMap((y, row) => [0, 1, 2, 3, 4, 5, 6].map(place => at(300 + (place - 3) * (32 + row * 6), y, grain('#d9a03f', '#f5b02e'), 0.8 + row * 0.1))),
    each([[460, 196, 0.75], [540, 200, 0.75], [500, 246, 1], [572, 260, 1.05]], sheaf),
    at(300, 292, person({ hair: 'hat', robe: cloth.sky, beard: '#ffffff', trousers: cloth.navy, looks: [1, 0], hands: [[-20, -30], [36, -56]] }), 1.4),
    shape('M344 178 390 172 396 216 350 222Z', ink.white), line('M354 190 382 186M356 200 384 196M357 210 374 208', '#8aa0ae', 3),
  ],

  // 叶子里的工厂: light and water come in, air goes through little doors, and out comes sugar for the fruit.
  'ye-zi-gong-chang': [
    sky(summer), sun(530, 50, 34, '#ffd25e'), line('M484 66L440 84M504 90L474 118M474 40L430 46', '#ffd25e', 6),
    line('M44 300C54 220 40 120 66 0', ink.bark, 20), line('M50 190Q80 196 120 204M52 226Q96 222 98 244', leaf.full, 8),
    shape('M110 206C130 90 260 40 400 66 480 82 530 120 560 170 500 230 400 268 290 262 200 258 140 240 110 206Z', leaf.fresh),
    line('M114 206C240 190 400 180 540 170', leaf.full, 7), line('M224 196L264 110M340 186L390 88M260 192L300 250M380 182L420 240', leaf.full, 4.5),
    at(302, 146, cog, 1), at(416, 132, cog, 1.2),
    each([[236, 244], [352, 250], [452, 226]], shape('M-12 0V-20A12 12 0 0 1 12-20V0Z', ink.white) + shape('M-7 0V-18A7 7 0 0 1 7-18V0Z', leaf.deep)),
    each([[48, 284], [50, 246], [49, 208]], shape('M0-14C9-2 10 8 0 8S-9-2 0-14Z', '#8fdcff')),
    each([[150, 186], [182, 182], [214, 179]], shape('M-10-10H10V10H-10Z', ink.white)), disc(98, 266, 25, cloth.coral), disc(89, 258, 6, cloth.rose),
    each([[230, 272, 0.9], [252, 286, 0.7], [352, 278, 1], [374, 290, 0.7], [456, 254, 0.9], [474, 272, 0.7]], disc(0, 0, 8, ink.white)),
  ],

  // 自行车的后座: uphill I can hear my father's heart.
  'che-hou-zuo/2': [
    ...upTheHill, at(290, 250, father + line('M-68-72-48-56-50-30', cloth.coral, 11) + oval(-45, -26, 8, 4, ink.dark), 1.08, -7),
  ],
  // Now I ride, and he sits behind me.
  'che-hou-zuo': [
    ...upTheHill, at(290, 250, son, 1.08, -7),
  ],

  // 守塔人的信: every evening the lamp goes on and off, and beyond the sea somebody sees it.
  'shou-ta-ren-de-xin': [
    shape('M0 0H600V300H0Z', '#6a76ad'), shape('M0 250H600V300H0Z', '#56619a'), shape('M60 26H360V196H60Z', '#2c3a70'),
    stars([90, 50], [150, 80], [230, 46], [330, 110], [120, 110]), shape('M292 66L60 36V104Z', '#46568f'), shape('M60 140H360V196H60Z', '#3d5485'),
    shape('M256 148C270 136 320 136 334 148Z', '#1f2a55'), at(296, 140, lighthouse('#ffe49a'), 0.5),
    ripples('#ffe49a', [270, 160, 46], [282, 172, 26]), line('M60 26H360V196H60ZM210 26V196', ink.plank, 9), shape('M520 60H574V128H520Z', ink.white),
    shape('M520 60H574V78H520Z', cloth.coral), line('M532 94H562M532 106H562M532 118H550', cloth.grey, 3.5), disc(430, 176, 70, '#8a8fb4'),
    at(380, 284, person({ hair: 'short', robe: cloth.mint, trousers: cloth.navy, legless: true, looks: [-1, -1], hands: [[-22, -50], [30, -50]] }), 1.6),
    shape('M240 234H600V252H240Z', ink.plank), line('M270 252V300M574 252V300', ink.wood, 11), line('M462 234V176L440 160', cloth.coral, 6),
    shape('M440 146 462 168 428 182 420 160Z', cloth.coral), shape('M446 228H478V236H446Z', cloth.coral), disc(430, 178, 8, '#ffe49a'),
  ],

  // 腊八的粥: eight things in the porridge, eight people in a circle on the window.
  'la-ba-de-zhou': [
    shape('M0 0H600V300H0Z', '#f7dcc0'), shape('M0 244H600V300H0Z', '#c48d5c'), shape('M300 24H560V196H300Z', '#dbe8ef'),
    disc(430, 110, 70, '#b9d3e2'),
    ...Array.from({ length: 8 }, (_, index) => at(Math.round(430 + 46 * Math.sin(index * Math.PI / 4)), Math.round(110 - 46 * Math.cos(index * Math.PI / 4)), steamFace)),
    `<circle cx="430" cy="110" r="70" fill="none" stroke="#fff" stroke-width="5"/>`, line('M300 24H560V196H300Z', ink.wood, 10),
    at(540, 290, person({ hair: 'buns', robe: cloth.coral, trousers: cloth.navy, looks: [-1, -1], hands: [[-34, -98], [20, -30]] }), 1.25),
    shape('M40 226H270V300H40Z', '#b5745a'), line('M40 228H270', '#96583f', 8),
    shape('M80 172H230C230 214 206 226 155 226S80 214 80 172Z', '#5d6f7a'), oval(155, 172, 76, 13, '#a5523f'),
    each([[120, 170], [146, 174], [176, 169], [198, 173], [160, 166]], oval(0, 0, 6, 4, '#f3dcb4')),
    line('M120 150q-12-16 0-30t0-30M156 146q-12-16 0-30t0-30M192 150q-12-16 0-30t0-30', '#ffffff', 5), line('M200 192 180 168', ink.wood, 6),
    at(268, 292, person({ ...grandmother, looks: [-1, 0], hands: [[-54, -78], [20, -30]] }), 1.3),
  ],

  // 写给十年后: the letters lie in a tin box below the magnolia.
  'shi-nian-hou': [
    sky(summer), cloud(330, 50, 0.8), shape('M230 80H560V186H230Z', ink.wall), shape('M220 66H570V86H220Z', cloth.coral),
    ...[250, 310, 440, 500].map(x => shape(`M${x} 104h38v34h-38Z`, '#8fd0e8')), shape('M372 120H420V186H372Z', '#8fb9a8'),
    ground(leaf.lime, 190, 180, 186), shape('M300 196C420 190 520 190 600 194V232C500 226 400 226 300 232Z', '#f0a07e'),
    line('M310 208C420 202 520 202 600 206M306 220C420 214 520 214 600 218', ink.white, 3), ground(summer.near, 236, 232, 238),
    at(96, 252, tree(leaf.full), 1.9), oval(250, 280, 66, 15, '#8a6240'), shape('M214 250H286V284H214Z', '#8aa5b5'),
    shape('M208 240H292V254H208Z', '#a9c0cc'), shape('M232 226 272 222 274 242H234Z', ink.white), line('M240 233H264', cloth.coral, 3),
    shape('M184 280Q250 268 316 280 318 298 250 298T184 280Z', '#a5764a'),
    at(172, 282, person({ hair: 'lady', robe: cloth.grape, trousers: cloth.navy, looks: [1, 1], hands: [[-20, -30], [32, -40]] }), 1.25),
    at(340, 284, person({ hair: 'short', robe: cloth.sun, trousers: cloth.navy, looks: [-1, 1], hands: [[-36, -44], [20, -30]] }), 1.05),
    at(408, 280, person({ hair: 'plaits', robe: cloth.coral, trousers: cloth.sky, looks: [-1, 0] }), 1.05), line('M470 286 478 190', ink.wood, 6),
    shape('M458 262H484L480 292Q470 300 460 290Z', '#7c8b93'),
    at(512, 282, person({ hair: 'buns', robe: cloth.mint, trousers: cloth.navy, looks: [-1, 0], hands: [[-28, -54], [20, -30]] }), 1),
  ],
}
