// Draws the banners and prizes of the invite activity as PNG:
//
//   node scripts/pictures/invite.mjs
//
// The results are committed.
import { artwork, card, colours, inside, mascot, savePng, text } from './drawing.mjs'

/**
 * Pixels are twice the units unless the last argument says otherwise: a prize of 96 units becomes
 * 192 pixels wide, while bg asks for 1125, one and a half times its 750.
 */
function save(name, width, height, drawing, pixels = width * 2) {
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`, pixels, `assets/invite/${name}`)
}
/**
 * x and y move the drawing's origin and not its middle, so a coin grows to the right and
 * downwards.
 */
const coin = (x, y, scale) => `<g transform="translate(${x} ${y}) scale(${scale})">${inside(artwork('rewards/points'))}</g>`

save('bg', 750, 360, `
  <rect width="750" height="360" fill="#e9624c"/><circle cx="610" cy="230" r="210" fill="#f0806c"/><circle cx="70" cy="320" r="70" fill="#f0806c"/><circle cx="356" cy="40" r="14" fill="#ffc53d"/>
  ${text(40, 128, 62, '#fff', '邀请好友一起学', { anchor: 'start' })}
  ${text(42, 188, 32, '#ffeae5', '赢 mirel，抽终身会员', { anchor: 'start', weight: 'normal' })}
  ${mascot('hello', 452, 112, 0.7)}${mascot('cheering', 566, 126, 0.7)}${coin(392, 220, 1.1)}${coin(340, 262, 0.7)}`, 1125)

const [width, height, drawing] = card({ colour: 'coral', title: '邀请好友一起学', mood: 'cheering' })
// The width is passed again as the pixels, otherwise the default would double the card.
save('share_invite_img', width, height, drawing, width)

// No background is drawn, so the banner is transparent and whatever lies behind it shows between
// the words and the mascot.
save('share_invite_bg', 686, 260, `${mascot('cheering', 440, 18, 0.98)}${coin(390, 30, 0.9)}${coin(628, 168, 1)}
  ${text(20, 122, 56, '#a8402f', '奖品等你来领', { anchor: 'start' })}${text(22, 176, 30, '#7a5148', '点一下，马上兑换', { anchor: 'start', weight: 'normal' })}`)

// White alone on a transparent ground, so it needs a coloured surface behind it. 144 pixels are
// three for each unit.
save('icon_03', 48, 48, '<path d="M17 25V9.500a3.500 3.500 0 0 1 7 0V20l12 2.500a5 5 0 0 1 4 5.500l-1.500 9A7 7 0 0 1 31.600 43H24a8 8 0 0 1-6-2.700L9.500 30.500a3.300 3.300 0 0 1 4.800-4.500Z" fill="#fff"/>', 144)

/**
 * The upright ribbon is drawn after box and lid and runs over both; the bow's two loops meet where
 * it starts, at 48, 28.
 */
const gift = `<rect x="16" y="40" width="64" height="44" rx="7" fill="#ff7f6b"/><rect x="11" y="28" width="74" height="18" rx="6" fill="#ff9a89"/><path d="M42 28h12v56H42Z" fill="#ffc53d"/>
  <path d="M48 28C36 26 26 20 30 13s15 2 18 15c3-13 14-22 18-15s-6 13-18 15Z" fill="none" stroke="#f7b02c" stroke-width="6" stroke-linejoin="round"/>`
save('item_01', 96, 96, gift)

/** A card with the sign of its app, and a ribbon that says for how long. */
const membership = (colour, sign, ribbon) => `
  <rect x="8" y="14" width="80" height="62" rx="11" fill="${colours[colour].mid}"/><circle cx="74" cy="24" r="20" fill="${colours[colour].soft}" opacity=".7"/>
  ${sign}<path d="M14 64h68l-6 9 6 9H14l6-9Z" fill="${colours[colour].deep}"/>${text(48, 78.500, 14, '#fff', ribbon)}`
/**
 * 52 is the baseline of the sign, which leaves 12 units down to the ribbon at 64.
 */
const letters = (colour, sign) => text(48, 52, 31, colours[colour].deep, sign)
/**
 * Keeps the point 42, 28 of the crown drawing on 48, 42 of the card whatever the scale. At 0.5 the
 * move would be 27, 28, and 27 + 21 is 48 again.
 */
const crown = scale => `<g transform="translate(${48 - 42 * scale} ${42 - 28 * scale}) scale(${scale})">${inside(artwork('rewards/crown'))}</g>`

// Here the sign is a finished drawing and below mostly letters; membership() takes either, and
// lays the ribbon over it.
save('vip-lifetime', 96, 96, membership('sun', crown(0.62), '终身'))
save('vip-year', 96, 96, membership('green', crown(0.52), '一年'))
save('english-year', 96, 96, membership('sky', letters('sky', 'Aa'), '一年'))
save('maths-year', 96, 96, membership('coral', letters('coral', '1+2'), '一年'))
save('writing-year', 96, 96, membership('grape', letters('grape', '永'), '一年'))
save('lessons-year', 96, 96, membership('green', letters('green', '课'), '一年'))
// An open book as the sign: the upper and lower edges of its pages meet at x 48, and the second
// path draws the fold between them.
save('reader-voucher', 96, 96, membership('sky', `<path d="M24 26c9-3 17-2 24 3 7-5 15-6 24-3v27c-9-3-17-2-24 3-7-5-15-6-24-3Z" fill="#fff" stroke="${colours.sky.deep}" stroke-width="4" stroke-linejoin="round"/><path d="M48 29v27" stroke="${colours.sky.deep}" stroke-width="4"/>`, '点读券'))
save('points-1000', 96, 96, coin(8, 6, 1.1) + coin(36, 32, 1.1))

// With each milestone the heap grows. Its rows, the upper one first: in a ring, the coins would look like a flower.
const heaps = { 3: [1], 5: [2], 10: [1, 2], 20: [1, 2, 3] }
// The key goes into the file name, so 20 friends give stage-20.
for (const [friends, rows] of Object.entries(heaps)) {
  // The last row always lies at y 50 and each row above it 23 higher, so 1, 2, 3 stand at 4, 27
  // and 50. Within a row the coins are 25 apart around x 25: three at 0, 25 and 50, two at 12.5
  // and 37.5. As upper rows come first, lower coins cover them.
  const coins = rows.flatMap((length, row) => Array.from({ length }, (_, i) => coin(25 + 25 * (i - (length - 1) / 2), 50 - 23 * (rows.length - 1 - row), 0.95)))
  save(`stage-${friends}`, 96, 96, coins.join(''))
}
