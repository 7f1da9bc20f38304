import type { Illustrations } from './index.ts'
import * as animal from './kit/animals.ts'
import { cityWall, fence, house, hut, temple, wall } from './kit/buildings.ts'
import { at, cloth, disc, each, ink, leaf, line, petal, shape } from './kit/ink.ts'
import { cloud, crescent, drifting, grass, ground, light, milkyWay, moon, path, peak, rain, ripples, rock, sky, stars, summit, sun, water } from './kit/land.ts'
import { person } from './kit/people.ts'
import { bamboo, bloom, fir, flower, pine, reeds, seedling, tree, willow } from './kit/plants.ts'
import { boat, book, breeze, candle, houseboat, innFlag, lantern, loom, pick, table, umbrella } from './kit/things.ts'

const { spring, summer, autumn, dusk, rain: rainy, night } = light

export const grades4to6: Illustrations = {
  // 石灰吟: the stone is broken out of the mountain and burnt, and stays white.
  'shi-hui-yin': [
    sky(autumn), summit(120, 210, 300, 180, '#c3b9ac'), summit(300, 210, 280, 140, '#d3cabd'), summit(520, 210, 280, 170, '#b8ad9f'), ground('#cbb594', 200, 208, 196), shape('M340 258C340 170 370 130 420 130S500 170 500 258Z', '#a8705a'), line('M352 210H488M360 176H480M348 240H492M400 210V176M440 210V176M420 176V140', '#8f5a47', 4), shape('M390 258V226A30 30 0 0 1 450 226V258Z', '#5c3a2f'),
    shape('M396 258C392 236 410 236 408 214 422 224 420 236 428 226 446 240 446 250 444 258Z', '#f28a3c'), shape('M408 258C406 244 418 244 418 232 432 242 434 250 432 258Z', cloth.sun), cloud(432, 110, 0.5, '#eee6dc'), cloud(470, 76, 0.7, '#eee6dc'),
    at(150, 220, pick, 1.3), at(122, 270, person({ hair: 'hood', trim: cloth.sky, robe: cloth.earth, trousers: cloth.grey, looks: [1, 0], hands: [[10, -42], [26, -44]] }), 1.2), each([[220, 274, 0.9], [262, 284, 0.7], [186, 288, 0.6]], rock(0, 0, 1, '#fdfdfb')), each([[540, 280, 1], [580, 288, 0.8]], rock(0, 0, 1, '#fdfdfb')),
  ],

  // 泊船瓜洲: the south bank is green again; when will the moon light my way home?
  'bo-chuan-gua-zhou': [
    sky({ ...night, sky: '#4a5c98' }), stars([60, 40], [200, 30], [330, 60], [560, 90]), moon(460, 66, 30), peak(140, 150, 220, 70, '#5c74a5'), peak(280, 150, 240, 90, '#526a9c'), peak(430, 150, 240, 64, '#5c74a5'), water({ ...night, water: '#5a78b8' }, 146), ripples(night.ripple, [440, 170, 50], [430, 188, 66], [446, 206, 40]), ripples('#7f9ad0', [60, 190, 60], [540, 240, 50], [250, 280, 60]),
    shape('M0 214C80 206 160 236 190 300H0Z', '#3f9a7e'), at(70, 252, willow('#5cc09a', 10), 1.45), line('M190 262V220M190 230Q220 250 238 238', ink.bark, 5), at(330, 238, person({ hair: 'official', robe: cloth.grape, sits: true, looks: [1, -1], beard: ink.hair, hands: [[-20, -30], [34, -62]] }), 1.1), at(310, 250, boat(), 1.5),
  ],

  // 迢迢牵牛星: only one river is between them.
  'tiao-tiao-qian-niu-xing': [
    sky(night), stars([40, 40], [130, 30], [90, 110], [470, 40], [560, 80], [520, 150]), milkyWay, ground(night.near, 252, 290, 250), cloud(110, 284, 1.4, '#7d8cc4'), cloud(510, 286, 1.5, '#7d8cc4'),
    at(76, 256, person({ hair: 'lady', robe: petal.rose, looks: [1, 0], hands: [[-14, -40], [32, -48]] }), 1.15), at(156, 256, loom, 1.05), at(510, 258, animal.ox('#c98f52'), -0.85), at(414, 268, person({ hair: 'topknot', robe: cloth.sky, looks: [-1, 0], hands: [[-34, -70], [20, -30]] }), 1.1),
  ],

  // 寒食: petals fly all over the town, and at dusk the palace hands out candles.
  'han-shi': [
    sky(dusk), sun(90, 110, 30, dusk.glow), ground('#e9bfa4', 170, 160, 170), at(440, 214, temple('#e58a6c'), 1.7), ground('#d9b08c', 214, 212, 214), at(90, 244, willow('#6fb58f', 20), 1.6), at(560, 262, tree(petal.rose, petal.white), 1.4),
    at(262, 282, person({ hair: 'official', robe: cloth.green, looks: [1, 0], hands: [[-20, -30], [28, -56]] }), 1.15), at(296, 222, candle), at(344, 284, person({ hair: 'topknot', robe: cloth.grape, looks: [-1, 0], hands: [[-28, -50], [20, -30]] }), 1.1), at(312, 232, candle),
    drifting(petal.rose, [180, 60], [230, 110, -20], [300, 70, 40], [200, 170], [330, 130, -20], [150, 280], [480, 270, 30], [400, 60], [60, 280, -10], [270, 30, 20]), line('M300 200Q292 184 302 168 310 154 300 138', '#f4ece6', 4),
  ],

  // 十五夜望月: crows in the tree, dew on the osmanthus, and everybody looks at the moon.
  'shi-wu-ye-wang-yue': [
    sky(night), stars([60, 60], [260, 40], [560, 130], [330, 100]), moon(430, 80, 44), at(-10, 236, wall(620, '#aab3d6', 60)), shape('M0 236H600V300H0Z', '#8d9ac9'), at(110, 262, tree('#4f8a7d', '#ffd98a'), 2), at(62, 74, animal.crow, 0.9), at(160, 92, animal.crow, -0.9),
    at(330, 284, person({ hair: 'topknot', robe: cloth.white, trim: cloth.grape, looks: [1, -1], beard: ink.hair }), 1.25), drifting('#ffd98a', [140, 272], [190, 262], [80, 284], [220, 282]),
  ],

  // 长歌行: dew on the green garden, and the day waits for nobody.
  'chang-ge-xing': [
    sky(spring), sun(460, 80, 36, '#ffd25e'), ground(spring.far, 140, 120, 130), shape('M600 128C500 134 520 156 430 162S340 186 330 206H600Z', spring.water), ground(spring.near, 190, 200, 204), ground('#a5764a', 244, 236, 244),
    each([[40, 250, 1.6], [120, 246, 1.7], [200, 246, 1.6], [430, 246, 1.7], [510, 248, 1.6], [580, 252, 1.7]], seedling()), each([[70, 290, 2], [170, 290, 2], [460, 290, 2], [560, 292, 2]], seedling(leaf.full)), ...[[56, 204], [142, 200], [224, 206], [448, 202], [534, 206], [196, 238], [486, 236], [98, 240]].map(([x, y]) => disc(x!, y!, 5, '#e6f7fc')),
    at(316, 284, person({ hair: 'buns', robe: cloth.coral, sits: true, looks: [0, 1], hands: [[-18, -30], [18, -30]] }), 1.3), at(316, 258, book, 1.15),
  ],

  // 马诗: sand like snow, the moon like a hook, and a horse that longs to run.
  'ma-shi': [
    sky(night), stars([70, 50], [190, 90], [300, 40], [540, 110]), crescent(450, 70, 1.2), summit(120, 190, 280, 90, '#53639c'), summit(330, 190, 320, 120, '#495a93'), summit(530, 190, 260, 80, '#53639c'), ground('#dfe3f0', 190, 172, 186), ground('#cbd2e6', 226, 240, 216), ground('#b9c2dc', 280, 262, 272),
    at(270, 262, animal.horse('#a8583c', '#4a2c22'), 1.75), line('M336 96 356 116 334 124M356 116 376 120', cloth.sun, 5), line('M60 246H150M40 262H120M90 230H160', '#f4f6fc', 5),
  ],

  // 竹石: its roots stand in the broken rock, let the wind come from where it will.
  'zhu-shi': [
    sky(summer), peak(480, 280, 320, 150, summer.far), peak(330, 290, 240, 90, summer.mid), ground(summer.near, 270, 268, 256), shape('M0 300V170L40 140 96 150 130 190 190 180 240 220 300 230 330 300Z', '#a3b0b5'), shape('M0 300V220L60 200 110 240 180 224 230 262 250 300Z', '#8b999f'), line('M40 140 62 200M130 190 110 240M190 180 180 224M240 220 230 262', '#76858c', 4),
    at(70, 150, bamboo(190), 1, 10), at(112, 172, bamboo(170), 1, 15), at(160, 190, bamboo(190), 1, 12), at(214, 206, bamboo(150), 1, 18), line('M70 150l-14 20M70 150l6 22M112 172l-8 20M160 190l-12 18M160 190l10 20M214 206l-8 20M214 206l14 16', '#007a60', 4), at(410, 90, breeze(), 1.3), at(500, 160, breeze(), 0.9), drifting(leaf.full, [330, 110], [360, 60, -20], [470, 60, 40]),
  ],

  // 采薇: willows when he left, snow when he comes back.
  'cai-wei': [
    sky(spring), shape('M316 0H600V300H270Z', '#b3cddd'), ground(spring.mid, 180, 170, 180), shape('M296 170C400 158 500 166 600 176V300H270Z', ink.snow), at(100, 250, willow(leaf.fresh, 8), 1.6), at(216, 280, person({ hair: 'topknot', robe: cloth.coral, looks: [-1, 0], hands: [[-34, -72], [20, -30]] }), 1.1), grass(leaf.full, [40, 276], [150, 284]), at(50, 290, bloom(petal.coral)),
    at(530, 220, fir('#5f8f95'), 1.3), at(480, 210, fir('#76a3a8'), 1), at(568, 250, fir('#5f8f95'), 1.5), at(400, 282, person({ hair: 'hood', trim: '#8aa0ae', robe: cloth.earth, beard: '#a9b3ba', looks: [-1, 1], hands: [[-10, -36], [26, -40]] }), 1.1), line('M430 284V214', ink.bark, 5), ...[[340, 40], [380, 90], [430, 50], [480, 120], [530, 60], [570, 130], [350, 150], [450, 170], [510, 170], [590, 40], [330, 230], [460, 250], [500, 290]].map(([x, y]) => disc(x!, y!, 4, ink.white)),
  ],

  // 送元二使安西: one more cup before he goes.
  'song-yuan-er-shi-an-xi': [
    sky(spring), ground(spring.far, 140, 120, 140), at(90, 214, house({ roof: '#6b8f8a' }), 1.3), at(178, 216, innFlag, 1.1), ground(spring.near, 210, 214, 200), path('M360 300C420 260 560 250 600 214V244C570 270 480 280 450 300Z'), at(512, 250, willow(leaf.fresh, 8), 1.55), at(310, 284, table, 1.25), at(232, 284, person({ hair: 'official', robe: cloth.green, sits: true, looks: [1, 0], beard: ink.hair, hands: [[-20, -26], [38, -52]] }), 1.2), at(390, 284, person({ hair: 'topknot', robe: cloth.sky, sits: true, looks: [-1, 0], beard: ink.hair, hands: [[-38, -50], [20, -26]] }), 1.2),
    shape('M271 212h14l-3 10h-8ZM338 214h14l-3 10h-8Z', ink.white), grass(leaf.full, [40, 270], [140, 284], [560, 286]),
  ],

  // 春夜喜雨: the paths are black under the clouds, only a boat has light.
  'chun-ye-xi-yu': [
    sky({ ...night, sky: '#2d3a70' }), cloud(120, 60, 1.1, '#465490'), cloud(300, 50, 1.3, '#3d4a84'), cloud(500, 66, 1.2, '#465490'), ground('#33487a', 140, 126, 140), water({ ...night, water: '#3c5090' }, 150), disc(330, 166, 60, '#50619f'), at(300, 190, houseboat('#7a5640'), 1.3), at(352, 172, lantern('#ffb13d'), 0.8), ripples('#ffd66e', [310, 206, 44], [318, 222, 30], [324, 238, 18]),
    shape('M0 206C90 200 170 240 200 300H0ZM600 200C510 200 430 240 400 300H600Z', '#2c5a5c'), at(76, 250, tree('#3a7a70', petal.rose), 1.5), at(540, 256, tree('#3a7a70', petal.rose), 1.5), each([[140, 288, 1.1], [180, 292, 1], [440, 290, 1.1], [480, 280, 1.2]], bloom(petal.rose)), rain('#9fb4e0', 40),
  ],

  // 早春呈水部张十八员外: the grass is green from far away, and gone when you come near.
  'zao-chun-cheng-shui-bu-zhang-shi-ba-yuan-wai': [
    sky(rainy), ground('#cfe3c9', 150, 130, 150), at(470, 172, cityWall, 1.2), ground('#bfe0b4', 190, 170, 184), path('M170 300C250 250 400 210 462 176H478C450 230 360 260 340 300Z', '#e6e1d0'), at(90, 246, willow('#a5d49a', 6), 1.5), at(556, 250, willow('#a5d49a', 6), 1.2), grass('#8cc98c', [40, 262], [150, 280], [190, 250], [420, 260], [460, 280], [510, 270], [380, 230, 0.7], [240, 220, 0.7], [320, 200, 0.6]),
    at(280, 232, umbrella(cloth.sun), 1.35), at(262, 288, person({ hair: 'topknot', robe: cloth.grape, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [16, -50]] }), 1.15), rain('#ffffff', 26),
  ],

  // 江上渔者: look at that little boat, up and down in the waves.
  'jiang-shang-yu-zhe': [
    sky(rainy), cloud(130, 50, 1, '#eef3f5'), cloud(470, 46, 1.1, '#eef3f5'), ground(rainy.far, 120, 104, 120), shape('M0 150H600V300H0Z', '#6fa3c7'), shape('M0 176Q60 130 120 170T240 170 360 170 480 170 600 176V300H0Z', '#5b93bd'), at(300, 176, person({ hair: 'hat', robe: cloth.earth, looks: [-1, 1], hands: [[-34, -46], [10, -40]] }), 1.05, -10), line('M264 130 220 212', '#dfe8eb', 2.5), at(306, 184, boat(), 1.35, -10),
    shape('M0 226Q50 176 110 214T230 216 350 214 470 216 600 214V300H0Z', '#4a82ad'), line('M30 208Q60 180 100 208M250 210Q290 184 330 206M480 210Q520 186 560 206', '#ffffff', 5), shape('M0 270Q60 236 120 262T240 262 360 262 480 262 600 266V300H0Z', '#3d729c'), line('M140 262Q170 240 210 260M390 262Q420 240 460 260', '#ffffff', 5), at(190, 254, animal.fish('#dfe8eb'), 0.9, -30),
  ],

  // 游园不值: the gate stays closed, but a branch of red apricot leans over the wall.
  'you-yuan-bu-zhi': [
    sky(spring), at(60, 250, wall(560, '#fff6e4', 110)), shape('M0 250H600V300H0Z', spring.near), shape('M130 112Q150 104 162 84H278Q290 104 310 112V122H130Z', ink.roof), shape('M152 122H288V250H152Z', '#a8683a'), line('M220 122V250', '#7a4a28', 4), disc(210, 190, 5, cloth.sun), disc(230, 190, 5, cloth.sun), at(540, 170, tree('#7ac8a0'), 1.3),
    line('M600 96C520 104 470 130 400 128M520 106Q480 70 440 74M460 126Q440 160 410 172', ink.bark, 8), each([[400, 128, 1.6], [440, 74, 1.7], [480, 84, 1.4], [430, 124, 1.5], [470, 124, 1.7], [520, 104, 1.6], [410, 172, 1.5], [440, 150, 1.3], [560, 98, 1.5], [500, 130, 1.2]], flower('#ee5a45')),
    at(96, 286, person({ hair: 'topknot', robe: cloth.sky, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [44, -64]] }), 1.2), drifting('#7ab88c', [200, 270], [250, 280], [170, 286], [300, 276]), grass(leaf.full, [360, 276], [460, 284], [560, 274]),
  ],

  // 卜算子: the water is a glance, the hills are eyebrows, and he goes to where they meet.
  'bu-suan-zi-song-bao-hao-ran-zhi-zhe-dong': [
    sky(spring), peak(250, 134, 230, 70, spring.mid), peak(440, 134, 230, 70, spring.mid), ground(spring.far, 128, 118, 128), water(spring, 130), ripples(spring.ripple, [200, 160, 70], [420, 156, 60], [470, 262, 70], [300, 274, 60]), at(390, 212, person({ hair: 'topknot', robe: cloth.white, trim: cloth.sky, looks: [-1, 0], hands: [[-34, -74], [20, -30]] }), 1), at(390, 218, boat(), 1.35),
    shape('M0 196C90 190 200 220 230 300H0Z', spring.near), at(60, 232, willow(leaf.fresh, 8), 1.4), at(160, 278, person({ hair: 'official', robe: cloth.grape, looks: [1, 0], beard: ink.hair, hands: [[-20, -30], [36, -78]] }), 1.15), each([[40, 286], [90, 292], [210, 290]], bloom(petal.coral)), shape('M600 190C560 190 520 210 510 240 540 250 580 250 600 246Z', spring.near), at(566, 222, tree(petal.rose, petal.white), 0.9),
  ],

  // 浣溪沙: the stream before the door flows west, so nobody is too old.
  'huan-xi-sha': [
    sky(rainy), peak(430, 190, 340, 120, rainy.far), ground(rainy.mid, 180, 172, 184), at(490, 186, hut(), 0.95), shape('M600 200C500 206 420 214 330 250 290 266 270 284 264 300H440C470 270 530 250 600 246Z', '#8fc7dc'), line('M560 220Q500 224 460 240M430 264Q390 276 370 292', '#ffffff', 4), path('M40 300C80 260 180 230 260 196H290C220 236 150 264 130 300Z', '#efe3c4'),
    at(50, 232, pine(), 1.5), at(220, 204, pine(), 0.9), at(196, 282, person({ hair: 'topknot', hairColour: '#e9edf0', robe: cloth.sky, looks: [1, 0], beard: '#ffffff', hands: [[-20, -30], [30, -52]] }), 1.2), line('M232 284V200', ink.bark, 5), at(258, 106, animal.bird('#8a9aa6', '#5d6f7a'), 0.9), each([[310, 270], [340, 256], [400, 232], [470, 290], [520, 274]], reeds('#4fae86', 4)), rain('#ffffff', 20),
  ],

  // 清平乐: only the oriole knows where spring has gone, and it flies over the roses.
  'qing-ping-yue': [
    sky(summer), cloud(130, 60, 0.9), ground(summer.far, 150, 130, 150), ground(summer.near, 226, 220, 226), at(250, 256, fence(350), 1.9), ...[[270, 216], [320, 196], [380, 214], [440, 194], [500, 212], [560, 196], [600, 220]].map(([x, y]) => disc(x!, y!, 38, '#2fa583')), each([[260, 200, 1.5], [300, 222, 1.6], [330, 180, 1.6], [372, 206, 1.7], [410, 232, 1.4], [436, 176, 1.7], [470, 208, 1.6], [510, 190, 1.6], [548, 220, 1.6], [566, 178, 1.5]], flower(petal.rose)),
    at(360, 104, animal.oriole, 1.5), line('M250 100H310M270 116H316', '#ffffff', 4), at(120, 284, person({ hair: 'topknot', robe: cloth.sky, looks: [1, -1], beard: ink.hair, hands: [[-20, -30], [38, -78]] }), 1.3), drifting(petal.rose, [220, 266], [280, 280, -20], [400, 276], [200, 150, 30], [60, 280]),
  ],
}
