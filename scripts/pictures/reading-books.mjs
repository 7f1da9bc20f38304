// Draws the covers of the books for reading outside school, and the picture that shares the books beside the textbooks:
//
//   node scripts/pictures/reading-books.mjs
//
// The results are committed.
import { readFileSync } from 'node:fs'
import { card, colours, inside, savePng, text } from './drawing.mjs'

const content = path => JSON.parse(readFileSync(new URL(`../../backend/content/${path}.json`, import.meta.url), 'utf8'))
const { must_read, classical } = content('reading-books')
/** The scenes of the poems' themes suit these books, too. */
const looks = [['green', 'spring'], ['coral', 'things'], ['sky', 'winter'], ['grape', 'wisdom'], ['green', 'village'], ['sky', 'mountains']]

function cover(name, [colour, theme]) {
  const { soft, deep } = colours[colour]
  const scene = readFileSync(new URL(`../../backend/content/covers/theme-${theme}.svg`, import.meta.url), 'utf8')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 420"><rect width="300" height="420" fill="${soft}"/>
    <g transform="translate(0 120)">${inside(scene.trim())}</g>
    <rect x="24" y="32" width="252" height="96" rx="20" fill="#fff"/>${text(150, 96, name.length > 5 ? 38 : 46, deep, name)}
    <path d="M0 0h10v420H0Z" fill="#000" opacity=".1"/></svg>`
}

for (const [index, id] of [...must_read, ...classical].entries()) {
  savePng(cover(content(`books/${id}`).book_name, looks[index % looks.length]), 300, `content/files/yw-static/images/extra/${id}`)
}

const [width, height, drawing] = card({ colour: 'sky', title: '单元同步阅读', mood: 'reading' })
savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`, width, 'assets/images/sync-read/share-02')
