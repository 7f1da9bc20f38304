// Draws the pictures of the score reports as PNG: the look of the three levels, the button of shared reports,
// and the pictures that cheer up whoever scored less than hoped:
//
//   node scripts/pictures/reports.mjs
//
// The results are committed.
import { colours, mascot, savePng, text } from './drawing.mjs'
import { scenes, star } from './scenes.mjs'

/**
 * The width sets both the viewBox and the pixels, so one unit is one pixel for all pictures of the
 * reports. The path is relative to the folder of stored images, which is why callers pass only the
 * last part.
 */
function save(path, width, height, drawing) {
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`, width, `content/files/yw-static/images/${path}`)
}

/** Shown at half this size. */
function encouragement(path, scene, colour, mood, title, hint) {
  // A scene is a function of a colour set, so the same scene can appear in several colours. It
  // returns the layers together with the place of the bell, that is, the arguments of mascot that
  // follow the mood.
  const { behind, front, place, clip, isAloft } = scenes[scene](colours[colour])
  // Kept as a string because the next statement may still cut a part out of it.
  const bell = mascot(mood, ...place)
  // The scene is clipped at 500, which leaves the lower 180 for the words. For a scene that is
  // aloft, the first ellipse with cy="222" is removed from the bell. This depends on the exact
  // markup of mascot: if that number changes, nothing matches and the ellipse silently stays.
  // Titles of more than eight characters shrink from 60 to 52, so nine take about 468 of the 600
  // units and not 540.
  save(`report/${path}`, 600, 680, `
    <clipPath id="card"><rect width="600" height="680" rx="56"/></clipPath><clipPath id="scene"><rect width="600" height="500"/></clipPath>
    <g clip-path="url(#card)"><rect width="600" height="680" fill="#fff"/>
    <g clip-path="url(#scene)">${behind}<g${clip ? ` clip-path="url(#${clip})"` : ''}>${isAloft ? bell.replace(/<ellipse[^>]*cy="222"[^>]*>/, '') : bell}</g>${front}</g></g>
    ${text(300, 580, title.length > 8 ? 52 : 60, colours[colour].deep, title)}${text(300, 638, 32, '#555d66', hint, { weight: 'normal' })}`)
}

// Scene and colour are chosen separately: the sunrise appears here in sun and in the last of this
// group in grape.
encouragement('primary/1_m_1', 'sunrise', 'sun', 'hello', '读得真不错！', '再读一遍，八十分等着你')
encouragement('primary/1_m_2', 'music', 'grape', 'reading', '越读越好听', '声音像小溪一样流起来了')
encouragement('primary/1_m_3', 'mountain', 'sky', 'cheering', '快到山顶啦！', '把不熟的字再练一练')
encouragement('primary/1_m_4', 'rocket', 'green', 'cheering', '准备起飞！', '下一次一定飞得更高')
encouragement('primary/1_m_5', 'balloons', 'coral', 'hello', '有模有样！', '读给爸爸妈妈听听吧')
encouragement('primary/1_p_1', 'rainbow', 'sky', 'hello', '慢慢来，不着急', '一个字一个字读清楚')
encouragement('primary/1_p_2', 'music', 'sun', 'listening', '先听一听范读', '听熟了，读起来就顺')
// Eight characters, the longest title that still gets the size of 60.
encouragement('primary/1_p_3', 'sprout', 'green', 'hello', '每读一遍都在长大', '小芽也要浇几次水')
encouragement('primary/1_p_4', 'books', 'coral', 'reading', '再试一次吧', '这些字马上就和你熟了')
encouragement('primary/1_p_5', 'sunrise', 'grape', 'thinking', '一句一句来', '读好这一句，再读下一句')

encouragement('middle/2_m_1', 'mountain', 'green', 'cheering', '基础很稳', '把细节再打磨一遍')
encouragement('middle/2_m_2', 'night', 'sky', 'reading', '已经读出味道了', '停顿再从容一点')
encouragement('middle/2_m_3', 'rocket', 'grape', 'hello', '离优秀只差一步', '留意标出来的几个字')
encouragement('middle/2_m_4', 'books', 'sun', 'cheering', '渐入佳境', '趁热打铁，再来一遍')
encouragement('middle/2_p_1', 'night', 'grape', 'listening', '先听，再开口', '跟着范读找找节奏')
encouragement('middle/2_p_2', 'books', 'sky', 'reading', '把字音先读准', '其余的会跟着好起来')
// The comma counts as well, which makes nine characters, so this title gets the smaller size.
encouragement('middle/2_p_3', 'sprout', 'coral', 'hello', '日日不断，必有长进', '明天再读，就会不一样')
encouragement('middle/2_p_4', 'rainbow', 'green', 'thinking', '放慢一点试试', '读完一句，歇一口气')

/** Behind the head of a report. The sky is darkest on the left, where white words stand on it. */
function level(number, [night, day], far, middle, near) {
  // The path has no fill of its own and takes the white of the group around it.
  const cloud = (x, y, scale) => `<path transform="translate(${x} ${y}) scale(${scale})" d="M-40 16a15 15 0 0 1 3-29A24 24 0 0 1 8-22a18 18 0 0 1 26 12 13.5 13.5 0 0 1 4 26Z"/>`
  // The gradient has no x2, so it runs across the full width while dropping by 35 percent, and the
  // dark shade holds for the first 30 percent of the way. The three ranges go from far to near,
  // and each reaches down to 720, so no gap can open between them.
  save(`level-${number}-shadow`, 750, 720, `
    <linearGradient id="sky" y2=".35"><stop offset=".3" stop-color="${night}"/><stop offset="1" stop-color="${day}"/></linearGradient>
    <rect width="750" height="720" fill="url(#sky)"/>
    <g fill="#fff" opacity=".14">${cloud(96, 150, 1.4)}${cloud(420, 96, 1)}${cloud(690, 210, 1.3)}</g>
    ${star(500, 220, .6, '#ffc53d', -12)}${star(614, 120, .45, '#ffc53d', 14)}
    <path d="M0 440c110-90 230-100 360-24 130-76 270-66 390 16v288H0Z" fill="${far}"/>
    <path d="M0 520c180-70 330-46 470 0 110-32 200-32 280-8v208H0Z" fill="${middle}"/>
    <path d="M0 610c220-50 520-50 750 0v110H0Z" fill="${near}"/>`)
}

// The last three shades grow lighter from the far range to the near one, which keeps the ranges
// apart.
level(1, ['#1f6d9c', '#4aa3d6'], '#2f80b0', '#4393c3', '#5da8d6')
level(2, ['#985500', '#eda61f'], '#c27c08', '#dc991d', '#f2b93c')
level(3, ['#5a41aa', '#8f74dc'], '#6c53bb', '#8069cb', '#9580da')

/** The star beside the reader. */
function levelStar(number, fill, rim, mark) {
  // The rim is the same star, larger and drawn first. The filling sits 2 units higher, so more of
  // the rim shows below than above. The mark comes last, on top of the gloss.
  save(`level-${number}-star`, 160, 160, `
    ${star(80, 84, 4.1, rim)}${star(80, 82, 3.5, fill)}
    <path d="m52 62 8-18" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round" opacity=".7"/>${mark}`)
}

/**
 * The number is written in the middle of the star, at 80 of 160 units.
 */
const rank = (number, colour) => text(80, 108, 56, colour, number)
levelStar(1, '#e2a36b', '#a9683a', rank(1, '#7a4521'))
levelStar(2, '#ffc53d', '#e08a12', rank(2, '#8a5200'))
// The third level gets a crown with three points instead of a number, centred on 80 like the
// numbers.
levelStar(3, '#b9a5f2', '#7e63d2', '<path d="m50 72 16 12 14-22 14 22 16-12-6 38H56Z" fill="#ffc53d" stroke="#e08a12" stroke-width="5" stroke-linejoin="round"/>')

/** The way on from a shared report of words. */
save('challenge', 660, 220, `
  <rect y="12" width="660" height="208" rx="110" fill="#007a60"/><rect width="660" height="208" rx="104" fill="#00906f"/>
  <circle cx="112" cy="104" r="80" fill="#fff" opacity=".6"/>${mascot('cheering', 22, 10, .76)}
  ${text(418, 98, 68, '#fff', '我来挑战')}${text(418, 160, 46, '#fff', '同一篇，比一比', { weight: 'normal' })}`)
