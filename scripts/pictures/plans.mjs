// Draws the pictures of the study plans:
//
//   node scripts/pictures/plans.mjs
//
// The results are committed.
import { artwork, colours, inside, mascot, savePng, text } from './drawing.mjs'

/**
 * Neither folder ends in a slash, and the paths below add their own. The pictures go to two
 * places: those under images are assets of the app, while the holiday cards and buttons further
 * down go under stored.
 */
const images = 'assets/images'
const stored = 'content/files/yw-static/images/plans'

/**
 * Gives a whole drawing with its own svg element. It can go straight to savePng, but inside
 * another picture it has to pass through inside() and sit in a nested svg.
 */
const home = name => artwork(`png/static/home/${name}`)
/**
 * The size is given only as a viewBox, so these numbers are drawing units and not pixels. The
 * pixel width is the second argument of savePng: a 750 unit landscape saved at 1500 gets two
 * pixels per unit.
 */
const sized = (width, height, content) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${content}</svg>`

// Tasks wear the drawing of the home page's way to the same practice.
const taskIcons = {
  'images/sztx': 'zctx',
  'images/szgd': 'szgd_2',
  'images/337cd': 'mn_reading',
  'images/kwld': 'bbkw',
  'images/xxl': 'zcyx',
  'images/rkl': 'kl_icon',
  'images/gsc-v2': 'poetry_icon',
  'images/tzs': 'challenge_icon',
  'images/menu_pk': 'pk_icon',
  'home/icon_duel': 'challenge_icon',
  'images/icon_winter_01': 'mn_reading',
  'images/icon_winter_02': 'bbkw',
  'images/icon_winter_03': 'icon_due',
  'images/final_plan/icon_01': 'czb',
  'images/final_plan/icon_02': 'bscp',
  'images/final_plan/icon_03': 'bbkw',
  'images/final_plan/icon_04': 'qmfx',
}
// Each key is a path under assets and each value a drawing, so one drawing may be written several
// times: bbkw ends up in three files. A key entered twice would silently replace the earlier one.
for (const [path, name] of Object.entries(taskIcons)) savePng(home(name), 168, `assets/${path}`)

/** Hills that run out to the left, so that the picture may stand on any width of their colour. */
const landscape = (near, far, mood, extra = '') => sized(750, 300, `
  <path d="M120 300c140-10 190-128 340-128 140 0 190 60 290 40v88Z" fill="${far}"/>
  <path d="M0 300c190 0 260-74 430-66 130 6 200 40 320 16v50Z" fill="${near}"/>${extra}
  ${mascot(mood, 572, 50, 0.62)}`)
/**
 * The remainder is taken before the multiplication, so the radii run 5, 8, 11 and then start again
 * at 5. The flakes reach landscape as its extra markup, which comes after the hills and before the
 * mascot, so the mascot is painted over them.
 */
const flakes = [[500, 40], [534, 120], [560, 64], [548, 176], [726, 70], [718, 150], [470, 160]]
  .map(([x, y], index) => `<circle cx="${x}" cy="${y}" r="${5 + index % 3 * 3}" fill="#fff" opacity=".7"/>`).join('')
/**
 * This takes the name sun for the whole module, which is why the colour set of that name is
 * unpacked further down as yellow.
 */
const sun = '<circle cx="556" cy="96" r="40" fill="#ffdf8f"/>'

savePng(landscape('#5fa3dc', '#4a8fca', 'reading', flakes), 1500, `${images}/page_top_bg_004`)
savePng(landscape('#f5a05a', '#ee8b45', 'cheering', sun), 1500, `${images}/vacation_plan/summer_banner_01`)
// No extra markup here, so landscape falls back to an empty string. Without that default the word
// "undefined" would land in the svg.
savePng(landscape('#16b592', '#0aa885', 'writing'), 1500, `${images}/final_plan/banner_01`)

/** What a pupil learns, as a row of tiles. */
const tiles = (colour, list) => sized(630, 190, `<rect width="630" height="190" rx="28" fill="${colours[colour].soft}"/>
  ${list.map(([name, label], index) => {
    const middle = 630 * (index + 0.5) / list.length
    return `<svg x="${middle - 46}" y="24" width="92" height="92" viewBox="0 0 96 96">${inside(home(name))}</svg>${text(middle, 158, 26, colours[colour].deep, label)}`
  }).join('')}`)
/**
 * Pairs of a drawing in the home folder and the label below it. The order is the order of the
 * tiles from left to right.
 */
const further = [['mn_reading', '每日晨读'], ['poetry_icon', '古诗词'], ['zcyx', '消消乐'], ['sync-read', '同步阅读']]

// The row is divided evenly by the length of the list: three tiles have their middles at 105, 315
// and 525, and the 92 wide drawing starts 46 to the left of each. From seven tiles on a column is
// only 90 wide, so the drawings would overlap.
savePng(tiles('sky', [['tkw', '听课文'], ['ldcp', '课文跟读'], ['szgd_2', '生字跟读']]), 1260, `${images}/img_winter_01_v2`)
savePng(tiles('grape', further), 1260, `${images}/img_winter_05_v2`)
savePng(tiles('sun', [['tkw', '听课文'], ['ldcp', '课文跟读'], ['bscp', '课文背诵']]), 1260, `${images}/img_winter_01`)
savePng(tiles('coral', [['xsz', '生字学习'], ['zctx', '生字听写']]), 1260, `${images}/img_winter_02`)
savePng(tiles('green', [['mn_reading', '每日晨读'], ['bbkw', '课外朗读'], ['zcyx', '消消乐'], ['pk_icon', '成语PK']]), 1260, `${images}/vacation_plan/summer_ad_01`)

// The holiday cards.
const { green, sun: yellow } = colours
// The shapes are painted in the order of the markup: ground, sun, far hill, near hill, then words
// and mascot. Moving the words before the hills would let the hills cover part of them.
savePng(sized(750, 340, `<rect width="750" height="340" fill="#00866a"/>
  <circle cx="500" cy="58" r="38" fill="#ffdf8f"/><path d="M0 230c160-90 420-110 750-20v130H0Z" fill="#16b592"/><path d="M0 290c220-70 470-60 750 0v50H0Z" fill="${green.soft}"/>
  ${text(48, 96, 62, '#fff', '假期学习计划', { anchor: 'start' })}${text(48, 156, 31, '#fff', '玩得开心，也学得扎实', { anchor: 'start', weight: 'normal' })}${mascot('hello', 500, 76, 1)}`), 1500, `${stored}/Group-4363-2x`)
// The nested svg has its own grid of 96 units, shown 112 wide, so it ends at 152 and the words
// begin at 184.
savePng(sized(690, 176, `<rect width="690" height="176" rx="28" fill="#fff"/><svg x="40" y="32" width="112" height="112" viewBox="0 0 96 96">${inside(home('mn_reading'))}</svg>
  ${text(184, 74, 34, green.deep, '假期怎么学？', { anchor: 'start' })}${text(184, 124, 25, '#555d66', '每天半小时：先预习课文，再养成好习惯', { anchor: 'start', weight: 'normal' })}`), 1380, `${stored}/Group-4367-2x`)

/**
 * The bar is moved down 18 to a middle of 62 and is 26 thick, so it runs from 49 to 75 behind the
 * feet of the letters. With its round ends it is 376 long. The titles have seven characters of 44,
 * about 308; nine would stick out.
 */
const groupTitle = words => sized(690, 88, `<path d="M170 44h350" stroke="${yellow.mid}" stroke-width="26" stroke-linecap="round" transform="translate(0 18)"/>${text(345, 60, 44, '#333', words)}`)
savePng(groupTitle('预习新学期内容'), 1380, `${stored}/Group-4369-2x`)
savePng(groupTitle('养成学习好习惯'), 1380, `${stored}/Group-4368-2x`)

/**
 * The corner radius is half the height, which makes the ends half circles. The words are centred
 * from the width, so a narrower button needs no other change here, but its caller must adapt the
 * pixel width.
 */
const button = (words, colour = '#00866a', ink = '#fff', width = 360) => sized(width, 88, `<rect width="${width}" height="88" rx="44" fill="${colour}"/>${text(width / 2, 56, 34, ink, words)}`)
savePng(button('去学习'), 720, `${stored}/Group-4370-2x`)
savePng(button('开启背诵计划'), 720, `${stored}/Group-4372-2x`)
savePng(button('开启晨读计划'), 720, `${stored}/Group-4373-2x`)
// The narrower button is saved at 540, twice its 270 units, just as the others are saved at 720
// for 360. That keeps letters and height the same size on all four.
savePng(button('分享给同学', green.soft, green.deep, 270), 540, `${stored}/btn-Group-2814-2x-v3`)

/** Three weeks on a sheet of paper, one line for each day. */
const week = ['听两遍课文，边听边看字', '跟读课文三遍', '学会课文里的生字', '每个生词抄半页', '把课文读给家人听', '试着背一背', '复习一周学过的字词']
/**
 * The 21 rows are three blocks of seven. The lists of units and colours below have three entries
 * each, so a 22nd row would find no colour set and throw.
 */
const table = Array.from({ length: 21 }, (_, index) => {
  // Rows are 60 high in steps of 68, with 14 more between weeks. Day 7 starts at 660, day 8 at 742
  // and day 21 at 1640, so the last row ends at 1700 on a sheet of 1754.
  const y = 252 + index * 68 + Math.floor(index / 7) * 14
  const unit = ['第一单元', '第二单元', '必背课文'][Math.floor(index / 7)]
  // The tasks repeat weekly through index % 7, so day 8 begins again with the first. The columns
  // are fixed: a task has 424 units until the next column, about 15 characters of 28. The box is
  // 36 high and starts 12 down, which centres it in the row.
  return `<rect x="70" y="${y}" width="1100" height="60" rx="14" fill="${[colours.green, colours.sun, colours.sky][Math.floor(index / 7)].soft}"/>
    ${text(96, y + 41, 28, '#333', `第${index + 1}天`, { anchor: 'start' })}${text(226, y + 41, 28, '#555d66', unit, { anchor: 'start', weight: 'normal' })}
    ${text(388, y + 41, 28, '#333', week[index % 7], { anchor: 'start', weight: 'normal' })}${text(812, y + 41, 28, '#333', '晨读十分钟', { anchor: 'start', weight: 'normal' })}
    <rect x="1090" y="${y + 12}" width="36" height="36" rx="8" fill="#fff" stroke="#8a929b" stroke-width="3"/>`
}).join('')
// The sheet has the proportions of A4 and is saved at one pixel per unit. The white rectangle is
// needed because nothing else fills the space between the rows.
savePng(sized(1240, 1754, `<rect width="1240" height="1754" fill="#fff"/>${text(70, 128, 64, green.deep, '暑期21天计划表', { anchor: 'start' })}
  ${text(70, 192, 30, '#555d66', '姓名：＿＿＿＿＿＿　做完一天，就在方格里打一个钩', { anchor: 'start', weight: 'normal' })}${mascot('cheering', 980, 16, 0.9)}${table}`), 1240, `${images}/vacation_plan/summer_table`)
