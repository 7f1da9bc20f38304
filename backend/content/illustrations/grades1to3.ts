/*
 * Builds picture scenes as ordered lists of SVG fragments, drawn on a field 600 wide and 300 high
 * and stored in one exported table. A scene takes a palette for its hour or season, lays down sky,
 * land and water with it, then sets plants, people and things from the kit on top through `at` and
 * `each`. SVG paints in list order, so a later fragment covers an earlier one and the order inside
 * a scene is part of the picture. Drawings that several scenes share, or that need much path data,
 * are built beforehand as constants. The whole table is computed once, when the module loads.
 */
import type { Illustrations } from './index.ts'
import * as animal from './kit/animals.ts'
import { cityWall, fence, house, pavilion, temple, tower, yurt } from './kit/buildings.ts'
import { at, cloth, disc, each, ink, leaf, line, oval, petal, shape } from './kit/ink.ts'
import { cloud, crescent, drifting, grass, ground, light, mist, moon, path, peak, rain, rings, ripples, rock, sky, snowfall, star, stars, summit, sun, water } from './kit/land.ts'
import { head, person, rider } from './kit/people.ts'
import { bamboo, bloom, branch, bud, dogwood, flower, grain, lotus, lotusFlower, lotusLeaf, pad, pine, reeds, tree, twigs, willow } from './kit/plants.ts'
import { basket, bicycle, boat, breeze, firecrackers, hoe, houseboat, kite, lampstand, lantern, letterbox, mailBasket, pinwheel, rod, sailboat, satchel, umbrella } from './kit/things.ts'

/**
 * The palette `rain` is taken under the name `rainy` because `rain` is already the imported
 * function that draws the falling rain, and one module can't hold both names. The rainy scenes
 * need the two together: `sky(rainy)` for the colours, `rain()` as their last fragment. Keep
 * passing these palette objects themselves: `underTheTree` picks its night colours with `hour ===
 * night`, which compares identity. A copy such as `{ ...night }`, made the way the river scene in
 * snow copies `winter` to change its sky, would get the daytime tree and grass.
 */
const { spring, summer, autumn, winter, dawn, dusk, rain: rainy, night } = light

/** Where the old letter box stands. */
const underTheTree = (hour: typeof spring) => [sky(hour), ground(hour.far, 150, 130, 146), ground(hour.mid, 196, 186, 190), ground(hour.near, 236, 228, 236), at(96, 252, tree(hour === night ? '#2f6f6a' : leaf.full), 1.9), grass(hour === night ? '#4d8a92' : leaf.full, [150, 284], [366, 288], [584, 270])]
/**
 * A finished drawing rather than a function, so the letter box scenes 5, 6, 7 and 9 put the same
 * bird in place with `at`. Where it sits on the box, its y has to follow the size of the box: with
 * the box at y 276 and size 1.8 the bird stands at 124, with size 1.6 at 136. Change one and the
 * bird floats or sinks. Scene 4 doesn't use this constant but paints the bird's face by hand in
 * the opening of the box, with the same `#8a9aa6`, so a new body colour must be changed there too.
 */
const tit = animal.bird('#8a9aa6', '#46555e', '#fdf3e0')
const postman = { hair: 'cap', robe: leaf.full, trim: leaf.deep, trousers: cloth.navy } as const
/** The letter box with the note that asks everybody to leave it closed. */
const noted = `${letterbox()}${shape('M-22-66H22V-42H-22Z', '#fffdf0')}${line('M-16-60H16M-16-54H8M-16-48H13', cloth.grey, 1.8)}`

/** A child that sleeps, on the right side of the picture. */
const inBed = (blanket: string, stripes: string) => `${shape('M270 176H570V252H270Z', ink.plank)}${shape('M282 152H570V206H282Z', ink.white)}${line('M276 110V266M572 140V266', ink.wood, 12)}${oval(326, 152, 42, 16, '#e3e8f6')}
  ${at(330, 134, head({ hair: 'buns', asleep: true }), 1.3, -78)}${shape('M366 206C362 150 400 140 460 142S568 150 566 206Z', blanket)}${line('M400 150V204M450 142V204M500 144V204', stripes, 6)}`

/** It waits for somebody who has stepped out, 170 long. */
const carriage = `${line('M24-32 92-40', ink.wood, 4)}${at(104, 0, animal.horse(), 0.85)}${line('M-28-48V-88M28-48V-88', ink.wood, 4)}${shape('M-34-52H34V-24H-34Z', ink.plank)}${shape('M-44-84Q0-114 44-84Z', cloth.navy)}${line('M-34-42H34', ink.wood, 3)}<circle cy="-21" r="20" fill="none" stroke="${ink.bark}" stroke-width="5"/>${line('M-18-21H18M0-39V-3M-13-34 13-8M13-34-13-8', ink.bark, 2.5)}`

/**
 * The foot of the stem is at 0,0 and y gets smaller upwards, so `at` sets the plant down by its
 * foot. One Q carries two curves: the first climbs to -6,-52, the second bends over and ends at
 * -24,-52. The leaf comes after the stem and hides that end, because its upper edge arches to
 * about y -58 there. Its lower edge falls into two ragged tips, at -16,-22 and -30,-20. In the
 * path data a minus sign also separates numbers, so `4-34-6-52` is four values; turning one
 * positive needs a space before it.
 */
const witheredLotus = `${line('M0 0Q4-34-6-52-14-64-24-52', '#8f6a35', 4.5)}${shape('M-44-44C-42-62-10-64-6-46-10-40-14-36-16-22-22-32-26-32-30-20-34-34-40-32-44-44Z', '#b3935c')}`
/** Its flower has faded, but the stem stands in the frost. */
const witheredAster = `${line('M0 0V-36', leaf.deep, 3.5)}${shape('M0-8Q12-20 20-14 14-4 0-6ZM0-16Q-12-28-20-22-14-12 0-14Z', leaf.deep)}${[-50, -18, 18, 50].map(turn => `<ellipse cy="9" rx="3.4" ry="9" fill="#e6bd62" transform="translate(0-38) rotate(${turn})"/>`).join('')}${disc(0, -39, 5.5, '#8f6a35')}`
/**
 * Three pointed blades stand side by side on y 0, with their tips at -8,-22, at 2,-34 and at
 * 14,-20, so the middle one is the tallest. The white line is drawn last and lies at y 1 with a
 * width of 2.5, from about -0.25 to 2.25, which covers the cut feet of the blades like a ripple.
 * It belongs to the drawing, so each shoot brings its own ripple and looks right only where it
 * stands in water. The river scene sets five of them through `each`, at y 178 to 214.
 */
const reedShoot = `${shape('M-12 0Q-14-14-8-22-4-10-6 0ZM-5 0Q-5-24 2-34 6-16 5 0ZM6 0Q8-14 14-20 15-8 12 0Z', leaf.full)}${line('M-18 1H18', '#ffffff', 2.5)}`
/**
 * Here 0,0 is the middle of the body, not a foot, so `at` places the fish by its centre. The tail
 * comes first so that the body, 25 by 19 in radius, covers its inner corner at -20,-2. The white
 * belly has no clipping and must stay inside the body by its numbers: its curve goes down to about
 * 17.5, while the body ends at 19. The eye is two discs, and the dark one sits 1 further right;
 * with radius 2.2 it reaches 16.2, still within the white that ends at 17. A larger pupil or shift
 * would spill over.
 */
const puffer = `${shape('M-20-2-38-12-36 10Z', '#d9a556')}${oval(0, 0, 25, 19, '#d9a556')}${shape('M-23 5C-10 10 12 10 24 3 20 20-16 24-23 5Z', ink.white)}${disc(-10, -8, 3, '#a8703a')}${disc(-2, -12, 3, '#a8703a')}${disc(0, -4, 2.6, '#a8703a')}${disc(13, -5, 4, ink.white)}${disc(14, -5, 2.2, ink.dark)}${shape('M2 3 12 0 8 9Z', '#b98a46')}`

/**
 * Inside a scene, coordinates are absolute and later fragments hide earlier ones. In `hua` the
 * bark frame spans 170 to 570 and the paper, painted over it, 182 to 558, which leaves a border of
 * 12; swapped, the paper would vanish. `underTheTree` returns a list, so it needs the spread to
 * keep the scene flat. Rows made with `map` or `Array.from` carry a tuple type, since TypeScript
 * would otherwise infer `number[]`. In the grain row, `14 + index * 31` runs from 14 to 603, just
 * past the right edge, and `index % 2 * 8` alternates y between 188 and 196.
 */
export const grades1to3: Illustrations = {
  // 江南: leaves of the lotus everywhere, and fish that play among them.
  'jiang-nan': [
    sky(summer), ground(summer.far, 92, 70, 96), water(summer, 104), ripples(summer.ripple, [60, 128, 50], [420, 122, 60]),
    each([[60, 170, 0.8], [520, 160, 0.8]], lotusLeaf(50)), at(400, 176, lotus(70), 0.8),
    at(250, 150, person({ hair: 'buns', robe: cloth.coral, sits: true, hands: [[-22, -34], [34, -22]], looks: [1, 1] }), 0.72), at(250, 156, boat()),
    at(140, 218, lotus(74)), at(96, 222, lotusLeaf(48)), at(470, 232, bud(56)), at(520, 238, lotusLeaf(60)), at(196, 240, pad()), at(420, 262, pad(leaf.fresh)),
    at(40, 266, pad(), 1.1), at(330, 196, pad(leaf.fresh), 0.7), at(440, 206, pad(), 0.7), at(560, 280, pad(), 1.1),
    at(300, 226, animal.fish()), at(350, 264, animal.fish(cloth.sun), -0.9), at(256, 276, animal.fish(petal.rose), 0.8),
  ],

  // 悯农: he hoes at noon, and his sweat falls on the ground.
  'min-nong': [
    sky(summer), sun(400, 46, 32, '#ffd25e'), ground(summer.far, 130, 110, 140), ground(leaf.lime, 160, 150, 166), ground('#d9b077', 214, 204, 214),
    line('M0 246C200 228 400 228 600 246M0 276C200 258 400 258 600 276', '#c39a60', 5),
    grass(leaf.full, ...[30, 78, 126, 174, 222, 380, 428, 476, 524, 572].map((x): [number, number, number] => [x, 202, 1.7])),
    at(280, 266, person({ hair: 'hat', robe: cloth.sky, looks: [1, 1], hands: [[16, -32], [32, -46]] }), 1.3), at(312, 218, hoe, 1.2),
    drifting(spring.water, [330, 166, 70], [342, 184, 70]), grass(leaf.full, [50, 254, 2.1], [116, 250, 2.1], [182, 246, 2.1], [420, 246, 2.1], [486, 250, 2.1], [552, 254, 2.1]),
  ],

  // 咏鹅
  'yong-e': [
    sky(spring), sun(520, 56, 26, spring.glow), ground(spring.far, 92, 110, 86), ground(spring.near, 132, 122, 128), water(spring, 142),
    ripples(spring.ripple, [40, 176, 60], [470, 186, 70], [120, 270, 60]),
    at(40, 0, twigs()), rings(280, 236, 110, '#ffffff'), at(274, 240, animal.goose, 1.5), line('M252 244l-10 14M292 244l-8 14', '#f28a3c', 7),
    at(462, 216, animal.goose, -0.85),
  ],

  // 春晓: asleep by the window, birds sing, and blossoms lie on the ground.
  'chun-xiao': [
    sky(spring), sun(74, 66, 26, '#ffd98a'), ground(spring.far, 150, 120, 150), ground(spring.near, 216, 206, 210),
    at(110, 236, tree(petal.rose, petal.white), 1.5), at(152, 120, animal.bird(cloth.sun), 0.9), at(58, 118, animal.bird(cloth.sky, cloth.navy), -0.8),
    shape('M300 96H600V250H300Z', ink.wall), shape('M262 104Q300 84 316 40H600V104Z', ink.roof), shape('M356 128H548V216H356Z', '#8fc7d8'),
    shape('M372 190h160v26h-160Z', cloth.white), at(420, 186, head({ hair: 'topknot', asleep: true }), 0.95, -70),
    shape('M440 216c0-28 20-38 56-36 30 2 44 14 44 36Z', cloth.mint),
    line('M356 128H548V216H356Z', ink.wood, 7),
    drifting(petal.rose, [60, 262], [96, 272, -20], [150, 256], [200, 270, 30], [236, 246, -10], [200, 190, 50], [226, 150, 10]),
  ],

  // 静夜思
  'jing-ye-si': [
    `<rect width="600" height="300" fill="#2c3a70"/>`, shape('M0 236H600V300H0Z', '#3d4a80'),
    shape('M326 34H520V186H326Z', '#4a62a6'), moon(472, 92, 28), stars([356, 62], [376, 120], [500, 158], [396, 54, 1.8]),
    line('M326 34H520V186H326ZM423 34V186', ink.wood, 8),
    shape('M300 236H470L400 300H200Z', '#8b9bd0'),
    shape('M40 210H250V252H40Z', '#7a4f35'), shape('M40 196H250V216H40Z', '#dfe3f5'), line('M46 250V270M244 250V270', '#7a4f35', 12),
    line('M44 132V210', '#7a4f35', 12),
    at(186, 212, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, sits: true, looks: [1, -1], beard: ink.hair }), 1.25),
  ],

  // 登鹳雀楼: the sun sinks behind the mountains, the Yellow River runs to the sea.
  'deng-guan-que-lou': [
    sky(dusk), sun(430, 96, 34, dusk.glow), summit(340, 160, 220, 90, dusk.far), summit(470, 160, 260, 74, dusk.mid), summit(580, 160, 180, 100, dusk.far),
    shape('M0 160H600V300H0Z', '#c9b98a'), shape('M600 160C480 164 470 190 380 196S240 226 250 300H600Z', '#f0c36a'),
    line('M560 184H500M480 214H400M540 240H450M400 262H320', '#ffe6ae', 4),
    shape('M0 214C90 206 190 220 214 300H0Z', '#6f9c7c'), at(120, 264, tower(3), 1.25),
  ],

  // 望庐山瀑布
  'wang-lu-shan-pu-bu': [
    sky(summer), sun(96, 62, 30, '#ffb27a'), peak(110, 256, 260, 166, summer.far), peak(520, 256, 280, 196, summer.far),
    cloud(214, 84, 1, '#dccbf2'), cloud(460, 96, 1.1, '#dccbf2'), cloud(250, 44, 0.6, '#ebe0f8'),
    shape('M200 300C210 160 230 34 300 22 330 18 350 40 372 40 430 44 470 170 480 300Z', leaf.full),
    shape('M200 300C210 160 230 34 300 22 270 90 290 200 260 300Z', leaf.deep),
    shape('M318 46Q340 28 364 46C360 110 376 180 386 262H296C306 180 320 110 318 40Z', '#eefaff'),
    line('M332 60C332 120 326 180 320 240M350 60C350 120 358 180 364 240', '#a9ddf0', 5),
    water(summer, 256), ground(leaf.fresh, 250, 330, 330), cloud(342, 278, 0.9), cloud(300, 284, 0.6), cloud(390, 284, 0.6),
    each([[420, 120, 0.5], [236, 150, 0.6], [446, 190, 0.6]], pine('#0b8f70')),
    at(96, 262, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, away: true, hands: [[-20, -30], [30, -70]] })),
  ],

  // 江雪
  'jiang-xue': [
    sky({ ...winter, sky: '#b3cddd' }), peak(90, 160, 240, 130, ink.snow), peak(270, 160, 220, 100, '#dfebf2'), peak(470, 160, 300, 140, ink.snow),
    water(winter, 156), ripples('#ffffff', [60, 196, 60], [440, 190, 70], [100, 260, 50], [470, 262, 60]),
    at(290, 224, person({ hair: 'hat', robe: '#b08d57', sits: true, beard: '#ffffff', looks: [1, 1], hands: [[10, -30], [26, -34]] }), 1.1),
    at(318, 190, rod(70, -44, 110, 44)), at(290, 232, boat(), 1.25), snowfall(),
  ],

  // 村居
  'cun-ju': [
    sky(spring), cloud(440, 60, 0.8), ground(spring.far, 150, 120, 146), ground(spring.mid, 196, 176, 190), ground(spring.near, 236, 226, 232),
    at(84, 246, willow(), 1.45), at(220, 60, kite(32, 124)), at(372, 70, kite(42, 122, cloth.sun), 0.9),
    at(284, 270, person({ hair: 'buns', robe: cloth.coral, looks: [-1, -1], hands: [[-32, -86], [20, -30]] })),
    at(440, 262, person({ hair: 'short', robe: cloth.sky, looks: [-1, -1], hands: [[-32, -86], [20, -30]] }), 0.95),
    grass(leaf.full, [200, 268], [350, 280], [520, 270], [560, 250]),
  ],

  // 小儿垂钓
  'xiao-er-chui-diao': [
    sky(summer), ground(summer.far, 84, 104, 80), ground(summer.near, 124, 112, 120), water(summer, 134),
    ripples(summer.ripple, [330, 166, 50], [500, 180, 60], [420, 268, 60]),
    shape('M0 170C90 160 220 190 250 240S260 290 250 300H0Z', leaf.fresh), at(26, 192, tree(), 1.3),
    at(104, 206, person({ hair: 'topknot', robe: cloth.grape, looks: [1, 0], hands: [[-20, -30], [30, -80]] }), 0.56), rings(400, 226, 30, '#ffffff'),
    at(196, 252, person({ hair: 'buns', robe: cloth.sun, trim: cloth.coral, sits: true, looks: [1, 1], hands: [[-46, -66], [30, -34]] }), 1.25),
    at(232, 210, rod(110, -62, 168, 16)),
    each([[118, 286], [158, 276], [236, 288], [20, 276]], reeds(leaf.deep, 6)), at(470, 240, animal.fish(), -0.9), at(520, 266, animal.fish(cloth.sun), -0.7),
    at(108, 270, bloom(petal.white)),
  ],

  // 画: the mountain in the painting has colours, its bird isn't afraid.
  'hua': [
    shape('M0 0H600V300H0Z', '#f6ead2'), shape('M0 246H600V300H0Z', '#d9b98c'), shape('M170 22H570V218H170Z', ink.bark),
    shape('M182 34H558V206H182Z', '#fffaf0'),
    sun(500, 72, 18, '#ff9c7a'), summit(300, 164, 170, 96, '#8fc4d6'), summit(410, 164, 190, 116, '#5ba59b'), shape('M182 164H558V206H182Z', '#cfe9f0'),
    ripples('#ffffff', [260, 182, 50], [400, 190, 60]),
    at(182, 110, branch(petal.rose), 0.9), at(262, 84, animal.bird(cloth.sky, cloth.navy), 0.8),
    at(92, 280, person({ hair: 'buns', robe: cloth.coral, away: true, hands: [[-20, -30], [32, -66]] }), 1.35),
  ],

  // 风: nobody sees it, but the bamboo leans, the leaves fly and the river has waves.
  'feng': [
    sky(autumn), ground(autumn.far, 130, 100, 140), water(summer, 168),
    line('M0 196q25-18 50 0t50 0 50 0 50 0 50 0 50 0 50 0 50 0 50 0 50 0 50 0 50 0M0 232q25-18 50 0t50 0 50 0 50 0 50 0 50 0 50 0 50 0 50 0 50 0 50 0 50 0', '#ffffff', 5),
    shape('M0 210C90 206 190 236 236 300H0Z', leaf.fresh), at(40, 262, bamboo(190), 1, 16), at(84, 256, bamboo(220), 1, 20), at(128, 268, bamboo(180), 1, 24),
    at(168, 284, bamboo(150), 1, 28),
    at(350, 76, breeze(), 1.3), at(500, 128, breeze(), 0.8), drifting(leaf.red, [300, 120], [340, 150, -20], [430, 60, 40], [540, 84, -10]),
    drifting(leaf.orange, [390, 128, 60], [470, 104], [290, 60, -30], [560, 170, 10]),
  ],

  // 古朗月行: he calls the moon a plate of white jade.
  'gu-lang-yue-xing': [
    sky(night), stars([60, 50], [130, 96], [220, 40], [540, 60], [510, 130], [570, 190]), disc(370, 104, 80, '#4b5c9b'), disc(370, 104, 62, '#fff8e6'),
    disc(350, 92, 10, '#f4e8cb'), disc(392, 122, 14, '#f4e8cb'),
    mist(262, 140, 120, '#7d8cc4', 18), mist(380, 160, 110, '#98a5d6', 16), ground(night.mid, 226, 200, 216), ground(night.near, 252, 240, 250),
    at(540, 250, house({ wall: '#8a8fb8', roof: '#27325f', window: '#ffdf8f' }), 0.9),
    at(196, 272, person({ hair: 'buns', robe: cloth.coral, looks: [1, -1], sings: true, hands: [[-26, -74], [34, -78]] }), 1.35),
  ],

  // 种子的梦: the seed has pushed through the earth, and wears its little cap.
  'zhong-zi-de-meng': [
    sky(spring), sun(480, 84, 44, '#ffd25e'), line('M468 80q4-5 8 0M486 80q4-5 8 0M470 94q10 9 20 0', ink.hair, 3.5), ground(spring.mid, 160, 150, 160),
    ground('#b98a5c', 194, 186, 192), ground('#a5764a', 246, 256, 246),
    line('M280 234V262M280 250L262 268M282 248L300 270', '#f3e2c0', 5), line('M280 236C276 200 284 176 280 140', leaf.fresh, 11),
    shape('M280 190C240 190 226 166 222 146 256 144 280 160 280 190ZM281 184C284 152 314 140 342 142 340 168 318 186 281 184Z', leaf.fresh),
    disc(280, 118, 30, '#a5e08a'), shape('M248 110C250 78 310 78 312 110 292 98 268 98 248 110Z', ink.bark), line('M280 86Q282 76 290 74', ink.bark, 5),
    disc(270, 120, 3.5, ink.hair), disc(292, 120, 3.5, ink.hair), line('M274 130q7 6 14 0', ink.hair, 3), disc(262, 128, 5, ink.cheek),
    disc(300, 128, 5, ink.cheek),
    drifting('#8a6240', [120, 250], [420, 270], [500, 240], [60, 280]), grass(leaf.full, [90, 192], [420, 190], [540, 194]),
  ],

  // 赠汪伦: he is about to leave, and hears his friend sing on the bank.
  'zeng-wang-lun': [
    sky(spring), peak(300, 140, 240, 90, spring.far), peak(460, 140, 280, 110, spring.mid), water(spring, 136),
    ripples(spring.ripple, [330, 180, 60], [500, 230, 60], [360, 276, 70]),
    at(430, 208, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, looks: [-1, 0], beard: ink.hair, hands: [[-34, -72], [20, -30]] }), 0.95),
    at(430, 212, boat(), 1.3), line('M500 216L540 100', ink.bark, 5),
    shape('M0 176C110 170 230 190 262 230S262 290 256 300H0Z', leaf.fresh), at(52, 206, tree(petal.rose, petal.white), 1.3),
    at(238, 216, tree(petal.rose, petal.white), 0.55),
    at(110, 276, person({ hair: 'short', robe: cloth.sun, looks: [1, 0], sings: true }), 0.9),
    at(168, 274, person({ hair: 'official', robe: cloth.green, looks: [1, 0], sings: true, hands: [[-22, -34], [34, -78]] }), 1.05),
    drifting(petal.rose, [290, 200], [320, 240, -20], [270, 270, 40]),
  ],

  // 寻隐者不遇: "He is on this mountain, but the clouds are deep."
  'xun-yin-zhe': [
    sky(spring), peak(440, 272, 330, 222, spring.mid), peak(320, 272, 220, 152, spring.far), peak(560, 272, 220, 162, spring.near),
    mist(330, 150, 180, '#ffffff', 24), mist(410, 116, 150, '#ffffff', 20), mist(270, 186, 180, '#ffffff', 22), cloud(540, 214, 0.9),
    ground(leaf.fresh, 236, 240, 262), at(74, 262, pine(), 1.9), at(176, 276, person({ hair: 'topknot', robe: cloth.sky, looks: [1, 0] }), 1.15),
    at(256, 278, person({ hair: 'buns', robe: cloth.coral, looks: [-1, 0], hands: [[-20, -30], [38, -78]] }), 0.95),
  ],

  // 池上: he has taken white lotus flowers, and the duckweed shows his way.
  'chi-shang': [
    sky(summer), ground(summer.near, 70, 84, 66), water(summer, 92),
    drifting('#7fd6a0', [60, 200], [100, 224], [70, 252], [130, 262], [180, 270], [40, 280], [150, 150], [110, 160], [190, 164], [60, 150], [240, 156], [230, 276], [20, 170]),
    line('M20 214C120 206 180 210 240 214M40 236C120 232 180 232 240 232', '#ffffff', 4),
    line('M366 84L420 246', ink.bark, 5), at(330, 214, person({ hair: 'buns', robe: cloth.coral, looks: [1, 0], hands: [[-4, -56], [44, -58]] }), 1.15),
    at(262, 202, lotusFlower(petal.white), 0.8, -30), at(285, 200, lotusFlower(petal.white), 0.7, 10), at(320, 222, boat(), 1.35),
    at(520, 170, lotus(50, petal.white), 0.8), at(470, 150, lotusLeaf(34), 0.7), at(540, 256, lotusLeaf(60)), at(484, 280, pad(leaf.fresh)),
  ],

  // 小池: the lotus only shows its tip, and a dragonfly sits on it already.
  'xiao-chi': [
    sky(summer), ground(summer.far, 80, 60, 84), water(summer, 96), shape('M250 96H600V170C480 172 330 150 250 96Z', '#5fbcc9'), shape('M380 98C440 78 540 74 600 74V130C520 128 430 116 380 98Z', summer.near),
    at(500, 112, tree(), 1.5), at(584, 118, tree(leaf.deep), 1.5),
    shape('M74 128C112 134 108 160 140 178H64C60 160 62 146 74 128Z', '#e6f7fc'), rock(44, 178, 1.7), rock(128, 182, 0.9),
    ripples('#ffffff', [80, 192, 60], [130, 208, 50]), at(310, 256, bud(76), 1.6), at(310, 84, animal.restingDragonfly(), 1.5),
    at(170, 258, pad(), 1.3), at(440, 236, pad(leaf.fresh), 1.2), at(420, 280, pad(), 1.2), at(216, 284, pad(leaf.fresh)),
  ],

  // 画鸡: one crow, and all doors open.
  'hua-ji': [
    sky(dawn), sun(330, 130, 46, dawn.glow), ground(dawn.far, 150, 130, 150), ground(dawn.mid, 190, 186, 190),
    at(388, 200, house({ roof: '#8c5a44', door: '#ffe7a8' }), 0.7), at(540, 206, house({ roof: '#8c5a44', door: '#ffe7a8' }), 0.95),
    at(452, 226, house({ door: '#ffe7a8' }), 1.15),
    ground(dawn.near, 222, 240, 244), at(170, 280, animal.rooster, 2.1), line('M284 116l26-12M288 134h30M284 152l26 12', '#ffffff', 5),
    grass(leaf.full, [60, 272], [300, 284], [420, 276]),
  ],

  // 月亮跟我走: the moon is a small boat among the clouds, and comes along.
  'yue-liang-gen-wo-zou/2': [
    sky(night), stars([70, 60], [150, 30], [250, 110], [560, 50], [520, 120]), at(372, 70, crescent(0, 0, 1.4), 1, -62), cloud(416, 122, 0.8, '#7d8cc4'),
    cloud(316, 128, 0.6, '#98a5d6'),
    ground(night.mid, 200, 186, 200), at(520, 236, house({ wall: '#a9a6c9', roof: '#27325f', window: '#ffdf8f' }), 1.2), ground(night.near, 236, 232, 236),
    path('M0 300C120 262 340 264 470 238L520 238C420 270 260 280 200 300Z', '#7f93a8'),
    at(170, 276, person({ hair: 'lady', robe: cloth.grape, trousers: cloth.navy, looks: [1, 0], hands: [[-20, -30], [28, -34]] }), 1.2),
    at(232, 278, person({ hair: 'buns', robe: cloth.sun, trousers: cloth.coral, looks: [1, -1], hands: [[-32, -46], [34, -78]] }), 0.9),
  ],
  // 月亮跟我走: at home it stops at the window.
  'yue-liang-gen-wo-zou': [
    shape('M0 0H600V300H0Z', '#56659f'), shape('M0 232H600V300H0Z', '#46548c'), shape('M30 30H226V180H30Z', night.sky), stars([60, 60], [200, 56], [70, 130], [190, 150]),
    at(122, 96, crescent(0, 0, 1.5), 1, -62), cloud(84, 160, 0.55, '#7d8cc4'), cloud(172, 168, 0.5, '#98a5d6'), line('M30 30H226V180H30Z', ink.plank, 8),
    inBed(cloth.sun, '#ffe3a0'),
  ],

  // 夜晚的声音: the little sister sleeps, and so does the cat; outside an insect sings.
  'ye-wan-de-sheng-yin': [
    shape('M0 0H600V300H0Z', '#56659f'), shape('M0 232H600V300H0Z', '#46548c'), shape('M30 30H226V180H30Z', '#f0a98a'), sun(176, 140, 24, dusk.glow),
    shape('M30 140Q120 116 226 148V180H30Z', '#57708c'), at(70, 178, tree('#3f7f74'), 0.85), line('M30 30H226V180H30ZM128 30V180', ink.plank, 8),
    inBed(cloth.rose, petal.pale),
    at(470, 146, animal.sleepingCat(), 1), line('M376 92h16l-16 18h16M404 50h20l-20 22h20', '#ffffff', 4.5),
    at(180, 176, animal.cricket, 0.9),
  ],

  // 星星的被子: the clouds are the blankets of the stars.
  'xing-xing-de-bei-zi': [
    sky(night), stars([40, 40], [560, 130], [300, 30], [330, 160]), star(120, 62, 2.2, -8), cloud(124, 116, 0.9, '#aab6e4'), star(470, 56, 2.4, 10),
    cloud(476, 118, 1, '#aab6e4'), star(296, 86, 1.8), cloud(300, 132, 0.75, '#8f9dd2'),
    ground(night.mid, 210, 190, 210), ground(night.near, 250, 230, 250), at(250, 268, animal.rabbit('#e9e3dc'), 1.5), at(346, 270, animal.rabbit(), -1.1),
    grass('#4d8a92', [90, 280], [440, 276], [520, 284]),
  ],

  // 小老鼠上灯台: it has drunk the oil and can't get down, and here comes the cat.
  'xiao-lao-shu': [
    shape('M0 0H600V300H0Z', '#ffe9c2'), disc(330, 120, 130, '#fff3d6'), shape('M0 236H600V300H0Z', '#d9a56b'), at(330, 270, lampstand, 1.5),
    at(312, 106, animal.mouse(), -0.85), at(120, 278, animal.cat(), 1.7), line('M216 132q10-10 20 0M222 114q10-10 20 0', cloth.coral, 4),
    shape('M430 226h80v14h-80Z', ink.wood), line('M440 240V272M500 240V272', ink.wood, 8),
  ],

  // 风的礼物: all the wind wants is to see us laugh.
  'feng-de-li-wu': [
    sky(spring), cloud(90, 70, 0.8), ground(spring.far, 150, 130, 150), ground(spring.mid, 200, 184, 196), ground(spring.near, 242, 234, 240),
    at(506, 252, willow(leaf.fresh, 26), 1.5), at(150, 120, breeze(), 1.2),
    at(290, 282, person({ hair: 'plaits', robe: cloth.coral, trousers: cloth.navy, looks: [1, -1], hands: [[-32, -62], [34, -72]] }), 1.3),
    at(334, 196, pinwheel, 1.25), drifting(leaf.gold, [200, 180], [240, 140, -20], [400, 90, 40], [90, 170]),
    drifting(petal.rose, [170, 216, -20], [410, 160, 20], [60, 130]),
    grass(leaf.full, [80, 270], [180, 280], [400, 276]), at(120, 284, bloom(petal.coral)), at(430, 288, bloom(petal.white)),
  ],

  // 早上好: the bird nods, the grass bows, and we smile at our teacher.
  'zao-shang-hao': [
    sky(spring), sun(66, 66, 28, '#ffd25e'), ground(spring.far, 150, 130, 140), ground(spring.near, 226, 216, 222), shape('M360 92H600V232H360Z', '#fff6e4'),
    shape('M344 70H600V98H344Z', cloth.coral), shape('M384 120h56v44h-56ZM540 120h56v44h-56Z', '#8fd0e8'), shape('M462 140h58v92h-58Z', '#8fb9a8'),
    disc(491, 112, 13, cloth.sun), line('M491 104V112H497', ink.hair, 3),
    line('M96 152Q140 152 178 136', ink.bark, 5), oval(186, 130, 9, 5, leaf.full, -40), at(84, 238, tree(), 1.2), at(152, 143, animal.bird(cloth.sky, cloth.navy), 0.9),
    path('M160 300C240 262 380 250 462 234H520C480 256 420 280 400 300Z'),
    at(250, 280, satchel(), 1.2), at(262, 284, person({ hair: 'short', robe: cloth.sun, trousers: cloth.navy, looks: [1, 0], hands: [[-20, -30], [32, -72]] })),
    at(426, 276, person({ hair: 'lady', robe: cloth.green, trousers: cloth.grey, looks: [-1, 0], hands: [[-34, -70], [20, -30]] }), 1.25),
    grass(leaf.full, [60, 276], [120, 284], [190, 270], [540, 274]),
  ],

  // 夜宿山寺: up here one could pick the stars.
  'ye-su-shan-si': [
    sky(night), stars([60, 60], [130, 130], [200, 40], [450, 150], [560, 40], [520, 110], [60, 200]), star(344, 20, 1.1, 10), star(150, 80, 1.2),
    star(470, 96, 1), star(206, 126, 0.9, -10), star(420, 56, 1.4),
    peak(90, 300, 240, 110, night.mid), peak(520, 300, 280, 140, night.mid), shape('M150 300C190 220 220 196 250 194H370C400 196 430 230 460 300Z', night.near),
    mist(60, 232, 180, '#7d8cc4', 18), mist(390, 252, 170, '#7d8cc4', 18),
    at(300, 200, tower(2, '#5b6cae', '#d8d3e4'), 1.25),
    at(300, 98, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, looks: [1, -1], hands: [[-20, -30], [36, -84]] }), 0.78),
    shape('M256 86H344V103H256Z', '#8fa0da'), line('M258 64H342M258 64V88M279 64V88M300 64V88M321 64V88M342 64V88', cloth.coral, 4),
  ],

  // 敕勒歌: the wind bends the grass, and there are the cattle and the sheep.
  'chi-le-ge': [
    sky(summer), cloud(120, 62, 0.9), cloud(460, 48, 1.1), summit(130, 150, 260, 70, '#8fb9d2'), summit(290, 150, 260, 92, '#a5c9dd'),
    summit(470, 150, 300, 76, '#8fb9d2'), ground(leaf.lime, 150, 140, 150), at(96, 178, yurt, 0.9), at(190, 168, yurt, 0.6), ground('#8fd07c', 190, 176, 186),
    at(420, 250, animal.ox('#a8734d'), 1.1), at(250, 236, animal.sheep, 1.2), at(176, 252, animal.sheep, -1), at(548, 232, animal.sheep, 0.9),
    ground('#5fbf86', 250, 242, 250),
    each([[30, 268], [90, 260], [150, 272], [214, 262], [276, 272], [340, 260], [400, 272], [460, 262], [520, 272], [580, 262]], reeds(leaf.full, 26)),
  ],

  // 梅花: in the corner of the wall some twigs flower in the cold.
  'mei-hua': [
    shape('M0 0H600V300H0Z', '#c3d6e2'), shape('M0 44 430 96V226L0 270Z', '#a3bccb'), shape('M430 96 600 56V262L430 226Z', '#8aa7b8'),
    shape('M0 26 430 84 600 40V64L430 102 0 50Z', ink.roof), shape('M0 10Q220 50 430 68 520 50 600 24V44L430 88 0 30Z', ink.white),
    shape('M0 262Q240 246 430 224 520 236 600 254V300H0Z', ink.white),
    line('M384 266C376 226 352 210 356 172', ink.bark, 13), line('M356 176C350 140 316 128 300 84M360 204C406 190 420 150 470 128', ink.bark, 8),
    line('M338 142C300 144 262 132 226 140M358 178C372 150 376 130 370 104M424 158C450 170 480 168 506 180M276 137Q256 116 250 104', ink.bark, 5.5),
    each([[300, 82, 1.7], [226, 140, 1.7], [370, 102, 1.8], [472, 126, 1.8], [508, 182, 1.6], [318, 118, 1.4], [276, 140, 1.5], [250, 102, 1.4], [374, 142, 1.3], [424, 158, 1.6], [356, 180, 1.5], [464, 168, 1.2]], flower('#fffafa', '#f6b94a')),
    snowfall(20),
  ],

  // 会唱歌的信箱: an old letter box, and the tits that come to live in it.
  'hui-chang-ge-de-xin-xiang/1': [
    ...underTheTree(spring), at(476, 212, house({ roof: '#b5644c' }), 0.8), at(560, 206, house(), 0.65), at(280, 276, letterbox(), 1.8),
    at(420, 84, animal.flyingTit, -1.2),
  ],
  'hui-chang-ge-de-xin-xiang/4': [
    ...underTheTree(spring), at(300, 276, letterbox(), 1.8), shape('M254 152H346V196H254Z', '#24453a'), shape('M282 196C280 156 320 156 318 196Z', '#8a9aa6'), disc(293, 174, 5, ink.white),
    disc(307, 174, 5, ink.white), disc(294, 174, 2.6, ink.dark), disc(308, 174, 2.6, ink.dark), shape('M296 180h9l-4.5 7Z', leaf.orange), at(530, 276, bicycle, 1.1),
    at(428, 280, person({ ...postman, looks: [-1, 0], hands: [[-40, -66], [22, -30]] }), 1.25),
  ],
  'hui-chang-ge-de-xin-xiang/5': [
    ...underTheTree(spring), at(300, 276, noted, 1.8), at(300, 124, tit), line('M400 178V276M392 190H428', ink.bark, 7), at(428, 236, mailBasket, 1.2),
  ],
  'hui-chang-ge-de-xin-xiang/6': [
    ...underTheTree(spring), at(200, 276, noted, 1.6), at(200, 136, tit), line('M278 198V276M272 206H302', ink.bark, 6), at(302, 246, mailBasket),
    at(388, 282, person({ hair: 'plaits', robe: cloth.coral, trousers: cloth.navy, looks: [-1, 0], hands: [[-6, -72], [24, -36]] }), 1.05),
    at(468, 282, person({ hair: 'short', robe: cloth.sun, trousers: cloth.grey, looks: [-1, 0], hands: [[-28, -40], [24, -36]] }), 0.95),
    at(544, 284, person({ hair: 'buns', robe: cloth.sky, trousers: cloth.coral, looks: [-1, 0], hands: [[-28, -40], [24, -36]] }), 0.95),
  ],
  'hui-chang-ge-de-xin-xiang/7': [
    ...underTheTree(night), stars([260, 40], [350, 80], [560, 120], [400, 30]), moon(480, 70, 30), at(300, 276, noted, 1.8), at(300, 124, tit),
    at(490, 216, house({ wall: '#a9a6c9', roof: '#27325f', window: '#ffdf8f' }), 0.9),
  ],
  'hui-chang-ge-de-xin-xiang/9': [
    shape('M0 0H600V300H0Z', '#3f9a76'), shape('M60 40Q300-20 540 40V260H60Z', '#2c5c4c'),
    ...[216, 266, 316, 366, 416].map((x, index) => at(x, 222 - index % 2 * 10, animal.nestling, 1.3)), at(300, 270, animal.nest, 1.7), at(140, 204, tit, 1.6),
    line('M193 163q6 11 0 18', petal.rose, 5),
  ],
  'hui-chang-ge-de-xin-xiang/10': [
    ...underTheTree(spring), at(230, 276, letterbox(), 1.6), at(310, 120, animal.flyingTit, 1), at(372, 70, animal.flyingTit, 0.95),
    at(446, 110, animal.flyingTit, 0.9), at(470, 40, animal.flyingTit, 0.8), at(550, 74, animal.flyingTit, 0.75),
    at(344, 284, person({ hair: 'plaits', robe: cloth.coral, trousers: cloth.navy, looks: [0, -1], hands: [[-30, -80], [24, -36]] })),
    at(430, 284, person({ hair: 'short', robe: cloth.sun, trousers: cloth.grey, looks: [0, -1], hands: [[-24, -36], [30, -80]] }), 0.95),
    at(520, 282, person({ ...postman, looks: [0, -1], hands: [[-20, -30], [34, -84]] }), 1.2),
  ],

  // 咏柳: the wind of spring has cut its leaves like scissors.
  'yong-liu': [
    sky(spring), ground(spring.far, 140, 120, 146), water(spring, 176), ripples(spring.ripple, [40, 210, 50], [480, 214, 60]),
    ground(spring.near, 250, 226, 246), at(300, 262, willow('#2fbf8d', 16), 1.78), at(130, 90, animal.swallow, 1.1), at(490, 124, animal.swallow, -0.9),
    at(92, 160, breeze(), 0.9),
    at(440, 282, person({ hair: 'official', robe: cloth.sky, looks: [-1, -1], beard: '#ffffff', hands: [[-34, -70], [20, -30]] }), 1.05),
    grass(leaf.full, [90, 270], [200, 280], [540, 272]),
  ],

  // 赋得古原草送别: the grass reaches to the old town, and a friend rides away.
  'fu-de-gu-yuan-cao-song-bie': [
    sky(spring), cloud(110, 60, 0.9), cloud(320, 46, 0.7), ground(spring.far, 130, 112, 124), at(470, 132, cityWall, 0.9), ground('#a8dc9a', 140, 130, 132),
    ground('#7fce90', 190, 176, 186), path('M220 300C300 250 380 220 430 178C450 160 462 146 464 132H480C480 150 474 168 458 188C420 236 380 260 340 300Z'),
    at(366, 238, rider({ hair: 'topknot', robe: cloth.sky, looks: [-1, 0], hands: [[-34, -78], [14, -34]] }, '#b0714a')),
    at(150, 276, person({ hair: 'official', robe: cloth.green, looks: [1, 0], hands: [[-20, -30], [36, -80]] }), 1.15),
    each([[30, 280], [80, 290], [214, 290], [240, 262], [480, 262], [530, 280], [580, 262], [440, 290]], reeds(leaf.full, 8)), at(516, 296, bloom(petal.white)),
    at(50, 296, bloom(petal.coral)),
  ],

  // 晓出净慈寺送林子方: leaves up to the sky, and red flowers in the sun.
  'xiao-chu-jing-ci-si-song-lin-zi-fang': [
    sky(summer), sun(300, 84, 40, '#ffb27a'), peak(100, 124, 240, 60, summer.far), peak(480, 124, 300, 74, summer.far),
    at(486, 56, tower(3, '#5ba59b', '#e6f4ee'), 0.3), water(summer, 120),
    each([[40, 146, 0.4], [110, 144, 0.4], [180, 148, 0.4], [250, 144, 0.4], [330, 146, 0.4], [400, 144, 0.4], [470, 148, 0.4], [550, 145, 0.4]], lotusLeaf(20, '#5fc9ae')),
    each([[0, 164, 0.55], [75, 162, 0.55], [215, 164, 0.55], [292, 162, 0.55], [364, 166, 0.55], [436, 162, 0.55], [512, 166, 0.55]], lotusLeaf(24, '#4cc2a4')),
    each([[10, 186, 0.7], [90, 180, 0.7], [240, 184, 0.7], [390, 180, 0.7], [560, 184, 0.7]], lotusLeaf(34, leaf.fresh)),
    each([[164, 186, 0.8], [320, 188, 0.8], [478, 186, 0.8]], lotus(48)), each([[50, 250, 1.1], [270, 254, 1.2], [520, 250, 1.1]], lotusLeaf(44)),
    at(160, 266, lotus(70, petal.coral), 1.25), at(410, 270, lotus(74, petal.coral), 1.3), at(340, 290, bud(40)), at(590, 290, pad()),
    at(60, 290, pad(leaf.fresh), 1.1), at(230, 292, pad(), 1.1),
  ],

  // 绝句: two orioles, a row of egrets, snow in the window and boats before the door.
  'jue-ju-du-fu': [
    sky(spring), summit(430, 150, 300, 110, '#a9cbe0', ink.white), summit(560, 150, 240, 90, '#bcd8e8', ink.white),
    summit(300, 150, 200, 74, '#bcd8e8', ink.white), water(spring, 148), ripples(spring.ripple, [300, 180, 50], [520, 226, 60], [280, 270, 60]),
    at(250, 104, animal.egret, 0.42, -16), at(306, 82, animal.egret, 0.47, -16), at(368, 58, animal.egret, 0.53, -16), at(438, 32, animal.egret, 0.6, -16),
    at(420, 236, sailboat(), 1.25), at(540, 190, sailboat('#ffe9c9'), 0.7),
    shape('M0 220C100 210 190 230 220 300H0Z', spring.near), at(110, 262, willow(leaf.fresh, 8), 1.7), at(84, 82, animal.bird(), 1),
    at(152, 92, animal.bird(), -1),
  ],

  // 悯农（其一）: one grain in spring, ten thousand in autumn.
  'min-nong-li-shen': [
    sky(autumn), sun(100, 70, 30, '#ffb27a'), ground(autumn.far, 130, 110, 130), ground('#f3cf73', 160, 150, 160),
    each(Array.from({ length: 20 }, (_, index): [number, number, number] => [14 + index * 31, 188 + index % 2 * 8, 0.8]), grain('#c9a14a', '#e59a33')),
    ground('#e8bb5c', 200, 196, 200), at(250, 276, person({ hair: 'hat', robe: cloth.earth, looks: [1, 0], sad: true, hands: [[-20, -30], [34, -50]] }), 1.35),
    at(296, 224, grain('#c9a14a', '#e59a33'), 1.2, 20), at(390, 276, basket, 1.5),
    each([[40, 268, 1.3], [100, 280, 1.4], [160, 264, 1.3], [480, 276, 1.4], [540, 264, 1.3], [590, 282, 1.4]], grain('#b98f3c', '#e59a33')),
  ],

  // 舟夜书所见: one lamp on a dark river, and the waves make a sky of stars from it.
  'zhou-ye-shu-suo-jian': [
    shape('M0 0H600V300H0Z', '#222d5c'), ground('#2a3768', 110, 96, 112), shape('M0 130H600V300H0Z', '#2b3a74'), disc(356, 108, 46, '#3d4a84'),
    disc(356, 108, 26, '#6b6a86'), at(250, 156, person({ hair: 'hat', robe: '#6b7a9e', sits: true, looks: [1, 0] }), 0.95),
    at(260, 164, houseboat('#7a5640'), 1.35), line('M330 148V90H356', '#7a5640', 4), at(356, 116, lantern('#ffb13d'), 0.8),
    ripples('#43549a', [40, 190, 80], [470, 180, 90], [120, 240, 90], [430, 270, 100]),
    ...[[356, 190, 9], [330, 206, 6], [384, 204, 6], [300, 224, 5], [352, 222, 6], [410, 222, 5], [268, 246, 4], [322, 244, 5], [384, 246, 5], [440, 240, 4], [230, 268, 3], [290, 270, 4], [356, 268, 5], [420, 268, 4], [480, 258, 3], [520, 280, 3], [180, 284, 3]].map(([x, y, width]) => oval(x!, y!, width! * 1.7, width! * 0.7, '#ffd66e')),
  ],

  // 山行: red maples, a stony path, and people live where the clouds are born.
  'shan-xing': [
    sky(autumn), peak(430, 240, 380, 200, '#d9b9a0'), peak(260, 240, 280, 140, '#e7cdb4'), at(470, 84, house({ wall: '#fff8ea' }), 0.42),
    at(428, 96, house({ wall: '#fff8ea', roof: '#a8705a' }), 0.36), mist(340, 104, 150, '#ffffff', 20), mist(450, 92, 130, '#ffffff', 18), cloud(560, 110, 0.6),
    ground('#e0a868', 210, 216, 196), path('M220 300C300 262 420 250 440 214 452 180 400 170 420 128H434C420 168 478 178 466 220 450 262 340 280 300 300Z'),
    at(60, 236, tree(leaf.red), 1.5), at(560, 246, tree(leaf.red), 1.4), at(150, 226, tree(leaf.orange), 1), at(500, 216, tree(leaf.orange), 0.7),
    at(300, 280, carriage, 0.85), at(206, 288, person({ hair: 'topknot', robe: cloth.sky, beard: ink.hair, looks: [-1, -1], hands: [[-32, -70], [20, -30]] }), 1.1),
    drifting(leaf.red, [110, 250], [160, 264, -20], [90, 284, 40], [290, 250], [520, 276, -20], [340, 200, 30]),
  ],

  // 望天门山: the river has opened the mountain like a gate, and a sail comes from the sun.
  'wang-tian-men-shan': [
    sky(summer), sun(300, 110, 40, '#ffb27a'), water(summer, 148), ripples(summer.ripple, [270, 168, 60], [180, 226, 70], [380, 250, 80], [240, 282, 60]),
    at(300, 180, sailboat(), 0.85),
    shape('M0 0H90C150 20 190 90 206 180 210 200 200 206 180 206H0Z', leaf.full), shape('M0 60C60 50 110 110 130 206H0Z', leaf.deep),
    shape('M600 0H520C450 30 410 100 396 180 392 200 402 206 420 206H600Z', leaf.full), shape('M600 50C540 60 490 120 474 206H600Z', leaf.deep),
    at(150, 84, pine('#0b8f70'), 0.5), at(444, 104, pine('#0b8f70'), 0.5), at(60, 70, pine(leaf.full), 0.5),
    line('M10 212H190M410 212H590', '#ffffff', 5),
  ],

  // 赠刘景文: the lotus is withered, but this is the time of oranges.
  'zeng-liu-jing-wen': [
    sky(autumn), sun(290, 70, 28, '#ffb27a'), ground(autumn.far, 140, 120, 140), water(autumn, 170), ripples('#ffffff', [250, 200, 50], [340, 226, 60]),
    at(300, 250, witheredLotus, 1.25), at(346, 216, witheredLotus, -0.95),
    shape('M0 214C100 204 190 226 216 300H0ZM600 200C500 196 400 230 366 300H600Z', '#d9a860'), at(92, 250, tree('#5aa86e'), 1.7),
    each([[54, 118], [92, 76], [126, 108], [70, 150], [116, 148]], disc(0, 0, 9, leaf.orange)),
    each([[142, 138], [40, 138], [98, 118], [70, 100], [128, 82]], disc(0, 0, 8, leaf.lime)),
    each([[436, 286, 1.3], [480, 276, 1.5], [530, 286, 1.4], [574, 272, 1.3]], witheredAster),
    drifting('#e6bd62', [410, 292], [460, 292, -20], [506, 290, 30], [556, 292]),
    at(188, 284, person({ hair: 'official', robe: cloth.grape, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [34, -74]] }), 1.05),
  ],

  // 夜书所见: late at night a lamp by the fence, where children look for crickets.
  'ye-shu-suo-jian': [
    sky(night), stars([180, 60], [240, 30], [330, 70], [520, 50]), crescent(440, 60, 0.9), ground(night.mid, 190, 176, 190), at(92, 214, tree('#7a6a58'), 1.5),
    ground(night.near, 226, 220, 226), disc(380, 220, 84, '#4d6f78'), at(250, 250, fence(330, '#8b7a68'), 1.4),
    at(330, 284, person({ hair: 'buns', robe: cloth.coral, sits: true, looks: [1, 1], hands: [[-10, -24], [34, -20]] }), 1),
    at(446, 284, person({ hair: 'short', robe: cloth.sky, sits: true, looks: [-1, 1], hands: [[-44, -54], [14, -24]] }), 1),
    at(394, 246, lantern('#ffb13d'), 0.95), at(388, 290, animal.cricket, 0.9),
    drifting('#c08a4a', [160, 150], [190, 190, -20], [226, 130, 40], [140, 270], [60, 280, -20]),
  ],

  // 饮湖上初晴后雨: half of the lake lies in the sun, half in the rain.
  'yin-hu-shang-chu-qing-hou-yu': [
    sky(summer), shape('M330 0H600V150H300Z', rainy.sky), sun(90, 62, 30, '#ffd25e'), peak(110, 150, 260, 80, summer.far), peak(230, 150, 200, 56, summer.mid),
    peak(420, 150, 260, 84, '#a9c4c6'), peak(560, 150, 220, 70, '#93b6b5'), water(summer, 148), shape('M300 148H600V300H250Z', '#93bccb'),
    cloud(410, 56, 0.9, '#eef3f5'), cloud(530, 48, 1, '#dfe8eb'),
    ripples('#ffffff', [40, 180, 70], [150, 212, 60], [60, 250, 80]),
    line('M350 90l-6 18M390 84l-6 18M430 92l-6 18M470 84l-6 18M510 90l-6 18M550 84l-6 18M370 126l-6 18M450 128l-6 18M530 126l-6 18M400 170l-6 18M500 176l-6 18M560 200l-6 18M440 260l-6 18M540 262l-6 18', '#ffffff', 3),
    at(270, 226, person({ hair: 'official', robe: cloth.grape, looks: [-1, 0], beard: ink.hair, sits: true, hands: [[-8, -34], [20, -30]] }), 1),
    at(330, 226, person({ hair: 'topknot', robe: cloth.green, looks: [-1, 0], sits: true }), 0.95), at(300, 234, boat(), 1.5),
  ],

  // 望洞庭: a green snail on a silver plate.
  'wang-dong-ting': [
    sky(night), stars([60, 50], [150, 90], [240, 40], [520, 110], [560, 50]), moon(430, 66, 34), water(night, 140), oval(300, 222, 260, 62, '#c9d3ee'),
    oval(300, 216, 244, 52, '#e3e9f7'), shape('M210 222C220 180 246 150 290 146 330 144 372 180 390 222 350 236 250 236 210 222Z', '#2f9d84'),
    shape('M246 224C250 196 270 176 296 176 320 178 344 200 350 226 310 234 270 232 246 224Z', '#237f6c'),
    line('M276 222C280 206 290 198 300 200 312 202 318 212 320 224', '#2f9d84', 5), at(290, 149, pavilion('#1c6a5a'), 0.4),
    ripples('#ffffff', [120, 220, 40], [440, 214, 40], [400, 244, 40]), at(126, 240, sailboat('#8fa0da'), 0.55),
  ],

  // 所见: the herd boy wants to catch the cicada, and is silent at once.
  'suo-jian': [
    sky(summer), ground(summer.far, 140, 110, 130), ground(summer.mid, 200, 186, 196), ground(summer.near, 244, 236, 240), at(486, 256, tree(), 2.1),
    at(486, 198, animal.cicada, 0.95), at(220, 264, animal.ox('#c98f52'), 1.45),
    at(200, 166, person({ hair: 'buns', robe: cloth.coral, sits: true, looks: [1, -1], hands: [[-20, -30], [34, -60]] }), 1.05),
    grass(leaf.full, [60, 276], [340, 284], [400, 274], [560, 284]), at(90, 286, bloom(petal.white)),
  ],

  // 早发白帝城: the monkeys still cry, and the light boat has passed ten thousand mountains.
  'zao-fa-bai-di-cheng': [
    sky(dawn), cloud(130, 46, 0.9, '#ffd1bd'), cloud(230, 60, 0.7, '#ffe0d0'), sun(300, 90, 30, dawn.glow), peak(300, 160, 200, 60, dawn.far),
    water(summer, 152), shape('M0 70C60 60 130 110 170 170 210 220 190 250 150 260L0 300Z', '#5bb49a'), shape('M0 140C60 140 100 190 110 270L0 300Z', '#2f9d84'),
    shape('M600 40C520 50 450 110 420 170 400 220 430 240 470 250L600 290Z', '#5bb49a'), shape('M600 130C540 140 500 190 494 256L600 290Z', '#2f9d84'),
    at(52, 72, cityWall, 0.42), mist(-20, 66, 90, '#ffd1bd', 13), mist(46, 60, 70, '#ffe0d0', 11),
    at(126, 128, animal.monkey, 0.75), at(500, 92, animal.monkey, -0.75),
    at(300, 252, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, looks: [1, 0], beard: ink.hair, hands: [[-32, -74], [20, -30]] }), 1.05),
    at(300, 256, boat(), 1.4), ripples('#ffffff', [170, 270, 50], [180, 284, 40], [400, 284, 60]),
  ],

  // 采莲曲: her skirt is like the leaves, her face like the flowers.
  'cai-lian-qu': [
    sky(summer), ground(summer.far, 76, 60, 80), water(summer, 88),
    each([[40, 130, 0.5], [130, 128, 0.5], [220, 130, 0.5], [380, 128, 0.5], [470, 130, 0.5], [560, 128, 0.5]], lotusLeaf(26, leaf.fresh)),
    at(300, 222, person({ hair: 'lady', robe: leaf.fresh, trim: petal.rose, sings: true, looks: [1, 0], hands: [[-30, -44], [38, -50]] }), 1.35),
    at(350, 150, lotusFlower(), 0.7, 14), at(300, 230, boat(), 1.5),
    at(178, 232, lotus(90), 1.25), at(440, 226, lotus(86, petal.coral), 1.2),
    each([[100, 246, 1.3], [510, 240, 1.3], [250, 274, 1], [370, 280, 1.1]], lotusLeaf(40)), at(30, 256, lotus(60), 1), at(574, 270, lotus(70), 1),
    each([[170, 286, 1.1], [450, 288, 1.2]], pad()),
  ],

  // 绝句: swallows carry mud, and mandarin ducks sleep on the warm sand.
  'jue-ju': [
    sky(spring), sun(80, 60, 28, '#ffd98a'), ground(spring.far, 120, 96, 116), ground(spring.mid, 146, 130, 142), water(spring, 156),
    ripples(spring.ripple, [60, 190, 60], [180, 216, 50], [90, 250, 70]), shape('M210 300C260 250 360 222 460 218 530 216 570 210 600 206V300Z', '#f0d9a8'),
    at(346, 266, animal.mandarin, 1.4), at(468, 276, animal.mandarin, -1.25), at(210, 90, animal.swallow, 1.1), at(330, 60, animal.swallow, 0.9),
    disc(244, 90, 4, ink.bark), at(548, 222, tree(petal.rose, petal.white), 1.35), each([[250, 290], [290, 280], [520, 286], [570, 276]], bloom(petal.coral)),
    drifting(petal.rose, [450, 130], [480, 180, -20], [410, 226, 30]),
  ],

  // 惠崇春江晚景: the ducks know first that the river is warm.
  'hui-chong-chun-jiang-wan-jing': [
    sky(spring), ground(spring.far, 100, 84, 104), water(spring, 122), ripples(spring.ripple, [250, 150, 60], [420, 176, 60], [280, 282, 60]),
    shape('M0 150C80 150 130 190 150 230S160 290 156 300H0Z', spring.near), at(24, 110, branch(petal.rose), 1.25), at(20, 214, bamboo(200)), at(52, 222, bamboo(180)),
    at(86, 236, bamboo(210)), grass(leaf.full, [30, 250, 1.4], [64, 268, 1.5], [104, 256, 1.4], [24, 288, 1.5], [116, 288, 1.5]),
    rings(300, 212, 76, '#ffffff'), at(300, 214, animal.duck(), 1.5), at(430, 236, animal.duck('#e8d2b0', '#b07a4a'), 1.3), at(340, 262, animal.duckling, 1.1),
    at(270, 274, animal.duckling, 0.95), each([[520, 186], [548, 178], [578, 190], [556, 206], [592, 214]], reedShoot), at(494, 270, puffer, -1),
  ],

  // 三衢道中: the plums are yellow, and orioles sing along the green way.
  'san-qu-dao-zhong': [
    sky(summer), sun(400, 46, 26, '#ffd25e'), peak(330, 206, 300, 126, summer.far), peak(500, 206, 320, 100, summer.mid), ground(summer.near, 200, 176, 200),
    path('M200 300C260 250 330 240 360 214 376 200 372 186 356 178H376C396 190 400 210 384 230 360 260 330 274 320 300Z'),
    at(90, 250, tree(), 2), each([[46, 98], [90, 66], [126, 92], [70, 132], [120, 138], [150, 110]], disc(0, 0, 8, cloth.sun)), at(530, 244, tree(), 1.7),
    at(170, 92, animal.bird(), 1), at(480, 110, animal.bird(), -1), line('M216 62l12-8M218 74h14M434 80l-12-8M432 92h-14', '#ffffff', 4),
    at(282, 284, person({ hair: 'topknot', robe: cloth.sky, looks: [-1, -1], beard: ink.hair }), 1.15),
    grass(leaf.deep, [60, 276], [200, 270], [430, 270], [480, 284]),
  ],

  // 忆江南: flowers redder than fire, and a river as blue as indigo.
  'yi-jiang-nan': [
    sky(dawn), sun(300, 118, 48, dawn.glow), ground(dawn.mid, 132, 122, 130), shape('M0 142H600V300H0Z', '#4f9fd6'),
    line('M270 160H330M256 176H344M276 192H324', '#ffb59f', 5), ripples('#8fc7ea', [60, 180, 60], [470, 190, 70], [330, 250, 80], [180, 230, 50]),
    at(300, 246, houseboat(), 0.9),
    shape('M0 220C80 210 150 250 170 300H0ZM600 214C520 214 460 250 440 300H600Z', leaf.fresh), at(66, 250, tree('#f0523d', '#ffd2c8'), 1.4),
    at(550, 250, tree('#f0523d', '#ffd2c8'), 1.35), each([[30, 288], [110, 284], [146, 294], [470, 292], [510, 280], [580, 288]], bloom('#f0523d')),
  ],

  // 元日: fire-crackers, spring wind, and new words on every door.
  'yuan-ri': [
    sky(dawn), sun(80, 70, 32, dawn.glow), shape('M140 100H470V260H140Z', ink.wall), shape('M104 108Q140 92 158 34H452Q470 92 506 108Z', ink.roof),
    shape('M250 132H360V260H250Z', '#b5523f'), line('M305 132V260', '#8c3c2e', 4), shape('M222 128h20v112h-20ZM368 128h20v112h-20Z', '#ee5a45'),
    shape('M244 112h122v16H244Z', '#ee5a45'), disc(295, 200, 4, cloth.sun), disc(315, 200, 4, cloth.sun), line('M232 140v88M378 140v88', '#ffdf8f', 4),
    at(186, 150, lantern(), 1.1), at(424, 150, lantern(), 1.1),
    ground('#f3d3ae', 254, 250, 254), at(540, 270, firecrackers, 1),
    at(92, 284, person({ hair: 'buns', robe: cloth.coral, looks: [1, 0], hands: [[-22, -78], [22, -78]] }), 1.05),
    at(440, 286, person({ hair: 'short', robe: cloth.sun, looks: [1, 0], hands: [[-30, -40], [30, -40]] }), 0.95),
  ],

  // 清明: rain on the road, and the herd boy points to the village of apricot blossoms.
  'qing-ming': [
    sky(rainy), peak(470, 170, 300, 80, rainy.far), ground(rainy.mid, 170, 160, 150), at(470, 158, house(), 0.55), at(530, 166, house({ roof: '#8c5a44' }), 0.5),
    each([[420, 164, 0.55], [572, 172, 0.6], [500, 174, 0.45]], tree(petal.pale, petal.white)), ground(rainy.near, 214, 216, 200),
    path('M60 300C160 250 380 250 440 200 452 186 450 172 446 160H460C470 176 474 192 462 210 420 262 240 270 170 300Z', '#e3dcc4'),
    at(330, 268, animal.ox(), 1.05), at(316, 198, person({ hair: 'hat', robe: cloth.earth, sits: true, looks: [-1, 0], hands: [[-16, -30], [40, -72]] }), 0.85),
    at(150, 222, umbrella(cloth.earth), 1.4), at(130, 284, person({ hair: 'topknot', robe: cloth.sky, looks: [1, 0], sad: true, hands: [[-20, -30], [15, -46]] }), 1.1),
    rain(),
  ],

  // 九月九日忆山东兄弟: his brothers stand on the mountain, and one is missing.
  'jiu-yue-jiu-ri-yi-shan-dong-xiong-di': [
    sky(autumn), sun(100, 66, 30, '#ffb27a'), peak(520, 220, 300, 110, autumn.far),
    shape('M190 300C230 190 290 130 360 124H430C500 130 540 210 600 240V300Z', autumn.mid), shape('M0 236C80 226 160 250 200 300H0Z', autumn.near),
    mist(180, 190, 120, '#ffffff', 18), mist(470, 176, 130, '#ffffff', 18), at(540, 250, tree(leaf.red), 1), at(284, 262, tree(leaf.orange), 0.8),
    at(350, 138, person({ hair: 'topknot', robe: cloth.green, looks: [-1, 0], hands: [[-32, -70], [20, -30]] }), 0.82),
    at(394, 134, person({ hair: 'topknot', robe: cloth.sky, looks: [-1, 0] }), 0.82),
    at(438, 138, person({ hair: 'buns', robe: cloth.coral, looks: [-1, 0] }), 0.7),
    ...[[338, 52], [382, 48], [428, 66]].map(([x, y]) => at(x!, y!, dogwood, 0.7)),
    at(84, 284, person({ hair: 'topknot', robe: cloth.white, trim: cloth.grape, looks: [1, -1], sad: true, hands: [[-12, -40], [12, -40]] }), 1.25),
    animal.flock('#8c7a78', [196, 70], [226, 56], [250, 78]),
  ],

  // 滁州西涧: the ferry lies across the stream, and nobody is there.
  'chu-zhou-xi-jian': [
    sky(rainy), ground(rainy.far, 110, 90, 112), ground(rainy.mid, 140, 130, 136), water(rainy, 150),
    line('M60 190q18-12 36 0t36 0 36 0M380 176q18-12 36 0t36 0 36 0M250 270q18-12 36 0t36 0 36 0M420 250q18-12 36 0t36 0', rainy.ripple, 4),
    shape('M0 200C70 196 140 230 160 300H0Z', rainy.near), shape('M600 190C540 190 480 240 470 300H600Z', rainy.near),
    at(60, 246, tree('#3f9a7e'), 1.75), at(112, 100, animal.bird(), 1), line('M226 236V170', ink.bark, 7), line('M226 190Q250 214 262 214', '#b98a5c', 3),
    at(330, 232, boat(), 1.5, -4), each([[150, 286], [186, 296], [500, 280], [540, 262], [580, 276]], reeds(leaf.full, 14)), rain(),
  ],

  // 大林寺桃花: spring has only moved up here, to the temple in the mountains.
  'da-lin-si-tao-hua': [
    sky(spring), peak(120, 230, 300, 170, spring.far), peak(500, 230, 300, 190, spring.far), mist(20, 128, 150, '#ffffff', 20),
    mist(430, 110, 150, '#ffffff', 20), ground(spring.mid, 210, 170, 206), at(300, 200, temple(), 1.35), ground(spring.near, 236, 204, 236),
    path('M250 300C280 260 290 230 288 204H316C320 230 330 262 372 300Z'),
    at(92, 256, tree(petal.rose, petal.white), 1.6), at(186, 236, tree('#ffb3a3', petal.white), 1), at(430, 234, tree(petal.rose, petal.white), 1.05),
    at(526, 262, tree('#ffb3a3', petal.white), 1.65),
    at(250, 292, person({ hair: 'topknot', hairColour: '#e9edf0', robe: cloth.grape, looks: [1, -1], beard: '#ffffff', hands: [[-32, -72], [20, -30]] }), 1),
    drifting(petal.rose, [60, 276], [140, 282, -20], [410, 280], [460, 262, 40], [330, 250, -20], [570, 286]),
  ],
}
