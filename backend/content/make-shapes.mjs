// Drafts how the taught characters are built and written that characters.json doesn't have yet. Somebody reads each line
// afterwards: a wrong name would be spoken to children. Only someone who adds characters needs it, and these libraries:
//
//   npm install --no-save cnchar cnchar-order cnchar-radical
//   npx tsx backend/content/make-shapes.mjs
import { readFileSync, writeFileSync } from 'node:fs'
import cnchar from 'cnchar'
import order from 'cnchar-order'
import radical from 'cnchar-radical'
import { glyph } from './glyphs.ts'
import { isHanzi, texts } from './texts.ts'
import { wordsOf } from './vocabulary.ts'
import { here } from './voice.mjs'
import { wordTables } from './words.ts'

cnchar.use(order, radical)

const WHOLE = '天千见鱼矛里石正百'

/** How far a stroke falls and comes back behind its outermost point, measured by its width. */
function tailOf(median) {
  const right = median.reduce((most, point) => point[0] > most[0] ? point : most)
  const end = median.at(-1)
  const width = right[0] - median[0][0]
  return { fall: (right[1] - end[1]) / width, back: (right[0] - end[0]) / width }
}

// The library gives some strokes two names, and a few another one than schools do.
const named = {
  '横撇|横钩': median => tailOf(median).fall < 0.29 ? '横钩' : '横撇',
  '斜钩|卧钩': median => tailOf(median).fall < -0.1 ? '卧钩' : '斜钩',
  '横折折折钩|横撇弯钩': median => tailOf(median).back > 0.7 ? '横撇弯钩' : '横折折折钩',
  '横折折|横折弯': () => '横折弯',
  '竖折撇|竖折折': () => '竖折撇',
  '竖弯': () => '竖折',
  '点2': () => '点',
}

function shapeOf(character) {
  const { medians } = glyph(character)
  const [names] = cnchar.stroke(character, 'order', 'name')
  const [built] = cnchar.radical(character)
  return {
    radical: built.radical,
    structure: WHOLE.includes(character) ? '独体结构' : built.struct,
    strokes: names.map((name, i) => named[name]?.(medians[i]) ?? name).join(' '),
  }
}

const file = here('characters.json')
const known = JSON.parse(readFileSync(file, 'utf8'))
const taught = new Set(wordsOf(wordTables(texts)).flatMap(({ value }) => [...value]).filter(isHanzi))
const missing = [...taught].filter(character => !known[character])
const lines = missing.map((character) => {
  const { radical, structure, strokes } = shapeOf(character)
  return `  "${character}": { "radical": "${radical}", "structure": "${structure}", "strokes": "${strokes}" }`
})
if (lines.length) writeFileSync(file, readFileSync(file, 'utf8').replace(/\s*\}\s*$/, `,\n${lines.join(',\n')}\n}\n`))
console.log(`${lines.length} characters were added to characters.json. Read each of them: ${missing.join('')}`)
