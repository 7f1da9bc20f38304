import type { Illustrations } from './index.ts'
import * as animal from './kit/animals.ts'
import { tower } from './kit/buildings.ts'
import { at, cloth, each, ink, leaf, line, petal, shape } from './kit/ink.ts'
import { cloud, drifting, grass, ground, light, mist, moon, peak, rings, ripples, sky, snowfall, stars, summit, sun, water } from './kit/land.ts'
import { head, person } from './kit/people.ts'
import { bloom, bud, grain, lotus, lotusLeaf, pad, pine, reeds, seedling, tree, twigs, willow } from './kit/plants.ts'
import { boat, hoe, kite, rod } from './kit/things.ts'

const { spring, summer, winter, dusk } = light

export const grades1to3: Illustrations = {
  // 江南: leaves of the lotus everywhere, and fish that play among them.
  'jiang-nan': [
    sky(summer), ground(summer.far, 92, 70, 96), water(summer, 104), ripples(summer.ripple, [60, 128, 50], [420, 122, 60]),
    each([[60, 170, 0.8], [520, 160, 0.8]], lotusLeaf(50)), at(400, 176, lotus(70), 0.8),
    at(250, 150, person({ hair: 'buns', robe: cloth.coral, sits: true, hands: [[-22, -34], [34, -22]], looks: [1, 1] }), 0.72), at(250, 156, boat()),
    at(140, 218, lotus(74)), at(96, 222, lotusLeaf(48)), at(470, 232, bud(56)), at(520, 238, lotusLeaf(60)), at(196, 240, pad()), at(420, 262, pad(leaf.fresh)),
    at(300, 226, animal.fish()), at(350, 264, animal.fish(cloth.sun), -0.9), at(256, 276, animal.fish(petal.rose), 0.8),
  ],

  // 悯农: he hoes at noon, and his sweat falls on the ground.
  'min-nong': [
    sky(summer), sun(470, 62, 34, summer.glow), ground(summer.far, 130, 110, 140), ground(leaf.lime, 160, 150, 166), ground('#d9b077', 214, 204, 214),
    line('M0 246C200 228 400 228 600 246M0 276C200 258 400 258 600 276', '#c39a60', 5),
    each([[40, 214], [90, 210], [140, 208], [430, 208], [480, 210], [530, 213], [580, 215]], grain()),
    at(280, 266, person({ hair: 'hat', robe: cloth.sky, looks: [1, 1], hands: [[16, -32], [32, -46]] }), 1.3), at(312, 218, hoe, 1.2),
    drifting(light.spring.water, [330, 166, 70], [342, 184, 70]), each([[60, 262], [120, 256], [460, 258], [530, 264]], seedling()),
  ],

  // 咏鹅
  'yong-e': [
    sky(spring), sun(520, 56, 26, spring.glow), ground(spring.far, 92, 110, 86), ground(spring.near, 132, 122, 128), water(spring, 142), ripples(spring.ripple, [40, 176, 60], [470, 186, 70], [120, 270, 60]),
    at(40, 0, twigs()), rings(280, 236, 110, '#ffffff'), at(274, 240, animal.goose, 1.5), line('M252 244l-10 14M292 244l-8 14', '#f28a3c', 7), at(462, 216, animal.goose, -0.85),
  ],

  // 春晓: asleep by the window, birds sing, and blossoms lie on the ground.
  'chun-xiao': [
    sky(spring), sun(74, 66, 26, '#ffd98a'), ground(spring.far, 150, 120, 150), ground(spring.near, 216, 206, 210),
    at(110, 236, tree(petal.rose, petal.white), 1.5), at(152, 120, animal.bird(cloth.sun), 0.9), at(58, 118, animal.bird(cloth.sky, cloth.navy), -0.8),
    shape('M300 96H600V250H300Z', ink.wall), shape('M262 104Q300 84 316 40H600V104Z', ink.roof), shape('M356 128H548V216H356Z', '#8fc7d8'),
    shape('M372 190h160v26h-160Z', cloth.white), at(420, 186, head({ hair: 'topknot', asleep: true }), 0.95, -70), shape('M440 216c0-28 20-38 56-36 30 2 44 14 44 36Z', cloth.mint),
    line('M356 128H548V216H356Z', ink.wood, 7), drifting(petal.rose, [60, 262], [96, 272, -20], [150, 256], [200, 270, 30], [236, 246, -10], [200, 190, 50], [226, 150, 10]),
  ],

  // 静夜思
  'jing-ye-si': [
    `<rect width="600" height="300" fill="#2c3a70"/>`, shape('M0 236H600V300H0Z', '#3d4a80'),
    shape('M326 34H520V186H326Z', '#4a62a6'), moon(446, 88, 32), stars([356, 62], [376, 120], [500, 150], [396, 54, 1.8]), line('M326 34H520V186H326ZM423 34V186', ink.wood, 8),
    shape('M300 236H470L400 300H200Z', '#8b9bd0'),
    shape('M40 210H250V252H40Z', '#7a4f35'), shape('M40 196H250V216H40Z', '#dfe3f5'), line('M46 250V270M244 250V270', '#7a4f35', 12), line('M40 120V210M40 128H66', '#7a4f35', 9),
    at(186, 212, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, sits: true, looks: [1, -1], beard: ink.hair }), 1.25),
  ],

  // 登鹳雀楼: the sun sinks behind the mountains, the Yellow River runs to the sea.
  'deng-guan-que-lou': [
    sky(dusk), sun(430, 96, 34, dusk.glow), summit(340, 160, 220, 90, dusk.far), summit(470, 160, 260, 74, dusk.mid), summit(580, 160, 180, 100, dusk.far),
    shape('M0 160H600V300H0Z', '#c9b98a'), shape('M600 160C480 164 470 190 380 196S240 226 250 300H600Z', '#f0c36a'), line('M560 184H500M480 214H400M540 240H450M400 262H320', '#ffe6ae', 4),
    shape('M0 214C90 206 190 220 214 300H0Z', '#6f9c7c'), at(120, 264, tower(3), 1.25),
  ],

  // 望庐山瀑布
  'wang-lu-shan-pu-bu': [
    sky(summer), sun(96, 62, 30, '#ffb27a'), peak(110, 256, 260, 166, summer.far), peak(520, 256, 280, 196, summer.far),
    shape('M200 300C210 160 230 34 300 22 330 18 350 40 372 40 430 44 470 170 480 300Z', leaf.full), shape('M200 300C210 160 230 34 300 22 270 90 290 200 260 300Z', leaf.deep),
    shape('M318 40H364C360 110 376 180 386 262H296C306 180 320 110 318 40Z', '#eefaff'), line('M332 60C332 120 326 180 320 240M350 60C350 120 358 180 364 240', '#a9ddf0', 5),
    mist(210, 60, 110, '#e5d8f5', 18), mist(380, 92, 120, '#e5d8f5', 18), mist(270, 78, 60, '#f3ecfb', 12),
    water(summer, 256), ground(leaf.fresh, 250, 330, 330), cloud(342, 278, 0.9), cloud(300, 284, 0.6), cloud(390, 284, 0.6), each([[420, 120, 0.5], [236, 150, 0.6], [446, 190, 0.6]], pine('#0b8f70')),
    at(96, 262, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, away: true, hands: [[-20, -30], [30, -70]] })),
  ],

  // 江雪
  'jiang-xue': [
    sky(winter), peak(90, 160, 240, 130, '#c3d9e6'), peak(270, 160, 220, 100, '#d2e4ee'), peak(470, 160, 300, 140, '#c3d9e6'),
    water(winter, 156), ripples('#ffffff', [60, 196, 60], [440, 190, 70], [100, 260, 50], [470, 262, 60]),
    at(290, 224, person({ hair: 'hat', robe: '#b08d57', sits: true, beard: '#ffffff', looks: [1, 1], hands: [[10, -30], [26, -34]] }), 1.1), at(318, 190, rod(70, -44, 110, 44)), at(290, 232, boat(), 1.25), snowfall(),
  ],

  // 村居
  'cun-ju': [
    sky(spring), cloud(440, 60, 0.8), ground(spring.far, 150, 120, 146), ground(spring.mid, 196, 176, 190), ground(spring.near, 236, 226, 232),
    at(84, 246, willow(), 1.45), at(220, 60, kite(32, 124)), at(372, 70, kite(42, 122, cloth.sun), 0.9),
    at(284, 270, person({ hair: 'buns', robe: cloth.coral, looks: [-1, -1], hands: [[-32, -86], [20, -30]] })), at(440, 262, person({ hair: 'short', robe: cloth.sky, looks: [-1, -1], hands: [[-32, -86], [20, -30]] }), 0.95),
    grass(leaf.full, [200, 268], [350, 280], [520, 270], [560, 250]),
  ],

  // 小儿垂钓
  'xiao-er-chui-diao': [
    sky(summer), ground(summer.far, 84, 104, 80), ground(summer.near, 124, 112, 120), water(summer, 134), ripples(summer.ripple, [330, 166, 50], [500, 180, 60], [420, 268, 60]),
    shape('M0 170C90 160 220 190 250 240S260 290 250 300H0Z', leaf.fresh), at(60, 196, tree(), 1.3), rings(400, 226, 30, '#ffffff'),
    at(196, 252, person({ hair: 'buns', robe: cloth.sun, trim: cloth.coral, sits: true, looks: [1, 1], hands: [[-46, -66], [30, -34]] }), 1.25), at(232, 210, rod(110, -62, 168, 16)),
    each([[118, 286], [158, 276], [236, 288], [20, 276]], reeds(leaf.deep, 6)), at(470, 240, animal.fish(), -0.9), at(520, 266, animal.fish(cloth.sun), -0.7), at(108, 270, bloom(petal.white)),
  ],
}
