/*
 * Builds one picture for each poem, keyed by the romanised title, as an array of layers made from
 * small drawing helpers. Backdrops fill a frame 600 wide and 300 high, with y growing downwards as
 * in SVG path data, so the ground sits at the larger y values. Layers are listed from back to
 * front: sky or wall first, then hills and water, then figures, and falling rain or snow usually
 * last. The kit modules supply the figures, plants, buildings and colours, while paths written
 * inline cover what is peculiar to one poem. All scenes are built once, when the module loads,
 * because the record holds finished arrays and not functions.
 */
import type { Illustrations } from './index.ts'
import * as animal from './kit/animals.ts'
import { bridge, cityWall, fence, house, hut, pavilion, temple, tent, tower, wall } from './kit/buildings.ts'
import { at, cloth, dashed, disc, each, faint, ink, leaf, line, oval, petal, shape } from './kit/ink.ts'
import { cloud, crescent, drifting, grass, ground, light, milkyWay, mist, moon, path, peak, rain, ripples, rock, sky, snowfall, star, stars, summit, sun, water, waves } from './kit/land.ts'
import { head, lyingBoy, person, rider, soldier, wovenHat } from './kit/people.ts'
import { bamboo, bloom, branch, fir, flower, grain, pad, pine, reeds, seedling, tree, willow } from './kit/plants.ts'
import { banner, basket, boat, book, breeze, bundle, cage, candle, hoe, houseboat, innFlag, jadePot, lampstand, lantern, loom, lute, rod, sailboat, table, umbrella } from './kit/things.ts'

/**
 * Each name is a palette of colours that belong together, read through fields such as `sky`,
 * `far`, `near`, `water` and `ripple`. The `rain` palette is renamed to `rainy` because the
 * drawing function `rain` is imported above, and two module-level bindings with one name would not
 * compile. Scenes share these objects, so a scene that needs another shade spreads a palette into
 * a new object, as in `{ ...night, sky: '#4a5c98' }`, and leaves the shared one untouched. Such an
 * override reaches only the call it is passed to: `night.ripple` or `night.mid` later in that
 * scene still comes from the original.
 */
const { spring, summer, autumn, winter, dawn, dusk, rain: rainy, night } = light

/** The fish that poets praise: with a fin like a comb. */
const perch = `${line('M-12-10-8-20M-2-12 2-22M8-11 13-19', '#7a8a5c', 4)}${animal.fish('#a5a866')}${disc(-6, -2, 3, '#6f7a4c')}${disc(2, 4, 2.6, '#6f7a4c')}`

/**
 * Keys must stay unique, so poems sharing a title get a longer key, such as
 * `liang-zhou-ci-wang-han`. Order inside a scene matters: a boat listed after its passenger covers
 * the legs, and swapping them would put the person in front of the hull. Rows mapped from plain
 * number arrays need `x!` under strict index checks; `as const` tuples do not. Scattered dots use
 * remainders, so they look irregular yet never change: in `su-xin-shi-xu-gong-dian`, index 29
 * gives x = 300 + 1537 % 300 = 337 and y = 216 + 1073 % 84 = 281, always within 300–599 and
 * 216–299.
 */
export const grades4to6: Illustrations = {
  // 石灰吟: hammered out of the mountain, burnt in the fire, and white at last.
  'shi-hui-yin': [
    shape('M0 0H600V300H0Z', '#e6eff2'), summit(120, 234, 360, 204, '#8fa5ad'), shape('M60 234L100 120 150 96 190 150 236 234Z', '#a9bac1'),
    summit(520, 234, 280, 120, '#c3d0d5'), ground('#cdb893', 216, 222, 214), rock(196, 262, 1.1), rock(58, 276, 0.8),
    at(120, 272, person({ hair: 'topknot', robe: cloth.sky, trim: cloth.white, looks: [1, 0], hands: [[-24, -70], [26, -70]] }), 1.15),
    line('M148 204L182 160', ink.wood, 6), shape('M166 150l16-14 22 22-16 14Z', '#5d6f7a'),
    line('M214 226l14-10M206 218l4-16M222 238h16', cloth.sun, 4), shape('M286 274C290 190 310 140 330 132H400C420 140 440 190 444 274Z', '#b5745a'),
    line('M300 210H430M292 244H438M312 176H418M330 210V244M400 210V244M365 176V210', '#96583f', 3.5), oval(365, 132, 36, 9, '#5c3a30'),
    shape('M336 130C326 100 346 96 346 70 366 84 362 100 372 92 376 84 374 74 380 68 400 92 404 112 394 130Z', '#f59a3e'),
    shape('M350 130C346 112 360 110 362 96 376 108 384 118 380 130Z', '#ffdf6e'), shape('M338 274V250A27 27 0 0 1 392 250V274Z', '#5c3a30'),
    shape('M346 274C344 256 356 254 360 240 374 250 388 258 384 274Z', '#f2674c'),
    shape('M358 274C358 264 364 262 366 254 376 262 378 268 376 274Z', '#ffdf6e'),
    shape('M456 276C480 240 500 214 520 214S566 244 590 276Z', ink.white),
    shape('M520 214C540 214 566 244 590 276H540C548 250 534 226 520 214Z', '#eaf0f2'),
  ],

  // 泊船瓜洲: the south bank is green again; when will the moon light my way home?
  'bo-chuan-gua-zhou': [
    sky({ ...night, sky: '#4a5c98' }), stars([60, 40], [200, 30], [330, 60], [560, 90]), moon(460, 66, 30), peak(140, 150, 220, 70, '#5c74a5'),
    peak(280, 150, 240, 90, '#526a9c'), peak(430, 150, 240, 64, '#5c74a5'), water({ ...night, water: '#5a78b8' }, 146),
    ripples(night.ripple, [440, 170, 50], [430, 188, 66], [446, 206, 40]), ripples('#7f9ad0', [60, 190, 60], [540, 240, 50], [250, 280, 60]),
    shape('M0 214C80 206 160 236 190 300H0Z', '#3f9a7e'), at(70, 252, willow('#5cc09a', 10), 1.45), line('M190 262V220M190 230Q220 250 238 238', ink.bark, 5),
    at(330, 238, person({ hair: 'official', robe: cloth.grape, sits: true, looks: [1, -1], beard: ink.hair, hands: [[-20, -30], [34, -62]] }), 1.1),
    at(310, 250, boat(), 1.5),
  ],

  // 迢迢牵牛星: she sits at her loom and weeps; he is only as far as a river of stars.
  'tiao-tiao-qian-niu-xing': [
    sky(night), shape('M240 0H380C330 60 420 110 380 170 350 220 420 260 440 300H250C230 250 290 210 290 160 290 100 200 60 240 0Z', '#6c80c9'),
    stars([280, 30, 4], [330, 60, 3], [300, 90, 3.5], [350, 120, 4], [320, 150, 3], [360, 176, 3.5], [310, 200, 4], [340, 236, 3], [300, 260, 4], [380, 270, 4], [280, 60, 2.6], [390, 236, 3], [60, 40], [560, 90], [180, 40], [460, 50]),
    star(110, 52, 1.5), star(500, 48, 1.5, 12), cloud(110, 290, 1.7, '#aab6e4'), cloud(190, 296, 1.1, '#c3ccee'), cloud(530, 292, 1.6, '#aab6e4'),
    cloud(440, 300, 1, '#c3ccee'),
    at(82, 252, person({ hair: 'lady', robe: cloth.rose, trim: ink.white, sits: true, sad: true, looks: [1, 0], hands: [[4, -40], [36, -42]] }), 1.15),
    at(180, 250, loom, 1.25), disc(82, 176, 3.4, '#bfe6ff'), disc(98, 180, 3.4, '#bfe6ff'),
    at(528, 250, animal.ox('#c98f52'), -0.85),
    at(424, 258, person({ hair: 'topknot', robe: cloth.sky, looks: [-1, 0], sad: true, hands: [[-32, -66], [20, -30]] }), 1.05),
  ],

  // 寒食: petals fly all over the town, and at dusk the palace hands out candles.
  'han-shi': [
    sky(dusk), sun(206, 150, 30, dusk.glow), ground('#e9bfa4', 170, 160, 170), at(440, 214, temple('#e58a6c'), 1.7), ground('#d9b08c', 214, 212, 214),
    at(90, 244, willow('#6fb58f', 20), 1.6), at(560, 262, tree(petal.rose, petal.white), 1.4),
    at(262, 282, person({ hair: 'official', robe: cloth.green, looks: [1, 0], hands: [[-20, -30], [28, -56]] }), 1.15), at(296, 222, candle),
    at(344, 284, person({ hair: 'topknot', robe: cloth.grape, looks: [-1, 0], hands: [[-28, -50], [20, -30]] }), 1.1), at(312, 232, candle),
    drifting(petal.rose, [180, 60], [230, 110, -20], [300, 70, 40], [200, 170], [330, 130, -20], [150, 280], [480, 270, 30], [400, 60], [60, 280, -10], [270, 30, 20]),
    line('M300 200Q292 184 302 168 310 154 300 138', '#f4ece6', 4),
  ],

  // 十五夜望月: crows in the tree, dew on the osmanthus, and everybody looks at the moon.
  'shi-wu-ye-wang-yue': [
    sky(night), stars([60, 60], [260, 40], [560, 130], [330, 100]), moon(430, 80, 44), at(-10, 236, wall(620, '#aab3d6', 60)),
    shape('M0 236H600V300H0Z', '#8d9ac9'), at(110, 262, tree('#4f8a7d', '#ffd98a'), 2), at(62, 74, animal.crow, 0.9), at(160, 92, animal.crow, -0.9),
    at(330, 284, person({ hair: 'topknot', robe: cloth.white, trim: cloth.grape, looks: [1, -1], beard: ink.hair }), 1.25),
    drifting('#ffd98a', [140, 272], [190, 262], [80, 284], [220, 282]),
  ],

  // 长歌行: dew on the green garden, and the day waits for nobody.
  'chang-ge-xing': [
    sky(spring), sun(460, 80, 36, '#ffd25e'), ground(spring.far, 140, 120, 130), shape('M600 128C500 134 520 156 430 162S340 186 330 206H600Z', spring.water),
    ground(spring.near, 190, 200, 204), ground('#a5764a', 244, 236, 244),
    each([[40, 250, 1.6], [120, 246, 1.7], [200, 246, 1.6], [430, 246, 1.7], [510, 248, 1.6], [580, 252, 1.7]], seedling()),
    each([[70, 290, 2], [170, 290, 2], [460, 290, 2], [560, 292, 2]], seedling(leaf.full)),
    ...[[56, 204], [142, 200], [224, 206], [448, 202], [534, 206], [196, 238], [486, 236], [98, 240]].map(([x, y]) => disc(x!, y!, 5, '#e6f7fc')),
    at(316, 284, person({ hair: 'buns', robe: cloth.coral, sits: true, looks: [0, 1], hands: [[-18, -30], [18, -30]] }), 1.3), at(316, 258, book, 1.15),
  ],

  // 马诗: sand like snow, the moon like a hook, and a horse that longs to run.
  'ma-shi': [
    sky(night), stars([70, 50], [190, 90], [300, 40], [540, 110]), crescent(450, 70, 1.2), summit(120, 190, 280, 90, '#53639c'),
    summit(330, 190, 320, 120, '#495a93'), summit(530, 190, 260, 80, '#53639c'), ground('#dfe3f0', 190, 172, 186), ground('#cbd2e6', 226, 240, 216),
    ground('#b9c2dc', 280, 262, 272),
    at(270, 262, animal.horse('#a8583c', '#4a2c22'), 1.75), line('M336 96 356 116 334 124M356 116 376 120', cloth.sun, 5),
    line('M60 246H150M40 262H120M90 230H160', '#f4f6fc', 5),
  ],

  // 竹石: its roots stand in the broken rock, let the wind come from where it will.
  'zhu-shi': [
    sky(summer), peak(480, 280, 320, 150, summer.far), peak(330, 290, 240, 90, summer.mid), ground(summer.near, 270, 268, 256),
    shape('M0 300V170L40 140 96 150 130 190 190 180 240 220 300 230 330 300Z', '#a3b0b5'),
    shape('M0 300V220L60 200 110 240 180 224 230 262 250 300Z', '#8b999f'),
    line('M40 140 62 200M130 190 110 240M190 180 180 224M240 220 230 262', '#76858c', 4), at(70, 150, bamboo(190), 1, 10),
    at(112, 172, bamboo(170), 1, 15), at(160, 190, bamboo(190), 1, 12), at(214, 206, bamboo(150), 1, 18),
    line('M70 150l-14 20M70 150l6 22M112 172l-8 20M160 190l-12 18M160 190l10 20M214 206l-8 20M214 206l14 16', '#007a60', 4),
    at(410, 90, breeze(), 1.3), at(500, 160, breeze(), 0.9), drifting(leaf.full, [330, 110], [360, 60, -20], [470, 60, 40]),
  ],

  // 采薇: willows when he left, snow when he comes back.
  'cai-wei': [
    sky(spring), shape('M316 0H600V300H270Z', '#b3cddd'), ground(spring.mid, 180, 170, 180),
    shape('M296 170C400 158 500 166 600 176V300H270Z', ink.snow), at(100, 250, willow(leaf.fresh, 8), 1.6),
    at(216, 280, person({ hair: 'topknot', robe: cloth.coral, looks: [-1, 0], hands: [[-34, -72], [20, -30]] }), 1.1),
    grass(leaf.full, [40, 276], [150, 284]), at(50, 290, bloom(petal.coral)), at(530, 220, fir('#5f8f95'), 1.3), at(480, 210, fir('#76a3a8'), 1),
    at(568, 250, fir('#5f8f95'), 1.5),
    at(400, 282, person({ hair: 'hood', trim: '#8aa0ae', robe: cloth.earth, beard: '#a9b3ba', sad: true, looks: [-1, 1], hands: [[-10, -36], [26, -40]] }), 1.1),
    line('M430 284V214', ink.bark, 5),
    ...[[340, 40], [380, 90], [430, 50], [480, 120], [530, 60], [570, 130], [350, 150], [450, 170], [510, 170], [590, 40], [330, 230], [460, 250], [500, 290]].map(([x, y]) => disc(x!, y!, 4, ink.white)),
  ],

  // 送元二使安西: one more cup before he goes.
  'song-yuan-er-shi-an-xi': [
    sky(spring), ground(spring.far, 140, 120, 140), at(90, 214, house({ roof: '#6b8f8a' }), 1.3), at(178, 216, innFlag, 1.1),
    ground(spring.near, 210, 214, 200), path('M360 300C420 260 560 250 600 214V244C570 270 480 280 450 300Z'),
    at(512, 250, willow(leaf.fresh, 8), 1.55), at(310, 284, table, 1.25),
    at(232, 284, person({ hair: 'official', robe: cloth.green, sits: true, looks: [1, 0], beard: ink.hair, hands: [[-20, -26], [38, -52]] }), 1.2),
    at(390, 284, person({ hair: 'topknot', robe: cloth.sky, sits: true, looks: [-1, 0], beard: ink.hair, hands: [[-38, -50], [20, -26]] }), 1.2),
    shape('M271 212h14l-3 10h-8ZM338 214h14l-3 10h-8Z', ink.white), grass(leaf.full, [40, 270], [140, 284], [560, 286]),
  ],

  // 春夜喜雨: the paths are black under the clouds, only a boat has light.
  'chun-ye-xi-yu': [
    sky({ ...night, sky: '#2d3a70' }), cloud(120, 60, 1.1, '#465490'), cloud(300, 50, 1.3, '#3d4a84'), cloud(500, 66, 1.2, '#465490'),
    ground('#33487a', 140, 126, 140), water({ ...night, water: '#3c5090' }, 150), disc(330, 166, 60, '#50619f'), at(300, 190, houseboat('#7a5640'), 1.3),
    at(352, 172, lantern('#ffb13d'), 0.8), ripples('#ffd66e', [310, 206, 44], [318, 222, 30], [324, 238, 18]),
    shape('M0 206C90 200 170 240 200 300H0ZM600 200C510 200 430 240 400 300H600Z', '#2c5a5c'), at(76, 250, tree('#3a7a70', petal.rose), 1.5),
    at(540, 256, tree('#3a7a70', petal.rose), 1.5), each([[140, 288, 1.1], [180, 292, 1], [440, 290, 1.1], [480, 280, 1.2]], bloom(petal.rose)),
    rain('#9fb4e0', 40),
  ],

  // 早春呈水部张十八员外: the grass is green from far away, and gone when you come near.
  'zao-chun-cheng-shui-bu-zhang-shi-ba-yuan-wai': [
    sky(rainy), ground('#cfe3c9', 150, 130, 150), at(470, 172, cityWall, 1.2), ground('#bfe0b4', 190, 170, 184),
    path('M170 300C250 250 400 210 462 176H478C450 230 360 260 340 300Z', '#e6e1d0'), at(90, 246, willow('#a5d49a', 6), 1.5),
    at(556, 250, willow('#a5d49a', 6), 1.2),
    grass('#8cc98c', [40, 262], [150, 280], [190, 250], [420, 260], [460, 280], [510, 270], [380, 230, 0.7], [240, 220, 0.7], [320, 200, 0.6]),
    at(280, 232, umbrella(cloth.sun), 1.35),
    at(262, 288, person({ hair: 'topknot', robe: cloth.grape, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [16, -50]] }), 1.15), rain('#ffffff', 26),
  ],

  // 江上渔者: look at that little boat, up and down in the waves.
  'jiang-shang-yu-zhe': [
    sky(rainy), cloud(130, 50, 1, '#eef3f5'), cloud(470, 46, 1.1, '#eef3f5'), ground(rainy.far, 120, 104, 120), shape('M0 150H600V300H0Z', '#6fa3c7'),
    shape('M0 176Q60 130 120 170T240 170 360 170 480 170 600 176V300H0Z', '#5b93bd'),
    at(300, 176, person({ hair: 'hat', robe: cloth.earth, looks: [-1, 1], hands: [[-34, -46], [10, -40]] }), 1.05, -10),
    line('M264 130 220 212', '#dfe8eb', 2.5), at(306, 184, boat(), 1.35, -10),
    shape('M0 226Q50 176 110 214T230 216 350 214 470 216 600 214V300H0Z', '#4a82ad'),
    line('M30 208Q60 180 100 208M250 210Q290 184 330 206M480 210Q520 186 560 206', '#ffffff', 5),
    shape('M0 270Q60 236 120 262T240 262 360 262 480 262 600 266V300H0Z', '#3d729c'), line('M140 262Q170 240 210 260M390 262Q420 240 460 260', '#ffffff', 5),
    at(190, 254, animal.fish('#dfe8eb'), 0.9, -30),
  ],

  // 游园不值: the gate stays closed, but a branch of red apricot leans over the wall.
  'you-yuan-bu-zhi': [
    sky(spring), at(550, 190, tree(petal.rose, petal.pale), 1.5), at(60, 250, wall(560, '#fff6e4', 110)), shape('M0 250H600V300H0Z', spring.near), shape('M150 146H290V250H150Z', '#b98a5c'),
    line('M162 150V246M178 150V246M194 150V246M210 150V246M230 150V246M246 150V246M262 150V246M278 150V246', '#93683f', 5),
    line('M154 176H214M226 176H286M154 222H214M226 222H286', '#7a5434', 5), line('M220 148V250', '#5c3f28', 4),
    shape('M126 150Q146 118 170 108H270Q294 118 314 150Z', '#d9a556'), line('M170 110H270', '#b98a3c', 7),
    line('M600 96C520 104 470 130 400 128M520 106Q480 70 440 74M460 126Q440 160 410 172', ink.bark, 8),
    each([[400, 128, 1.6], [440, 74, 1.7], [480, 84, 1.4], [430, 124, 1.5], [470, 124, 1.7], [520, 104, 1.6], [410, 172, 1.5], [440, 150, 1.3], [560, 98, 1.5], [500, 130, 1.2]], flower('#ee5a45')),
    at(96, 286, person({ hair: 'topknot', robe: cloth.sky, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [44, -64]] }), 1.2),
    drifting('#7ab88c', [200, 270], [250, 280], [170, 286], [300, 276]), grass(leaf.full, [360, 276], [460, 284], [560, 274]),
  ],

  // 卜算子: the water is a glance, the hills are eyebrows, and he goes to where they meet.
  'bu-suan-zi-song-bao-hao-ran-zhi-zhe-dong': [
    sky(spring), peak(250, 134, 230, 70, spring.mid), peak(440, 134, 230, 70, spring.mid), ground(spring.far, 128, 118, 128), water(spring, 130),
    ripples(spring.ripple, [200, 160, 70], [420, 156, 60], [470, 262, 70], [300, 274, 60]),
    at(390, 212, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, looks: [-1, 0], hands: [[-34, -74], [20, -30]] }), 1),
    at(390, 218, boat(), 1.35), shape('M0 196C90 190 200 220 230 300H0Z', spring.near), at(60, 232, willow(leaf.fresh, 8), 1.4),
    at(160, 278, person({ hair: 'official', robe: cloth.grape, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [36, -78]] }), 1.15),
    each([[40, 286], [90, 292], [210, 290]], bloom(petal.coral)), shape('M600 190C560 190 520 210 510 240 540 250 580 250 600 246Z', spring.near),
    at(566, 222, tree(petal.rose, petal.white), 0.9),
  ],

  // 浣溪沙: the stream before the door flows west, so nobody is too old.
  'huan-xi-sha': [
    sky(rainy), peak(430, 190, 340, 120, rainy.far), ground(rainy.mid, 180, 172, 184), at(490, 186, hut(), 0.95),
    shape('M600 200C500 206 420 214 330 250 290 266 270 284 264 300H440C470 270 530 250 600 246Z', '#8fc7dc'),
    line('M560 220Q500 224 460 240M430 264Q390 276 370 292', '#ffffff', 4), path('M40 300C80 260 180 230 260 196H290C220 236 150 264 130 300Z', '#efe3c4'),
    at(50, 232, pine(), 1.5), at(220, 204, pine(), 0.9),
    at(196, 282, person({ hair: 'topknot', hairColour: '#e9edf0', robe: cloth.sky, looks: [1, 0], beard: '#ffffff', hands: [[-20, -30], [30, -52]] }), 1.2),
    line('M232 284V200', ink.bark, 5), at(258, 106, animal.bird('#8a9aa6', '#5d6f7a'), 0.9),
    each([[310, 270], [340, 256], [400, 232], [470, 290], [520, 274]], reeds('#4fae86', 4)), rain('#ffffff', 20),
  ],

  // 清平乐: only the oriole knows where spring has gone, and it flies over the roses.
  'qing-ping-yue': [
    sky(summer), cloud(130, 60, 0.9), ground(summer.far, 150, 130, 150), ground(summer.near, 226, 220, 226), at(250, 256, fence(350), 1.9),
    ...[[270, 216], [320, 196], [380, 214], [440, 194], [500, 212], [560, 196], [600, 220]].map(([x, y]) => disc(x!, y!, 38, '#2fa583')),
    each([[260, 200, 1.5], [300, 222, 1.6], [330, 180, 1.6], [372, 206, 1.7], [410, 232, 1.4], [436, 176, 1.7], [470, 208, 1.6], [510, 190, 1.6], [548, 220, 1.6], [566, 178, 1.5]], flower(petal.rose)),
    at(360, 104, animal.oriole, 1.5), line('M250 100H310M270 116H316', '#ffffff', 4),
    at(120, 284, person({ hair: 'topknot', robe: cloth.sky, looks: [1, -1], beard: ink.hair, hands: [[-20, -30], [38, -78]] }), 1.3),
    drifting(petal.rose, [220, 266], [280, 280, -20], [400, 276], [200, 150, 30], [60, 280]),
  ],

  // 宿建德江: the moon in the river comes close to the traveller.
  'su-jian-de-jiang': [
    sky({ ...night, sky: '#5a6aa6' }), ground('#50609d', 130, 122, 130),
    each([[60, 140, 0.5], [110, 138, 0.6], [150, 140, 0.5], [470, 140, 0.55], [520, 138, 0.6], [566, 140, 0.5]], tree('#465a8c')),
    water({ ...night, water: '#5672b4' }, 138), moon(330, 70, 28), oval(330, 226, 34, 12, '#ffe49a'),
    ripples('#ffe9b0', [290, 250, 30], [336, 250, 34], [310, 264, 40]), mist(40, 168, 180, '#8fa3d4', 18), mist(400, 176, 180, '#8fa3d4', 18),
    shape('M0 230C70 220 140 244 160 300H0Z', '#3f6f86'), each([[60, 262], [110, 276], [140, 292]], reeds('#5c9aa0', 8)),
    at(232, 222, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, sits: true, looks: [1, 1], beard: ink.hair, hands: [[-20, -26], [28, -24]] }), 1.05),
    at(208, 232, houseboat('#7a5640'), 1.4),
  ],

  // 望湖楼醉书: clouds like spilt ink, and drops that jump into the boat like pearls.
  'wang-hu-lou-zui-shu': [
    shape('M0 0H600V300H0Z', '#c5dbe4'), peak(250, 140, 260, 76, '#7fb5a8'), peak(420, 140, 240, 60, '#93c0b5'),
    shape('M0 0H470C480 30 450 44 424 40 410 66 370 66 350 52 330 80 280 78 262 58 240 84 190 84 170 62 140 88 90 84 74 64 50 78 20 74 0 60Z', '#46555e'),
    shape('M0 0H380C380 20 350 28 330 24 300 46 260 40 240 28 200 48 150 44 130 30 90 46 40 40 0 30Z', '#333d42'),
    shape('M0 138H600V300H0Z', '#8fbfd3'),
    line('M40 90l-8 34M90 96l-8 34M140 92l-8 34M190 96l-8 34M240 90l-8 34M300 92l-8 34M350 80l-8 34M60 160l-8 34M120 166l-8 34M300 160l-8 34M360 150l-8 34', ink.white, 3.5),
    at(170, 228, person({ hair: 'hat', robe: cloth.earth, looks: [1, -1], sings: true, hands: [[-32, -74], [34, -74]] })), at(200, 234, boat(), 1.5),
    each([[96, 196], [124, 176], [232, 186], [262, 204], [286, 188], [246, 164], [300, 214], [84, 224], [110, 212], [270, 232], [320, 240], [60, 244]], disc(0, 0, 5.5, ink.white)),
    line('M130 262q10-10 20 0M250 264q10-10 20 0M330 270q10-10 20 0M50 276q10-10 20 0', ink.white, 3.5),
    shape('M380 250C440 226 520 220 600 222V300H370Z', '#62ab95'), at(490, 246, tower(2), 1.5),
    at(490, 152, person({ hair: 'official', robe: cloth.grape, beard: ink.hair, looks: [-1, 0], hands: [[-34, -66], [20, -30]] }), 0.5),
  ],

  // 西江月·夜行黄沙道中: cicadas and frogs sing in the rice, and the inn is behind the bridge.
  'xi-jiang-yue-ye-xing-huang-sha-dao-zhong': [
    sky(night), moon(120, 66, 30), stars([220, 40], [300, 70], [380, 34], [470, 60], [550, 40], [430, 100], [260, 110]), peak(330, 180, 300, 70, night.mid),
    line('M300 140l-5 15M336 126l-5 15M366 148l-5 15', '#c3d0f0', 3),
    ground('#3b6a72', 176, 170, 172), at(470, 186, hut('#ffdf8f'), 0.9), at(404, 188, innFlag, 0.6), at(560, 196, tree('#2f6f6a'), 1),
    at(44, 220, tree('#2f6f6a'), 1.6), at(82, 116, animal.magpie, 0.9),
    shape('M330 300C350 250 300 220 330 196H370C350 222 420 250 420 300Z', '#5a78b8'), at(356, 236, bridge('#aab3d6'), 0.72), ground('#447a70', 300, 300, 300),
    each([[30, 268], [80, 272], [130, 266], [180, 272], [470, 262], [520, 270], [570, 264]], grain('#6da86f', '#f0c36a')), at(120, 290, animal.frog, 1.1),
    at(500, 288, animal.frog, -1), at(240, 284, person({ hair: 'topknot', robe: cloth.sky, looks: [1, 0], beard: ink.hair }), 1.15),
  ],

  // 过故人庄: chicken and millet, and a talk about mulberries and hemp.
  'guo-gu-ren-zhuang': [
    sky(summer), peak(470, 150, 320, 80, summer.far), ground(summer.mid, 160, 146, 156), each([[30, 190, 1], [560, 190, 1.1], [500, 180, 0.8]], tree()),
    at(170, 216, hut(), 1.7), ground(summer.near, 216, 214, 216), at(380, 276, table, 1.3),
    at(300, 276, person({ hair: 'topknot', robe: cloth.earth, sits: true, looks: [1, 0], beard: ink.hair, hands: [[-20, -26], [38, -48]] }), 1.2),
    at(462, 276, person({ hair: 'official', robe: cloth.sky, sits: true, looks: [-1, 0], beard: ink.hair, hands: [[-38, -48], [20, -26]] }), 1.2),
    at(70, 284, animal.rooster, 0.8), at(126, 288, animal.chick), at(160, 284, animal.chick, -0.9),
    each([[540, 250, 1], [580, 246, 1], [548, 280, 1.2], [588, 284, 1.2]], seedling(leaf.lime)),
  ],

  // 春日: ten thousand reds and purples, all of them spring.
  'chun-ri': [
    sky(spring), sun(490, 66, 32, '#ffd25e'), ground(spring.far, 130, 108, 126), at(120, 150, tree(petal.rose, petal.white), 0.6),
    at(200, 142, tree('#c9a2e8', petal.white), 0.55), at(420, 140, tree(petal.rose, petal.white), 0.55), water(spring, 150),
    ripples(spring.ripple, [80, 170, 50], [330, 176, 60]), ground(spring.near, 190, 214, 190), at(66, 240, tree(petal.rose, petal.white), 1.5),
    at(540, 244, tree('#c9a2e8', petal.white), 1.5),
    at(300, 286, person({ hair: 'official', robe: cloth.sky, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [34, -70]] }), 1.25),
    ...[petal.coral, '#9b82e6', petal.rose, petal.gold].map((colour, index) => each([[20 + index * 30, 284 - index % 2 * 12], [160 + index * 26, 290 - index % 2 * 14], [380 + index * 28, 290 - index % 2 * 16], [490 + index * 28, 288 - index % 2 * 10]], bloom(colour, index === 3 ? '#e58a2e' : petal.gold))),
    at(380, 150, animal.butterfly(), 1.1, 14), at(210, 190, animal.butterfly(petal.rose), 0.9, -14),
  ],

  // 回乡偶书: "Where do you come from, guest?" they ask and laugh.
  'hui-xiang-ou-shu': [
    sky(spring), ground(spring.far, 140, 124, 140), at(440, 206, house(), 1.2), at(552, 212, house({ roof: '#8c5a44' }), 1), ground(spring.near, 204, 206, 204),
    path('M0 250C160 240 320 250 420 206H452C400 270 240 290 0 296Z'), at(60, 226, willow(leaf.fresh, 8), 1.4),
    at(190, 282, person({ hair: 'topknot', hairColour: '#e9edf0', robe: cloth.grape, looks: [1, 0], beard: '#ffffff', hands: [[-20, -30], [32, -50]] }), 1.35),
    line('M234 284V196', ink.bark, 5), at(326, 284, person({ hair: 'buns', robe: cloth.coral, looks: [-1, -1], hands: [[-34, -66], [20, -30]] }), 1),
    at(400, 284, person({ hair: 'short', robe: cloth.sun, looks: [-1, -1], sings: true }), 0.95),
    at(470, 282, person({ hair: 'buns', robe: cloth.mint, looks: [-1, -1], hands: [[-20, -30], [30, -74]] }), 0.9),
  ],

  // 浪淘沙: nine bends of the Yellow River lead up to the stars.
  'lang-tao-sha': [
    sky({ ...dusk, sky: '#4b5a97' }), stars([60, 40], [140, 90], [240, 40], [520, 60], [560, 120], [470, 30]), star(390, 44, 1.2),
    star(450, 76, 1, 12), ground('#6b6a98', 170, 150, 170), ground('#b58a6a', 196, 186, 190), ground('#cfa274', 250, 240, 246),
    line('M400-20C330 20 330 70 380 90S450 130 370 150 200 170 230 200 420 210 400 240', '#e9b95c', 26),
    line('M400 236C380 262 200 250 150 300', '#e9b95c', 54),
    line('M400-20C330 20 330 70 380 90S450 130 370 150 200 170 230 200 420 210 400 240 200 260 160 296', '#ffe0a0', 5),
    at(520, 276, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, away: true, hands: [[-34, -78], [20, -30]] }), 1.2),
  ],

  // 江南春: orioles, wine flags, and so many temples in the rain.
  'jiang-nan-chun': [
    sky(rainy),
    ...[[90, 150, 0.5, 3], [210, 140, 0.42, 4], [330, 148, 0.5, 3], [440, 138, 0.42, 4], [540, 150, 0.5, 3]].map(([x, y, size, storeys]) => at(x!, y!, tower(storeys, '#7da3a4', '#dfe8e6'), size)),
    mist(0, 132, 260, '#eef3f5', 22), mist(300, 126, 320, '#eef3f5', 24), ground(rainy.mid, 160, 154, 160), water(rainy, 186),
    ripples('#ffffff', [230, 214, 50], [330, 240, 60]), shape('M0 206C100 200 190 230 210 300H0Z', '#5fbf94'),
    shape('M600 200C500 196 400 230 380 300H600Z', '#5fbf94'), at(490, 246, house(), 1.1), at(412, 262, innFlag, 1),
    at(60, 254, tree(petal.coral, petal.pale), 1.5), at(146, 268, tree(leaf.fresh), 1), at(560, 286, tree(petal.coral, petal.pale), 0.8),
    at(96, 122, animal.bird(), 1), at(190, 190, animal.oriole, 1), at(296, 250, boat(), 0.8), rain('#ffffff', 24),
  ],

  // 书湖阴先生壁: a brook embraces the field, and two mountains come in at the door.
  'shu-hu-yin-xian-sheng-bi': [
    sky(summer), peak(330, 190, 260, 150, leaf.fresh), peak(500, 190, 280, 170, leaf.full), ground(summer.mid, 180, 178, 180),
    at(110, 226, hut(), 1.75), ground(summer.near, 222, 222, 222),
    shape('M220 300C220 240 300 206 420 206S600 230 600 250V276C590 250 520 232 420 232S256 260 256 300Z', summer.water),
    each([[300, 262, 1], [350, 254, 1], [400, 252, 1], [450, 254, 1], [500, 258, 1], [320, 292, 1.2], [380, 288, 1.2], [440, 286, 1.2], [500, 290, 1.2], [556, 294, 1.2]], seedling(leaf.lime)),
    at(190, 284, person({ hair: 'topknot', hairColour: '#e9edf0', robe: cloth.earth, beard: '#ffffff', looks: [1, 0], hands: [[14, -38], [28, -46]] }), 1.1),
    line('M176 278 232 214', ink.bark, 5), shape('M160 290 182 268 190 276 174 296Z', '#d9a556'),
    each([[30, 270], [60, 280], [90, 272]], bloom(petal.coral)),
  ],

  // 四时田园杂兴: even the grandson learns to plant melons under the mulberry tree.
  'si-shi-tian-yuan-za-xing': [
    sky(summer), sun(70, 60, 28, summer.glow), ground(summer.far, 140, 120, 140), at(110, 190, hut(), 0.95), ground(leaf.lime, 186, 176, 184),
    ground('#b98a5c', 228, 220, 226), at(500, 246, tree(leaf.full, '#6b4a8c'), 1.9),
    each([[40, 246], [90, 242], [140, 240], [60, 286, 1.3], [130, 288, 1.3]], seedling()),
    at(230, 206, hoe, 1), at(206, 250, person({ hair: 'hat', robe: cloth.sky, looks: [1, 1], hands: [[14, -34], [28, -46]] }), 1.05),
    at(400, 286, person({ hair: 'buns', robe: cloth.coral, sits: true, looks: [-1, 1], hands: [[-34, -18], [-20, -20]] }), 1.15),
    each([[344, 288, 0.9], [300, 284, 0.9]], seedling(leaf.lime)), at(470, 288, basket, 0.8),
  ],

  // 从军行: beyond the snowy mountains stands the lonely town.
  'cong-jun-xing': [
    sky({ ...dusk, sky: '#e6ddd2' }),
    summit(120, 180, 280, 110, '#8da0b3', ink.snow), summit(300, 180, 300, 130, '#7f93a8', ink.snow), summit(500, 180, 300, 116, '#8da0b3', ink.snow),
    mist(-20, 84, 250, '#b3bcc4', 24), mist(170, 108, 300, '#c5ccd2', 22), mist(400, 80, 230, '#b3bcc4', 24),
    ground('#dcb877', 174, 180, 170), at(440, 196, cityWall, 1.1), ground('#cfa35f', 226, 214, 230),
    at(190, 268, animal.horse('#8c4a34', '#4a2c22'), 1.2), at(300, 280, soldier({ robe: '#e0a63f', looks: [1, 0], hands: [[-20, -30], [36, -52]] }), 1.15),
    line('M342 284V150', ink.bark, 5), shape('M342 150 402 166 342 184Z', cloth.coral), line('M40 250H110M70 268H150M480 262H560', '#e8c78c', 5),
  ],

  // 稚子弄冰: a gong of ice on a coloured string.
  'zhi-zi-nong-bing': [
    sky(winter), peak(470, 170, 300, 70, winter.mid), at(450, 210, house(), 1.3),
    shape('M368 98Q390 92 411 98L490 98Q520 92 534 150 450 136 366 150Z', ink.snow), ground(ink.white, 204, 200, 206), at(70, 226, fir('#5f8f95'), 1.5),
    at(130, 216, fir('#76a3a8'), 1.1),
    at(230, 284, person({ hair: 'buns', robe: cloth.coral, looks: [1, -1], hands: [[-20, -30], [40, -84]] }), 1.3), line('M282 176V196', cloth.coral, 4),
    disc(282, 224, 29, '#a9dcef'), disc(282, 224, 21, '#d5f1fa'), line('M270 214 280 208', ink.white, 5),
    at(370, 286, person({ hair: 'short', robe: cloth.sun, looks: [-1, 0], hands: [[-36, -52], [20, -30]] }), 1.15), line('M330 226 306 224', ink.bark, 5),
    line('M316 190l10-10M322 206l14-4', cloth.sky, 4), oval(130, 280, 40, 12, '#d9a33c'), oval(130, 276, 32, 8, '#bfe6f3'),
  ],

  // 村晚: he sits across the ox and plays no tune at all.
  'cun-wan': [
    sky(dusk), sun(430, 130, 38, dusk.glow), peak(330, 170, 260, 74, '#c58f92'), peak(520, 170, 280, 90, '#b58a92'), water({ ...dusk, water: '#f0ab8c' }, 166),
    ripples('#ffe0c4', [400, 184, 60], [410, 200, 44], [120, 190, 60]), ground('#7da67c', 220, 214, 212),
    each([[30, 250], [80, 236], [540, 240], [580, 254], [490, 232]], reeds('#5f8f68', 10)),
    at(260, 282, animal.ox(), 1.4), at(240, 186, person({ hair: 'buns', robe: cloth.coral, sits: true, looks: [1, 0], hands: [[0, -70], [26, -72]] }), 1.05),
    line('M232 108 282 112', '#a8d86f', 6), line('M318 70v-20l14-4v18M352 96v-18l12-4v16', '#ffffff', 3.5),
  ],

  // 游子吟: stitch by stitch before he leaves.
  'you-zi-yin': [
    shape('M0 0H600V300H0Z', '#f6ddb8'), disc(300, 130, 130, '#ffeccb'), shape('M0 236H600V300H0Z', '#d0a070'), shape('M40 40H170V160H40Z', '#4a5c98'),
    crescent(136, 90, 0.7), line('M40 40H170V160H40ZM105 40V160', ink.wood, 8), at(320, 276, lampstand, 1.15),
    at(220, 280, person({ hair: 'lady', hairColour: '#b9bec4', robe: cloth.grape, sits: true, looks: [1, 1], hands: [[8, -32], [34, -50]] }), 1.45),
    shape('M222 262C230 236 262 230 292 242L306 284H214Z', cloth.sky), line('M268 208 246 244', ink.white, 2.5),
    at(450, 284, person({ hair: 'topknot', robe: cloth.green, looks: [-1, 0], hands: [[-14, -40], [14, -40]] }), 1.4), at(530, 284, bundle, 1.2),
  ],

  // 鸟鸣涧: the moon comes out and wakes the birds.
  'niao-ming-jian': [
    sky(night), stars([60, 40], [180, 60], [540, 50]), moon(320, 84, 40), peak(110, 240, 300, 160, night.mid), peak(500, 240, 320, 180, night.mid),
    ground(night.near, 226, 220, 226), shape('M280 220C300 240 240 262 250 300H380C360 262 330 240 320 220Z', '#6a84c8'),
    line('M300 236Q300 256 286 270M318 262Q330 276 326 290', '#a9bbe6', 4),
    at(90, 256, tree('#4f8a7d', '#ffd98a'), 1.7), at(520, 260, tree('#3f7a70', '#ffd98a'), 1.5), at(220, 120, animal.flyingTit, 1.1),
    at(400, 150, animal.flyingTit, 0.9), at(450, 100, animal.flyingTit, 0.8),
    drifting('#ffd98a', [150, 220], [190, 260, -20], [170, 180, 40], [440, 240], [430, 280, -20], [60, 280]),
  ],

  // 乡村四月: silkworms are hardly fed, and rice must be planted.
  'xiang-cun-si-yue': [
    sky(rainy), peak(130, 150, 280, 70, rainy.far), peak(460, 150, 320, 84, rainy.far), ground(rainy.mid, 150, 144, 150), at(540, 186, hut(), 0.8),
    at(60, 190, tree('#4fae86', '#6b4a8c'), 1), shape('M0 176H600V300H0Z', '#b5d6dd'),
    line('M0 176H600M0 226H600M210 176 150 300M420 176 470 300', '#6dae84', 7),
    each([[40, 214], [90, 212], [140, 214], [500, 214], [550, 212], [250, 212, 0.9], [30, 274, 1.2], [90, 280, 1.2], [530, 276, 1.2], [580, 280, 1.2]], seedling()),
    at(250, 286, person({ hair: 'hat', robe: cloth.earth, looks: [1, 1], hands: [[0, -22], [32, -20]] }), 1.15), at(294, 274, seedling(), 0.9),
    at(390, 284, person({ hair: 'hat', robe: cloth.sky, looks: [-1, 1], hands: [[-32, -20], [4, -22]] }), 1.1), at(344, 276, seedling(), 0.9),
    at(300, 90, animal.flyingTit, 1.1), rain('#ffffff', 30),
  ],

  // 黄鹤楼送孟浩然之广陵: the lonely sail gets smaller, and then there is only the river.
  'huang-he-lou-song-meng-hao-ran-zhi-guang-ling': [
    sky(spring), cloud(330, 60, 0.8), ground(spring.far, 120, 124, 110), water(spring, 126),
    ripples(spring.ripple, [300, 160, 60], [460, 190, 70], [330, 240, 80], [500, 270, 60]), at(500, 146, sailboat(), 0.4),
    shape('M0 190C90 184 220 216 250 300H0Z', spring.near), at(110, 244, tower(3, '#e0a03c'), 1.3),
    at(228, 278, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, away: true, hands: [[-20, -30], [34, -78]] }), 1.1),
    at(36, 286, tree(petal.rose, petal.white), 0.9), drifting(petal.rose, [80, 280], [270, 230, -20], [300, 200, 30], [260, 180], [350, 210, -20]),
    animal.flock('#5d6f7a', [420, 84], [446, 72]),
  ],

  // 凉州词: a lonely town under ten thousand feet of mountains, and a flute that tells of willows.
  'liang-zhou-ci': [
    sky(autumn), summit(110, 190, 260, 150, '#c9a88a'), summit(250, 190, 240, 120, '#d7ba9d'), summit(480, 190, 340, 170, '#c2a083'), cloud(310, 60, 0.9),
    cloud(400, 44, 0.7), ground('#dcb877', 190, 184, 190), line('M330 66C360 110 300 130 330 160S420 200 380 230 260 260 240 310', '#f0c36a', 26),
    line('M330 66C360 110 300 130 330 160S420 200 380 230 260 260 240 310', '#ffe6ae', 4), cloud(330, 76, 0.6), at(470, 208, cityWall, 1),
    ground('#cfa35f', 300, 300, 300),
    at(120, 284, soldier({ looks: [1, 0], hands: [[4, -70], [32, -72]] }), 1.3), line('M122 190 176 196', '#8fbf6a', 6),
    line('M190 170v-18l12-4v16M216 190v-16l12-4v14', ink.white, 3.5),
  ],

  // 闻官军收河南河北: mad with joy he rolls up his books: we go home!
  'wen-guan-jun-shou-he-nan-he-bei': [
    shape('M0 0H600V300H0Z', '#fbe7c6'), shape('M0 236H600V300H0Z', '#d9ae7c'), shape('M380 36H560V166H380Z', spring.sky),
    shape('M380 130C430 110 500 112 560 128V166H380Z', spring.near), at(520, 150, tree(petal.rose, petal.white), 0.7),
    line('M380 36H560V166H380ZM470 36V166', ink.wood, 8), shape('M40 208H190V222H40Z', ink.wood), line('M54 222V268M176 222V268', ink.wood, 9),
    at(84, 206, book, 1), shape('M120 190h54v16h-54ZM126 174h46v16h-46Z', cloth.green), disc(174, 198, 8, '#fdf3e0'), disc(172, 182, 8, '#fdf3e0'),
    at(280, 284, person({ hair: 'topknot', hairColour: '#b9bec4', robe: cloth.sky, looks: [1, -1], beard: '#dfe4e8', sings: true, hands: [[-38, -88], [38, -88]] }), 1.4),
    shape('M322 142h34v46h-34Z', '#fffdf0'), line('M330 152v26M338 152v26M346 152v20', cloth.grey, 2.5),
    at(420, 284, person({ hair: 'lady', robe: cloth.rose, looks: [-1, 0], hands: [[-14, -46], [14, -46]] }), 1.3),
    at(500, 284, person({ hair: 'buns', robe: cloth.sun, looks: [-1, 0], hands: [[-30, -80], [30, -80]] }), 1),
  ],

  // 秋夜将晓出篱门迎凉有感: before dawn he stands at the fence and thinks of the lost rivers and mountains.
  'qiu-ye-jiang-xiao-chu-li-men-ying-liang-you-gan': [
    sky({ ...dawn, sky: '#b9b6d6' }), stars([80, 40], [200, 60], [520, 40]), summit(430, 200, 320, 180, '#8d8fbd'), summit(560, 200, 220, 130, '#a3a4cb'),
    summit(300, 200, 220, 120, '#a3a4cb'), ground('#8f9ab5', 196, 190, 200),
    shape('M600 216C500 214 440 226 380 250 340 270 330 286 330 300H460C470 270 540 256 600 250Z', '#e9c98a'),
    shape('M0 220C90 214 260 230 300 300H0Z', '#6d8a8c'), at(46, 244, hut('#ffdf8f'), 1.15), at(110, 262, fence(90), 1.2), at(250, 282, fence(46), 1.1),
    at(228, 286, person({ hair: 'topknot', hairColour: '#b9bec4', robe: cloth.grey, looks: [1, -1], beard: '#dfe4e8' }), 1.25),
    animal.flock('#6b6d95', [300, 50], [330, 40], [356, 56]),
  ],

  // 示儿: "When our army has won back the north, don't forget to tell me."
  'shi-er': [
    shape('M0 0H600V300H0Z', '#ead9c2'), shape('M0 240H600V300H0Z', '#c9a27a'), cloud(420, 128, 2.1, '#fffaf0'), disc(158, 126, 5, '#fffaf0'),
    disc(194, 116, 8, '#fffaf0'), disc(238, 108, 12, '#fffaf0'), at(430, 122, cityWall, 0.72), at(372, 122, banner(), 0.7),
    at(492, 122, banner(), 0.7), shape('M40 186H300V250H40Z', ink.wood), shape('M40 176H300V200H40Z', ink.white), oval(84, 168, 36, 14, '#dfe3f5'),
    at(92, 152, head({ hair: 'topknot', hairColour: '#dfe4e8', beard: '#ffffff', looks: [1, 0], sad: true }), 1.2, -62),
    shape('M120 196C118 156 150 148 210 150S304 168 302 204H120Z', cloth.navy), line('M46 130V266M298 170V266', '#7a4f35', 12),
    at(356, 284, person({ hair: 'topknot', robe: cloth.green, sits: true, looks: [-1, 0], sad: true, hands: [[-40, -52], [-8, -38]] }), 1.15),
    at(540, 284, lampstand, 0.9),
  ],

  // 枫桥夜泊: the moon sets, a crow calls, and the bell of the temple reaches the boat.
  'feng-qiao-ye-bo': [
    sky(night), stars([60, 40], [130, 60], [350, 50], [420, 70], [350, 110]), moon(178, 122, 26), ground(night.far, 146, 140, 110),
    shape('M400 160C440 110 500 96 600 100V170H400Z', night.mid), at(520, 112, temple('#b58a5c', '#27325f'), 0.8),
    line('M448 76q-10 10 0 20M434 70q-16 16 0 32', '#ffe49a', 3.5), water(night, 154), ripples(night.ripple, [152, 172, 50], [162, 186, 34]),
    at(400, 190, bridge('#8793bd'), 1.5), at(270, 70, animal.bird('#1d2548', '#141a36'), 0.9),
    at(324, 232, person({ hair: 'topknot', robe: cloth.sky, beard: ink.hair, sits: true, looks: [1, -1] }), 0.85), at(272, 240, houseboat(), 1.35),
    at(484, 262, person({ hair: 'hat', robe: cloth.earth, sits: true, looks: [-1, 0], hands: [[-20, -30], [20, -30]] }), 0.75),
    at(538, 244, lantern('#ffb13d'), 0.7), at(500, 268, boat()), shape('M0 216C70 210 130 250 150 300H0Z', night.near),
    at(52, 260, tree('#d0553f'), 1.25),
  ],

  // 题临安邸: songs and dances on the lake, as if the old capital weren't lost.
  'ti-lin-an-di': [
    sky(dusk), sun(90, 90, 30, dusk.glow), peak(150, 160, 240, 80, '#c9a0a3'), peak(330, 160, 280, 100, '#b99096'), peak(520, 160, 260, 80, '#c9a0a3'),
    at(250, 166, tower(3, '#8c5a66', '#ffe9c9'), 0.55), at(420, 166, tower(2, '#8c5a66', '#ffe9c9'), 0.65), at(500, 170, pavilion('#8c5a66'), 0.6),
    at(120, 168, pavilion('#8c5a66'), 0.6), water({ ...dusk, water: '#e9a58c' }, 164),
    ripples('#ffe0c4', [60, 190, 60], [500, 200, 60], [80, 270, 60], [470, 276, 70]),
    shape('M170 186H430V236H170Z', '#fff0d8'), shape('M146 190Q300 130 454 190L440 200H160Z', '#c9523f'),
    line('M180 196V236M260 196V236M340 196V236M420 196V236', '#a33f30', 6),
    at(220, 240, person({ hair: 'official', robe: cloth.green, sits: true, looks: [1, 0], asleep: true, hands: [[-16, -26], [24, -40]] }), 0.72),
    at(300, 240, person({ hair: 'lady', robe: cloth.rose, sings: true, hands: [[-36, -72], [36, -72]] }), 0.72),
    at(380, 240, person({ hair: 'official', robe: cloth.grape, sits: true, looks: [-1, 0], hands: [[-24, -40], [16, -26]] }), 0.72),
    shape('M130 232C200 242 400 242 470 232 456 262 430 270 300 270S144 262 130 232Z', ink.wood), at(164, 216, lantern(), 0.6), at(436, 216, lantern(), 0.6),
  ],

  // 己亥杂诗: let wind and thunder wake the land.
  'ji-hai-za-shi': [
    sky({ ...rainy, sky: '#8e9dbb' }), cloud(130, 70, 1.4, '#5f6d8f'), cloud(330, 60, 1.7, '#6b7a9c'), cloud(530, 70, 1.3, '#5f6d8f'),
    shape('M350 62 306 130H334L300 190 384 110H350L380 62Z', '#ffd75e'), shape('M500 76 474 118H492L470 156 522 104H500L520 76Z', '#ffd75e'),
    ground('#8fa8a3', 190, 170, 186), ground('#74988c', 226, 214, 224), at(420, 268, animal.horse('#a8583c', '#4a2c22'), 1.2),
    at(540, 262, animal.horse('#e3d6c4', '#8a6a50'), 1), at(110, 130, breeze('#c9d3e4'), 1.1),
    at(200, 284, person({ hair: 'topknot', robe: cloth.grape, looks: [1, -1], beard: ink.hair, sings: true, hands: [[-38, -84], [38, -84]] }), 1.4),
    grass('#4f7a6c', [60, 276], [300, 284], [350, 276], [580, 284]),
  ],

  // 山居秋暝: the moon among the pines, the spring on the stones, and girls come home through the bamboo.
  'shan-ju-qiu-ming': [
    sky({ ...night, sky: '#51629f' }), moon(300, 66, 34), peak(180, 190, 260, 90, '#4a5d93'), peak(420, 190, 300, 110, '#435688'),
    ground('#3f6f78', 186, 180, 186), at(70, 214, pine('#2f7a6c'), 1.5), at(160, 200, pine('#2f7a6c'), 1),
    shape('M270 184C300 210 230 240 250 300H440C420 250 340 220 320 184Z', '#86a3dc'),
    line('M296 196Q290 220 306 236M320 246Q340 262 336 290M280 262Q276 280 286 296', '#dbe5fa', 4),
    each([[262, 226, 0.6], [350, 234, 0.7], [270, 280, 0.9], [430, 284, 0.9]], rock(0, 0)),
    at(560, 250, bamboo(190, '#3a9a80')), at(528, 256, bamboo(160, '#3a9a80')), at(590, 262, bamboo(200, '#3a9a80')),
    at(466, 276, person({ hair: 'lady', robe: cloth.rose, looks: [1, 0], hands: [[-20, -34], [22, -38]] }), 1),
    at(520, 284, person({ hair: 'plaits', robe: cloth.mint, looks: [-1, 0], hands: [[-20, -34], [20, -34]] }), 1), at(444, 252, basket, 0.7),
    at(110, 284, person({ hair: 'topknot', robe: cloth.white, trim: cloth.grape, sits: true, looks: [1, -1], beard: ink.hair }), 1.1),
  ],

  // 长相思: a thousand tents are lit in the snow, far from home.
  'chang-xiang-si': [
    sky({ ...night, sky: '#2f3d74' }), peak(130, 160, 300, 100, '#46579a'), peak(430, 160, 360, 120, '#3f5090'), ground('#c3cde6', 160, 150, 162),
    each([[60, 184, 0.45], [130, 178, 0.4], [200, 182, 0.42], [280, 176, 0.4], [360, 180, 0.42], [440, 176, 0.4], [520, 182, 0.45], [580, 178, 0.4]], tent),
    ground('#d5ddf0', 206, 196, 206), each([[90, 236, 0.75], [230, 228, 0.7], [480, 232, 0.75]], tent), ground('#e9eefa', 250, 244, 250),
    at(530, 284, tent, 1.2), at(300, 286, soldier({ sad: true, looks: [-1, -1], hands: [[-20, -30], [32, -50]] }), 1.25), line('M340 288V150', '#7a5640', 5), snowfall(44),
  ],

  // 渔歌子: green hat, green cloak; no need to go home for a drizzle.
  'yu-ge-zi': [
    sky(rainy), peak(420, 134, 320, 110, '#93c0b5'), peak(550, 134, 220, 76, rainy.far), water(rainy, 130),
    ripples(rainy.ripple, [200, 160, 50], [470, 180, 60], [420, 270, 60]), at(246, 56, animal.egret, 0.95), at(462, 74, animal.egret, 0.8),
    at(0, 120, branch(petal.rose), 1.4), shape('M0 220C60 214 130 240 150 300H0Z', rainy.near),
    drifting(petal.rose, [210, 200], [250, 230, -20], [180, 244, 30], [280, 180]),
    at(346, 220, person({ hair: 'short', robe: leaf.full, trim: leaf.fresh, beard: '#ffffff', sits: true, looks: [-1, 1], hands: [[-32, -36], [12, -32]] }), 1.15),
    at(346, 124, wovenHat('#5bb98a'), 1.25), at(310, 180, rod(-70, -44, -96, 74)), at(346, 228, boat(), 1.35), at(230, 276, perch, 1.2),
    at(500, 254, perch, -1), rain(),
  ],

  // 观书有感: the pond is clear because fresh water always comes.
  'guan-shu-you-gan': [
    sky(summer), cloud(330, 56, 0.9), cloud(470, 70, 0.6), ground(summer.far, 140, 124, 140), ground(summer.near, 176, 170, 176),
    shape('M200 190H500L560 290H140Z', '#bfeaf7'), shape('M200 190H500L506 200H194Z', '#8fb9a8'), cloud(350, 262, 0.9, '#ffffff'),
    cloud(460, 244, 0.55, '#ffffff'), shape('M600 150C560 160 520 170 490 194H520C546 180 570 172 600 170Z', '#bfeaf7'), rock(548, 160, 0.9),
    line('M240 210H290M230 276H270', ink.white, 4),
    at(96, 282, person({ hair: 'topknot', robe: cloth.grape, sits: true, looks: [1, 1], beard: ink.hair, hands: [[-18, -34], [18, -34]] }), 1.35),
    at(96, 248, book, 1.2), at(40, 200, tree(), 1),
  ],

  // 乞巧: thread the needle by moonlight, and you will have clever hands.
  'qi-qiao': [
    sky(night), milkyWay, crescent(490, 64, -0.9), stars([60, 50], [130, 100], [550, 130]),
    ...[[210, 92], [246, 78], [284, 70], [322, 74], [358, 88]].map(([x, y]) => at(x!, y!, animal.flyingMagpie, 0.8)), ground(night.near, 226, 226, 226),
    at(300, 282, table, 1.15),
    at(180, 284, person({ hair: 'lady', robe: cloth.rose, looks: [1, -1], hands: [[4, -68], [34, -72]] }), 1.25),
    line('M222 194 236 176M222 196Q200 220 214 240', '#ff6b57', 3),
    at(420, 284, person({ hair: 'plaits', robe: cloth.mint, looks: [-1, -1], hands: [[-34, -72], [-4, -68]] }), 1.15),
    line('M380 202 370 184M380 204Q398 226 386 246', '#ff6b57', 3), at(520, 284, person({ hair: 'buns', robe: cloth.sun, looks: [-1, -1] }), 0.95),
    at(64, 270, house({ wall: '#a9a6c9', roof: '#27325f', window: '#ffdf8f' }), 1),
  ],

  // 蝉: its voice goes far because it sits high, not because of the wind.
  'chan': [
    sky(summer), cloud(470, 70, 0.9), ground(summer.far, 230, 210, 230), ground(summer.near, 268, 260, 268),
    line('M170 300C176 200 160 120 190-10', ink.bark, 46), line('M180 130C240 110 300 110 360 70M186 200C130 180 90 170 40 180', ink.bark, 18),
    ...[[40, 60], [110, 40], [300, 40], [380, 50], [440, 90], [40, 150], [260, 30], [340, 110]].map(([x, y]) => disc(x!, y!, 40, leaf.full)),
    ...[[80, 80], [320, 70], [400, 60]].map(([x, y]) => disc(x!, y!, 36, leaf.fresh)),
    at(200, 178, animal.cicada, 2.6, 8), line('M262 150q12 22 0 44M284 140q18 32 0 64M306 130q24 42 0 84', ink.white, 5),
    ...[[232, 120], [350, 152], [446, 134]].map(([x, y]) => oval(x!, y!, 4, 7, '#8fd6f2')),
  ],

  // 题西林壁: a long ridge from one side, peaks from the other, and he stands in the midst of it.
  'ti-xi-lin-bi': [
    sky(spring), shape('M0 130C50 96 90 108 130 92 170 76 200 96 236 100 270 104 300 130 330 150V300H0Z', spring.far),
    shape('M0 176C60 140 110 150 160 138 210 130 250 160 300 190V300H0Z', spring.mid), peak(370, 240, 150, 170, spring.far),
    peak(560, 260, 170, 200, spring.far), peak(464, 250, 150, 210, spring.mid), peak(540, 270, 150, 140, '#5cbfa0'),
    peak(400, 270, 130, 110, '#5cbfa0'), mist(20, 176, 190, '#ffffff', 18), mist(120, 158, 110, '#ffffff', 14), mist(400, 158, 170, '#ffffff', 18),
    mist(350, 196, 120, '#ffffff', 16), shape('M0 268C110 250 180 224 280 222 400 222 480 262 600 258V300H0Z', leaf.full), at(150, 262, pine(), 1.2),
    at(300, 256, person({ hair: 'official', robe: cloth.grape, beard: ink.hair, looks: [1, -1], hands: [[-20, -30], [32, -64]] }), 1.15),
    grass(leaf.deep, [220, 262], [400, 256], [500, 276]),
  ],

  // 暮江吟: half of the river red, half of it green, dew like pearls and the moon like a bow.
  'mu-jiang-yin': [
    sky(dusk), crescent(110, 70, 0.8), ground('#e0a28c', 120, 110, 126), sun(430, 122, 40, dusk.glow), shape('M0 130H600V300H0Z', '#4fae9c'),
    shape('M300 130H600V300H190Z', '#f08c68'), line('M380 150H480M366 168H500M350 188H470M330 212H520M310 240H430', '#ffd0a8', 5),
    line('M40 160H110M90 190H170M30 220H90', '#8fd3c2', 4), shape('M0 240C120 230 300 262 340 300H0Z', '#4a8f72'),
    each([[40, 264, 1.2], [100, 268, 1.1], [170, 274, 1.2], [240, 288, 1.1]], reeds('#7cc29a', 12)),
    ...[[46, 206], [62, 226], [106, 212], [128, 232], [178, 218], [196, 242], [246, 234]].map(([x, y]) => disc(x!, y!, 5, '#fffaf0')),
  ],

  // 雪梅: the snow is whiter, but the plum blossom smells sweeter.
  'xue-mei': [
    sky({ ...winter, sky: '#b3cddd' }), ground('#dfebf2', 160, 140, 160), ground(ink.white, 220, 210, 220),
    line('M600 230C520 220 470 180 400 170M520 216C500 160 470 110 420 90M460 190C420 210 380 214 340 206M480 130Q510 90 540 70', ink.bark, 11),
    line('M590 222C520 212 470 172 402 163M516 200C498 152 468 104 422 83M540 62Q510 80 484 118', ink.white, 6),
    each([[400, 168, 1.9], [420, 88, 2], [340, 206, 1.8], [460, 182, 1.7], [500, 160, 1.6], [540, 70, 1.8], [466, 118, 1.6], [390, 212, 1.5], [550, 216, 1.7], [436, 130, 1.3]], flower('#ff8f8f')),
    at(190, 284, table, 1.2), shape('M160 240h64v6h-64Z', ink.white),
    at(110, 284, person({ hair: 'topknot', robe: cloth.grape, sits: true, looks: [1, -1], beard: ink.hair, hands: [[4, -64], [38, -46]] }), 1.3),
    line('M162 226 176 196', ink.bark, 4), line('M162 228 158 236', ink.dark, 5), snowfall(26),
  ],

  // 鹿柴: nobody is seen, but the late sun shines on the moss.
  'lu-zhai': [
    shape('M0 0H600V300H0Z', '#1f7a66'), ...[40, 130, 210, 400, 480, 570].map((x, index) => line(`M${x} 300V0`, index % 2 ? '#5b6b4a' : '#6f7a55', 26)),
    faint(shape('M600 0V70L250 262 180 230Z', '#f2dd8f')), faint(shape('M600 90V150L400 270 320 262Z', '#f2dd8f')), ground('#2f8f6a', 240, 226, 236),
    shape('M0 0H600V40Q560 66 520 44 470 76 430 46 380 78 330 48 280 76 240 46 190 74 150 44 100 72 60 44 30 62 0 44Z', '#0f6352'),
    rock(270, 266, 1.8), rock(370, 274, 1.2), shape('M214 238C224 218 250 214 268 216 300 216 326 236 330 252 300 240 250 232 214 238Z', '#a5d86a'),
    shape('M336 262C344 246 360 240 374 242 394 246 406 256 410 266 390 258 360 256 336 262Z', '#a5d86a'),
    each([[90, 270], [160, 284], [470, 276], [540, 286]], reeds('#4fb58a', 8)), grass('#8fd07c', [210, 284], [440, 290], [320, 292]),
  ],

  // 出塞: the same moon over the same pass since the days of Qin and Han.
  'chu-sai': [
    sky(night), moon(330, 74, 38), stars([60, 60], [190, 40], [500, 40], [560, 100]), summit(130, 220, 300, 110, '#3f5090'),
    summit(450, 220, 360, 130, '#46579a'), line('M-10 200 80 160 170 176 260 150 350 190 440 140 520 160 610 120', '#8a7a78', 24),
    dashed('M-10 190 80 150 170 166 260 140 350 180 440 130 520 150 610 110', '#a8958c', 6, 12),
    shape('M58 100h48v70h-48ZM236 92h48v70h-48ZM418 80h48v70h-48Z', '#9a8880'), shape('M52 92h60v12h-60ZM230 84h60v12h-60ZM412 72h60v12h-60Z', '#b3a096'),
    ground('#5a5f86', 220, 232, 214),
    at(230, 282, rider({ hair: 'topknot', robe: '#b5523f', looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [36, -50]] }, '#e3d6c4'), 1.25),
    line('M262 228V120', ink.bark, 5), shape('M262 122 322 138 262 156Z', cloth.coral),
    at(440, 286, soldier({ looks: [-1, 0], hands: [[-20, -30], [28, -50]] }), 1.05), line('M470 288V170', '#a8958c', 5),
    at(530, 286, soldier({ looks: [-1, 0], hands: [[-20, -30], [28, -50]] }), 1.05), line('M560 288V170', '#a8958c', 5),
  ],

  // 凉州词: grape wine in shining cups, and the lute calls to the horses.
  'liang-zhou-ci-wang-han': [
    sky(dusk), sun(470, 110, 36, dusk.glow), summit(130, 190, 280, 90, '#c99a86'), summit(520, 190, 300, 70, '#b98a80'), ground('#d9a868', 186, 178, 188),
    at(70, 222, tent, 1.2), at(168, 212, tent, 0.9), ground('#c99452', 222, 226, 220), at(546, 262, animal.horse('#8c4a34', '#4a2c22'), -0.95),
    at(300, 284, table, 1.3),
    at(206, 286, soldier({ sits: true, looks: [1, -1], sings: true, hands: [[-20, -26], [34, -78]] }), 1.15),
    shape('M236 176h20l-5 16h-10ZM243 192h6v8h-6Z', '#b6ecd8'), shape('M238 180h16l-4 10h-8Z', '#8c4a9c'),
    at(402, 286, person({ hair: 'lady', robe: cloth.coral, sits: true, looks: [-1, 0], hands: [null, null] }), 1.15), at(400, 246, lute, 1.15),
    ...[[284, 236], [292, 236], [288, 230], [296, 231]].map(([x, y]) => disc(x!, y!, 5, '#7a5cb0')),
  ],

  // 夏日绝句: the boat waits, but he won't cross the river.
  'xia-ri-jue-ju': [
    sky({ ...dusk, sky: '#f3c9a8' }), cloud(130, 60, 1, '#d99c86'), cloud(430, 50, 1.2, '#d99c86'), ground('#b58a8a', 130, 116, 130),
    shape('M0 144H600V300H0Z', '#8fa0b5'), waves(176, '#b9c5d3', 4), waves(216, '#b9c5d3', 4),
    at(450, 210, person({ hair: 'hat', robe: cloth.earth, looks: [-1, 0], beard: '#ffffff', hands: [[-36, -70], [20, -34]] }), 0.95), at(450, 216, boat(), 1.3),
    shape('M0 190C120 190 260 220 300 300H0Z', '#a57a5c'),
    at(170, 282, soldier({ robe: '#7a3a34', trim: cloth.sun, sad: true, looks: [-1, -1], beard: ink.hair, hands: [[-34, -34], [30, -40]] }), 1.5),
    line('M212 226V290', '#dfe8eb', 6), line('M202 232H222', cloth.sun, 6), line('M60 276V160', ink.bark, 6),
    shape('M60 160 128 176 108 190 124 206 60 204Z', '#b5523f'),
  ],

  // 嫦娥: night after night, alone above the green sea.
  'chang-e': [
    sky({ ...night, sky: '#2d3a72' }), stars([50, 60], [110, 130], [70, 220], [530, 50], [560, 150], [510, 230]), star(130, 50, 0.9), star(540, 100, 0.8, 12),
    disc(320, 170, 156, '#41518f'), disc(320, 170, 132, '#ffedb8'), disc(250, 110, 14, '#f7dd98'), disc(400, 230, 18, '#f7dd98'), disc(290, 250, 10, '#f7dd98'),
    at(410, 236, tree('#d9a94a', '#fff6dc'), 1),
    at(290, 258, person({ hair: 'lady', robe: '#9fb8ea', trim: cloth.rose, sad: true, looks: [-1, 0], hands: [[-14, -42], [14, -42]] }), 1.35),
    shape('M258 196C220 190 214 230 186 226 204 246 240 230 256 214Z', '#ff9c86'), at(356, 260, animal.rabbit(), 0.85), cloud(170, 290, 1.2, '#7d8cc4'),
    cloud(480, 292, 1.4, '#7d8cc4'), cloud(330, 304, 1.2, '#98a5d6'),
  ],

  // 别董大: yellow clouds, wild geese in the snow: don't worry, everybody knows you.
  'bie-dong-da': [
    sky({ ...autumn, sky: '#e3cfa5' }), cloud(130, 70, 1.4, '#d6b878'), cloud(330, 56, 1.6, '#cfae6c'), cloud(530, 74, 1.3, '#d6b878'),
    ground('#cdbb98', 170, 156, 170), ground('#f3eee2', 210, 204, 212), animal.flock('#6b5a48', [250, 112], [276, 100], [302, 90], [328, 100], [354, 112]),
    line('M60 216V120M60 160 36 130M60 150 84 120M60 134 50 110', '#7a6248', 7),
    path('M300 300C340 260 460 240 540 210H566C520 250 430 270 400 300Z', '#dccfae'),
    at(470, 262, animal.horse('#8c4a34', '#4a2c22'), 1.05),
    at(220, 284, person({ hair: 'official', robe: cloth.grape, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [38, -58]] }), 1.3),
    at(318, 284, person({ hair: 'topknot', robe: cloth.green, looks: [-1, 0], beard: ink.hair, hands: [[-34, -56], [20, -30]] }), 1.3), snowfall(30),
  ],

  // 宿新市徐公店: the butterfly flies into the yellow flowers, and can't be found.
  'su-xin-shi-xu-gong-dian': [
    sky(spring), sun(70, 60, 26, '#ffd98a'), ground(spring.far, 140, 124, 140), at(90, 200, tree(leaf.lime), 1.1), at(170, 190, tree(leaf.lime), 0.8),
    ground(spring.near, 196, 196, 196), path('M0 300C60 260 160 230 190 196H212C200 240 160 270 130 300Z'), at(0, 232, fence(150), 1),
    ground('#ffd94a', 300, 210, 176),
    ...Array.from({ length: 30 }, (_, index) => disc(300 + index * 53 % 300, 216 + index * 37 % 84, 6, index % 2 ? '#ffec99' : '#f2b92e')),
    at(250, 280, person({ hair: 'buns', robe: cloth.coral, looks: [1, -1], hands: [[-34, -46], [42, -78]] }), 1.3),
    at(370, 134, animal.butterfly('#ffe04a'), 1.6, 16), at(450, 190, animal.butterfly('#ffe04a'), 1.1, -12),
    each([[400, 300, 1.3], [460, 296, 1.3], [520, 300, 1.3], [570, 292, 1.3], [340, 304, 1.2]], bloom('#ffc21f', '#e58a2e')),
  ],

  // 芙蓉楼送辛渐: tell them at home that my heart is like ice in a jade pot.
  'fu-rong-lou-song-xin-jian': [
    sky({ ...rainy, sky: '#d9e6ea' }), mist(240, 60, 200, '#eef5f6', 20), peak(440, 160, 200, 100, '#9dbfc0'), mist(360, 116, 180, '#eef5f6', 18),
    water({ ...rainy, water: '#b3d3de' }, 156), ripples('#ffffff', [300, 180, 60], [470, 206, 70], [380, 270, 70]), at(110, 236, tower(2, '#2f7f74'), 1.35),
    shape('M0 232C100 222 270 230 310 300H0Z', rainy.near),
    at(190, 286, person({ hair: 'official', robe: cloth.grape, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [44, -62]] }), 1.2),
    at(252, 216, jadePot, 1.15),
    at(420, 226, person({ hair: 'topknot', robe: cloth.sky, looks: [-1, 0], beard: ink.hair, hands: [[-34, -72], [20, -30]] }), 1.05),
    at(420, 232, boat(), 1.35),
  ],

  // 四时田园杂兴: golden plums and fat apricots, and only dragonflies pass the fence.
  'si-shi-tian-yuan-za-xing-fan-cheng-da': [
    sky(summer), sun(310, 60, 30, summer.glow), ground(summer.far, 150, 130, 150), at(350, 186, hut(), 0.8), ground(leaf.lime, 186, 180, 186),
    each([[210, 222], [250, 216], [290, 222], [330, 216], [370, 222], [410, 216]], grain('#7fbf6a', ink.white)), at(90, 250, tree(), 1.85),
    each([[50, 112], [92, 82], [128, 108], [70, 144], [126, 146], [150, 120]], disc(0, 0, 9, '#ffc53d')), at(520, 250, tree(leaf.fresh), 1.85),
    each([[480, 112], [522, 82], [560, 108], [500, 144], [556, 146], [470, 140]], disc(0, 0, 10, '#f7904a')),
    ground(summer.near, 244, 246, 244), at(160, 274, fence(300), 1.2), at(260, 170, animal.dragonfly(), 1.2, -10),
    at(400, 130, animal.butterfly(petal.gold), 1.3, 12), at(330, 210, animal.butterfly(petal.rose), 1.1, -12),
    grass(leaf.deep, [60, 280], [140, 290], [560, 284]),
  ],

  // 清平乐·村居: one son hoes, one weaves a cage, and the smallest lies by the brook with a lotus pod.
  'qing-ping-yue-cun-ju': [
    sky(summer), ground(summer.far, 130, 116, 130), at(110, 190, hut(), 1.25),
    at(174, 206, person({ hair: 'lady', hairColour: '#dfe4e8', robe: cloth.grape, looks: [1, 0], hands: [null, null] }), 0.72),
    at(218, 206, person({ hair: 'topknot', hairColour: '#dfe4e8', robe: cloth.earth, beard: '#ffffff', looks: [-1, 0], hands: [null, null] }), 0.74),
    ground(summer.near, 194, 204, 196), shape('M330 300C340 260 280 240 320 196H372C340 236 430 260 430 300Z', summer.water),
    each([[470, 222], [510, 218], [550, 222], [590, 218]], seedling(leaf.lime)), at(506, 204, hoe, 0.9),
    at(484, 240, person({ hair: 'short', robe: cloth.sky, looks: [1, 1], hands: [[14, -34], [28, -46]] }), 0.95),
    at(96, 284, person({ hair: 'short', robe: cloth.sun, sits: true, looks: [1, 1], hands: [[-14, -30], [36, -32]] }), 1.05), at(154, 284, cage, 1),
    at(400, 284, pad(leaf.fresh), 0.7), at(258, 284, lyingBoy, 1.15),
  ],

  // 塞下曲: the geese fly high in the black night, and snow covers bows and swords.
  'sai-xia-qu': [
    sky({ ...night, sky: '#27336a' }), animal.flock('#8fa0d6', [300, 50], [330, 38], [360, 50], [390, 62], [270, 62]),
    summit(110, 190, 260, 80, '#33437c'), summit(500, 190, 320, 100, '#33437c'), ground('#aab6d9', 184, 176, 186), ground('#d5ddf0', 224, 214, 222),
    each([[510, 200, 0.4], [560, 202, 0.45]], tent),
    ...([[130, 268, 1.05], [290, 274, 1.15], [440, 262, 1]] as const).map(([x, y, size]) => at(x, y, rider({ hair: 'hood', trim: '#7c8b93', robe: '#8a5a48', looks: [1, 0], hands: [[-18, -30], [38, -56]] }, '#6f4a3c') + line('M34-106Q56-84 34-62', ink.plank, 5) + line('M34-106V-62', ink.white, 1.6), size)),
    snowfall(54),
  ],

  // 墨梅: flowers of pale ink, which want no praise for their colour.
  'mo-mei': [
    shape('M0 0H600V300H0Z', '#f3ede0'), shape('M0 246H600V300H0Z', '#d3c3a8'), shape('M250 24H570V220H250Z', '#fffdf6'),
    shape('M238 16H582V30H238ZM238 214H582V228H238Z', ink.bark),
    line('M260 200C330 190 380 150 430 120 470 96 520 90 556 56M350 178Q360 120 400 84M440 116Q490 130 530 160', '#6b747b', 9),
    each([[350, 176, 1.5], [400, 84, 1.9], [378, 120, 1.6], [430, 122, 1.8], [480, 98, 1.6], [530, 160, 1.8], [486, 134, 1.5], [552, 60, 1.8], [300, 194, 1.5]], flower('#b9c0c6', '#6b747b')),
    at(120, 290, person({ hair: 'topknot', robe: cloth.white, trim: cloth.grey, looks: [1, -1], beard: ink.hair, hands: [[-20, -30], [46, -84]] }), 1.45),
    line('M184 172 216 140', ink.bark, 5), line('M212 144 222 134', ink.dark, 8), line('M272 262V286M372 262V286', '#93683f', 8), shape('M254 254H390V264H254Z', ink.wood),
    oval(322, 250, 36, 9, '#5d6f7a'), oval(322, 247, 27, 5, ink.dark),
  ],

  // 江畔独步寻花: deep red or pale red, which do you love more?
  'jiang-pan-du-bu-xun-hua': [
    sky(spring), sun(300, 60, 28, '#ffd98a'), ground(spring.far, 130, 112, 130), at(110, 148, tower(4, '#a9bdb9', '#f3efe6'), 0.5), water(spring, 142),
    ripples(spring.ripple, [60, 170, 60], [240, 186, 70], [110, 216, 50]), shape('M0 240C120 236 280 216 600 190V300H0Z', spring.near),
    at(400, 252, tree('#f0705c', petal.pale), 1.6), at(524, 262, tree(petal.pale, ink.white), 1.7), at(460, 280, tree('#f0705c', petal.pale), 0.9),
    at(230, 284, person({ hair: 'topknot', robe: cloth.sky, looks: [1, -1], beard: ink.hair, hands: [[-20, -30], [38, -70]] }), 1.3),
    drifting('#f0705c', [330, 270], [360, 284, -20], [300, 230, 30]), drifting(petal.pale, [480, 284], [420, 290, 20], [570, 284, -20]),
    each([[60, 276], [110, 286], [160, 274]], bloom(petal.white)),
  ],

  // 蜂: for whom do they work so hard, and for whom is it sweet?
  'feng-luo-yin': [
    sky(spring), peak(470, 210, 300, 110, spring.far), ground(spring.mid, 190, 176, 190), ground(spring.near, 230, 226, 230),
    line('M-10 40C60 50 120 60 170 40', ink.bark, 14), shape('M96 56C150 50 170 80 164 112 158 142 130 150 108 142 80 132 74 76 96 56Z', '#e9b04a'),
    line('M86 84Q122 94 164 86M82 108Q122 118 164 108M94 130Q124 138 152 130', '#c98a2e', 4), oval(124, 126, 9, 7, '#8a5a2e'),
    each([[240, 292, 2.6], [400, 290, 3], [520, 292, 2.6]], bloom(petal.rose)), each([[320, 292, 2.4], [466, 294, 2]], bloom('#c9a2e8')),
    at(400, 176, animal.bee, 1.6), at(256, 170, animal.bee, -1.3, 8), at(220, 90, animal.bee, -1.1, -12), at(510, 160, animal.bee, 1.2, -10),
    dashed('M370 150Q320 100 250 96', ink.white, 3, 1, 10),
  ],

  // 独坐敬亭山: the birds are gone, the cloud is gone, the mountain stays.
  'du-zuo-jing-ting-shan': [
    sky(summer), peak(400, 240, 400, 200, '#5cb5a0'), peak(270, 240, 240, 110, '#8fd0bd'), peak(560, 240, 220, 130, '#79c2b2'),
    each([[360, 110, 0.4], [430, 90, 0.4], [470, 140, 0.45], [330, 160, 0.45], [410, 170, 0.5]], fir('#2f9d84')), cloud(200, 70, 0.7),
    animal.flock('#5d6f7a', [70, 40], [96, 30], [120, 44]), ground(summer.near, 236, 236, 232), at(40, 262, pine(), 1.5),
    rock(160, 286, 1.6), at(160, 252, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, sits: true, away: true }), 1.25),
    grass(leaf.deep, [260, 276], [340, 286], [440, 276], [540, 286]),
  ],
}
