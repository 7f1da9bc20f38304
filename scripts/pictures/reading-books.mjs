// Draws the covers of the books for reading outside school, and the picture that shares the books beside the textbooks:
//
//   node scripts/pictures/reading-books.mjs
//
// The results are committed.
import { readFileSync } from 'node:fs'
import { card, colours, mascot, savePng, text } from './drawing.mjs'

const content = path => JSON.parse(readFileSync(new URL(`../../backend/content/${path}.json`, import.meta.url), 'utf8'))
const { must_read, classical } = content('reading-books')
const looks = [['green', 'reading'], ['sun', 'hello'], ['coral', 'listening'], ['sky', 'reading'], ['grape', 'cheering'], ['green', 'writing']]

function cover(name, [colour, mood]) {
  const { soft, mid, deep } = colours[colour]
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 420"><rect width="300" height="420" fill="${soft}"/>
    <circle cx="40" cy="190" r="20" fill="${mid}"/><circle cx="262" cy="170" r="32" fill="${mid}"/>
    <path d="M0 320c90-50 210-50 300 0v100H0Z" fill="${mid}"/>${mascot(mood, 46, 176, 1.1)}
    <rect x="24" y="32" width="252" height="96" rx="20" fill="#fff"/>${text(150, 96, name.length > 5 ? 38 : 46, deep, name)}
    <path d="M0 0h10v420H0Z" fill="#000" opacity=".1"/></svg>`
}

for (const [index, id] of [...must_read, ...classical].entries()) {
  savePng(cover(content(`books/${id}`).book_name, looks[index % looks.length]), 300, `content/files/yw-static/images/extra/${id}`)
}

const [width, height, drawing] = card({ colour: 'sky', title: '单元同步阅读', mood: 'reading' })
savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}</svg>`, width, 'assets/images/sync-read/share-02')
