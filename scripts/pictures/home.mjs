// Draws the pictures of the home page that come from the static host:
//
//   node scripts/pictures/home.mjs
//
// The results are committed.
import { colours, KAI, mascot, savePng, text } from './drawing.mjs'

/** Syllables on cards that lie a little askew, as on a table, in the letters that pupils learn to write. */
const cards = (colour, syllables) => {
  const { soft, mid, deep } = colours[colour]
  const width = 176 / syllables.length
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 140"><rect width="200" height="140" fill="${soft}"/>
    <circle cx="24" cy="20" r="12" fill="${mid}" opacity=".7"/><circle cx="182" cy="120" r="30" fill="${mid}" opacity=".6"/>
    ${syllables.map((syllable, index) => `<g transform="translate(${12 + width * (index + 0.5)} ${index % 2 ? 64 : 76}) rotate(${index % 2 ? 5 : -6})">
      <rect x="${-width / 2 + 4}" y="-36" width="${width - 8}" height="72" rx="14" fill="${mid}" transform="translate(0 5)"/>
      <rect x="${-width / 2 + 4}" y="-36" width="${width - 8}" height="72" rx="14" fill="#fff"/>
      ${text(0, 13, syllable.length > 2 ? 30 : 42, deep, syllable, { family: 'Voxbell Kai' })}</g>`).join('')}</svg>`
}

const icon = name => `assets/home/icons/pinyin_${name}`

savePng(cards('green', ['b', 'p', 'm']), 400, icon('sm'), KAI)
savePng(cards('sky', ['a', 'o', 'e']), 400, icon('ym'), KAI)
savePng(cards('coral', ['zhi', 'chi']), 400, icon('ztrd'), KAI)

/** The mascot says it in the landscape at the top of the page, which shows through. */
const saying = ({ title, note, mood }) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 690 208">
    <path d="M40 30h410a32 32 0 0 1 32 32v22l34 16-34 14v24a32 32 0 0 1-32 32H40a32 32 0 0 1-32-32V62a32 32 0 0 1 32-32Z" fill="#fff" opacity=".94"/>
    ${text(40, 92, 42, colours.green.deep, title, { anchor: 'start' })}${text(40, 140, 27, '#555d66', note, { anchor: 'start', weight: 'normal' })}
    ${mascot(mood, 500, 4, 0.86)}</svg>`

savePng(saying({ title: '清晨读一读', note: '每天十分钟，读出好语感', mood: 'reading' }), 1380, 'assets/adverts/top-morning')
savePng(saying({ title: '成语对对碰', note: '叫上同桌，看谁认得多', mood: 'cheering' }), 1380, 'assets/adverts/top-idioms')

savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 400"><rect width="300" height="400" fill="${colours.grape.soft}"/>
  <path d="M0 290c90-50 210-50 300 0v110H0Z" fill="${colours.grape.mid}"/><circle cx="44" cy="176" r="16" fill="${colours.sun.mid}"/><circle cx="262" cy="204" r="22" fill="${colours.sun.mid}"/>
  ${text(150, 92, 46, colours.grape.deep, '拼音儿歌')}${text(150, 132, 24, colours.grape.deep, '一年级上册', { weight: 'normal' })}${mascot('listening', 52, 166, 1)}</svg>`, 450, 'assets/home/rhymes')
