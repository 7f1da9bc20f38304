/*
 * Holds the catalogue of what points can buy, as one array that is put together when the module
 * loads. Three small builders turn short arguments into full entries, so entries made by the same
 * builder share their picture folder and the pattern of their description. A lookup by id hands
 * out the entry itself and not a copy, so a change made to it would last as long as the process.
 */
import { GOODS, type PointsGoods } from '../../src/rewards/points/shared/records.ts'
import type { Whole } from '../family.ts'

type GoodsType = typeof GOODS[keyof typeof GOODS]

/** What costs no points is there once for each pupil. Pictures are named by their places on the static host. */
export interface Goods extends Whole<Pick<PointsGoods, 'name' | 'cover' | 'vip_point_num' | 'description'>>, Pick<PointsGoods, 'show_img'> {
  /**
   * Has to be unique, as findGoods stops at the first match. The hint in hints.ts already has 101
   * and isn't in this array.
   */
  id: number
  type: GoodsType
  /** Only pupils of this channel can have it. */
  channel?: string
}

export const COVERS = '/assets/vxbl/gifts/'
/**
 * The worn picture has the same file name as the cover but lies in this folder, so a decoration
 * needs a file in both places.
 */
const COSTUMES = '/cos/yw-static/images/costumes/'

/**
 * Opens the description of a gift that brings no `way` of its own. The printable cards, id 5,
 * replace it, as the family prints them at home.
 */
const FROM_THE_FAMILY = '礼物由家里人送给你，Voxbell 不寄东西。先和他们约好，再来兑换哦！'

/** How a gift reaches the child stands first: the app's buttons hide the end, and afterwards it is too late. */
const gift = (id: number, name: string, picture: string, vip_point_num: number, words: string, way = FROM_THE_FAMILY): Goods =>
  ({ id, type: GOODS.gift, name, cover: `${COVERS}${picture}.png`, vip_point_num, description: `<p>${way}</p><p>${words}</p>` })

/**
 * `worth` goes into the name, the text and the file name of the cover: coupon(201, 10, 50, 2000)
 * costs 2000 points, takes 10 yuan off a purchase of 50 and shows coupon-10.png. Two coupons of
 * the same worth would share a cover.
 */
const coupon = (id: number, worth: number, least: number, vip_point_num: number): Goods => ({
  id,
  type: GOODS.coupon,
  name: `${worth} 元图书优惠券`,
  cover: `${COVERS}coupon-${worth}.png`,
  vip_point_num,
  description: `<p>和家里人去买书，买满 ${least} 元，他们替你付 ${worth} 元。书店不收这张券，所以先和他们约好，再来兑换哦！</p>`,
  channel: '晨光书店',
})

const decoration = (id: number, type: GoodsType, name: string, picture: string, vip_point_num: number): Goods => ({
  id, type, name, cover: `${COVERS}${picture}.png`, vip_point_num, description: '', show_img: `${COSTUMES}${picture}.png`,
})

/**
 * The order is by id, not by price. The mall's test expects the free gift, which is fifth here, at
 * the head of the gifts, so the order pupils see isn't taken from this array.
 */
export const goods: Goods[] = [
  gift(1, '三色铅笔套装', 'pencils', 3000, '三支好写的铅笔，笔杆是三角形的，握得稳，不会滚下桌。'),
  gift(2, '田字格练习本', 'notebook', 1500, '一套五本。格子大小正好，写字更端正。'),
  gift(3, '成语故事书', 'stories', 8000, '六十个成语，六十个故事，每页都有彩色插图和拼音。'),
  gift(4, '小铃铛玩偶', 'bell', 20000, '每天陪你读书的小铃铛，抱起来软软的，高 25 厘米。'),
  gift(5, '生字描红卡', 'copy-card', 0, '可以打印的描红卡，每位同学能免费领一次。', '首页的“精品资料”里有课文的“生字描红”，请家里人帮你打印。'),
  gift(6, '水果香橡皮', 'erasers', 800, '苹果、橙子和葡萄，擦得干净，不留痕迹。'),
  gift(7, '小铃铛书签', 'bookmarks', 1000, '一套三枚，读到哪里，就夹在哪里。'),
  gift(8, '姓名贴纸', 'stickers', 1200, '写上名字，贴在课本和水杯上，再也不会拿错。'),
  gift(9, '直尺三件套', 'rulers', 1800, '直尺、三角尺和量角器，刻度清楚，边角圆润。'),
  gift(10, '古诗词卡片', 'poem-cards', 5000, '七十五首小学必背古诗，正面是诗，背面是画。'),
  gift(11, '双层铅笔盒', 'pencil-case', 6000, '上层放笔，下层放橡皮和尺子，一打开就能找到。'),
  gift(12, '二十四色水彩笔', 'markers', 9500, '颜色鲜亮，沾到手上用清水就能洗掉。'),
  gift(13, '花样跳绳', 'rope', 11000, '带计数器，绳长可以调节。读完书，去跳一跳吧。'),
  gift(14, '三百片拼图', 'jigsaw', 12000, '拼出一幅中国地图，认识每个省份的样子。'),
  gift(15, '保温水杯', 'cup', 15000, '早上装的热水，放学时还是温的。一按就开，不会漏水。'),
  gift(16, '书法毛笔套装', 'brushes', 16000, '两支毛笔、一块砚台和一叠水写纸，蘸水就能练。'),
  gift(17, '晴雨两用伞', 'umbrella', 18000, '伞边有反光条，下雨天走路更安全。'),
  gift(18, '汉字积木', 'blocks', 25000, '偏旁和部件拼一拼，看看能变出多少个汉字。'),
  gift(19, '护脊书包', 'schoolbag', 28000, '只有 700 克重，背带加宽，肩膀不累。'),
  gift(20, '学生字典', 'dictionary', 31000, '大字彩图版，收字八千多个，有笔顺和例句。'),
  gift(21, '围棋套装', 'go-set', 32000, '棋盘可以折叠，棋子圆润好拿，附入门小册子。'),
  gift(22, '发光地球仪', 'globe', 35000, '白天看国家和海洋，晚上点亮，能看见星座。'),
  gift(23, '护眼台灯', 'lamp', 38000, '光线柔和不闪烁，三档亮度，晚上读书更舒服。'),
  gift(24, '儿童手表', 'watch', 46000, '指针和数字都有，学会认时间，每天准时读书。'),
  gift(25, '故事机', 'story-player', 52000, '装着一千个故事和所有的课文，睡前听一个。'),
  gift(26, '双筒望远镜', 'binoculars', 56000, '八倍放大，看清树上的小鸟和天上的月亮。'),
  gift(27, '滑板车', 'scooter', 68000, '三个轮子站得稳，高度可以跟着你一起长。'),
  gift(28, '儿童自行车', 'bicycle', 98000, '带辅助轮和车篮，学会以后，一起去郊外读书吧。'),
  coupon(201, 10, 50, 2000),
  coupon(202, 30, 120, 5000),
  decoration(301, GOODS.title, '称谓：朗读之星', 'title-reader', 1200),
  decoration(302, GOODS.title, '称谓：小诗人', 'title-poet', 2400),
  decoration(303, GOODS.title, '称谓：识字大王', 'title-words', 3600),
  decoration(304, GOODS.title, '称谓：小书虫', 'title-bookworm', 50),
  decoration(401, GOODS.frame, '头像框：花环', 'frame-garland', 1500),
  decoration(402, GOODS.frame, '头像框：星光', 'frame-stars', 2000),
  decoration(403, GOODS.frame, '头像框：嫩芽', 'frame-sprout', 40),
  decoration(404, GOODS.frame, '头像框：海浪', 'frame-waves', 3000),
  decoration(405, GOODS.frame, '头像框：小铃铛', 'frame-bells', 5000),
]

export const isDecoration = ({ type }: Goods): boolean => type === GOODS.title || type === GOODS.frame
/**
 * Accepts an id as text too: '28' finds the bicycle. A missing id becomes NaN, which equals
 * nothing, but null and '' become 0, so no entry may have the id 0.
 */
export const findGoods = (id: unknown): Goods | undefined => goods.find(known => known.id === Number(id))
