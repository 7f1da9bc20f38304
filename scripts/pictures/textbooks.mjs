// Draws the covers of all textbooks and the readers' faces as PNG, from the drawings in drawings/ and backend/content/covers/:
//
//   node scripts/pictures/textbooks.mjs
//
// The results are committed.
import { readdirSync, readFileSync } from 'node:fs'
import { drawing, inside, savePng } from './drawing.mjs'

const draw = (svg, width, path) => savePng(svg, width, `content/files/yw-static/images/${path}`)

const scenery = name => inside(readFileSync(new URL(`../../backend/content/covers/${name}.svg`, import.meta.url), 'utf8'))

/**
 * Keyed by the stage as the book list writes it. A stage without an entry here ends the script
 * with an error, because the missing value is called as a function.
 */
const scene = { 小学: book => `grade-${book.grade_id}`, 初中: () => 'junior', 高中: () => 'senior' }

function cover(book) {
  // The tag in the book's name becomes the ribbon in the corner: when removing it changes nothing,
  // there is no ribbon.
  const name = book.book.replace('【新】', '')
  const mark = name === book.book ? '' : `
    <path d="M236 0h44v58l-22-14-22 14Z" fill="#ff7f6b"/>
    <text x="258" y="32" font-size="24" fill="#fff">新</text>`
  // Names of more than 6 characters get the wider label. The text's x is the label's middle, 24 +
  // 196 / 2 = 122 or 24 + 156 / 2 = 102, so change the two together.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 420">
    ${scenery(scene[book.stage](book))}
    ${scenery(book.term === 1 ? 'autumn' : 'spring')}
    <rect x="24" y="28" width="${name.length > 6 ? 196 : 156}" height="112" rx="18" fill="#fff"/>
    <g font-family="Noto Serif CJK SC" font-weight="bold" text-anchor="middle">
      <text x="${name.length > 6 ? 122 : 102}" y="86" font-size="54" letter-spacing="8" fill="#007a60">语文</text>
      <text x="${name.length > 6 ? 122 : 102}" y="122" font-size="22" fill="#333">${name}</text>${mark}
    </g>
    <path d="M0 0h10v420H0Z" fill="#000" opacity=".1"/>
  </svg>`
}

const stages = JSON.parse(readFileSync(new URL('../../backend/content/stagebook.json', import.meta.url), 'utf8'))
for (const book of stages.flatMap(stage => stage.books)) draw(cover(book), 300, `book-images/${book.book_id}`)
// Cuts the four characters of the file ending, dot included, from each name.
for (const file of readdirSync(new URL('drawings/readers', import.meta.url))) draw(drawing(`readers/${file.slice(0, -4)}`), 160, `readers/${file.slice(0, -4)}`)
