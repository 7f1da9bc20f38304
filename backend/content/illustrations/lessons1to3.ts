/*
 * Builds the pictures for a set of lessons as SVG markup, held in one table that maps a lesson key
 * to a list of fragments. Shared drawing functions from the kit turn coordinates, colours and
 * poses into strings, and the props below add drawings that the scenes place by position, size and
 * turn. Some props are plain strings, others are functions with one varying detail: plum(4) paints
 * the petals at 0, 40, 80 and 120 degrees red and leaves the other five white. The strings are
 * built once, when the module loads, so a prop has to stand above the table that uses it.
 */
import type { Illustrations } from './index.ts'
import * as animal from './kit/animals.ts'
import { fence, house } from './kit/buildings.ts'
import { at, cloth, dashed, disc, each, faint, ink, leaf, line, oval, petal, shaded, shape } from './kit/ink.ts'
import { cloud, drifting, ground, light, moon, rain, ripples, sky, snowfall, stars, sun, water } from './kit/land.ts'
import { boy, father, girl, grandfather, grandmother, head, mother, person, seated, sister } from './kit/people.ts'
import { flower, radish, reeds, tree } from './kit/plants.ts'
import { counter, room, view, windowPane } from './kit/rooms.ts'
import { noise, snoring, writing } from './kit/signs.ts'
import { breeze, lantern, pumpkin } from './kit/things.ts'

/**
 * The palette called rain is renamed to rainy because the function rain, which draws the weather,
 * is imported under that name, and two bindings of one name in a module don't compile. Calls such
 * as sky and water take a whole palette, while ground takes a single colour out of it, such as
 * spring.near. These objects are shared by the scenes, so a scene that wants another sky spreads a
 * copy, as in { ...summer, sky: '#a9dcf0' }. Assigning to summer.sky instead would recolour the
 * scenes built after it.
 */
const { spring, summer, winter, dusk, rain: rainy, night } = light

/** Wide open, for a person who looks at us. */
const mouth = (teeth = '') => at(0, -70, `${oval(0, 0, 10, 8.5, '#a8453a')}${oval(0, 5, 6, 3, '#ee8877')}${teeth}`)

/** Seen from the front, asleep but for an eye: -1 the left one, 1 the right one. */
const restingDuck = (open = 0) => `${oval(0, 0, 48, 7, '#2f6265')}${shape('M-34 2C-60-12-46-56 0-56S60-12 34 2Q0 9-34 2Z', '#fff3d6')}${shape('M-34 2C-58-8-44-46-32-48-22-30-24-10-34 2ZM34 2C58-8 44-46 32-48 22-30 24-10 34 2Z', '#ecd0a0')}${disc(0, -64, 25, '#fff3d6')}${oval(0, -55, 14, 6.5, '#ffa62b')}${line('M-9-55H9', '#d9822b', 2)}
  ${[-1, 1].map(side => side === open ? disc(side * 12, -70, 5, ink.dark) + disc(side * 12 + 1.5, -71.5, 1.6, ink.white) : line(`M${side * 12 - 5} -70q5 5 10 0`, ink.dark, 2.8)).join('')}`

/** Soaked beans go in, and white water comes out. */
const mill = `${line('M-70-36V0M70-36V0', ink.wood, 12)}${shape('M-104-62H104L88-34H-88Z', '#a3b0b5')}${shape('M-66-92H66V-62H-66Z', '#b9c3c7')}${shape('M-58-126H58V-94H-58Z', '#c9d2d5')}${oval(0, -126, 58, 11, '#dfe5e7')}${oval(0, -127, 14, 4, '#7c8b93')}
  ${shape('M-66-95H66V-88Q60-70 52-86 46-66 34-86 24-72 14-86 4-64-8-86-18-70-28-86-38-64-48-86-58-70-66-88Z', ink.white)}${line('M-92-57H94', ink.white, 7)}${line('M-56-110H-100V-138', ink.wood, 8)}`

/** Of paper, with a light in it, on wheels. */
const rabbitLantern = `${faint(disc(0, -50, 84, '#ffe49a'), 0.16)}${faint(disc(0, -50, 64, '#ffe49a'), 0.16)}${shape('M-58-16H58V-8H-58Z', ink.wood)}${disc(-36, -6, 10, cloth.coral)}${disc(36, -6, 10, cloth.coral)}${shape('M-56-16C-66-56-20-66 8-60 40-56 52-30 46-16Z', '#ffefc4')}${disc(-58, -40, 9, '#ffefc4')}${line('M-30-58Q-40-36-30-16M-4-61Q-10-38-4-16M22-56Q22-36 18-16', '#f3c878', 2.5)}
  ${oval(26, -104, 8, 24, '#ffefc4', -14)}${oval(44, -104, 8, 24, '#ffefc4', 10)}${oval(26, -104, 3.4, 15, petal.rose, -14)}${oval(44, -104, 3.4, 15, petal.rose, 10)}${disc(38, -66, 23, '#ffefc4')}${disc(46, -70, 4, '#d9432f')}${disc(48, -57, 4.5, petal.rose)}`

/** With the arms on a board, and the feet under water. */
const swimmer = (cap: string) => `${shape('M28-16H82Q94-16 94-6T82 4H28Z', cloth.sun)}${oval(-40, 0, 42, 11, cap)}${line('M8-2 40-8', ink.skin, 9)}${at(0, -20, head({ hair: 'cap', trim: cap, looks: [1, 0] }))}${line('M-90 8H100', '#ffffff', 4)}`

/** With nine petals, some of them painted red. */
const plum = (red = 0) => `${Array.from({ length: 9 }, (_, index) => `<ellipse cy="-17" rx="7" ry="11" fill="${index < red ? '#e0402c' : '#ffffff'}" transform="rotate(${index * 40})"/>`).join('')}${disc(0, 0, 7, petal.gold)}`

/** For soy sauce, and the hat that it wears in the rain. */
const vat = `${shape('M-36-66H36C54-46 46-8 26 0H-26C-46-8-54-46-36-66Z', '#8a5a3c')}${oval(0, -66, 38, 9, '#6b4128')}${oval(0, -65, 31, 6, '#2f201a')}`
/**
 * Drawn in the same coordinates as the vat, so vat + vatHat needs no offset, but the hat must come
 * second to be painted over the opening. The rim reaches from y -75 to -57 and 38 to either side;
 * the hat is 50 wide on either side, and its lower edge sags to -55 in the middle, so the rim is
 * hidden. If the rim is moved, the hat has to move with it. Used alone, the hat floats above its
 * anchor: placed at y 226 and size 1.4, its tip lies about 157 units higher, before the small
 * turn.
 */
const vatHat = `${shape('M-50-62Q-20-84 0-112 20-84 50-62 0-48-50-62Z', ink.straw)}${line('M0-108V-58M-4-100-28-62M4-100 28-62', '#c9964a', 2.5)}`

/** With the five colours round the wrist. */
const handInPocket = `${line('M-14-50Q-23-41-10-30', ink.skin, 9)}${line('M-12.5-54-16.5-47', shaded(cloth.sky, 0.1), 12)}${at(-15, -36.6, [leaf.full, '#e0402c', ink.white, ink.dark, cloth.sun].map((colour, index) => line(`M-4.5 ${index * 1.9 - 3.8}h9`, colour, 2)).join(''), 1, -40)}${shape('M-17-32H-1V-20Q-9-16-17-20Z', '#3f86b8')}`

/**
 * The origin is the middle of the brim, and the crown rises about 30 units above it. The brim
 * comes first, then the crown over its back edge, then the band across the foot of the crown. The
 * melon scene places the hat at y 136 and size 1.5, so its top is near y 90, and paints the straw
 * heap afterwards, whose upper edge runs at about 130 to 137 there. That order hides the lower
 * part of the brim and lets the crown peep out; with the heap first, the whole hat would lie in
 * front of it.
 */
const strawHat = `${oval(0, 0, 48, 10, '#f6e2ae')}${shape('M-26-2C-28-40 28-40 26-2Z', '#f6e2ae')}${line('M-25-6H25', cloth.coral, 8)}`
/**
 * Painted from the outside in: dark shell, pale lining, flesh, and a crease on top, so a changed
 * order would cover the inner parts. In the path data the numbers after C are read in sixes, two
 * control points and an end point, and a minus sign also separates numbers; losing one number
 * shifts the rest of the outline. The origin isn't the lowest point, as the shell hangs about 11
 * units below it. For the middle one, at y 286 and size 1.1, that gives about 298, just inside a
 * picture 300 high.
 */
const oyster = `${shape('M-36 2C-50-14-36-22-32-32-18-30-12-42 2-36 16-40 22-28 34-26 32-14 46-6 32 4 20 14-18 14-36 2Z', '#6f7d85')}${shape('M-26 0C-34-14-24-26-4-27 16-28 30-14 23-2 10 7-14 7-26 0Z', '#f4f7f8')}${oval(-2, -11, 16, 9, '#e6d3ba', -8)}${line('M-12-10Q-2-4 10-12', '#cbb295', 3)}`

/**
 * Fragments are painted in list order, so the background comes first and whatever hides something
 * comes after it: a counter follows the person standing behind it, and rain lies over the scenery
 * listed before it. Arrays made with map are spread, which keeps a scene one flat list of strings.
 * In a pose, fields after ...boy override his own, so the order inside the braces matters too. In
 * yi-gen-mian, a ring of radius 116 and stroke 80 covers distances 76 to 156, which trims the
 * mother to the bubble of radius 76; its colour must therefore blend into the wall.
 */
export const lessons1to3: Illustrations = {
  // 上学第一天: everybody stands up who is called.
  'shang-xue-di-yi-tian': [
    room('#fdeccb', '#e3b47c', 240), windowPane(196, 20, 150, 84, sky(spring), ground(spring.near, 60, 50, 60)),
    at(256, 262, person({ ...boy, looks: [1, 0] }), 1.4), at(396, 229, person({ ...girl, sings: true, hands: [[-20, -30], [30, -88]] }), 1.4), at(536, 262, person({ ...boy, robe: cloth.green, looks: [-1, 0] }), 1.4),
    shape('M190 198H600V214H190Z', ink.plank), shape('M200 214H600V278H200Z', '#b5763f'), line('M326 214V278M466 214V278', '#a0662f', 5),
    at(94, 296, person({ ...mother, robe: cloth.grape, looks: [1, 0], sings: true, hands: [[-20, -30], [34, -46]] }), 2), shape('M148 170 196 162 204 222 156 230Z', ink.white), line('M160 184 188 180M162 198 190 194M164 212 184 209', cloth.grey, 4),
  ],

  // 你的牙呢: one has lost a tooth, the other all of them.
  'ni-de-ya-ne': [
    sky(spring), cloud(80, 60, 0.8), shape('M170 150H600V300H170Z', ink.wall), shape('M120 154Q186 140 206 50H600V154Z', ink.roof), line('M202 50H600', '#4a5962', 11), line('M250 64V140M310 64V140M370 64V140M430 64V140M490 64V140M550 64V140', '#526370', 5),
    at(180, 394, person(boy) + mouth(shape('M-7.5-5.5Q0-8.5-.5-8V-2H-6.5ZM4-7.5 7.5-5.5 7-2H4Z', ink.white)), 2.95), at(420, 408, person(grandfather) + mouth(), 3.3),
  ],

  // 大家都点头: all are asleep, and nobody says no.
  'da-jia-dou-dian-tou': [
    room('#dfe9ee', '#8aa0ae', 280), view(20, 16, 264, 116, sky(dusk), ground(dusk.far, 80, 70, 80)), view(316, 16, 264, 116, sky(dusk), sun(50, 56, 22, dusk.glow), ground(dusk.far, 80, 74, 86)), line('M20 16H284V132H20ZM316 16H580V132H316Z', '#ffffff', 9),
    ...[120, 300, 480].map(x => shape(`M${x - 76} 300V110Q${x - 76} 76 ${x - 42} 76H${x + 42}Q${x + 76} 76 ${x + 76} 110V300Z`, cloth.sky)),
    at(124, 322, person({ ...father, asleep: true, looks: [0, 1] }), 2.15, -5), at(476, 322, person({ ...mother, asleep: true, looks: [0, 1] }), 2.15, 5), at(300, 318, person({ ...girl, sings: true, looks: [1, 0] }), 1.75),
    ...[120, 300, 480].map(x => shape(`M${x - 80} 300V274Q${x - 80} 252 ${x - 58} 252H${x + 58}Q${x + 80} 252 ${x + 80} 274V300Z`, '#3f86b8')), snoring(184, 76), snoring(540, 66),
  ],

  // 风来了: the clothes wave, turn and kick.
  'feng-lai-le': [
    sky({ ...summer, sky: '#a9dcf0' }), ground(summer.far, 240, 230, 236), ground(summer.near, 268, 262, 266), at(590, 284, tree(), 2.35),
    line('M26 290V50', ink.bark, 9), line('M26 62Q250 92 510 70', '#8a6a4f', 4),
    at(136, 78, `${line('M-30 6-66-26', cloth.sky, 26)}${line('M30 6 66 40', cloth.sky, 26)}${shape('M-38-4H38L48 110Q10 122-28 106Z', cloth.sky)}${line('M0 4 8 108', ink.white, 3)}${shape('M-14-4H14L0 16Z', ink.white)}`, 1.25),
    at(276, 82, `${shape('M-24 0H24L74 84Q54 106 36 90 18 112 0 94-18 110-34 84Z', cloth.coral)}${shape('M-24 0H24V12H-24Z', '#d95e4b')}${line('M-6 16-14 84M8 16 30 84', '#d95e4b', 3)}`, 1.25),
    at(370, 79, `${shape('M-10-2H12L16 40 42 52Q46 68 30 68L-2 58Z', ink.white)}${line('M-9 8H13', cloth.coral, 5)}`, 1.3, -10), at(424, 77, `${shape('M-10-2H12L16 40 42 52Q46 68 30 68L-2 58Z', ink.white)}${line('M-9 8H13', cloth.coral, 5)}`, 1.3, -46),
    at(90, 250, breeze(), 1.1),
  ],

  // 碰一碰: one comes from the east, one from the west.
  'peng-yi-peng': [
    sky(spring), ground(spring.mid, 90, 80, 90), ground('#e3c08c', 190, 180, 190), each([[30, 190, 2.4], [120, 184, 1.9], [300, 180, 1.5], [470, 184, 2.2], [570, 190, 2.6]], reeds(leaf.full, 10)),
    at(192, 270, animal.ant, 4.6), at(410, 270, animal.ant, -4.6),
  ],

  // 边上的鸭子: who sleeps at the end keeps an eye open.
  'bian-shang-de-ya-zi': [
    sky(night), stars([60, 40], [170, 70], [300, 36], [560, 90]), moon(470, 56, 26), ground(night.mid, 110, 100, 112), water(night, 130), ripples('#7f93d0', [40, 156, 60], [260, 150, 70], [460, 160, 60]), ground('#3f7a7c', 214, 206, 214),
    at(88, 272, restingDuck(-1), 1.5), at(229, 272, restingDuck(), 1.5), at(371, 272, restingDuck(), 1.5), at(512, 272, restingDuck(1), 1.5),
  ],

  // 豆子喝水: the mill turns, and white water flows out.
  'dou-zi-he-shui': [
    room('#fdeccb', '#d9b58a', 236), windowPane(200, 16, 150, 84, sky(spring), ground(spring.near, 60, 50, 60)), at(92, 290, person({ ...grandmother, looks: [1, 0], hands: [[10, -46], [37, -68]] }), 1.85),
    at(270, 284, mill, 1.1), line('M376 222Q398 224 398 250', ink.white, 9), shape('M366 246H430L422 292H374Z', ink.plank), line('M368 262H428', ink.wood, 4), oval(398, 247, 30, 6, ink.white),
    at(514, 292, person({ ...sister, robe: cloth.coral, looks: [-1, 0], hands: [[-24, -42], [20, -42]] }), 1.75), shape('M460 224H556Q552 262 528 262H488Q464 262 460 224Z', cloth.sky), each([[472, 220], [488, 215], [506, 220], [524, 214], [542, 220], [498, 207], [516, 206]], disc(0, 0, 10, '#f2cf7a')),
  ],

  // 兔子灯: the puppy wants to know who that is.
  'tu-zi-deng': [
    sky(night), stars([270, 50], [340, 90], [430, 40]), ground(night.mid, 170, 160, 170), at(70, 190, house({ wall: '#a9a6c9', roof: '#27325f', window: '#ffdf8f' }), 1.5), ground('#54688a', 210, 204, 210), at(20, 92, lantern(), 0.9), at(126, 92, lantern(), 0.9),
    line('M224 262Q380 274 476 220', '#f0d9a8', 3.5), at(150, 280, rabbitLantern, 1.4), at(330, 282, animal.dog(), -1.6), at(506, 290, person({ ...girl, hair: 'hood', trim: cloth.grape, robe: cloth.grape, looks: [-1, 0], hands: [[-24, -40], [20, -30]] }), 1.85),
  ],

  // 蜗牛赛跑: a push doesn't help, the snail draws its head in.
  'wo-niu-sai-pao': [
    sky(spring), ground(spring.far, 110, 100, 110), ground(spring.near, 160, 150, 160),
    at(74, 262, person({ ...boy, sings: true, looks: [1, 0], hands: [[-34, -88], [34, -92]] }), 1.8), at(336, 262, person({ ...girl, looks: [1, 1], hands: [[-22, -36], [36, -42]] }), 1.8),
    shape('M0 214H600V238H0Z', ink.plank), shape('M0 238H600V300H0Z', '#8a5a33'), line('M40 226H150M250 229H380M470 225H560', '#b5763f', 4), at(196, 216, animal.snail(cloth.sky), 1.35), at(462, 216, animal.snail('#e08a4c', true), 1.35),
    line('M566 214V100', ink.bark, 6), shape('M566 100 512 118 566 136Z', cloth.coral),
  ],

  // 弟弟不在: nobody has answered this time, but the quilt moves.
  'di-di-bu-zai': [
    room(), shape('M24 40H124V250H24Z', '#b5763f'), disc(110, 150, 6, cloth.sun),
    at(220, 290, person({ ...girl, sings: true, looks: [1, 0], hands: [[-20, -30], [38, -64]] }), 2.1),
    line('M312 250V286M568 250V286', ink.wood, 14), shape('M300 226H560V262H300Z', ink.plank), shape('M556 96H580V262H556Z', ink.wood), shape('M500 206Q504 186 528 188H552V226H500Z', ink.white),
    shape('M292 246V214Q330 206 350 170 376 118 424 126 478 132 490 182 498 204 526 206V246Z', cloth.sky), line('M350 176Q372 190 366 228M424 132Q436 176 424 232M484 180Q468 200 474 232', '#3f86b8', 4), each([[306, 210], [317, 204], [328, 199]], oval(0, 0, 6, 8, ink.skin)), noise(400, 96, 1.1, -90),
  ],

  // 还有一只公鸡: it hears another one, and can't find it.
  'hai-you-yi-zhi-gong-ji': [
    room(), view(30, 14, 340, 190, sky(summer), sun(286, 44, 22, '#ffd25e'), ground(summer.far, 120, 110, 120), ground(summer.mid, 150, 140, 150)), line('M30 14H370V204H30Z', ink.wood, 9), shape('M14 202H386V218H14Z', ink.plank),
    at(190, 203, animal.rooster, 1.8), counter(262), at(484, 266, `${shape('M-30-112H30Q36-112 36-106V-6Q36 0 30 0H-30Q-36 0-36-6V-106Q-36-112-30-112Z', ink.dark)}${shape('M-29-102H29V-12H-29Z', '#7fd0ee')}${disc(0, -58, 20, cloth.sun)}${line('M0-69V-58H9', ink.dark, 4)}`, 1.4, 6), noise(556, 176, 1.2), noise(424, 172, -1.2),
  ],

  // 五彩线: it rains, but the hand stays in the pocket.
  'wu-cai-xian': [
    sky(rainy), ground(rainy.near, 210, 200, 210), rain(), shape('M130 0H600V300H130Z', ink.wall), line('M130 0V300', ink.wood, 16),
    at(236, 336, person({ ...boy, robe: cloth.sky, looks: [-1, 0], hands: [null, [20, -30]] }) + handInPocket, -2.8),
    at(456, 340, person({ ...grandmother, looks: [-1, 1] }), 2.65),
  ],

  // 向右转: all turn right, but one turns left.
  'xiang-you-zhuan': [
    sky(spring), cloud(120, 50, 0.8), ground(spring.far, 140, 130, 140), ground('#e9c79a', 206, 202, 206),
    ...[{ x: 66, ...girl }, { x: 178, ...boy, robe: cloth.green }, { x: 386, ...boy, robe: cloth.sky }, { x: 508, ...sister }].map(({ x, ...figure }) => at(x, 290, person({ ...figure, profile: -1 }), 1.95)),
    at(294, 290, person({ ...boy, profile: 1 }), 1.95), noise(340, 82, 1, -90),
  ],

  // 爷爷在看戏: only when it is quiet does he wake up.
  'ye-ye-zai-kan-xi': [
    room(), shape('M20 216H270V276H20Z', '#b5763f'), shape('M26 48H264V212H26Z', ink.dark),
    view(40, 62, 210, 136, `<rect width="210" height="136" fill="${cloth.coral}"/>`, at(105, 200, person({ hair: 'lady', robe: cloth.sun, trim: cloth.sky, sings: true, hands: [[-40, -70], [40, -76]] }) + each([[-20, -100], [-12, -107], [0, -110], [12, -107], [20, -100]], disc(0, 0, 4.5, '#fff3c9')), 1.5)),
    at(476, 290, seated({ ...grandfather, asleep: true, looks: [1, 1] }), -2.1), at(320, 290, person({ ...boy, robe: cloth.green, looks: [1, 0], hands: [[-36, -66], [20, -30]] }), 1.5), snoring(530, 50),
  ],

  // 花母鸡有事: as long as somebody looks, it only walks in circles.
  'hua-mu-ji-you-shi': [
    sky(spring), ground(spring.far, 120, 110, 120), ground('#e9cfa0', 180, 176, 180), at(440, 190, fence(160), 1.3),
    dashed('M190 252a175 34 0 1 0 350 0a175 34 0 1 0-350 0', '#c9a572', 6, 16), at(376, 262, animal.hen(), -2.3),
    at(112, 288, person({ ...sister, looks: [1, 0], hands: [[-20, -30], [20, -34]] }), 1.85), shape('M0 0H92V300H0Z', ink.wall), line('M92 0V300', ink.wood, 12),
  ],

  // 萤火虫说什么: a sign with the torch, and an answer from the grass.
  'ying-huo-chong-shuo-shen-me': [
    '<rect width="600" height="300" fill="#222d5c"/>', stars([60, 40], [200, 30], [400, 50], [540, 30]), ground('#2a3f66', 150, 140, 150), ground('#27505f', 214, 206, 214), faint(shape('M252 206 600 120V300Z', '#ffe9a0'), 0.28),
    at(78, 292, person({ ...sister, looks: [1, 0], hands: [[-20, -30], [28, -34]] }), 2), at(190, 292, person({ ...boy, looks: [1, 0], hands: [[-30, -44], [28, -52]] }), 1.6), line('M228 210 248 206', '#c9d2d5', 11),
    each([[350, 292, 1.6], [430, 290, 2], [510, 294, 1.7], [584, 290, 2.1]], reeds('#3f8a78', 10)),
    each([[322, 176], [384, 136], [440, 206], [500, 150], [566, 196], [372, 232], [480, 254], [556, 100]], faint(disc(0, 0, 21, '#d9f26a'), 0.35) + disc(0, 0, 8, '#f0ff9a')),
  ],

  // 一根面: it mustn't be bitten off, so he can't speak.
  'yi-gen-mian': [
    room(), windowPane(24, 20, 156, 130, sky(night), at(0, 0, snowfall(60), 0.55)), disc(494, 88, 76, '#a9cbe0'), at(494, 232, person({ ...mother, looks: [-1, 0] }), 1.7), '<circle cx="494" cy="88" r="116" fill="none" stroke="#fdeccb" stroke-width="80"/>', disc(404, 92, 10, '#a9cbe0'), disc(384, 98, 6, '#a9cbe0'),
    at(290, 278, person({ ...boy, hands: [[-36, -36], [26, -76]] }), 2.25), `<rect x="-11" y="-24" width="22" height="48" rx="5" fill="${ink.dark}" transform="translate(350 102) rotate(8)"/>`,
    counter(252), shape('M180 192H400Q394 256 334 256H246Q186 256 180 192Z', cloth.coral), oval(290, 192, 110, 17, '#fff3d6'), disc(290, 114, 8, '#c9604f'), line('M290 114C276 150 320 160 300 186S196 200 214 188 380 182 366 194 260 204 250 194', '#eeb848', 8),
  ],

  // 叫醒青蛙: thunder from a pot lid doesn't wake it.
  'jiao-xing-qing-wa': [
    sky(winter), cloud(490, 60, 0.8), ground('#b98a5c', 172, 168, 172), ground('#a5764a', 250, 256, 250), at(60, 172, radish, 1.5), at(540, 172, radish, 1.5),
    at(220, 178, person({ ...boy, hair: 'hood', trim: cloth.coral, robe: cloth.coral, sings: true, looks: [1, 0], hands: [[14, -34], [40, -60]] }), 1.6), disc(300, 80, 36, cloth.grey), disc(300, 80, 26, '#a3b5c0'), disc(300, 80, 7, ink.dark), line('M244 124 284 102', ink.plank, 8), noise(352, 78, 1.3),
    oval(360, 240, 110, 50, '#6f4b30'), at(350, 280, animal.frog + disc(-9, -29, 5, '#3aa873') + disc(9, -29, 5, '#3aa873') + line('M-13-28q4 3 8 0M5-28q4 3 8 0', ink.dark, 1.8), 2.1), snoring(412, 240, '#f3e2c0'),
  ],

  // 风筝的尾巴: with this tail it flies high.
  'feng-zheng-de-wei-ba': [
    sky({ ...spring, sky: '#a9dcf0' }), cloud(520, 50, 0.8), ground(spring.far, 220, 210, 220), ground(spring.near, 256, 250, 256), line('M190 90Q340 110 396 158', '#ffffff', 3.5),
    shape('M180 10 258 88 180 170 102 88Z', '#fffdf6'), line('M180 10V170M102 88H258', ink.plank, 5),
    ...[[172, 192, 14], [152, 230, 44], [112, 248, 84], [70, 238, 116], [38, 208, 150]].map(([x, y, turn]) => at(x!, y!, `${shape('M-12-20H12V20H-12Z', ink.white)}${line('M-6-8 6 8M6-8-6 8', '#e0402c', 4.5)}`, 1.05, turn)),
    at(446, 292, person({ ...boy, robe: cloth.green, looks: [-1, -1], hands: [[-30, -80], [20, -30]] }), 1.65), at(546, 292, person({ ...boy, looks: [-1, -1], hands: [[-20, -30], [20, -30]] }), 1.3),
  ],

  // 会问话的椅子: it squeaks, and that may be a question.
  'hui-wen-hua-de-yi-zi': [
    room(), shape('M90 20H510V128H90Z', '#2c5c4c'), line('M90 20H510V128H90Z', ink.plank, 9),
    at(186, 290, seated({ ...boy, profile: 1, hands: [[-20, -30], [34, -66]] }), 2.05, 6), at(420, 290, seated({ ...sister, skin: '#ffc3ab', looks: [1, 1], sad: true, hands: [[4, -30], [12, -30]] }, '#9a6b45') + each([[-6, -80], [18, -80]], disc(0, 0, 5, '#ff8f78')), -2.05), writing(536, 236, 52, '吱', cloth.coral), noise(484, 214, 1),
  ],

  // 猫眨眼睛: whoever closes the eyes is no danger.
  'mao-zha-yan-jing': [
    sky(summer), at(254, 196, tree(), 1.3), shape('M200 134H600V270H200Z', ink.wall), shape('M186 114H600V140H186Z', ink.roof), ground(summer.near, 256, 250, 254), at(430, 118, animal.sleepingCat(), 2.1),
    shape('M0 0H90V270H0Z', '#e9c79a'), line('M90 0V262', ink.wood, 12), shape('M0 256H220V280H0Z', ink.stone), at(136, 264, person({ ...girl, sits: true, asleep: true, looks: [1, -1] }), 2), drifting(leaf.full, [250, 210], [330, 230, -20], [290, 60, 40]),
  ],

  // 第一个到: who kicks hardest goes backwards.
  'di-yi-ge-dao': [
    water(summer, 0), shape('M0 0H600V100H0Z', '#f3e2c0'), shape('M0 100H600V112H0Z', '#ffffff'), shape('M0 100H70V300H0Z', '#e6f2f5'), line('M0 150H70M0 200H70M0 250H70M35 112V300', '#b9d9e3', 3),
    dashed('M76 176H600', cloth.coral, 7, 14, 12), at(300, 106, person({ ...father, hair: 'cap', trim: cloth.navy, robe: cloth.white, looks: [-1, 1], sings: true, hands: [[-38, -48], [20, -30]] }), 0.95),
    at(440, 154, swimmer(cloth.green), 0.65), at(552, 140, swimmer(cloth.grape), 0.55), at(290, 260, swimmer(cloth.coral), 1.7),
    line('M130 240Q120 170 84 150M150 230Q150 150 140 120M172 236Q190 170 220 156', '#ffffff', 9), cloud(148, 274, 1.25), each([[70, 134], [104, 116], [146, 96, 1.3], [190, 130], [232, 138]], oval(0, 0, 6, 8, '#ffffff')),
  ],

  // 瓜地里的月亮: behind the straw somebody doesn't want to be seen.
  'gua-di-li-de-yue-liang': [
    sky(night), stars([60, 40], [200, 60], [330, 30]), moon(330, 60, 34), ground(night.mid, 150, 140, 150), ground('#4a6b62', 196, 190, 196),
    at(470, 136, strawHat, 1.5, 10), shape('M330 276C336 190 380 130 440 130S560 190 570 276Z', '#c9a45a'), line('M390 180 370 256M426 156 416 256M464 160 470 256M504 190 520 256', '#a8853f', 5),
    at(90, 288, person({ ...girl, sings: true, looks: [1, 0] }), 1.7), at(92, 274, pumpkin, 1.6), at(232, 288, person({ ...boy, sings: true, looks: [1, 0] }), 1.7), at(234, 274, pumpkin, 1.6),
    each([[48, 248], [136, 248], [190, 248], [278, 248]], disc(0, 0, 9, ink.skin)),
  ],

  // 第三句: he practises alone, but the red lamp is on.
  'di-san-ju': [
    room('#e9e3f2'), view(330, 16, 250, 166, sky(spring), ground(leaf.lime, 70, 64, 70), ...[34, 96, 158, 220].map((x, index) => at(x, 164 - index % 2 * 14, person({ ...[girl, boy, sister, boy][index], sings: true, looks: [-1, -1], hands: [[-26, -84], [26, -84]] }), 0.95))), line('M330 16H580V182H330Z', '#ffffff', 9),
    at(160, 296, person({ ...boy, robe: cloth.green, looks: [0, -1], hands: [[-23, -92], [30, -36]] }), 2.3), counter(246),
    line('M300 246V206L262 160', ink.dark, 7), `<rect x="-19" y="-48" width="38" height="58" rx="19" fill="${ink.dark}" transform="translate(256 152) rotate(-40)"/>`, shape('M262 232H350V250H262Z', ink.dark), disc(326, 232, 22, '#f5b5ab'), disc(326, 232, 12, '#e0402c'),
  ],

  // 饭桌上的客人: one guards her hair, one the fish, and one has got a broom.
  'fan-zhuo-shang-de-ke-ren': [
    room('#f6dfb8'), windowPane(20, 20, 120, 110, sky(night), stars([30, 30], [90, 60])), disc(290, 60, 96, '#fff3d6'), line('M290 0V34', ink.dark, 4), shape('M250 64Q290 4 330 64Z', cloth.coral), disc(290, 66, 11, '#ffd75e'),
    dashed('M180 100C190 10 400 0 430 60', '#b98a5c', 4, 10), at(440, 70, animal.bat, 1.2, 12),
    at(84, 306, person({ ...mother, looks: [1, -1], sad: true, hands: [[-24, -94], [24, -94]] }), 1.7), at(226, 306, person({ ...sister, looks: [-1, -1], hands: [[-38, -74], [20, -30]] }), 1.4),
    line('M308 226 294 150', ink.wood, 8), shape('M280 152 308 148 312 96 262 104Z', '#e5b566'), line('M280 150 308 146', cloth.coral, 6), at(366, 306, person({ ...father, looks: [1, -1], sings: true, hands: [[-38, -62], [20, -30]] }), 1.7),
    at(520, 306, person({ ...grandmother, looks: [-1, -1], hands: [[-34, -48], [34, -48]] }), 1.7), oval(520, 222, 70, 12, ink.white), at(520, 210, animal.fish(), 1.6),
    counter(252), each([[160, 254], [300, 254], [440, 254]], shape('M-24-22H24Q20 0 0 0T-24-22Z', cloth.sky) + oval(0, -22, 24, 6, ink.white)),
  ],

  // 给伞打伞: the new one isn't dry yet.
  'gei-san-da-san': [
    sky(rainy), ground(rainy.far, 130, 120, 130), at(84, 262, person({ ...father, robe: cloth.earth, asleep: true, sings: true, looks: [1, 0] }), 1.4), shape('M0 190H170V270H0Z', ink.wall), line('M0 190H170', ink.roof, 14), ground('#c9c3ad', 236, 232, 236), rain(),
    oval(430, 280, 130, 10, '#a9a48f'), shape('M300 278C306 176 554 176 560 278Q527 258 495 278 462 258 430 278 398 258 365 278 333 258 300 278Z', '#e9503c'), line('M430 200V186', ink.bark, 9), each([[368, 242, 1.6], [430, 236, 2], [492, 242, 1.6]], flower(petal.pale)),
    line('M316 214 396 60', ink.bark, 8), at(410, 100, `${shape('M-160 8C-146-96 146-96 160 8Q120-14 80 8 40-14 0 8-40-14-80 8-120-14-160 8Z', '#b98a5c')}${shape('M40-50 74-44 68-12 34-18ZM-92-34-64-46-54-18-82-8Z', '#d9b58a')}`, 1, 6),
    at(260, 290, person({ ...sister, looks: [1, -1], hands: [[26, -40], [34, -54]] }), 1.75),
  ],

  // 九朵梅花: one petal a day, and then it is spring.
  'jiu-duo-mei-hua': [
    room('#fdeccb', '#e3b47c', 276), shape('M20 10H404V262H20Z', '#d6e3ea'), line('M50 246C110 210 150 190 200 136 230 100 290 74 350 54M140 194C200 214 260 200 336 204M200 136C170 96 130 74 84 64M159 95 178 50M164 171 138 136M246 96 246 62M220 208 216 232M262 84 290 126M120 206 66 164', ink.bark, 8),
    each([[84, 58], [178, 46], [136, 132], [250, 46], [350, 50], [294, 130], [62, 154]], plum()), at(216, 224, plum(9), 1.3), at(342, 202, plum(4), 1.3), line('M410 188 378 194', ink.dark, 7), line('M378 194 366 197', '#e0402c', 8),
    at(512, 294, person({ ...girl, looks: [-1, 0], hands: [[-50, -50], [20, -30]] }), 2.1),
  ],

  // 有人敲门: he hides behind the window, and then he looks up.
  'you-ren-qiao-men': [
    room('#ecd0a0', leaf.fresh, 284), line('M0 60H600M0 116H600M0 172H600M0 228H600', '#d9b67e', 4), shape('M370 100H540V288H370Z', '#b5523f'), line('M370 288V100M540 288V100', ink.wood, 16), disc(516, 200, 7, cloth.sun), shape('M340 34H570V100H340Z', ink.plank), line('M340 67H570', '#b5763f', 4),
    view(40, 100, 180, 120, '<rect width="180" height="120" fill="#7a5640"/>', at(90, 226, person({ ...boy, looks: [1, -1] }), 1.95)), line('M40 100H220V220H40Z', ink.wood, 11), shape('M26 218H234V234H26Z', ink.plank), at(330, 156, animal.woodpecker, 2.1), noise(424, 60, 1.1, 0, ink.white),
  ],

  // 千万别说出去: nobody in the north may know how good they are.
  'qian-wan-bie-shuo-chu-qu': [
    sky(dusk), sun(386, 92, 28, dusk.glow), shape('M0 120H600V300H0Z', '#6fb3cf'), ripples('#ffe0cf', [10, 150, 40], [366, 146, 44], [200, 146, 40]), ground('#f0d3a0', 184, 174, 184),
    at(128, 282, person({ hair: 'official', robe: cloth.grape, beard: '#ffffff', sits: true, looks: [1, 0], hands: [[-20, -30], [26, -68]] }), 2.05), at(484, 282, person({ hair: 'topknot', robe: cloth.green, sits: true, looks: [-1, 0] }), 1.95),
    line('M262 170 240 268M342 170 364 268', ink.dark, 6), shape('M262 262Q246 226 274 204 282 222 296 226 296 196 312 182 316 212 334 224 350 244 338 262Z', leaf.orange), shape('M280 262Q274 244 290 232 302 244 316 236 328 252 320 262Z', cloth.sun), shape('M250 154H354Q350 206 302 206T250 154Z', ink.dark), line('M240 154H364', ink.dark, 8), line('M280 136q-8-12 0-24t0-24M320 136q-8-12 0-24t0-24', '#ffffff', 5),
    each([[236, 284], [306, 286, 1.1], [376, 284]], oyster),
  ],

  // 两个结: he tells his own father that all is well.
  'liang-ge-jie': [
    sky(rainy), ground(rainy.far, 150, 120, 110), ground(rainy.near, 236, 226, 232), at(520, 244, tree(petal.rose, petal.white), 1.9), shape('M20 262Q80 226 150 262Z', rainy.mid), shape('M48 254V140Q48 104 86 104T124 140V254Z', ink.stone), line('M86 134V214', '#8f9ba0', 6),
    shape('M118 262H190L182 274H126Z', ink.white), each([[136, 256], [154, 252], [172, 256]], disc(0, 0, 11, leaf.full)), rain(),
    at(266, 292, person({ ...father, looks: [-1, 0], hands: [[-21, -27], [21, -27]] }), 2.3), line('M286 282C300 268 314 280 306 288S330 296 352 284', ink.white, 4.5),
    at(410, 292, person({ ...boy, looks: [-1, 1] }), 1.6), drifting(petal.rose, [450, 262], [480, 280, -20], [560, 270], [210, 272, 30]),
  ],

  // 枇杷黄了: the last twig hangs full of little parcels.
  'pi-pa-huang-le': [
    sky(summer), ground(summer.far, 190, 180, 190), ground(summer.near, 246, 240, 246), at(500, 286, tree(leaf.deep), 2.7), line('M440 100Q320 60 200 74', ink.bark, 9), each([[220, 70], [270, 62], [330, 66], [380, 76]], oval(0, 0, 30, 9, leaf.full, -18) + oval(18, 6, 26, 8, leaf.deep, 24)),
    line('M330 296 350 60M400 296 390 60M334 250H398M337 206H396M340 162H394M344 118H392', ink.plank, 7), at(364, 214, person({ ...boy, looks: [-1, -1], hands: [[-42, -80], [24, -70]] }), 1.45),
    each([[214, 84], [258, 82], [302, 84]], line('M0-8V8', ink.bark, 3) + shape('M-8 8H8L5 16C24 24 22 50 0 50S-24 24-5 16Z', ink.white) + line('M-8 30H8M-8 38H4', cloth.coral, 3)),
    at(110, 292, person({ ...grandmother, looks: [1, -1] }), 1.9), each([[200, 284], [232, 272], [270, 286], [440, 290], [560, 284]], oval(0, 0, 7, 5, '#8a5a33', 20)),
  ],

  // 数太阳: when the sun comes out, the vats take their hats off.
  'shu-tai-yang': [
    sky(summer), sun(84, 62, 36, '#ffc53d'), line('M84 10V-4M134 62H150M120 98 132 110M120 26 132 14M48 98 36 110M84 112V128M34 62H18M48 26 36 14', '#ffc53d', 6), ground('#f0d9ae', 136, 130, 136), each([[196, 178, 0.75], [282, 178, 0.75], [368, 178, 0.75]], vat + vatHat), at(570, 288, vat, 1.4),
    at(96, 288, vat + vatHat, 1.4), at(270, 288, vat, 1.5), at(420, 292, person({ ...sister, robe: cloth.sky, looks: [-1, 0], hands: [[-30, -50], [30, -86]] }), 1.8), at(490, 226, vatHat, 1.4, 12),
  ],
}
