import type { Illustrations } from './index.ts'
import * as animal from './kit/animals.ts'
import { bridge } from './kit/buildings.ts'
import { at, cloth, disc, each, ink, leaf, line, oval, petal, shape } from './kit/ink.ts'
import { cloud, drifting, grass, ground, light, moon, peak, rain, rings, ripples, rock, sky, stars, sun, water } from './kit/land.ts'
import { head, person } from './kit/people.ts'
import { bloom, lotusLeaf, pad, seedling, tree } from './kit/plants.ts'
import { breeze, satchel, umbrella } from './kit/things.ts'

const { spring, summer, autumn, dawn, dusk, rain: rainy, night } = light

/** For whatever speaks in a story. */
const face = `${disc(-8, 0, 3, ink.hair)}${disc(8, 0, 3, ink.hair)}${line('M-5 7q5 5 10 0', ink.hair, 2.6)}${disc(-15, 6, 4, ink.cheek)}${disc(15, 6, 4, ink.cheek)}`
const sleepingFace = `${line('M-12 0q4 4 8 0M4 0q4 4 8 0', ink.hair, 2.8)}${line('M-4 9q4 3 8 0', ink.hair, 2.4)}${disc(-17, 6, 4, ink.cheek)}${disc(17, 6, 4, ink.cheek)}`
/** A young plant that has something to say. */
const sprout = `${line('M0-12V-28', leaf.full, 4)}${seedling(leaf.full)}${disc(0, -38, 14, '#a5e08a')}${at(0, -40, face, 0.62)}`
const raindrop = `${shape('M0-38C12-18 21-8 21 5A21 21 0 0 1-21 5C-21-8-12-18 0-38Z', '#5fb8ea')}${at(0, 1, face, 0.8)}`
const note = line('M0 0V-20L12-23V-3', ink.white, 3.5) + disc(-3, 0, 4, ink.white) + disc(9, -3, 4, ink.white)

const snail = `${shape('M-52 0C-44-14 14-10 28-18 30-38 36-48 46-48 60-48 62-34 56-20 50-4 42 0 28 0Z', '#f0cf9c')}${line('M42-44 37-64M51-45 58-62', '#f0cf9c', 5)}${disc(37, -66, 4, ink.dark)}${disc(58, -64, 4, ink.dark)}${line('M46-30q5 4 9-1', ink.hair, 2.6)}
  ${disc(-6, -34, 30, '#e08a4c')}${line('M-4-34C4-42 10-30 2-24-10-18-20-30-14-42-4-56 18-48 16-30', '#b5652f', 4.5)}`

const seed = `${line('M0 0V-18M0-18-16-30M0-18 16-30M0-18-6-36M0-18 6-36M-19-28Q0-44 19-28', ink.white, 2.4)}${oval(0, 4, 3, 6.5, '#8a6240')}`
const dandelion = `${line('M0 0Q-6-50 0-96', leaf.full, 5)}${shape('M0-4C-20-30-44-26-52-12-34-14-18-2 0-2ZM0-4C20-34 40-30 50-18 32-18 18-4 0-2Z', leaf.full)}<circle cy="-100" r="35" fill="#fff" opacity=".4"/>${Array.from({ length: 12 }, (_, index) => `<g transform="translate(0-100) rotate(${index * 30})">${line('M0-6V-26M0-26-7-33M0-26 7-33M0-26V-36', ink.white, 2.4)}</g>`).join('')}${disc(0, -100, 8, '#c9a068')}`

const ant = `${line('M-10-7-15 0M-2-6-3 0M5-7 10 0M13-17Q16-26 23-26M9-18Q9-28 15-31', ink.hair, 2.6)}${oval(-15, -10, 11, 7.5, '#6b4632')}${disc(-1, -10, 5.5, '#6b4632')}${disc(10, -13, 8, '#6b4632')}${disc(13, -14, 2.4, ink.white)}`

const ginkgo = `${line('M0 0Q1 8-3 15', '#d9972b', 3)}${shape('M0 2C-6-10-22-12-25-25-17-34-6-33 0-26 6-33 17-34 25-25 22-12 6-10 0 2Z', '#ffc53d')}${line('M0-2V-20M-2-6-13-21M2-6 13-21', '#eaa82c', 1.8)}`

const paperBoat = `${shape('M-24-16 0-48 24-16Z', '#e3edf3')}${shape('M-46-22 0-12 46-22 30 8H-30Z', ink.white)}${line('M-13-3h6M-10-6v7M-2-5h9M3-5q0 5-4 7M12-4h6M15-6v8', cloth.coral, 2)}`

const passerBy = (x: number, y: number, size: number, canopy: string, figure: Parameters<typeof person>[0]) =>
  at(x + 25 * size, y - 46 * size, umbrella(canopy), size * 1.3) + at(x, y, person({ ...figure, hands: [[-20, -30], [25, -46]] }), size)

/** The same child with its shadow, which reaches `length` to the left. */
const withShadow = (x: number, length: number, looks: number) =>
  `${oval(x - length / 2, 268, Math.abs(length) / 2 + 14, 7, '#3f7f74')}${at(x, 268, person({ hair: 'short', robe: cloth.sun, trousers: cloth.navy, looks: [looks, 0], hands: [[-24, -34], [24, -34]] }), 1.05)}`

/** Texts of the books for reading beside the lessons of grades 1 to 3. */
export const stories1to3: Illustrations = {
  // 小雨点的脚步: the leaf of the lotus is a slide, and the fish sing below it.
  'xiao-yu-dian-de-jiao-bu': [
    sky(rainy), ground(rainy.far, 90, 76, 94), water(rainy, 106), rain('#ffffff', 26), each([[60, 150, 0.7], [540, 146, 0.7]], lotusLeaf(40)),
    oval(236, 264, 24, 6, '#d3e3ea'), line('M236 262Q232 200 246 156', leaf.deep, 9), shape('M120 128C150 96 300 102 372 176 330 192 280 190 246 166 200 176 140 168 120 128Z', leaf.full), line('M246 166 150 130M246 166 250 118M246 166 350 174', leaf.deep, 4),
    at(276, 112, raindrop, 1.15, 20), at(196, 50, raindrop, 0.8), at(96, 84, raindrop, 0.65),
    rings(412, 226, 44, '#ffffff'), at(412, 214, raindrop, 0.9), at(490, 256, animal.fish(), -1.3), at(340, 262, animal.fish(cloth.sun), 1.2), at(540, 214, note), at(304, 226, note, 0.9),
    at(110, 274, pad(), 1.2), at(576, 284, pad(leaf.fresh)),
  ],

  // 蜗牛去看花: the flowers are over, but the tree is full of red fruits.
  'wo-niu-qu-kan-hua': [
    sky(summer), sun(80, 62, 28, '#ffd25e'), ground(summer.far, 190, 150, 110), shape('M0 268C160 262 330 214 440 196 510 186 560 188 600 190V300H0Z', summer.mid),
    at(470, 214, tree(), 1.75), each([[412, 84], [440, 116], [470, 60], [500, 96], [528, 78], [468, 128], [520, 124], [430, 60], [496, 44]], disc(0, 0, 9, '#e9503c') + line('M0-8Q1-13 5-15', ink.bark, 2.5)),
    at(250, 254, snail, 1.5, -14), line('M40 282Q110 280 166 272', '#d7f3e6', 5), grass(leaf.full, [70, 266], [390, 250], [540, 236], [470, 284], [330, 290]), at(566, 276, disc(0, -7, 9, '#e9503c')),
    drifting(petal.pale, [370, 232], [410, 250, -20], [350, 262, 40], [520, 262]),
  ],

  // 谁先知道春天: the ice has gone, the grass has come, and the wind has told them both.
  'shui-xian-zhi-dao': [
    sky(spring), sun(70, 56, 26, '#ffd98a'), ground(spring.far, 120, 104, 124), ground(spring.mid, 160, 150, 160),
    at(300, 70, breeze(), 1.25), at(452, 84, cloud(0, 18, 1.15)), at(452, 74, face, 1.15),
    shape('M0 200C120 186 220 214 330 206S520 186 600 200V300H0Z', spring.water), shape('M34 236 96 226 128 240 110 256 50 258ZM470 262 530 250 566 264 540 282 486 280ZM196 278 240 270 262 282 236 294Z', ink.white),
    at(316, 244, face, 1.4), ripples('#ffffff', [180, 232, 50], [400, 234, 50]),
    at(126, 202, sprout, 1.75), at(200, 204, seedling(), 1.3), at(54, 198, seedling(), 1.2), at(520, 190, seedling(leaf.full), 1.5), at(566, 192, seedling(), 1.2),
  ],

  // 小书包睡着了: everything is in its place, and the satchel may sleep.
  'xiao-shu-bao': [
    shape('M0 0H600V300H0Z', '#fdeccb'), shape('M0 250H600V300H0Z', '#e3b47c'), shape('M400 30H560V140H400Z', '#8f9fd8'), disc(516, 70, 18, '#ffe49a'), line('M400 30H560V140H400ZM480 30V140', ink.plank, 8),
    shape('M40 196H420V212H40Z', ink.plank), line('M66 212V274M394 212V274', ink.wood, 12),
    ...[[cloth.coral, 92], [cloth.sky, 84], [cloth.green, 96], [cloth.sun, 80]].map(([colour, width], index) => shape(`M${112 - Number(width) / 2} ${182 - index * 14}h${width}v13h-${width}Z`, String(colour))),
    line('M188 166 182 138M198 166V132M208 166 214 140', cloth.coral, 5), shape('M180 160H216L212 196H184Z', cloth.mint),
    shape('M366 148H394V196H366ZM370 136H390V148H370Z', cloth.sky), line('M368 166H392', ink.white, 5),
    line('M266 112Q290 82 314 112', '#b5523f', 9), shape('M238 196C230 180 230 130 240 116 262 98 318 98 340 116 350 130 350 180 342 196Z', cloth.coral), shape('M236 128C250 100 330 100 344 128V146Q290 160 236 146Z', '#d95e4b'), shape('M258 166H322V190H258Z', '#d95e4b'), at(290, 134, sleepingFace, 1.15),
    line('M352 92h12l-12 14h12M372 66h16l-16 18h16', '#b98a5c', 3.5),
    at(500, 282, person({ hair: 'short', robe: cloth.green, trousers: cloth.navy, looks: [-1, 0], hands: [[-32, -56], [20, -30]] }), 1.3),
  ],

  // 小河里的月亮: it waits without moving, and the moon is round again.
  'xiao-he-li-de-yue-liang': [
    sky(night), stars([60, 40], [170, 70], [420, 36], [540, 60]), moon(300, 42, 24), ground(night.mid, 96, 84, 98), water(night, 112),
    oval(300, 206, 62, 40, '#5f78bd'), oval(300, 206, 46, 29, '#ffe49a'), at(164, 220, animal.fish(), 1.5),
    ripples('#7f93d0', [60, 150, 60], [470, 160, 70], [420, 262, 80], [60, 274, 60]), grass('#4d8a92', [520, 290, 2], [560, 296, 2.2]),
  ],

  // 蒲公英的小伞: one lands on the hill, one by the river, and one in our flower pot.
  'pu-gong-ying-de-san': [
    sky({ ...spring, sky: '#a9dcf0' }), ground('#7fcfb0', 130, 96, 130), shape('M0 176C120 160 230 170 330 190S520 206 600 190V300H0Z', spring.near), shape('M270 300C300 250 270 236 320 218 366 204 416 206 456 200 430 214 392 228 386 250S400 284 396 300Z', spring.water),
    at(110, 282, dandelion, 1.5), at(196, 96, seed, 1.2, 14), at(262, 60, seed, 1.1, 20), at(330, 118, seed, 1.15, 8), at(250, 156, seed, 1.1), at(404, 74, seed, 1, 18),
    shape('M470 118H600V300H470Z', ink.wall), shape('M500 140H600V216H500Z', '#8fc7d8'), line('M500 140H600M500 140V216', ink.wood, 7), shape('M486 216H600V228H486Z', ink.wood),
    shape('M520 184H572L564 216H528Z', '#d9744c'), shape('M516 178H576V190H516Z', '#c4623c'), at(546, 170, seed, 1.2),
  ],

  // 影子朋友: long in the morning, small at noon, and long again on the way home.
  'ying-zi-peng-you': [
    shape('M0 0H200V300H0Z', dawn.sky), shape('M200 0H400V300H200Z', summer.sky), shape('M400 0H600V300H400Z', dusk.sky), sun(172, 196, 22, dawn.glow), sun(300, 44, 26, '#ffc53d'), sun(428, 196, 22, dusk.glow),
    shape('M0 200H200V300H0Z', dawn.near), shape('M200 200H400V300H200Z', summer.mid), shape('M400 200H600V300H400Z', '#a9a07e'),
    withShadow(114, 86, 1), withShadow(300, 0, 0), withShadow(486, -86, -1), line('M200 0V300M400 0V300', ink.white, 8),
  ],

  // 雨伞开花了: umbrellas bloom at the school gate, and two walk under one of them.
  'kai-hua-de-yu-san': [
    sky(rainy), ground(rainy.far, 130, 120, 130), shape('M150 84H450V200H150Z', ink.wall), shape('M136 62H464V88H136Z', cloth.coral), shape('M178 112h54v40h-54ZM368 112h54v40h-54Z', '#8fb9cf'), shape('M264 116H336V200H264Z', '#8fb9a8'), line('M300 116V200', ink.wall, 4),
    ground('#9fb8b4', 200, 196, 200), rain(),
    passerBy(50, 262, 1.05, cloth.coral, { hair: 'lady', robe: cloth.rose, trousers: cloth.grey, looks: [1, 0] }),
    passerBy(188, 250, 1, cloth.sun, { hair: 'short', hairColour: '#e9edf0', beard: '#ffffff', robe: cloth.earth, trousers: cloth.grey, looks: [1, 0] }),
    passerBy(512, 256, 0.95, cloth.sky, { hair: 'plaits', robe: cloth.mint, trousers: cloth.navy, looks: [-1, 0] }),
    at(364, 226, umbrella(cloth.grape), 1.75), at(326, 286, person({ hair: 'buns', robe: cloth.coral, trousers: cloth.navy, looks: [1, 0], hands: [[-20, -30], [36, -56]] })), at(398, 286, person({ hair: 'short', robe: cloth.green, trousers: cloth.grey, looks: [-1, 0] })),
  ],

  // 蚂蚁的窗帘: rice, crumbs, and a petal that will be a curtain.
  'ma-yi-de-chuang-lian': [
    sky(dusk), sun(90, 128, 30, dusk.glow), ground(dusk.far, 140, 130, 140), ground('#a9b27e', 176, 170, 176), ground('#c9a572', 222, 226, 222),
    at(486, 272, person({ hair: 'plaits', robe: cloth.sky, trousers: cloth.coral, sits: true, looks: [-1, 1], hands: [[-30, -30], [16, -30]] }), 1.5),
    at(60, 268, ant, 1.7), oval(62, 226, 15, 7, '#fffdf6', -10), at(146, 274, ant, 1.7), shape('M118 232 130 210 158 208 168 228 156 240 126 242Z', '#eec27e'), at(232, 270, ant, 1.7), oval(234, 228, 15, 7, '#fffdf6', 8),
    at(330, 282, ant, 1.35), shape('M292 246C284 210 316 190 346 200 376 212 370 246 340 250 320 252 304 254 292 246Z', petal.rose), line('M304 244Q320 220 346 212', petal.pale, 3.5),
    grass(leaf.full, [30, 216, 1.5], [200, 206, 1.3], [392, 210, 1.4], [584, 226, 1.6]),
  ],

  // 银杏树的信: golden letters for the old man, for the child, and for next spring.
  'yin-xing-shu-de-xin': [
    sky(autumn), ground(autumn.far, 170, 160, 170), ground(autumn.mid, 226, 220, 226), at(290, 262, tree('#ffc53d'), 2.1), each([[240, 100], [290, 56], [340, 104], [262, 140], [320, 146], [300, 100]], at(0, 0, ginkgo, 0.7)),
    shape('M0 70H150V244H0Z', ink.wall), shape('M0 40H150L176 76H0Z', ink.roof), shape('M30 108H120V186H30Z', '#a5714a'), at(74, 160, head({ hair: 'short', hairColour: '#e9edf0', beard: '#ffffff', looks: [1, 0] }), 1.2), line('M30 108H120V186H30Z', ink.wood, 7), shape('M20 186H130V198H20Z', ink.wood), at(112, 186, ginkgo, 0.8, 30),
    at(428, 272, satchel(cloth.sky), 2), at(440, 282, person({ hair: 'plaits', robe: cloth.coral, trousers: cloth.navy, looks: [-1, -1], hands: [[-32, -74], [22, -30]] }), 1.25),
    at(420, 240, ginkgo, 0.75, -20), at(190, 96, ginkgo, 0.9, 40), at(212, 180, ginkgo, 0.9, -30), at(402, 90, ginkgo, 0.9, -20), at(500, 130, ginkgo, 0.9, 20), at(330, 272, ginkgo, 1.1, 80), at(550, 274, ginkgo, 0.9, -70), at(196, 280, ginkgo, 0.9, 60),
  ],

  // 问路的小河: the grass knows the way: where the land is low.
  'wen-lu-de-xiao-he': [
    sky(summer), cloud(420, 50, 0.8), peak(90, 170, 280, 130, summer.far), peak(230, 170, 240, 90, summer.mid), shape('M440 152H600V300H440Z', '#4f9fd6'), line('M470 176h40M540 190h40M520 216h50M500 166h30', '#ffffff', 4),
    shape('M0 160C120 150 280 150 440 152 470 170 480 200 500 224 520 250 540 280 550 300H0Z', summer.near),
    shape('M108 62C112 58 116 58 120 62 124 110 170 140 210 160 260 186 330 180 400 190 450 196 480 200 510 214L530 262C470 240 400 244 330 240 230 236 150 210 124 160 110 130 108 100 108 62Z', '#7fd0ee'), at(300, 212, face, 1.5), line('M380 206h40M424 222h40M196 190l22 12', '#ffffff', 4),
    rock(70, 232, 1.1), at(226, 156, tree(), 0.75), at(374, 298, sprout, 1.3), at(318, 294, seedling(), 1.1), at(430, 294, seedling(), 1.1), grass(leaf.deep, [150, 280], [230, 270], [40, 284]),
  ],

  // 燕子的旧房子: it has come back, and mends the corner of its nest.
  'yan-zi-de-jiu-fang-zi': [
    sky(spring), ground(spring.far, 170, 160, 150), ground(spring.near, 240, 236, 240), shape('M0 52H390V252H0Z', ink.wall), shape('M0 0H400L440 56H0Z', ink.roof), line('M0 56H436', ink.bark, 9), shape('M40 120H140V252H40Z', '#b5523f'), line('M90 120V252', '#8c3c2e', 4), disc(80, 190, 4, cloth.sun), disc(100, 190, 4, cloth.sun),
    shape('M222 62H338C336 104 310 122 280 122S224 104 222 62Z', '#b98a5c'), shape('M304 62H338C337 84 328 100 316 110 308 96 300 80 304 62Z', '#8a5f3c'), each([[246, 78], [268, 92], [288, 76], [262, 108], [290, 104]], oval(0, 0, 7, 4, '#a5764a')),
    at(388, 112, animal.swallow, -1.5), disc(340, 112, 5.5, '#8a5f3c'), at(540, 92, animal.swallow, -0.8),
    at(478, 284, person({ hair: 'lady', hairColour: '#cfd5da', robe: cloth.grape, trim: cloth.rose, trousers: cloth.navy, looks: [-1, -1], hands: [[-34, -72], [20, -30]] }), 1.2), at(552, 286, person({ hair: 'short', robe: cloth.sun, trousers: cloth.grey, looks: [-1, -1], hands: [[-26, -36], [22, -30]] }), 0.95),
    at(240, 276, bloom(petal.coral)), at(280, 284, bloom(petal.white)), grass(leaf.full, [190, 280], [340, 280]),
  ],

  // 纸船: the brook carries it past the stone and under the bridge.
  'zhi-chuan': [
    sky(summer), sun(530, 54, 26, '#ffd25e'), ground(summer.far, 110, 96, 112), ground(summer.mid, 136, 130, 136), shape('M190 300C210 250 306 240 332 200 334 172 340 160 390 152 420 146 430 140 436 133H456C452 156 420 172 418 200 420 240 480 260 500 300Z', summer.water),
    at(376, 204, bridge(), 1.02), rock(436, 272, 0.85), line('M350 230h40M250 288h50M380 290h40', '#ffffff', 4), at(320, 262, paperBoat, 1.15, -5),
    at(70, 262, person({ hair: 'short', robe: cloth.sky, trousers: cloth.earth, looks: [1, 0], hands: [[-20, -30], [32, -50]] }), 1.45), at(146, 244, person({ hair: 'short', robe: cloth.coral, trousers: cloth.navy, looks: [1, 0], hands: [[-26, -46], [34, -78]] }), 0.95),
    at(540, 214, tree(), 1.05), grass(leaf.full, [20, 284], [240, 190], [200, 176], [560, 276]), at(530, 290, bloom(petal.white)),
  ],
}
