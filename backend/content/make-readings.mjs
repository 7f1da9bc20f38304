// Lets the readers read every text aloud: an MP3 for each reader and, in readings/, when each character begins.
// The results are committed, so only someone who adds or changes a text needs espeak-ng, ffmpeg and python3:
//
//   npx tsx backend/content/make-readings.mjs            texts that nobody has read yet
//   npx tsx backend/content/make-readings.mjs chun-xiao  these texts, anew
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { toneDigits } from './pinyin.ts'
import { cells, isHanzi, texts } from './texts.ts'
import { here, readers, record } from './voice.mjs'

const CLAUSE = /[，、；：]/
const SENTENCE = /[。！？]/
const LONG = 600

// Alone, the three narrow vowels are written with a letter in front.
const alone = { i: 'yi', u: 'wu', v: 'yu' }
const sound = syllable => toneDigits(syllable).replace(/^[iuv](?=\d)/, vowel => alone[vowel])

const NOUNS = '姐奶宝'

/** In 想想 the first syllable rises, though the second is light. In 姐姐 it doesn't, and the synthesiser makes no difference. */
function said({ text, py }, next) {
  const isVerb = text === next?.text && toneDigits(next.py).endsWith('5') && !NOUNS.includes(text)
  return isVerb ? toneDigits(py).replace('3', '2') : toneDigits(py)
}

/** The characters of a line in groups that are spoken in one breath: those with a sound, and the marks around them. */
function phrases(line, pinyinOnly) {
  if (pinyinOnly) return line[0].split(/(?<= )/).map(syllable => ({ say: [sound(syllable.trim())], chars: [...syllable].map((_, i) => i ? 'inside' : 'new'), rest: 0.5 }))
  const groups = [{ say: [], chars: [], rest: 0 }]
  const all = cells(line)
  for (const [i, { text }] of all.entries()) {
    let group = groups.at(-1)
    const opens = text === '“' || text === '《'
    if (group.rest && (isHanzi(text) || opens)) groups.push(group = { say: [], chars: [], rest: 0 })
    if (isHanzi(text)) group.say.push(said(all[i], all[i + 1]))
    if (CLAUSE.test(text)) group.rest = 0.25
    if (SENTENCE.test(text)) group.rest = 0.5
    group.chars.push(isHanzi(text) ? 'new' : opens ? 'next' : 'end')
  }
  return groups
}

/** Title and author are read first, like a teacher does. */
function heading({ title, era, author }) {
  const by = [era, author].filter(Boolean)
  const lines = by.length ? [title, [by.map(([words]) => words).join('，'), by.map(([, pinyin]) => pinyin).join(' ')]] : [title]
  return lines.flatMap(line => phrases(line)).map(phrase => ({ ...phrase, rest: phrase.rest || 0.9 }))
}

function body({ kind, paragraphs }) {
  const spoken = paragraphs.map(line => phrases(line, kind === 'pinyin'))
  for (const paragraph of spoken) paragraph.at(-1).rest += kind === 'prose' ? 0.4 : 0.35
  return spoken
}

/** One start for each character. A mark that opens begins with the next syllable, one at the end when the voice ends, any other with its neighbour. */
function timing(phrase, spoken) {
  const starts = [...spoken.starts]
  let last = spoken.starts[0]
  return phrase.chars.map((kind) => {
    if (kind === 'new') last = starts.shift()
    if (kind === 'next') return starts[0]
    return kind === 'end' && !starts.length ? spoken.end : last
  })
}

function read(text, reader) {
  const [opening, paragraphs] = [heading(text), body(text)]
  const isLong = text.paragraphs.map(([words]) => words).join('').length > LONG
  const speed = text.kind === 'prose' ? reader.prose : reader.verse
  const phrases = [...opening, ...paragraphs.flat()].map(({ say, rest }) => ({ say: say.join(' '), rest }))
  const { spoken, length } = record(`readings/${text.name}/${reader.name}.mp3`, reader, isLong ? Math.round(speed * 1.1) : speed, phrases)

  const times = spoken.slice(opening.length)
  return { length, starts: paragraphs.map(paragraph => paragraph.flatMap(phrase => timing(phrase, times.shift()))) }
}

/** Poems are read by everybody. A story has one reader, in turn, or all its readings would be most of the repository. */
function readersOf({ id, kind }, file) {
  if (existsSync(file)) return readers.filter(({ name }) => name in JSON.parse(readFileSync(file, 'utf8')))
  return kind === 'prose' ? [readers[id % readers.length]] : readers
}

const wanted = process.argv.slice(2)
mkdirSync(here('readings'), { recursive: true })
for (const text of texts) {
  const file = here(`readings/${text.name}.json`)
  if (wanted.length ? !wanted.includes(text.name) : existsSync(file)) continue
  const rows = readersOf(text, file).map(reader => `  "${reader.name}": ${JSON.stringify(read(text, reader))}`)
  writeFileSync(file, `{\n${rows.join(',\n')}\n}\n`)
  console.log(text.name)
}
