/*
 * Draws the pictures of the story texts as lists of SVG strings, in a space 600 wide and 300 high
 * where later strings cover earlier ones. Some stories have two scenes, one under the plain key
 * and one under the same key with a number after a slash, and both must stay distinct. Small
 * speaking or drifting things are constants with an origin of their own, which the scenes reuse at
 * many sizes. Faces are mostly a separate layer, laid over water, ice, cloud or stone after it is
 * painted. The helpers withShadow and passerBy keep a figure and what belongs to it in step.
 */
import type { Illustrations } from './index.ts'
import * as animal from './kit/animals.ts'
import { bridge, house } from './kit/buildings.ts'
import { at, cloth, disc, each, faint, ink, leaf, line, oval, petal, shape } from './kit/ink.ts'
import { cloud, drifting, grass, ground, light, moon, path, peak, rain, rings, ripples, rock, sky, stars, sun, water } from './kit/land.ts'
import { head, person } from './kit/people.ts'
import { bloom, lotus, lotusLeaf, pad, seedling, tree } from './kit/plants.ts'
import { breeze, satchel, umbrella } from './kit/things.ts'

/**
 * The palette called rain is renamed to rainy because the kit also exports a function rain,
 * imported above; without the new name the module would declare rain twice and fail to compile.
 * The wet scenes need both, as in sky(rainy) followed by rain('#ffffff', 26). Most scenes hand one
 * palette to sky, but ying-zi-peng-you/2 shows two times of day side by side, so it paints the
 * halves from x 0 to 300 and from 300 to 600 as plain shapes with dawn.sky and summer.sky.
 */
const { spring, summer, autumn, dawn, dusk, rain: rainy, night } = light

/** For whatever speaks in a story. */
const face = `${disc(-8, 0, 3, ink.hair)}${disc(8, 0, 3, ink.hair)}${line('M-5 7q5 5 10 0', ink.hair, 2.6)}${disc(-15, 6, 4, ink.cheek)}${disc(15, 6, 4, ink.cheek)}`
/**
 * Keeps the eyes where the waking face has them: the lids run from −12 to −4 and from 4 to 12, so
 * their middles are at −8 and 8, the places of the two discs. The small q is relative, and its
 * positive y makes the lids sag, which reads as closed. The mouth is narrower and sits lower, and
 * the cheeks are 2 units further out. It is laid on the satchel at 290, 134 and size 1.15, after
 * the flap, which would otherwise cover it.
 */
const sleepingFace = `${line('M-12 0q4 4 8 0M4 0q4 4 8 0', ink.hair, 2.8)}${line('M-4 9q4 3 8 0', ink.hair, 2.4)}${disc(-17, 6, 4, ink.cheek)}${disc(17, 6, 4, ink.cheek)}`
/** A young plant that has something to say. */
const sprout = `${line('M0-12V-28', leaf.full, 4)}${seedling(leaf.full)}${disc(0, -34, 14, '#a5e08a')}${at(0, -36, face, 0.62)}`
/**
 * The sides fall from the tip at y −38 to the widest place at y 5, and a half circle of radius 21
 * closes the drop down to y 26. The last arc flag sends the curve through the bottom; with 0 it
 * would bend up into the drop. The origin lies inside the body, so a drop that should rest on
 * something must be placed higher: at size 1.15 its foot is 30 units below the given point. At 0.8
 * the face reaches about 15 to each side and stays within the outline. As it is built at once,
 * face must be declared before it.
 */
const raindrop = `${shape('M0-38C12-18 21-8 21 5A21 21 0 0 1-21 5C-21-8-12-18 0-38Z', '#5fb8ea')}${at(0, 1, face, 0.8)}`
/**
 * One stroke makes both stems and the beam, and each head sits 3 units left of the foot of its
 * stem, so that the stem rises from its right edge. The second head is 3 units higher, in step
 * with the slope of the beam from −20 to −23. The origin is the foot of the left stem, not the
 * middle. It is all white, so it needs a darker ground behind it; the two scenes that use it are
 * both painted in the rainy light.
 */
const note = line('M0 0V-20L12-23V-3', ink.white, 3.5) + disc(-3, 0, 4, ink.white) + disc(9, -3, 4, ink.white)

/**
 * The curved rim passes close to the tips of the four rays: it starts at −19, −28 and its top
 * comes to y −36, the height of the two inner tips. Move a ray and the rim must be fitted again.
 * The origin lies where the stem meets the brown grain, which hangs down to y 10.5. In the flower
 * pot, at y 170 and size 1.2, the grain therefore ends at about 183, on the pot's rim from 178 to
 * 190. Four of the flying ones are tilted by 8 to 20 degrees, and the one in the pot stands
 * upright.
 */
const seed = `${line('M0 0V-18M0-18-16-30M0-18 16-30M0-18-6-36M0-18 6-36M-19-28Q0-44 19-28', ink.white, 2.4)}${oval(0, 4, 3, 6.5, '#8a6240')}`
/**
 * The foot of the stem is the origin and the head is centred at 0, −100. Twelve rays turn in steps
 * of 30 degrees and so close the full circle; another number of rays needs another step. Each
 * group moves to the centre first and turns there, so the ray of index 3, turned by 90 degrees,
 * points right. With the two swapped, the rays would swing around the foot of the stem. The brown
 * disc comes last and covers their inner ends. At size 1.5 on y 282 the head is at 282 − 150 =
 * 132.
 */
const dandelion = `${line('M0 0Q-6-50 0-96', leaf.full, 5)}${shape('M0-4C-20-30-44-26-52-12-34-14-18-2 0-2ZM0-4C20-34 40-30 50-18 32-18 18-4 0-2Z', leaf.full)}<circle cy="-100" r="35" fill="#fff" opacity=".4"/>${Array.from({ length: 12 }, (_, index) => `<g transform="translate(0-100) rotate(${index * 30})">${line('M0-6V-26M0-26-7-33M0-26 7-33M0-26V-36', ink.white, 2.4)}</g>`).join('')}${disc(0, -100, 8, '#c9a068')}`

/**
 * The origin is where the stalk meets the blade, so a turned leaf swings around that point: the
 * fan lies above it and the stalk hangs down to y 15. The dip at 0, −26 parts the two lobes, and
 * the middle vein stops below it, at −20. The fill is the same yellow as the crown of the tree in
 * yin-xing-shu-de-xin/2, so leaves laid over the crown are told apart by their darker veins and
 * stalks. There each repeats one leaf that is already scaled to 0.7, which leaves only the places
 * to list.
 */
const ginkgo = `${line('M0 0Q1 8-3 15', '#d9972b', 3)}${shape('M0 2C-6-10-22-12-25-25-17-34-6-33 0-26 6-33 17-34 25-25 22-12 6-10 0 2Z', '#ffc53d')}${line('M0-2V-20M-2-6-13-21M2-6 13-21', '#eaa82c', 1.8)}`

/**
 * The sail is painted first and the hull over it, which hides the lower corners of the sail. The
 * hull is 92 wide at the top and 60 at the bottom and ends at y 8, so the origin lies inside it:
 * at 320, 262 and size 1.15 the boat reaches down to about 271, into the brook. The map below
 * draws it again at 0.42, about 39 wide, so any change here shows in both places, and the thin
 * coral strokes have to stand being made that small.
 */
const paperBoat = `${shape('M-24-16 0-48 24-16Z', '#e3edf3')}${shape('M-46-22 0-12 46-22 30 8H-30Z', ink.white)}${line('M-13-3h6M-10-6v7M-2-5h9M3-5q0 5-4 7M12-4h6M15-6v8', cloth.coral, 2)}`

/**
 * Unlike the other constants this one is drawn straight in the coordinates of its scene, from x
 * 130 to 470 and y 190 to 276. It is therefore only shifted, by at(0, 14, map), which puts it at y
 * 204 to 290 on the table top. Scaling it would also drag it towards the corner of the picture: at
 * 0.5 its middle would move from x 300 to 150. The two pale creases join corners of the upper and
 * the lower edge, and the boat comes last, at the end of the coral route. The line break inside
 * the template is harmless between elements.
 */
const map = `${shape('M170 190 256 200 344 190 430 200 470 276 366 264 234 276 130 264Z', '#fdf3dc')}${shape('M164 218 236 212 260 238 210 254 158 246ZM300 206 352 200 366 226 320 236Z', leaf.light)}${shape('M384 214 428 216 450 262 396 256 372 236Z', '#8fd0e8')}
  ${line('M214 230C260 214 290 250 330 244S380 226 402 236', cloth.coral, 4)}${line('M256 200 234 274M344 192 366 262', '#e3d3ad', 3)}${at(404, 240, paperBoat, 0.42)}`

/**
 * Puts the handle of the umbrella into the hand. The hand is at 25, −46 in the person's own units,
 * so the umbrella has to be placed at these numbers times size: for 110, 274 and 1.25 that is
 * 141.25 and 216.5. Change the hand and the offset must change with it. The hands come after the
 * spread, so hands given in figure are ignored. The umbrella is painted first and stays behind its
 * owner. The type of figure is taken from person, so it follows that function. The shared umbrella
 * in kai-hua-de-yu-san is placed by hand instead.
 */
const passerBy = (x: number, y: number, size: number, canopy: string, figure: Parameters<typeof person>[0]) =>
  at(x + 25 * size, y - 46 * size, umbrella(canopy), size * 1.3) + at(x, y, person({ ...figure, hands: [[-20, -30], [25, -46]] }), size)

/** The same child with its shadow, which reaches `length` to the left. */
const withShadow = (x: number, length: number, looks: number) =>
  `${faint(oval(x - length / 2, 268, Math.abs(length) / 2 + 14, 7, ink.dark), 0.4)}${at(x, 268, person({ hair: 'short', robe: cloth.sun, trousers: cloth.navy, looks: [looks, 0], hands: [[-24, -34], [24, -34]] }), 1.05)}`

/** Texts of the books for reading beside the lessons of grades 1 to 3. */
export const stories1to3: Illustrations = {
  // 小雨点的脚步: the leaf of the lotus is a slide.
  'xiao-yu-dian-de-jiao-bu/2': [
    sky(rainy), ground(rainy.far, 90, 76, 94), water(rainy, 106), rain('#ffffff', 26), each([[60, 150, 0.7], [540, 146, 0.7]], lotusLeaf(40)),
    oval(236, 264, 24, 6, '#d3e3ea'), line('M236 262Q232 200 246 156', leaf.deep, 9), shape('M120 128C150 96 300 102 372 176 330 192 280 190 246 166 200 176 140 168 120 128Z', leaf.full), line('M246 166 150 130M246 166 250 118M246 166 350 174', leaf.deep, 4),
    at(276, 112, raindrop, 1.15, 20), at(196, 50, raindrop, 0.8), at(96, 84, raindrop, 0.65),
    at(430, 60, raindrop, 0.7), rings(440, 232, 44, '#ffffff'), at(110, 274, pad(), 1.2), at(576, 284, pad(leaf.fresh)),
  ],
  // 小雨点的脚步: in the pond it sings with the fish.
  'xiao-yu-dian-de-jiao-bu': [
    sky(rainy), ground(rainy.far, 70, 56, 74), water(rainy, 84), rain('#ffffff', 20), each([[70, 140, 0.8], [530, 136, 0.8]], lotusLeaf(40)), at(470, 130, lotus(44), 0.7),
    rings(300, 206, 96, '#ffffff'), at(300, 172, raindrop, 1.7), at(150, 220, animal.fish(), 1.8), at(452, 216, animal.fish(cloth.sun), -1.7), at(226, 270, animal.fish(petal.rose), 1.3),
    at(206, 140, note, 1.4), at(392, 128, note, 1.4), at(370, 262, note, 1.1), at(540, 280, pad(), 1.2), at(60, 284, pad(leaf.fresh), 1.1),
  ],

  // 蜗牛去看花: the flowers are over, but the tree is full of red fruits.
  'wo-niu-qu-kan-hua': [
    sky(summer), sun(80, 62, 28, '#ffd25e'), ground(summer.far, 190, 150, 110), shape('M0 268C160 262 330 214 440 196 510 186 560 188 600 190V300H0Z', summer.mid),
    at(470, 214, tree(), 1.75), each([[412, 84], [440, 116], [470, 60], [500, 96], [528, 78], [468, 128], [520, 124], [430, 60], [496, 44]], disc(0, 0, 9, '#e9503c') + line('M0-8Q1-13 5-15', ink.bark, 2.5)),
    at(250, 254, animal.snail(), 1.5, -14), line('M40 282Q110 280 166 272', '#d7f3e6', 5), grass(leaf.full, [70, 266], [390, 250], [540, 236], [470, 284], [330, 290]), at(566, 276, disc(0, -7, 9, '#e9503c')),
    drifting(petal.pale, [370, 232], [410, 250, -20], [350, 262, 40], [520, 262]),
  ],

  // 谁先知道春天: the river's ice is melting, and the grass has put out its head.
  'shui-xian-zhi-dao/2': [
    sky(spring), ground(spring.far, 90, 76, 94), shape('M0 110C120 96 250 100 330 130 400 160 480 176 600 180V300H0Z', spring.near), shape('M0 176C120 160 220 180 300 214S420 270 440 300H0Z', spring.water),
    shape('M30 206 104 194 142 212 120 232 50 232ZM250 262 320 252 344 272 310 288 262 284Z', ink.white), at(196, 232, face, 1.7), ripples('#ffffff', [60, 262, 60], [170, 280, 50]),
    at(460, 246, sprout, 2.6), at(376, 190, seedling(), 1.5), at(548, 238, seedling(), 1.7), at(300, 150, seedling(), 1.1), at(540, 286, seedling(), 1.3),
  ],
  // 谁先知道春天: the ice has gone, the grass has come, and the wind has told them both.
  'shui-xian-zhi-dao': [
    sky(spring), sun(70, 56, 26, '#ffd98a'), ground(spring.far, 120, 104, 124), ground(spring.mid, 160, 150, 160),
    at(300, 70, breeze(), 1.25), at(452, 84, cloud(0, 18, 1.15)), at(452, 74, face, 1.15),
    shape('M0 200C120 186 220 214 330 206S520 186 600 200V300H0Z', spring.water), shape('M34 236 96 226 128 240 110 256 50 258ZM470 262 530 250 566 264 540 282 486 280ZM196 278 240 270 262 282 236 294Z', ink.white),
    at(316, 244, face, 1.4), ripples('#ffffff', [180, 232, 50], [400, 234, 50]),
    at(126, 202, sprout, 1.75), at(200, 204, seedling(), 1.3), at(54, 198, seedling(), 1.2), at(520, 190, seedling(leaf.full), 1.5), at(566, 192, seedling(), 1.2),
  ],

  // 小书包睡着了: it was full, and is emptied.
  'xiao-shu-bao/2': [
    shape('M0 0H600V300H0Z', '#fdeccb'), shape('M0 250H600V300H0Z', '#e3b47c'), line('M86 212V274M514 212V274', ink.wood, 12),
    at(300, 236, person({ hair: 'short', robe: cloth.green, trousers: cloth.navy, legless: true, looks: [-1, 1], hands: [[-42, -48], [46, -60]] }), 1.5), shape('M60 196H540V212H60Z', ink.plank),
    line('M146 96Q170 66 194 96', '#b5523f', 9), shape('M108 196C96 170 98 116 116 102 140 82 200 82 224 102 242 116 244 170 232 196Z', cloth.coral), shape('M112 116C130 86 210 86 228 116V134Q170 150 112 134Z', '#d95e4b'), shape('M138 158H202V186H138Z', '#d95e4b'),
    disc(158, 118, 3.4, ink.hair), disc(182, 118, 3.4, ink.hair), line('M164 129q6-5 12 0', ink.hair, 2.8), disc(150, 126, 4.6, ink.cheek), disc(190, 126, 4.6, ink.cheek),
    shape('M340 128H400V150H340Z', cloth.sky), shape('M346 146H396V150H346Z', ink.white), shape('M426 182H516V195H426ZM432 168H512V181H432Z', cloth.sun), line('M436 189H506', ink.white, 3), line('M364 190 412 184', cloth.coral, 6),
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

  // 影子朋友: long behind me in the morning, and small at noon.
  'ying-zi-peng-you/2': [
    shape('M0 0H300V300H0Z', dawn.sky), shape('M300 0H600V300H300Z', summer.sky), sun(262, 196, 26, dawn.glow), sun(450, 46, 28, '#ffc53d'),
    shape('M0 200H300V300H0Z', dawn.near), shape('M300 200H600V300H300Z', summer.mid), withShadow(184, 140, 1), withShadow(450, 0, 0), line('M300 0V300', ink.white, 8),
  ],
  // 影子朋友: long again, it comes home with me.
  'ying-zi-peng-you': [
    sky(dusk), sun(80, 150, 34, dusk.glow), ground(dusk.far, 160, 144, 150), ground('#b9a880', 200, 190, 196), at(524, 222, house({ roof: '#8c5a44', window: '#ffdf8f' }), 1.35), path('M0 284C180 250 380 262 500 224H560C500 280 300 300 200 300H0Z', '#ecd3a0'),
    withShadow(236, -170, 1), at(140, 226, tree('#8f9a5e'), 0.9),
  ],

  // 雨伞开花了: red, yellow and blue, they bloom at the school gate.
  'kai-hua-de-yu-san/2': [
    sky(rainy), ground(rainy.far, 130, 120, 130), shape('M150 84H450V200H150Z', ink.wall), shape('M136 62H464V88H136Z', cloth.coral), shape('M178 112h54v40h-54ZM368 112h54v40h-54Z', '#8fb9cf'), shape('M264 116H336V200H264Z', '#8fb9a8'), line('M300 116V200', ink.wall, 4),
    ground('#9fb8b4', 200, 196, 200), rain(),
    passerBy(110, 274, 1.25, cloth.coral, { hair: 'lady', robe: cloth.rose, trousers: cloth.grey, looks: [1, 0] }),
    passerBy(280, 262, 1.2, cloth.sun, { hair: 'short', hairColour: '#e9edf0', beard: '#ffffff', robe: cloth.earth, trousers: cloth.grey, looks: [1, 0] }),
    passerBy(446, 276, 1.1, cloth.sky, { hair: 'plaits', robe: cloth.mint, trousers: cloth.navy, looks: [-1, 0] }),
  ],
  // 雨伞开花了: two walk under one flower, and the drops sing on it.
  'kai-hua-de-yu-san': [
    sky(rainy), ground(rainy.far, 150, 130, 150), ground('#93c0b5', 214, 206, 214), path('M140 300C220 250 260 230 280 208H330C340 240 400 270 470 300Z', '#dfe6e2'), at(66, 236, tree('#3f9a7e'), 1.3), at(548, 240, tree('#3f9a7e'), 1.2), rain(),
    at(303, 206, umbrella(cloth.grape), 2.3), at(252, 290, person({ hair: 'buns', robe: cloth.coral, trousers: cloth.navy, looks: [1, 0], hands: [[-20, -30], [38, -60]] }), 1.3), at(352, 290, person({ hair: 'short', robe: cloth.green, trousers: cloth.grey, looks: [-1, 0] }), 1.3),
    at(150, 70, note, 1.2), at(446, 66, note, 1.2), at(300, 24, raindrop, 0.4), at(236, 30, raindrop, 0.4), at(366, 34, raindrop, 0.4),
  ],

  // 蚂蚁的窗帘: rice, crumbs, and a petal that will be a curtain.
  'ma-yi-de-chuang-lian': [
    sky(dusk), sun(90, 128, 30, dusk.glow), ground(dusk.far, 140, 130, 140), ground('#a9b27e', 176, 170, 176), ground('#c9a572', 222, 226, 222),
    at(486, 272, person({ hair: 'plaits', robe: cloth.sky, trousers: cloth.coral, sits: true, looks: [-1, 1], hands: [[-30, -30], [16, -30]] }), 1.5),
    at(60, 268, animal.ant, 1.7), oval(62, 226, 15, 7, '#fffdf6', -10), at(146, 274, animal.ant, 1.7), shape('M118 232 130 210 158 208 168 228 156 240 126 242Z', '#eec27e'), at(232, 270, animal.ant, 1.7), oval(234, 228, 15, 7, '#fffdf6', 8),
    at(330, 282, animal.ant, 1.35), shape('M292 246C284 210 316 190 346 200 376 212 370 246 340 250 320 252 304 254 292 246Z', petal.rose), line('M304 244Q320 220 346 212', petal.pale, 3.5),
    grass(leaf.full, [30, 216, 1.5], [200, 206, 1.3], [392, 210, 1.4], [584, 226, 1.6]),
  ],

  // 银杏树的信: golden letters for the old man and for the child.
  'yin-xing-shu-de-xin/2': [
    sky(autumn), ground(autumn.far, 170, 160, 170), ground(autumn.mid, 226, 220, 226), at(290, 262, tree('#ffc53d'), 2.1), each([[240, 100], [290, 56], [340, 104], [262, 140], [320, 146], [300, 100]], at(0, 0, ginkgo, 0.7)),
    shape('M0 70H150V244H0Z', ink.wall), shape('M0 40H150L176 76H0Z', ink.roof), shape('M30 108H120V186H30Z', '#a5714a'), at(74, 160, head({ hair: 'short', hairColour: '#e9edf0', beard: '#ffffff', looks: [1, 0] }), 1.2), line('M30 108H120V186H30Z', ink.wood, 7), shape('M20 186H130V198H20Z', ink.wood), at(112, 186, ginkgo, 0.8, 30),
    at(428, 272, satchel(cloth.sky), 2), at(440, 282, person({ hair: 'plaits', robe: cloth.coral, trousers: cloth.navy, looks: [-1, -1], hands: [[-32, -74], [22, -30]] }), 1.25),
    at(420, 240, ginkgo, 0.75, -20), at(190, 96, ginkgo, 0.9, 40), at(212, 180, ginkgo, 0.9, -30), at(402, 90, ginkgo, 0.9, -20), at(500, 130, ginkgo, 0.9, 20), at(330, 272, ginkgo, 1.1, 80), at(550, 274, ginkgo, 0.9, -70), at(196, 280, ginkgo, 0.9, 60),
  ],

  // 银杏树的信: the last one is for next spring.
  'yin-xing-shu-de-xin': [
    sky(autumn), ground(autumn.far, 150, 140, 150), ground(autumn.mid, 216, 206, 212), shape('M150 0H222C216 90 226 170 250 214 280 232 300 240 320 244 270 250 240 246 214 240 200 256 180 256 166 240 130 250 90 250 60 246 100 236 124 226 134 206 152 150 156 80 150 0Z', ink.bark), line('M176 40Q182 110 176 170M200 70Q198 130 210 190', '#744827', 5),
    shape('M0 0H330C330 36 280 44 250 30 220 52 170 48 150 30 110 50 40 46 0 20Z', '#ffc53d'), at(330, 268, ginkgo, 2.4, 24), at(70, 276, ginkgo, 1.1, 70), at(150, 284, ginkgo, 1.1, -60), at(500, 280, ginkgo, 1, 40), at(290, 110, ginkgo, 1, -30), at(92, 120, ginkgo, 1, 30),
    disc(366, 200, 6, ink.white), disc(386, 180, 9, ink.white), cloud(466, 152, 1.7), at(452, 142, seedling(leaf.full), 1.4), at(494, 142, bloom(petal.coral), 1.4),
  ],

  // 问路的小河: the stone says nothing, the tree shakes its head, and the grass knows the way.
  'wen-lu-de-xiao-he/2': [
    sky(summer), peak(70, 150, 260, 110, summer.far), ground(summer.mid, 136, 130, 140), ground(summer.near, 170, 160, 180), shape('M0 196C90 190 150 216 240 222 360 230 470 236 600 268V300H0Z', '#7fd0ee'), at(110, 244, face, 1.8), ripples('#ffffff', [190, 250, 50], [300, 276, 60], [20, 280, 50]),
    rock(216, 206, 1.6), line('M190 182h10M214 182h10M200 194h12', ink.hair, 3), at(366, 218, tree(), 1.35), at(366, 104, face, 1.15), line('M292 84q-8 14 0 28M440 84q8 14 0 28', '#ffffff', 4), at(512, 236, sprout, 2), at(462, 228, seedling(), 1.1), at(566, 248, seedling(), 1.2),
  ],
  // 问路的小河: where the land is low it finds the sea.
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
  'zhi-chuan/3': [
    sky(summer), sun(530, 54, 26, '#ffd25e'), ground(summer.far, 110, 96, 112), ground(summer.mid, 136, 130, 136), shape('M190 300C210 250 306 240 332 200 334 172 340 160 390 152 420 146 430 140 436 133H456C452 156 420 172 418 200 420 240 480 260 500 300Z', summer.water),
    at(376, 204, bridge(), 1.02), rock(436, 272, 0.85), line('M350 230h40M250 288h50M380 290h40', '#ffffff', 4), at(320, 262, paperBoat, 1.15, -5),
    at(70, 262, person({ hair: 'short', robe: cloth.sky, trousers: cloth.earth, looks: [1, 0], hands: [[-20, -30], [32, -50]] }), 1.45), at(146, 244, person({ hair: 'short', robe: cloth.coral, trousers: cloth.navy, looks: [1, 0], hands: [[-26, -46], [34, -78]] }), 0.95),
    at(540, 214, tree(), 1.05), grass(leaf.full, [20, 284], [240, 190], [200, 176], [560, 276]), at(530, 290, bloom(petal.white)),
  ],
  // 纸船: in the evening he opens the map.
  'zhi-chuan': [
    shape('M0 0H600V300H0Z', '#6a6f9e'), shape('M40 26H180V130H40Z', night.sky), stars([70, 56], [110, 90], [156, 50]), line('M40 26H180V130H40ZM110 26V130', ink.plank, 8), disc(470, 120, 130, '#8b87a6'),
    at(300, 240, person({ hair: 'short', robe: cloth.coral, trousers: cloth.navy, legless: true, looks: [0, 1], hands: [[-50, -31], [50, -31]] }), 1.55),
    shape('M60 200H540L600 300H0Z', ink.plank), at(0, 14, map),
    line('M500 214V150', ink.wood, 7), shape('M466 152 482 108H520L536 152Z', cloth.sun), oval(500, 216, 26, 7, ink.wood),
  ],
}
