// Draws the adverts and the pictures of shared cards as PNG:
//
//   node scripts/pictures/promotion.mjs
//
// The results are committed.
import { readFileSync } from 'node:fs'
import { artwork, card, colours, drawing, placed, savePng, text } from './drawing.mjs'

/**
 * The drawing keeps its svg element, as placed takes whole drawings together with a position and a
 * size.
 */
const home = name => artwork(`png/static/home/${name}`)

/** Two classmates, in a square of 96. */
const classmates = `<svg viewBox="0 0 96 96">
  <clipPath id="left"><circle cx="34" cy="40" r="28"/></clipPath><clipPath id="right"><circle cx="64" cy="60" r="28"/></clipPath>
  <circle cx="34" cy="40" r="32" fill="#fff"/><g clip-path="url(#left)">${placed(drawing('readers/ling-lan'), 6, 12, 56)}</g>
  <circle cx="64" cy="60" r="32" fill="#fff"/><g clip-path="url(#right)">${placed(drawing('readers/qing-song'), 36, 32, 56)}</g></svg>`
/**
 * The rounded clip leaves 4 units free on each side, so the edge of the picture is trimmed. Its id
 * differs from the two ids in classmates, since ids have to be unique within one svg.
 */
const lesson = `<svg viewBox="0 0 96 96"><clipPath id="board"><rect x="4" y="4" width="88" height="88" rx="20"/></clipPath>
  <g clip-path="url(#board)">${placed(artwork('png/static/app/tiles/teacher'), 0, 0, 96)}</g></svg>`

/**
 * Shared by both strips, which differ only in where the words start. The two baselines are fixed
 * for a strip 172 high, and the note has a single line because svg text doesn't wrap.
 */
const words = (x, { colour, title, note }) =>
  text(x, 78, 42, colours[colour].deep, title, { anchor: 'start' }) + text(x, 126, 27, '#555d66', note, { anchor: 'start', weight: 'normal' })

/** A flat strip: what it is about on the left, a picture of it on the right. */
const banner = ({ thing, ...about }) => {
  // The colour is a key of colours, and an unknown key fails right here when the shades are
  // unpacked.
  const { soft, mid } = colours[about.colour]
  // Width, height and markup in this order are what draw expects of each kind. The picture is 148
  // wide from 506, so its middle is at 580, the same as that of the large circle. The circle
  // reaches beyond the strip, and the viewBox cuts it off.
  return [690, 172, `
    <rect width="690" height="172" fill="${soft}"/>
    <circle cx="580" cy="150" r="118" fill="${mid}"/><circle cx="404" cy="186" r="52" fill="${mid}" opacity=".55"/><circle cx="446" cy="26" r="14" fill="${mid}"/>
    ${placed(thing, 506, 12, 148)}${words(36, about)}`]
}

/** The same for places wider than a phone. They cut it off on the right, so what matters stands on the left. */
const wideBanner = ({ thing, ...about }) => {
  const { soft, mid } = colours[about.colour]
  // Takes any number of circles as x, y and radius after one opacity that they share.
  const balls = (opacity, ...all) => all.map(([x, y, radius]) => `<circle cx="${x}" cy="${y}" r="${radius}" fill="${mid}" opacity="${opacity}"/>`).join('')
  // The narrow strip is turned round: the picture has its middle at 112 over the first ball, and
  // the words start at 272, clear of both small shapes. The pale balls have their centres far
  // below the strip, so only their tops show, like hills: a centre at 390 with a radius of 300
  // begins at 90.
  return [1800, 172, `
    <rect width="1800" height="172" fill="${soft}"/>
    ${balls(1, [112, 150, 118], [250, 26, 14])}
    ${balls(0.4, [880, 390, 300], [1560, 430, 330])}${balls(0.55, [1190, 330, 230], [1800, 300, 210])}
    ${balls(0.8, [780, 44, 12], [1010, 62, 20], [1350, 36, 14], [1590, 58, 22])}
    ${placed(thing, 38, 12, 148)}${words(272, about)}`]
}

/** A round sticker with a ribbon. */
const sticker = ({ colour, title, thing }) => {
  const { soft, mid, deep } = colours[colour]
  // The white disc is 6 units larger than the coloured one and forms the rim. The ribbon comes
  // after the discs to cover their lower edge, and its 134 units hold a title of four characters
  // of 25 with room at both ends.
  return [150, 158, `
    <circle cx="75" cy="72" r="70" fill="#fff"/><circle cx="75" cy="72" r="64" fill="${soft}"/><circle cx="75" cy="100" r="36" fill="${mid}"/>
    ${placed(thing, 29, 14, 92)}
    <rect x="8" y="112" width="134" height="42" rx="21" fill="${deep}"/>${text(75, 142, 25, '#fff', title)}`]
}

/**
 * The only kind that takes a list of lines and the words of a button.
 */
const popup = ({ colour, title, lines, button, thing }) => {
  const { soft, mid } = colours[colour]
  // Each line stands 44 below the one before: 470, 514, 558. The button begins at 574, so a fourth
  // line would run into it. The picture is centred as well, since 156 plus half of 248 is 280.
  return [560, 700, `
    <rect width="560" height="700" rx="40" fill="#fff"/>
    <path d="M0 40a40 40 0 0 1 40-40h480a40 40 0 0 1 40 40v260c-160 60-400 60-560 0Z" fill="${soft}"/>
    <circle cx="280" cy="196" r="128" fill="${mid}"/><circle cx="84" cy="92" r="20" fill="${mid}"/><circle cx="478" cy="132" r="28" fill="${mid}"/>
    ${placed(thing, 156, 62, 248)}
    ${text(280, 412, 50, '#333', title)}
    ${lines.map((line, index) => text(280, 470 + index * 44, 29, '#555d66', line, { weight: 'normal' })).join('')}
    <rect x="80" y="574" width="400" height="88" rx="44" fill="#00866a"/>${text(280, 630, 34, '#fff', button)}`]
}

/**
 * A kind is a function that turns the content into width, height and markup. The imported card
 * keeps to the same form, so it goes through here like the kinds above.
 */
function draw(kind, folder, name, content, scale = 2) {
  // Within this function the name drawing means the markup and hides the imported function of the
  // same name.
  const [width, height, drawing] = kind(content)
  // The scale affects only the number of pixels: a strip of 690 units becomes 1380 wide by
  // default.
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`, width * scale, `assets/${folder}/${name}`)
}

// The bell belongs to the page that shows an advert: here are only things.
const banners = {
  morning: { colour: 'sun', title: '清晨读一读', note: '每天十分钟，读出好语感', thing: home('mn_reading') },
  idioms: { colour: 'grape', title: '成语对对碰', note: '叫上同桌，看谁认得多', thing: home('pk_icon') },
  group: { colour: 'green', title: '加入同城学习群', note: '和同学、老师一起打卡', thing: classmates },
  reports: { colour: 'sky', title: '学习报告送到家', note: '关注公众号，爸妈随时看进步', thing: readFileSync(new URL('../../src/home/user/pictures/chart.svg', import.meta.url), 'utf8') },
  lessons: { colour: 'coral', title: '这一课还想听讲？', note: '小课堂里，老师讲给你听', thing: lesson },
  gifts: { colour: 'sun', title: '积分换礼物', note: '看看心愿还差多少 mirel', thing: readFileSync(new URL('../../src/components/rewards/gift.svg', import.meta.url), 'utf8') },
}
for (const [name, about] of Object.entries(banners)) {
  draw(banner, 'adverts', name, about)
  // The lower scale keeps the file in bounds, as 1800 units already make 2700 pixels. The same
  // content fits both kinds, because both read the same fields.
  draw(wideBanner, 'adverts', `${name}-wide`, about, 1.5)
}
draw(sticker, 'adverts', 'invite', { colour: 'green', title: '邀请同学', thing: classmates })
draw(sticker, 'adverts', 'plan', { colour: 'sky', title: '假期计划', thing: home('icon_due') })
// Saved 1120 wide. The two lines end at 514, well above the button.
draw(popup, 'adverts', 'aloud', { colour: 'green', title: '每天一起读', lines: ['一天读一课', '声音越来越响亮'], button: '看看今天读什么', thing: home('sync-read') })

// Cards are saved at one pixel per unit, so the 1 has to be passed each time; without it the
// default would double them. They take a mood for the mascot where the adverts take a thing.
draw(card, 'share', 'reading', { colour: 'green', title: '课文轻松读', mood: 'reading' }, 1)
draw(card, 'share', 'gifts', { colour: 'sun', title: '学习换礼物', mood: 'cheering' }, 1)
draw(card, 'share', 'words', { colour: 'coral', title: '汉字消消乐', mood: 'thinking' }, 1)
draw(card, 'share', 'challenge', { colour: 'grape', title: '每日挑战', mood: 'cheering' }, 1)
draw(card, 'images', 'daily-cn-share-img1', { colour: 'grape', title: '每日挑战', mood: 'reading' }, 1)
draw(card, 'share', 'morning', { colour: 'sun', title: '一起晨读', mood: 'reading' }, 1)
draw(card, 'share', 'characters', { colour: 'sky', title: '生字我会认', mood: 'listening' }, 1)
draw(card, 'share', 'toolbox', { colour: 'sky', title: '学霸工具箱', mood: 'hello' }, 1)
draw(card, 'share', 'py_share', { colour: 'grape', title: '轻松学拼音', mood: 'listening' }, 1)
draw(card, 'share', 'page-rank-index-share-01', { colour: 'green', title: '语文朗读榜', mood: 'cheering' }, 1)
draw(card, 'share', 'pk_read_parent', { colour: 'sun', title: '爸妈来比朗读', mood: 'hello' }, 1)
draw(card, 'share', 'pk_recite_parent', { colour: 'sky', title: '爸妈来比背诵', mood: 'hello' }, 1)
draw(card, 'share', 'pk_recite_friend', { colour: 'grape', title: '同学来比背诵', mood: 'hello' }, 1)
draw(card, 'share', 'plan_share', { colour: 'sky', title: '寒假预习计划', mood: 'reading' }, 1)
// The name may contain a folder, as it is simply joined to the path: this one ends up in
// assets/images/vacation_plan.
draw(card, 'images', 'vacation_plan/summer_share_01', { colour: 'sun', title: '暑假预习计划', mood: 'cheering' }, 1)
draw(card, 'images', 'final_plan/share_01', { colour: 'green', title: '期末大冲刺', mood: 'reading' }, 1)

// The app asks the object storage for these two.
const stored = 'content/files/yw-static/images'
// These two are whole drawings already, so they skip draw and give their pixel width directly.
savePng(artwork('png/static/home/default_user_logo'), 240, `${stored}/default_user_logo`)
savePng(artwork('png/static/share-cover'), 750, `${stored}/banner-Group-4435-2x-yw`)
