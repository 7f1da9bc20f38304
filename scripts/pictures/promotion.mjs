// Draws the adverts and the pictures of shared cards as PNG:
//
//   node scripts/pictures/promotion.mjs
//
// The results are committed.
import { artwork, card, colours, mascot, savePng, text } from './drawing.mjs'

/** A flat strip: what it is about on the left, the mascot on the right. */
const banner = ({ colour, title, note, mood }) => {
  const { soft, mid, deep } = colours[colour]
  return [690, 172, `
    <rect width="690" height="172" fill="${soft}"/>
    <circle cx="580" cy="150" r="118" fill="${mid}"/><circle cx="404" cy="186" r="52" fill="${mid}" opacity=".55"/><circle cx="446" cy="26" r="14" fill="${mid}"/>
    ${mascot(mood, 498, 4, .72)}
    ${text(36, 78, 42, deep, title, { anchor: 'start' })}${text(36, 126, 27, '#555d66', note, { anchor: 'start', weight: 'normal' })}`]
}

/** A round sticker with a ribbon. */
const sticker = ({ colour, title, mood }) => {
  const { soft, mid, deep } = colours[colour]
  return [150, 158, `
    <circle cx="75" cy="72" r="70" fill="#fff"/><circle cx="75" cy="72" r="64" fill="${soft}"/><circle cx="75" cy="100" r="36" fill="${mid}"/>
    ${mascot(mood, 20, 10, .46)}
    <rect x="8" y="112" width="134" height="42" rx="21" fill="${deep}"/>${text(75, 142, 25, '#fff', title)}`]
}

const popup = ({ colour, title, lines, button, mood }) => {
  const { soft, mid } = colours[colour]
  return [560, 700, `
    <rect width="560" height="700" rx="40" fill="#fff"/>
    <path d="M0 40a40 40 0 0 1 40-40h480a40 40 0 0 1 40 40v260c-160 60-400 60-560 0Z" fill="${soft}"/>
    <circle cx="280" cy="196" r="128" fill="${mid}"/><circle cx="84" cy="92" r="20" fill="${mid}"/><circle cx="478" cy="132" r="28" fill="${mid}"/>
    ${mascot(mood, 148, 48, 1.1)}
    ${text(280, 412, 50, '#333', title)}
    ${lines.map((line, index) => text(280, 470 + index * 44, 29, '#555d66', line, { weight: 'normal' })).join('')}
    <rect x="80" y="574" width="400" height="88" rx="44" fill="#00a07e"/>${text(280, 630, 34, '#fff', button)}`]
}

function draw(kind, folder, name, content, scale = 2) {
  const [width, height, drawing] = kind(content)
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`, width * scale, `assets/${folder}/${name}`)
}

draw(banner, 'adverts', 'morning', { colour: 'sun', title: '清晨读一读', note: '每天十分钟，读出好语感', mood: 'reading' })
draw(banner, 'adverts', 'idioms', { colour: 'grape', title: '成语对对碰', note: '叫上同桌，看谁认得多', mood: 'cheering' })
draw(banner, 'adverts', 'group', { colour: 'green', title: '加入同城学习群', note: '和同学、老师一起打卡', mood: 'hello' })
draw(banner, 'adverts', 'reports', { colour: 'sky', title: '学习报告送到家', note: '关注公众号，爸妈随时看进步', mood: 'listening' })
draw(banner, 'adverts', 'lessons', { colour: 'coral', title: '这一课还想听讲？', note: '小课堂里，老师讲给你听', mood: 'thinking' })
draw(banner, 'adverts', 'gifts', { colour: 'sun', title: '积分换礼物', note: '看看心愿还差多少 mirel', mood: 'cheering' })
draw(sticker, 'adverts', 'invite', { colour: 'green', title: '邀请同学', mood: 'hello' })
draw(sticker, 'adverts', 'plan', { colour: 'sky', title: '假期计划', mood: 'reading' })
draw(popup, 'adverts', 'term', { colour: 'green', title: '新学期，一起读', lines: ['每天读一课', '声音越来越响亮'], button: '看看今天读什么', mood: 'cheering' })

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
draw(card, 'images', 'vacation_plan/summer_share_01', { colour: 'sun', title: '暑假预习计划', mood: 'cheering' }, 1)
draw(card, 'images', 'final_plan/share_01', { colour: 'green', title: '期末大冲刺', mood: 'reading' }, 1)

// The app asks the object storage for these two.
const stored = 'content/files/yw-static/images'
savePng(artwork('png/static/home/default_user_logo'), 240, `${stored}/default_user_logo`)
savePng(artwork('png/static/share-cover'), 750, `${stored}/banner-Group-4435-2x-yw`)
