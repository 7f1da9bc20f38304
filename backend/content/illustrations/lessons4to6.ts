/*
 * Draws the pictures of the lesson texts as strings of SVG markup, keyed by the title in pinyin.
 * Kit functions return such strings, so a figure grows by joining them, is placed and scaled as a
 * whole by at, and then becomes an entry in the list of its scene. The list is in painting order:
 * sky or room first, then people and things, then whatever stands in front, so swapping two
 * entries can hide one of them. The scenes share a space 600 wide and 300 high, with y growing
 * downwards. Everything is built once, when the module loads, from the constants declared above
 * the scenes.
 */
import type { Illustrations } from './index.ts'
import * as animal from './kit/animals.ts'
import { house } from './kit/buildings.ts'
import { at, cloth, dashed, disc, each, faint, ink, leaf, line, oval, petal, shaded, shape } from './kit/ink.ts'
import { cloud, crescent, ground, light, moon, rain, ripples, sky, snowfall, star, stars, water } from './kit/land.ts'
import { boy, father, girl, grandfather, grandmother, head, mother, person, seated, sister } from './kit/people.ts'
import { bloom, grain, radish, reeds, tree } from './kit/plants.ts'
import { counter, room, view, windowPane } from './kit/rooms.ts'
import { music, noise, writing } from './kit/signs.ts'
import { lampstand, lantern, satchel } from './kit/things.ts'

/**
 * These are palettes. The kit's sky and water take one whole, while ground and shape get single
 * colours read from it, such as night.mid or spring.water. A scene that wants another tint spreads
 * the palette into a new object: yi-zhi-huang-he gives sky a copy of spring with its own sky
 * colour, and water another copy with its own water colour. Don't assign to a palette instead,
 * because the scenes are built one after another from the same objects and the new value would
 * show up in the later ones, and in other modules that use the palette.
 */
const { summer, autumn, spring, dusk, night } = light

/** Whoever sings wears the same. */
const chorister = { robe: cloth.white, trim: cloth.coral, trousers: cloth.navy } as const

/**
 * The body stands on y = 0 and is centred on x = 0, so at can set it on the ground by its foot. At
 * 474, 282 and size 1.5 it covers x 384 to 564 and reaches up to 282 − 78 × 1.5 = 165 with its
 * handle, just below the blue waves that the scene draws from y 158 upwards. Each dark disc comes
 * before its grey one, or it would hide it. The discs end at x −16 and 16, which leaves room for
 * the white window from −13 to 13. In path data a minus sign also separates numbers: M-40-60 is
 * the point −40, −60.
 */
const recorder = `${line('M-40-60V-78H40V-60', ink.dark, 6)}${shape('M-60-62H60V0H-60Z', cloth.coral)}${disc(-35, -29, 19, ink.dark)}${disc(-35, -29, 9, cloth.grey)}${disc(35, -29, 19, ink.dark)}${disc(35, -29, 9, cloth.grey)}${shape('M-13-50H13V-30H-13Z', ink.white)}${disc(-6, -40, 3.4, ink.dark)}${disc(6, -40, 3.4, ink.dark)}${line('M-10-16H10', ink.white, 5)}`
/**
 * The cob lies on y = 0 and gets its kernel lines on top. The leaf is painted last because it has
 * to cover the left end of the cob: it runs from x −52 to −8, while the cob begins at −34. It also
 * dips a little below y = 0, so the whole doesn't end quite flat. At 390, 290 and size 1.2 the tip
 * of the leaf is at 390 − 62 = 328 and the cob ends near 436, which fits between the sitting dog
 * at 230 and the sister at 520. A larger size needs a new look at both neighbours.
 */
const corn = `${shape('M-34 0C-36-16 10-20 34-10 40-6 40-2 34 0Z', '#ffc53d')}${line('M-12-14-10-2M0-15 2-2M12-14 14-2M24-12 25-2', '#eaa42c', 2.5)}${shape('M-52-8C-34-22-14-14-8-2-22 4-40 2-52-8Z', leaf.full)}`
/**
 * This is drawn in the coordinates of a person, not on a ground line of its own. The scene joins
 * it to the girl's string inside the same at, so it moves and grows with her and is painted over
 * her. The cake spans x −20 to 20 and y −38 to −26, and her hands are set to −18, −28 and 18, −28
 * so that they hold its two ends; change one and the other must follow. The sticks go down to y
 * −36, below the top edge of the cake at −38, so the cake must come after them to hide their ends.
 */
const riceCake = `${line('M-8-36V-54M8-36V-54', ink.wood, 2)}${shape('M-8-54 3-50-8-46ZM8-54 19-50 8-46Z', cloth.sun)}${shape('M-20-38H20V-26H-20Z', '#f7d9a0')}${line('M-18-32H18', cloth.green, 3)}`
/**
 * A colour, not a drawing. It goes to seated as the colour of the grandmother's seat and also to
 * the front carrying pole, so that chair and pole look like one piece. The scene has two poles:
 * the darker one is painted before the people and lies behind them, while this one comes after the
 * father and the grandmother and passes in front of both. The two run nearly parallel, falling 98
 * units over 380 and 96 over 378, so a change to one slope needs the same change in the other.
 */
const bambooChair = '#c9a14e'

/**
 * Drawn in the coordinates of the boy who plays it and joined to his string, so the numbers depend
 * on his hands. The group is turned by −12 degrees and then moved to 8, −56. The end of the neck
 * at 44, 0 therefore comes to 8 + 43 = 51 and −56 − 9 = −65, where his hand at 50, −66 holds it.
 * The bow lies outside the group and keeps its own slope. Because it is painted over the boy, it
 * would cross his other hand at −22, −34, so the last disc paints that hand once more, on top of
 * the bow.
 */
const violin = `<g transform="translate(8 -56) rotate(-12)">${line('M10 0H44', ink.hair, 6)}${disc(-12, 0, 13, '#c9642f')}${disc(8, 0, 10, '#c9642f')}${shape('M-10-11 8-8V8L-10 11Z', '#c9642f')}${line('M-16-3H42M-16 3H42', '#fff3d6', 1.6)}${line('M-22-6-14-9-10-6-4-9', ink.hair, 2)}</g>${line('M-26-30 22-72', '#f3dcb4', 3.5)}${disc(-22, -33, 6, ink.skin)}`

/**
 * Three ovals of half width 18 stand 32 apart, so neighbours overlap by 4 units, from 14 to 18 on
 * the right, and the short strokes at x −16 and 16 mark the middle of each overlap. A new spacing
 * needs new strokes. The join with an empty string matters: an array put straight into a template
 * would bring commas between the ovals. Unlike the things that stand on y = 0, this one is centred
 * on its origin, so the turn of 68 degrees in its scene leaves the middle where it was, at 364,
 * 100.
 */
const lotusRoot = `${[-32, 0, 32].map(x => oval(x, 0, 18, 10, '#f3dfc8')).join('')}${line('M-16-5V5M16-5V5', '#c9a98a', 3)}`
/** Full of them, and hot. */
const dumplings = `${line('M-14-34q-7-9 0-18t0-18M12-34q-7-9 0-18t0-18', ink.white, 4)}${each([[-18, -2], [0, -8], [18, -2]], shape('M-15 2C-14-16 14-16 15 2Z', '#fff6e4') + line('M-9-5Q0-12 9-5', '#e3cfae', 2))}${shape('M-36 0H36C34 24 18 32 0 32S-34 24-36 0Z', cloth.coral)}${line('M-30 9H30', ink.white, 4)}`

/** White, with a touch of green, as thin as ice. */
const bigButterfly = `${[-1, 1].map(side => at(0, 0, shape('M4-10C30-70 90-92 122-70 124-30 70 0 6 6Z', '#5c3f36') + shape('M14-12C36-58 84-76 108-62 104-34 62-10 14 0Z', '#e4f5f0') + shape('M6 2C50 0 96 16 92 50 70 82 20 60 4 16Z', '#8c4a38') + shape('M14 8C48 6 80 20 76 44 60 62 28 46 14 20Z', '#e4f5f0') + line('M16-10 84-62M18-6 96-40M18 12 62 46', '#8c6a5c', 2.5), side)).join('')}${line('M0-24V34', ink.dark, 12)}${disc(0, -32, 9, ink.dark)}${line('M-3-38-18-66M3-38 18-66', ink.dark, 3)}`

/**
 * Clothes only, to be spread over a person who brings hair, face and the rest. The order of the
 * spreads decides the result: in { ...grandfather, ...patient } these three colours win, while the
 * other way round the grandfather's own clothes would come back. Settings for the single scene,
 * such as profile and hands, follow after both. The grandfather and the boy share this one object,
 * so a new colour here changes both of them, and the stripes that go on top must still stand out
 * against it.
 */
const patient = { robe: '#e9f2f8', trim: cloth.white, trousers: '#dbe7f0' } as const
/**
 * Joined behind a person's string, so the stripes lie on top of the clothes and scale with the
 * body: the width of 3 becomes 5.7 on the grandfather at 1.9 and 4.5 on the boy at 1.5. The three
 * long ones belong to the robe and end at y −24 or −22; the two short ones start at −20, for the
 * trousers. They don't follow the pose. One set fits both wearers because both stand in the same
 * profile with hands at x −34 and 34, well outside the striped part from −10 to 10.
 */
const stripes = line('M-10-58V-24M0-56V-22M10-58V-24M-7-20V-9M7-20V-9', cloth.sky, 3)
/** The shadow that somebody casts who walks with stiff legs. */
const penguin = `${shape('M-22 0C-34-30-30-70-16-82-18-106 14-108 18-90L32-84 18-80C32-60 32-26 22 0Z', '#3f5672')}${line('M-24-58-40-30M24-58 42-34', '#3f5672', 9)}${line('M-12 0H-24M14 0H28', '#3f5672', 8)}`

/** Two lenses, on a face that looks at us. */
const glasses = (x = 0, y = 3) => at(x, y - 83, `<g fill="none" stroke="${ink.dark}" stroke-width="2"><circle cx="-8" r="6.5"/><circle cx="8" r="6.5"/></g>`)

/** A wedge of wild geese, whose leader is at this place: one may be hidden. */
const wedge = (x: number, y: number) => each([[x, y], ...Array.from({ length: 11 }, (_, index) => [[x - 46 - 45 * index, y - 14 - 4 * index], [x - 42 - 43 * index, y + 18 + 8 * index]] as [number, number][]).flat()], at(0, 0, animal.wildGoose, 0.52))

/**
 * Positions depend on one another across entries, so move them together. In ting-dian-yi-hou the
 * stairs lie at y 188, 212, 236, 260 and 284, and the four walkers and the flower pot stand at
 * exactly these heights. In er-shi-san-zhi-da-yan the wedge holds 1 + 11 × 2 = 23 geese. The last
 * of its lower arm is at 552 − 42 − 430 = 80 and 84 + 18 + 80 = 182, so the extra goose at 62,
 * 183, painted before it, is almost hidden. A size of −1 mirrors, as it does for the characters on
 * the seal and on the wooden blocks.
 */
export const lessons4to6: Illustrations = {
  // 漏水的录音机: it hears water flow, and comes to stop the leak.
  'lou-shui-de-lu-yin-ji': [
    sky(night), stars([60, 40], [200, 60], [330, 30]), moon(480, 56, 26), ground(night.mid, 110, 100, 112), water(night, 136), ripples('#7f93d0', [40, 160, 60], [260, 152, 60], [440, 164, 60]), ground('#4f7a6c', 206, 200, 206),
    at(160, 280, animal.beaver, 1.55), at(474, 282, recorder, 1.5), line('M380 158q10-14 20 0t20 0 20 0M360 130q10-14 20 0t20 0 20 0M500 158q10-14 20 0t20 0 20 0M520 130q10-14 20 0t20 0 20 0', '#8fdcff', 6),
  ],

  // 空着的一拍: nobody may make a sound now.
  'kong-zhe-de-yi-pai': [
    room('#fdeccb', '#c98a4b', 262), shape('M0 0H600V34Q560 60 520 34 480 60 440 34 400 60 360 34 320 60 280 34 240 60 200 34 160 60 120 34 80 60 40 34 20 50 0 40Z', cloth.coral),
    at(232, 290, person({ ...sister, ...chorister, looks: [1, 0] }), 1.7), at(442, 290, person({ ...girl, ...chorister, looks: [-1, 0] }), 1.7), at(542, 290, person({ ...boy, ...chorister, looks: [-1, 0] }), 1.7),
    at(340, 290, person({ ...boy, ...chorister, skin: '#f7a08c', hands: [[-20, -30], null] }) + disc(-17, -74, 6.5, '#f7a08c') + disc(17, -74, 6.5, '#f7a08c') + line('M13-52Q32-50 14-64', '#e4e4de', 12) + oval(4, -71, 9, 6, ink.skin, -20), 1.7), noise(340, 100, 1, -90),
    at(78, 330, person({ ...mother, robe: cloth.navy, profile: 1, hands: [[-20, -30], [46, -92]] }), 2.1), line('M174 137 196 84', ink.white, 5),
  ],

  // 二十三只大雁: whoever counts closely finds one more.
  'er-shi-san-zhi-da-yan': [
    sky(autumn), ground(autumn.far, 236, 220, 230), ground(autumn.mid, 270, 262, 266), at(62, 183, animal.wildGoose, 0.52), wedge(552, 84),
    at(500, 300, house({ roof: '#8a5a4a' }), 1.55), at(330, 352, person({ ...girl, looks: [-1, -1], hands: [[-30, -96], [20, -30]] }), 1.7),
  ],

  // 九十九级台阶: today she goes down, and everybody carries her.
  'jiu-shi-jiu-ji-tai-jie': [
    room('#f3e6d0'), windowPane(400, 24, 130, 90, sky(autumn), at(96, 120, tree(leaf.orange), 0.9)), shape('M0 176H90V200H170V224H250V248H330V272H410V296H600V300H0Z', '#a9b4b8'),
    line('M120 116 500 214', '#8a6a3a', 8), at(148, 206, person({ ...father, looks: [1, 0], hands: [[-14, -30], [28, -46]] }), 1.45),
    at(310, 236, seated({ ...grandmother, looks: [1, 0] }, bambooChair), 1.45), line('M130 128 508 224', bambooChair, 8), at(476, 302, person({ ...boy, robe: cloth.sky, looks: [-1, 0], hands: [[-26, -56], [14, -50]] }), 1.5),
    at(40, 180, person({ ...girl, looks: [1, 0], hands: [[-18, -28], [18, -28]] }) + riceCake, 1.2),
  ],

  // 旧帽子: the market is over, but one man still stands there.
  'jiu-mao-zi': [
    sky(night), ground('#7f8fc0', 170, 164, 170), ground('#dfe6f6', 214, 208, 214), disc(420, 92, 90, '#56619a'), line('M330 240V70M530 240V70', ink.wood, 8), shape('M306 76 336 32H524L554 76Z', cloth.coral), at(360, 120, lantern('#ffc861'), 0.9),
    at(440, 262, person({ ...father, hairColour: '#ffffff', robe: cloth.earth, sad: true, looks: [-1, 0], hands: [[14, -40], [-12, -44]] }) + shape('M-14-47C-16-64 16-64 14-47Q0-52-14-47Z', ink.hair), 1.75),
    at(90, 352, person({ ...father, hair: 'cap', trim: cloth.navy, away: true }), 2.3), at(210, 330, person({ ...boy, hair: 'hood', trim: cloth.coral, away: true }), 1.6), snowfall(46),
  ],

  // 内有恶犬: the board warns of him, and he is glad about every guest.
  'nei-you-e-quan': [
    shape('M0 0H600V260H0Z', ink.wall), shape('M0 0H600V22H0Z', ink.roof), ground(leaf.lime, 250, 244, 250), line('M150 20V40M370 20V40', ink.bark, 4), shape('M116 36H404V110H116Z', ink.wood), writing(260, 95, 62, '内有恶犬', '#fff3d6'),
    at(230, 292, animal.sittingDog('#f0a63c'), 1.8), at(390, 290, corn, 1.2), at(520, 296, person({ ...sister, looks: [-1, 0], hands: [[-40, -82], [20, -30]] }), 1.8),
  ],

  // 一道过河的题: who would eat whom, if nobody watched?
  'yi-dao-guo-he-de-ti': [
    sky(spring), ground(spring.far, 90, 80, 90), ground(spring.mid, 120, 124, 116), water(spring, 140), ripples('#ffffff', [20, 160, 50], [500, 156, 60]),
    line('M52 20 30 290', ink.plank, 7), at(84, 236, person({ ...grandfather, hair: 'hat', looks: [1, 0], hands: [[-22, -56], [16, -40]] }), 1.5), at(250, 222, animal.sheep, 2.7), at(194, 216, animal.sleepingDog(), 1.5),
    each([[362, 172], [406, 172], [384, 168]], radish), shape('M340 180H428L418 226H350Z', ink.plank), line('M344 194H424', ink.wood, 4), at(480, 240, person({ ...boy, legless: true, looks: [-1, 0] }), 1.5), at(548, 236, person({ ...girl, legless: true, looks: [-1, 0] }), 1.35),
    shape('M16 196C120 216 480 216 592 196 572 256 500 270 300 270S36 256 16 196Z', ink.wood), line('M24 202C130 220 470 220 584 202', '#c08452', 8), ripples('#ffffff', [60, 282, 80], [260, 288, 100], [460, 280, 70]),
  ],

  // 偷水的贼: both lay in wait for the thief.
  'tou-shui-de-zei': [
    sky(night), stars([60, 40], [200, 30], [420, 50]), moon(300, 54, 26), ground(night.far, 130, 110, 120), ground(night.mid, 160, 150, 170), shape('M0 190H600V230H0Z', '#6a7fc0'), ground('#3f6f5c', 226, 222, 226), faint(shape('M190 186 600 90V290Z', '#ffe9a0'), 0.35),
    at(100, 312, person({ ...father, profile: 1, hands: [[-20, -30], [36, -66]] }), 1.85), line('M166 190 192 186', ink.white, 13), at(460, 312, person({ ...father, robe: cloth.sky, profile: -1, sings: true, hands: [[-34, -84], [34, -84]] }) + line('M-8-102-16-116M0-103V-120M8-102 16-114', leaf.fresh, 5), 1.85),
    at(250, 330, person({ ...boy, looks: [1, -1] }), 1.3), each([[30, 300, 1.4], [190, 304, 1.2], [250, 306, 1], [310, 304, 1.2], [390, 304, 1.3], [540, 304, 1.4]], reeds('#34907a', 8)),
  ],

  // 反着写的名字: she copies it from the seal, stroke by stroke.
  'fan-zhe-xie-de-ming-zi': [
    room(), windowPane(30, 16, 120, 100, sky(night), stars([20, 30], [90, 50])), at(290, 310, person({ ...grandmother, looks: [-1, 1], hands: [[-48, -36], [30, -36]] }) + glasses(-6, 7), 2.1), at(516, 306, person({ ...boy, sad: true, looks: [-1, 1] }), 1.8),
    counter(206), shape('M130 216H470L490 300H110Z', ink.white), at(270, 284, writing(0, 0, 66, '何秀珍'), -1), shape('M400 222H430V294H400Z', '#e0402c'), at(415, 0, writing(0, 243, 22, '何', ink.white) + writing(0, 265, 22, '秀', ink.white) + writing(0, 287, 22, '珍', ink.white), -1),
    line('M208 196 190 246', ink.dark, 8), line('M250 192 222 206', shaded(cloth.grape, 0.1), 24), disc(204, 214, 12, ink.skin),
  ],

  // 外公的指纹: the lock doesn't know him.
  'wai-gong-de-zhi-wen': [
    shape('M0 0H600V300H0Z', '#efe0c4'), shape('M110 10H350V246H110Z', ink.wood), shape('M124 22H226V246H124ZM234 22H336V246H234Z', '#b5763f'), shape('M244 96H276V160H244Z', ink.dark), disc(260, 128, 10, '#7fd0ee'), shape('M70 244H400V272H70Z', ink.stone), shape('M30 270H440V300H30Z', '#a3b0b5'),
    at(170, 262, person({ ...grandfather, sits: true, looks: [1, 0] }), 1.9), at(300, 246, shape('M-20 0C-30-36 30-36 20 0Z', cloth.mint) + line('M18-14 32-26M-20-8Q-38-16-22-24', cloth.mint, 6) + disc(0, -30, 4, cloth.green), 1.4),
    at(500, 292, person({ ...sister, looks: [-1, 0], sings: true, hands: [[-40, -78], [20, -30]] }) + line('M-12-60 14-34', '#b5523f', 4) + at(16, -14, satchel(), 0.9), 1.7),
  ],

  // 蚯蚓听琴: by red light they stay and listen.
  'qiu-yin-ting-qin': [
    room('#7a3b48', '#55293a', 270), disc(120, 70, 110, '#96484e'), disc(120, 70, 66, '#b8585450'.slice(0, 7)), line('M120 0V50', ink.dark, 4), shape('M92 76Q120 20 148 76Z', ink.dark), disc(120, 78, 13, '#ff7a5c'),
    line('M70 226V296M170 226V296', ink.wood, 9), shape('M54 216H186V232H54Z', ink.plank), ...[[76, 0], [98, 16], [122, 4], [146, 18], [166, 2]].map(([x, lift]) => line(`M${x} 170q-8-18 0-30t4-${22 + lift!}`, petal.rose, 10) + disc(x! + 5, 116 - lift!, 1.8, ink.dark)), shape('M54 160H186L172 216H68Z', '#c9744a'), shape('M48 152H192V168H48Z', '#d98a5c'),
    shape('M440 84H590V290H440Z', '#3a2a2c'), shape('M432 76H600V90H432Z', '#5c4547'), shape('M446 108 430 178H446Z', ink.white), shape('M396 186H446V212H396Z', '#3a2a2c'), shape('M392 180H446V188H392Z', ink.white), line('M404 212V290', '#3a2a2c', 9), at(310, 296, seated({ ...sister, profile: 1, hands: [[30, -40], [48, -46]] }), 1.75), music(380, 90, 1), music(250, 70, 0.8),
  ],

  // 月亮回来了: the lamp is the sun, the table is the earth, the mirror is the moon.
  'yue-liang-hui-lai-le': [
    sky(night), stars([40, 60], [200, 40], [430, 30]), disc(530, 56, 32, '#8c6474'), crescent(530, 56, 1.14), ground(night.mid, 190, 180, 190), ground('#6b7aa8', 240, 236, 240), disc(300, 110, 100, '#56619a'), line('M300 0V70', ink.bark, 4), at(300, 104, lantern('#ffc861'), 1.2),
    at(130, 290, person({ hair: 'lady', robe: cloth.rose, trim: cloth.white, looks: [1, 0], hands: [[-20, -30], [34, -56]] }), 1.9), line('M300 210V284M262 290H338', ink.wood, 12), oval(300, 204, 92, 16, ink.plank),
    at(470, 290, person({ hair: 'topknot', robe: cloth.sun, trim: cloth.coral, looks: [-1, 0], hands: [[-36, -56], [-20, -44]] }), 1.6), disc(400, 186, 32, ink.bark), disc(400, 186, 26, '#ffefb0'),
  ],

  // 花瓶的背面: somebody has broken it before.
  'hua-ping-de-bei-mian': [
    room(), shape('M60 46 20 300H220L130 46Z', '#fff3d6'), shape('M56 50Q96-10 136 50Z', cloth.coral), line('M96 0V16', ink.dark, 4), at(104, 322, person({ ...boy, looks: [1, 0], hands: [[-20, -30], [62, -56]] }), 2.2), counter(240),
    ...['#b3c6d6', '#f4f7f8'].map((colour, side) => at(side * -7, side * -8, shape('M226 70C330 34 470 34 576 76L556 138 572 178 498 236 440 214 372 246 300 208 250 216 262 150Z', colour))), at(394, 116, writing(0, 0, 42, '踢球打破的。') + writing(4, 50, 42, '大勇，九岁。') + writing(20, 88, 28, '小芹，八岁。', '#c3ced4'), 1, -2), oval(246, 194, 13, 10, ink.skin),
    each([[60, 282], [150, 268], [260, 284], [350, 268], [450, 286], [546, 270]], shape('M-26 4-10-12 22-8 28 8 0 14Z', '#eef3f6') + line('M-12 2Q0-8 14 4', cloth.sky, 5)),
  ],

  // 六点钟的喊声: one calls, and all the windows open.
  'liu-dian-zhong-de-han-sheng': [
    sky(dusk), shape('M0 0H206V300H0Z', '#9c93b0'), shape('M340 0H600V300H340Z', '#b09fae'), each([[28, 190], [118, 190], [372, 204], [456, 204], [540, 204]], shape('M0 0H52V66H0Z', '#ffdf8f')), ground('#7b7a8f', 282, 278, 282),
    view(364, 26, 190, 140, '<rect width="190" height="140" fill="#ffdf8f"/>', at(95, 212, person({ ...father, looks: [-1, 1], sings: true, hands: [[-28, -67], [18, -62]] }) + oval(-6, -66.5, 5, 6, '#a8453a'), 1.75)), line('M364 26H554V166H364Z', ink.white, 9), noise(350, 92, -1.3),
    view(40, 30, 126, 110, '<rect width="126" height="110" fill="#ffdf8f"/>', at(60, 168, person({ ...grandfather, looks: [1, 0], sings: true }), 1.35)), line('M40 30H166V140H40Z', ink.white, 9),
    at(272, 294, person({ ...boy, skin: '#ffc0a0', looks: [1, -1], hands: [[-14, -36], [14, -36]] }) + disc(0, -34, 14, '#ee7a3c') + line('M-14-34H14M0-48V-20', ink.dark, 2), 1.4),
  ],

  // 三秒钟: whoever speaks on the radio hears a greeting from home, and can't go on.
  'san-miao-zhong': [
    room('#f6d5b8', '#c98a4b', 300), shape('M16 20H116V64H16Z', '#e0402c'), writing(66, 54, 32, '直播', ink.white), at(180, 316, person({ ...mother, asleep: true, looks: [1, 0], hands: [[-10, -48], [30, -36]] }) + line('M-22-80C-24-116 24-116 22-80', ink.dark, 5) + oval(-22, -78, 6, 10, ink.dark) + oval(22, -78, 6, 10, ink.dark), 2.1), shape('M0 252H330V300H0Z', ink.plank), line('M270 252V190L250 160', ink.dark, 7), `<rect x="-17" y="-40" width="34" height="52" rx="17" fill="${ink.dark}" transform="translate(246 150) rotate(-24)"/>`,
    shape('M350 0H600V300H310Z', '#4a568f'), line('M350-4 310 304', ink.white, 9), windowPane(500, 20, 80, 76, '<rect width="80" height="76" fill="#222d5c"/>', crescent(22, 40, 0.5), stars([60, 24])), at(470, 290, person({ ...boy, robe: cloth.sky, looks: [-1, 0] }), 1.8), shape('M330 232Q470 200 600 232V300H322Z', cloth.grape),
    at(384, 234, shape('M-34-44H34V0H-34Z', cloth.coral) + disc(-14, -22, 13, ink.dark) + line('M8-30H24M8-18H24', ink.white, 4) + line('M-24-44-36-90', cloth.grey, 4)),
  ],

  // 谁也不要的小提琴: now it plays the silence.
  'shui-ye-bu-yao-de-xiao-ti-qin': [
    room('#4a3b5c', '#8a5a3c', 250), faint(shape('M430 30 310 284H570Z', '#ffe9a0'), 0.45), line('M430 0V24', ink.dark, 4), shape('M400 44Q430-4 460 44Z', cloth.sun),
    at(440, 280, seated({ ...grandmother, looks: [-1, 0], asleep: true }, ink.wood), -1.6), shape('M0 0H230C240 100 220 200 236 300H0Z', '#c9503f'), line('M50 0Q60 150 46 300M110 0Q122 150 104 300M170 0Q182 150 166 300', '#a83f33', 7),
    at(110, 320, person({ ...boy, asleep: true, looks: [1, 1], hands: [[-22, -34], [50, -66]] }) + violin, 2.2), music(270, 90, 1),
  ],

  // 奶奶的眼镜在天上: four moons, and all of them are there.
  'nai-nai-de-yan-jing-zai-tian-shang': [
    sky(night), stars([50, 40], [130, 70], [330, 24], [570, 180]), ground(night.mid, 200, 190, 200), ground('#3f6f5c', 262, 256, 262), line('M230 290 290 106 350 290M248 236H332M264 182H316', ink.plank, 8),
    at(164, 166, shape('M0-9H26V9H0Z', ink.wood) + shape('M20-16H176V16H20Z', '#e9d9b8') + shape('M170-19H186V19H170Z', '#cfeaf5') + line('M126-17V17', cloth.coral, 7), 1, -31),
    at(130, 322, person({ ...grandmother, profile: 1, looks: [0, -1], hands: [[-20, -30], [40, -66]] }), 1.8), at(430, 300, person({ ...boy, looks: [1, -1], hands: [[-20, -30], [34, -88]] }), 1.5),
    disc(490, 84, 74, ink.white), disc(490, 84, 67, '#1f2a55'), disc(490, 84, 15, '#ffe0a8'), each([[436, 92], [462, 88], [520, 80], [542, 76]], disc(0, 0, 4.5, ink.white)),
  ],

  // 停电以后: who never needs a light leads the way.
  'ting-dian-yi-hou': [
    room('#3f4c7d', '#2c365c', 300), shape('M0 0H600V40L0 0Z', '#36426e'), windowPane(486, 38, 84, 84, sky(night), stars([18, 20], [60, 34], [34, 60])),
    shape('M0 188H140V212H226V236H312V260H424V284H600V300H0Z', '#6b77a6'), line('M0 188H140M140 212H226M226 236H312M312 260H424M424 284H600', '#8b96c2', 5),
    at(92, 188, person({ ...father, profile: 1, sings: true, hands: [null, [54, -40]] }), 1.35), at(82, 186, oval(0, -2, 9, 5, cloth.coral), 1.35),
    at(180, 212, person({ ...mother, profile: 1, hands: [null, [56, -32]] }), 1.35),
    at(268, 236, person({ ...boy, profile: 1, hands: [null, [64, -56]] }), 1.1),
    at(358, 260, person({ ...father, robe: cloth.white, trim: cloth.sky, profile: 1, asleep: true, hands: [null, [36, -34]] }), 1.5),
    at(510, 270, bloom(petal.coral), 1.7), at(510, 284, shape('M-22-22H22L16 0H-16Z', '#c9642f'), 1.2),
  ],

  // 一只黄鹤: between the white ones stands a yellow one.
  'yi-zhi-huang-he': [
    sky({ ...spring, sky: '#dbe9ee' }), ground('#c9d8c0', 96, 90, 96), water({ ...spring, water: '#a3c9d6' }, 130), ripples('#ffffff', [30, 160, 60], [480, 150, 70], [270, 146, 50]), line('M40 250V190L62 204M560 260V200L536 214', '#a5855c', 5),
    at(364, 100, lotusRoot, 0.9, 68), at(150, 264, animal.crane(), 1.75), at(282, 270, animal.crane(true), 1.2), at(476, 264, animal.crane(), -1.75), each([[154, 264], [286, 270, 0.75], [470, 264]], oval(0, 0, 62, 9, '#86b3c4')),
  ],

  // 站台上的碗: two minutes are enough for a bowl of dumplings.
  'zhan-tai-shang-de-wan': [
    sky(night), ground('#56619a', 130, 120, 130), stars([380, 40], [440, 24], [566, 70], [400, 104], [580, 20]), shape('M0 240H320V262H0Z', ink.dark), shape('M0 14H310Q334 14 334 40V244H0Z', '#2f8a64'), shape('M0 14H310Q330 14 334 36H0Z', '#256e50'), line('M0 206H334M0 222H334', cloth.sun, 6), shape('M-10 50H40V170H-10Z', '#ffe9b0'), line('M-10 50H40V170H-10Z', '#d7ebe0', 9),
    each([[30, 258], [70, 258], [240, 258], [280, 258]], disc(0, 0, 15, '#5d6f7a') + disc(0, 0, 5, cloth.grey)), shape('M0 270H600V300H0Z', '#dfe6f6'),
    view(70, 50, 200, 120, '<rect width="200" height="120" fill="#ffe9b0"/>'), at(180, 232, person({ ...boy, legless: true, sings: true, looks: [1, 0], hands: [[-20, -30], [78, -48]] }), 1.7), shape('M66 170H274V200H66Z', '#2f8a64'), line('M70 50H270V170H70Z', '#d7ebe0', 9),
    disc(560, 190, 60, '#56619a'), at(470, 292, person({ ...father, hair: 'cap', trim: cloth.navy, robe: cloth.navy, trousers: ink.dark, looks: [-1, 0], hands: [[-50, -70], [42, -50]] }), 1.9), line('M452 96H488', ink.white, 6), at(552, 224, lantern('#ffc861'), 1.1),
    at(344, 150, dumplings, 1.2),
  ],

  // 过不完的年: he comes twelve days later, and is still in time.
  'guo-bu-wan-de-nian': [
    sky(autumn), ground('#f6d67c', 110, 84, 110), ground('#f3c75a', 150, 140, 150), ground('#e5b040', 190, 186, 190), each([[230, 232], [262, 228], [330, 230], [300, 234]], grain('#d9a03f', '#f5b02e')), ground(autumn.far, 232, 230, 232), at(530, 252, house({ roof: '#6b5a50', wall: '#d9a56a' }), 2.4),
    line('M20 284V84H170V284', ink.wood, 10), line('M66 84V120M124 84V120', '#b5523f', 4), disc(95, 168, 58, '#a8742c'), disc(95, 168, 49, '#d9a441'), disc(95, 168, 32, '#e9bf66'), at(95, 168, line('M0-24V24M-24 0H24M-17-17 17 17M-17 17 17-17', '#a8742c', 6)),
    at(290, 290, person({ ...father, looks: [1, 0], hands: [[-20, -30], [44, -62]] }) + each([[-12, -8], [8, -10], [-5, -15, 0.7], [12, -16, 0.6]], disc(0, 0, 5, '#8a5a33')) + oval(-9, -2, 9, 5, '#8a5a33') + oval(9, -2, 9, 5, '#8a5a33'), 2.1), each([[374, 172], [398, 176]], shape('M-12 0V-18H0Q2-8 16-6V0Z', '#e0402c') + line('M-12 1H16', ink.white, 4)),
    at(470, 292, person({ ...boy, sings: true, looks: [-1, -1], hands: [[-34, -86], [34, -86]] }), 1.5),
  ],

  // 翅膀上的字: somebody has written on it, far away.
  'chi-bang-shang-de-zi': [
    sky(autumn), ground('#cfe0b0', 130, 110, 130), ground('#a9cf95', 220, 214, 220), at(94, 326, person({ ...sister, looks: [1, -1] }), 1.9), at(520, 326, person({ ...boy, robe: cloth.green, sings: true, looks: [-1, -1] }), 1.9),
    line('M300 300V220M300 262 262 236M300 258 340 236', leaf.deep, 6), each([[262, 232], [338, 232], [282, 216], [318, 216], [300, 236], [300, 206]], disc(0, 0, 17, ink.white) + disc(0, 0, 5, '#f3d9a4')), at(300, 140, bigButterfly, 1.35), at(364, 186, writing(0, 0, 28, 'Y53'), 1, 14),
  ],

  // 全病房都在等: an old and a young penguin go for a walk.
  'quan-bing-fang-dou-zai-deng': [
    room('#8fa9c4', '#64809c', 256), shape('M0 176H600V186H0Z', '#7b95b0'), shape('M470 40H570V256H470Z', '#fff0c4'), faint(shape('M470 256H570L520 300H300Z', '#fff0c4'), 0.5),
    at(110, 262, faint(penguin, 0.5), 2.2), at(290, 262, faint(penguin, 0.5), 1.7), at(200, 290, person({ ...grandfather, ...patient, profile: 1, hands: [[-34, -34], [34, -34]] }) + stripes, 1.9), at(370, 290, person({ ...boy, ...patient, profile: 1, hands: [[-34, -34], [34, -34]] }) + stripes, 1.5),
  ],

  // 把桥找回来: the river has carried it away, and people bring it back.
  'ba-qiao-zhao-hui-lai': [
    sky(spring), ground(spring.far, 100, 80, 100), ground(spring.mid, 130, 126, 130), shape('M0 150H600V230H0Z', spring.water), ripples('#ffffff', [30, 170, 50], [280, 180, 70], [470, 166, 50]), each([[190, 214], [410, 214]], shape('M-34 0-24-96H24L34 0Z', ink.stone) + line('M-28-32H28M-26-64H26', '#a3b0b5', 3)), ground(leaf.lime, 220, 214, 220),
    shape('M150 238H440V284H150Z', ink.wood), shape('M440 238 456 230V276L440 284ZM150 238 166 230H456L440 238Z', '#c08452'), writing(290, 276, 42, '左三'), at(90, 292, person({ ...father, robe: cloth.coral, sits: true, looks: [1, 0], hands: [[-20, -30], [44, -34]] }), 1.9),
    at(508, 150, shape('M-130-26H110V26H-130Z', '#b5763f') + line('M-120-10H100M-110 14H90', '#a0662f', 3) + writing(-90, 13, 36, '右五'), 1, 24), at(520, 294, person({ ...grandmother, looks: [-1, 0], hands: [[-30, -60], [30, -46]] }), 1.85),
  ],

  // 跑掉的星: nobody has touched the tube, and the star is gone.
  'pao-diao-de-xing': [
    sky(night), stars([40, 60], [120, 30], [220, 70], [360, 40], [560, 130], [420, 180], [500, 230]), star(480, 96, 2.2), dashed('M376 30Q430 34 456 70', '#ffe49a', 4, 4, 12), ground('#7d8cc4', 262, 262, 262), shape('M0 256H600V272H0Z', '#a9b5d6'),
    line('M270 100V170M270 120 220 262M270 120 320 262', '#8a5a33', 10), at(184, 134, shape('M0-14H190V14H0Z', '#c9904a') + shape('M-4-18H10V18H-4ZM180-18H194V18H180Z', '#a8742c'), 1, -27),
    at(150, 268, person({ hair: 'official', robe: cloth.coral, beard: ink.hair, profile: 1, looks: [0, -1], hands: [[-20, -30], [44, -78]] }), 1.65), at(430, 268, person({ hair: 'topknot', robe: cloth.mint, looks: [-1, -1], sings: true, hands: [[-14, -40], [14, -40]] }) + shape('M-18-50H18V-34H-18Z', ink.dark), 1.35),
  ],

  // 小偷是厨师: since she has read that, she doesn't trust any cook.
  'xiao-tou-shi-chu-shi': [
    room('#f6dfb8'), windowPane(30, 20, 130, 100, '<rect width="130" height="100" fill="#9fb4c0"/>', rain(ink.white, 30)), at(450, 310, person({ ...father, looks: [-1, 0], hands: [[-40, -76], [20, -34]] }) + shape('M-12-52H12L17-12H-17Z', ink.white), 2.2), line('M364 148 350 92', ink.wood, 7), shape('M330 96 356 90 346 50 318 58Z', '#7c8b93'),
    at(190, 328, person({ ...girl, sad: true, looks: [1, 0] }) + line('M-6-91 3-87M11-87 20-91', ink.hair, 3), 2.2), counter(256), shape('M100 162 190 170 280 162V266L190 278 100 266Z', cloth.navy), line('M190 170V278', shaded(cloth.navy), 5), writing(236, 212, 34, '雪夜', ink.white), writing(236, 250, 34, '旅馆', ink.white), each([[126, 196], [156, 222], [128, 246]], disc(0, 0, 6, ink.white)), at(450, 284, shape('M-84-22H84V14H-84Z', ink.white) + writing(0, 7, 30, '小偷是厨师'), 1, -3),
  ],

  // 海底的窗台: a whale's bones, and somebody lives in them.
  'hai-di-de-chuang-tai': [
    '<rect width="600" height="300" fill="#14264f"/>', faint(shape('M150 96 600 40V300H260Z', '#bfe6f5'), 0.22), ground('#4a6794', 252, 246, 240), line('M250 256Q236 130 310 84M310 256Q290 120 372 74M370 256Q350 120 430 78', '#f3f1e4', 15),
    shape('M396 262C376 160 436 112 506 120 560 126 580 168 604 190V262Z', '#f3f1e4'), oval(492, 196, 52, 42, '#2a3f70'), at(492, 232, animal.crab, 1.2), each([[286, 252], [346, 250], [420, 256], [560, 252]], line('M-12 0Q-16-14-10-26M0 0V-32M12 0Q16-14 10-26', '#f2674c', 5)),
    shape('M70 16H130V40H70Z', '#e0a62c'), disc(100, 110, 84, cloth.sun), line('M164 60H196', ink.dark, 8), disc(204, 60, 12, ink.white), disc(100, 110, 58, '#fff0c4'), at(100, 96, head({ ...boy, looks: [1, 0] }), 1.05), at(76, 126, head({ ...grandfather, beard: undefined, looks: [1, 0] }), 1.1), at(122, 128, head({ hair: 'lady', sings: true, looks: [1, 0] }), 1.1), '<circle cx="100" cy="110" r="62" fill="none" stroke="#333d42" stroke-width="11"/>', line('M170 150 216 170 206 188M216 170 232 184', cloth.grey, 8),
  ],

  // 空出来的晚上: the seeds come out on their own.
  'kong-chu-lai-de-wan-shang': [
    room('#7a5a4a', '#5c4236', 262), disc(500, 76, 130, '#94705a'), at(540, 268, lampstand, 1.45), at(300, 250, person({ hair: 'lady', hairColour: '#cfd5da', robe: cloth.grape, looks: [0, 1], hands: [[-22, -50], [22, -50]] }), 1.7),
    at(110, 290, person({ hair: 'buns', robe: cloth.coral, sings: true, looks: [1, 0], hands: [[-20, -30], [34, -56]] }), 1.7), at(470, 290, person({ hair: 'topknot', robe: cloth.sky, looks: [-1, 0], hands: [[-32, -56], [20, -30]] }), 1.8),
    line('M214 290V160M386 290V160', ink.plank, 14), line('M214 196H386M214 216H386', '#e9c79a', 17), line('M214 196H184V212H166M386 216H410V190H420', ink.wood, 7), at(302, 190, cloud(0, 0, 0.62, '#fffdf6') + each([[-14, -12], [4, -24], [14, -8]], oval(0, 0, 4, 5.5, '#3a2a22', 20))), shape('M236 254H364L352 298H248Z', ink.straw), cloud(304, 258, 1.15, '#fffdf6'), line('M240 270H360M244 284H356', '#c9964a', 3), each([[222, 252], [204, 284], [226, 292], [380, 262], [402, 292], [376, 290]], oval(0, 0, 5, 7, '#3a2a22', 20)),
  ],

  // 两箱木头字: a name that isn't in the box is cut now.
  'liang-xiang-mu-tou-zi': [
    room('#ecd9b8', '#b5763f', 250), shape('M20 30H130V250H20Z', '#dff3fa'), line('M20 250V30H130V250', ink.wood, 11), at(76, 244, person({ ...grandmother, sits: true, looks: [1, 1], hands: [[-10, -36], [10, -36]] }) + shape('M-18-34H18Q14-20 0-20T-18-34Z', ink.white) + oval(0, -34, 15, 4, leaf.full), 1.25),
    at(260, 310, person({ ...father, robe: cloth.navy, looks: [1, 1], hands: [[-30, -40], [40, -50]] }), 2), at(500, 316, person({ ...sister, looks: [-1, 0], hands: [[-20, -40], [24, -40]] }), 1.9), counter(226),
    at(384, 212, shape('M-36-44H36V30H-36Z', '#d9a56a') + shape('M-36 30H36V40H-36Z', '#a8683a') + at(0, 18, writing(0, 0, 62, '苇'), -1)), line('M338 214 366 188', ink.wood, 7), line('M366 188 374 180', '#7c8b93', 7), disc(342, 212, 11, ink.skin),
    ...'林陈国大勇秀山'.split('').map((name, index) => at(42 + index * 48, 272, shape('M-20-20H20V20H-20Z', '#5c4236') + at(0, 11, writing(0, 0, 32, name, '#e9c79a'), -1))),
  ],

  // 六年的纸: of all the old tests they make new sheets.
  'liu-nian-de-zhi': [
    sky(summer), cloud(90, 50, 0.8), shape('M170 0H600V210H170Z', ink.wall), ground(leaf.lime, 206, 200, 206), line('M180 40Q380 60 600 36', '#8a6a4f', 4),
    ...[230, 330, 430, 530].map((x, index) => at(x, 46, shape('M-36 0H36V50H-36Z', '#c3c8c9') + each([[-20, 14], [8, 24], [22, 40], [-12, 38]], disc(0, 0, 3, '#e0402c')), 1, index % 2 ? 3 : -3)),
    at(100, 296, person({ ...boy, sings: true, looks: [1, 0], hands: [[-20, -30], [50, -56]] }), 1.85), at(384, 296, person({ ...girl, looks: [-1, 0], hands: [[-50, -60], [20, -30]] }), 1.75), at(530, 310, person({ ...mother, robe: cloth.grape, looks: [-1, 0] }), 2),
    shape('M172 236H312L300 298H184Z', cloth.sky), oval(242, 236, 70, 12, '#b9c0c2'), line('M210 204V228M242 206V230M274 204V228', '#8fd0e8', 5), shape('M176 186H308L320 204H164Z', '#c3c8c9'), line('M176 186H308L320 204H164Z', ink.plank, 8), each([[204, 196], [240, 192], [276, 197]], disc(0, 0, 3, '#e0402c')),
  ],
}
