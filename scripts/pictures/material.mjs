// Draws the page of the posting activity, and the pictures that families post, as PNG:
//
//   node scripts/pictures/material.mjs
//
// The results are committed.
import { colours, mascot, savePng, text } from './drawing.mjs'

/**
 * Takes any number of pieces and joins them in the order given, so the last one lies on top.
 */
const draw = (width, height, path, pixels, ...drawing) =>
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing.join('')}</svg>`, pixels, path)

/**
 * For the pictures of the page itself; the posts go to assets/material instead.
 */
const stored = name => `content/files/yy-static/images/material/${name}`

draw(750, 560, stored('bg'), 750, `
  <rect width="750" height="560" fill="#2fc6a2"/><circle cx="640" cy="150" r="170" fill="#5ad4b7"/><circle cx="90" cy="330" r="60" fill="#5ad4b7"/><circle cx="430" cy="60" r="20" fill="#ffe08a"/>
  ${mascot('cheering', 490, 62, 0.95)}`,
text(40, 168, 60, '#fff', '晒一晒，领奖励', { anchor: 'start' }), text(42, 226, 30, '#e9fbf6', '把好方法告诉更多家长', { anchor: 'start', weight: 'normal' }))

const steps = ['下载图片，复制文案', '发布内容', '领取奖励']
// The order of the titles decides the numbers, step_01 to step_03. The zero is fixed text, so a
// tenth title would give step_010.
for (const [index, title] of steps.entries()) {
  draw(520, 72, stored(`step_0${index + 1}`), 1040,
    '<circle cx="36" cy="36" r="32" fill="#00866a"/>', text(36, 50, 40, '#fff', index + 1), text(86, 49, 36, '#333', title, { anchor: 'start' }))
}
// The words are centred on 330 and not on the middle, 300, to leave room for the arrow at the
// left.
draw(600, 112, stored('down_btn'), 1200, '<rect width="600" height="112" rx="56" fill="#00866a"/><path d="M118 34v34m-16-15 16 16 16-16M98 80h40" fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"/>', text(330, 69, 37, '#fff', '下载图片，复制文案'))

/** What is posted: a few words above the mascot, in any shape. */
function post(name, width, height, colour, mood, lines) {
  const { soft, mid, deep } = colours[colour]
  // One line holds eleven full-width characters from edge to edge; the longest title here has
  // nine.
  const size = width / 11
  // The mascot takes 62 hundredths of the width, or the height left under the words if that is
  // less. reading has 558 by width and about 791 by height, so the width decides; words has 744
  // and about 518, so the height does. 240 is the mascot's own size.
  const scale = Math.min(width * 0.62, height - size * (lines.length * 1.5 + 2)) / 240
  // The large circle is centred on the lower edge and shows only its upper half, as ground for the
  // mascot. The mascot is placed 236 of its 240 units above that edge, so its last 4 fall outside.
  draw(width, height, `assets/material/${name}`, width,
    `<rect width="${width}" height="${height}" fill="${soft}"/><circle cx="${width * 0.5}" cy="${height}" r="${width * 0.52}" fill="${mid}"/><circle cx="${width * 0.12}" cy="${height * 0.42}" r="${width * 0.04}" fill="${mid}"/><circle cx="${width * 0.9}" cy="${height * 0.3}" r="${width * 0.06}" fill="${mid}"/>`,
    ...lines.map((line, index) => text(width / 2, size * (1.9 + index * 1.5), size, deep, line)),
    mascot(mood, width / 2 - 120 * scale, height - 236 * scale, scale))
}
post('reading', 900, 1200, 'green', 'reading', ['每天读一课', '声音越来越响亮'])
post('listening', 1000, 1000, 'sky', 'listening', ['先听标准范读', '再自己开口'])
post('words', 1200, 900, 'coral', 'writing', ['生字一笔一画写得对'])
post('poems', 900, 1600, 'grape', 'cheering', ['古诗会背了', '爸爸妈妈都惊喜'])
