// @vitest-environment node
import { existsSync, readFileSync, statSync } from 'node:fs'
import { expect, test } from 'vitest'
import { idiomQuestions } from '../games/idiomQuestions.ts'
import { article, lesson, unitReading } from './articles.ts'
import { allRows, books, stages, textsOf } from './books.ts'
import { bookChapters } from './chapters.ts'
import { glyph } from './glyphs.ts'
import { phonemes, spellingWords } from './phonemes.ts'
import { readJson } from './json.ts'
import { readingsOf } from './readings.ts'
import { firstTexts, isHanzi, texts, type Line } from './texts.ts'
import { twisters } from './twisters.ts'
import { explanationOf, knownWords, shapeOf, strokeNames, wordCard, wordItem, wordsOf, wordWithId } from './vocabulary.ts'
import { wordId, wordTables } from './words.ts'

/**
 * Turns the size of a recording into seconds: 30,000 bytes count as 10. This holds only while the
 * recordings keep to one constant bit rate.
 */
const BYTES_A_SECOND = 3000
const fileAt = (address: string) => new URL(`files${address}`, import.meta.url)

/**
 * An optional initial, one to three vowels, an optional ending: "zhuang" is zh, ua, ng. It is
 * matched after the tone marks are gone, so it knows no accented vowels except ü.
 */
const syllable = /^(zh|ch|sh|[bpmfdtnlgkhjqxrzcsyw])?[aoeiuü]{1,3}(ng|n|r)?$/
/**
 * Taking letters apart makes each tone mark a character that can be removed. The two dots of ü are
 * not among those removed, so "lǜ" becomes "lü" and not "lu"; the last step joins them to the
 * letter again, as the pattern expects.
 */
const plain = (py: string) => py.normalize('NFD').replace(/[\u0300\u0301\u0304\u030c]/g, '').normalize('NFC')

test.each(texts)('$name has one syllable for each character', (text) => {
  const lines = [text.title, text.era, text.author, ...text.paragraphs, ...text.earlier.flat()].filter((line): line is Line => !!line)
  for (const [words, pinyin] of lines) {
    // Splitting an empty string gives one empty piece, which would count as a syllable in a line
    // without characters.
    const syllables = pinyin.split(' ').filter(Boolean)
    expect(syllables, words).toHaveLength([...words].filter(isHanzi).length)
    expect(syllables.filter(py => !syllable.test(plain(py))), words).toEqual([])
  }
})

test.each(texts)('$name is read aloud, by readers whose timing follows the sound', (text) => {
  // The first texts need more than 1 reading and all others more than 0, which is what the number
  // made from true or false stands for below.
  const readings = readingsOf(text)
  // One reader is enough for newer texts.
  expect(readings.length).toBeGreaterThan(Number(firstTexts.includes(text)))
  for (const { file, krc, length } of readings) {
    const starts = krc.flat().map(item => item.start)
    expect(krc.map(line => line.map(item => item.text).join(''))).toEqual(text.paragraphs.map(([words]) => words))
    // Sorted as a copy: sorting in place would change the starts themselves, and the comparison
    // would hold for any order.
    expect(starts).toEqual([...starts].sort((a, b) => a - b))
    expect(starts.at(-1)).toBeLessThan(length)
    // The length is in milliseconds. 30,000 bytes with a length of 10,200 pass, being 0.2 seconds
    // apart; with 10,400 they fail, as the timing then belongs to another recording.
    expect(Math.abs(statSync(fileAt(file)).size / BYTES_A_SECOND - length / 1000)).toBeLessThan(0.3)
  }
})

test('every address leads to a file', () => {
  const addresses = texts.flatMap(text => [...readingsOf(text).flatMap(({ file, avatar }) => [file, avatar]), ...text.video ? [`/yw-static/videos/${text.video}`] : []])
  const covers = stages.flatMap(stage => stage.books).map(book => `/yw-static/images/book-images/${book.book_id}.png`)
  expect([...addresses, ...covers].filter(address => !existsSync(fileAt(address)))).toEqual([])
})

test('no two things share an id', () => {
  // A row without an id opens its text by the text's own id, which is counted with the texts
  // already. A row for a unit of the sync book shares its id with that unit on purpose.
  const rows = books.flatMap(book => allRows(book.chapters)).filter(row => row.id && row.unit === undefined)
  const ids = [...texts.map(text => text.id), ...rows.map(row => row.id), ...books.map(book => book.book_id)]
  expect(ids.filter((id, i) => ids.indexOf(id) !== i)).toEqual([])
})

test('no two new words share an id', () => {
  const tables = wordTables(texts)
  const words = [...tables.level_one, ...tables.level_two, ...tables.level_three]
  // The same word may come up several times under its id, which is fine. The map keeps the last
  // value for each id, so an earlier word with another value under that id shows up as a clash.
  const values = new Map(words.map(word => [word.id, word.value]))
  expect(words.filter(word => values.get(word.id) !== word.value)).toEqual([])
})

test('every textbook on the shelf opens with a lesson', () => {
  // Counts the rows that open a text. A book on the shelf without chapters of its own gives
  // undefined here and is reported as well.
  const empty = stages.flatMap(stage => stage.books).filter(book => !bookChapters(book.book_id)?.audio_num)
  expect(empty).toEqual([])
})

test('a lesson is found by its chapter and by its article', () => {
  const rows = books.flatMap(book => allRows(book.chapters))
  for (const row of rows.filter(row => row.text && row.id)) {
    const [text] = textsOf(row)
    // Only the id is compared: a chapter gives its article the book in which the chapter stands,
    // which may be another than the first book that has the text. Found by its own id, the article
    // has that first book, so there everything must be equal.
    expect(lesson(row.id!)?.catalogs[0].data).toMatchObject({ id: text.id })
    expect(lesson(text.id)?.catalogs[0].data).toEqual(article(text))
  }
  for (const row of rows.filter(row => row.texts)) expect(unitReading(row.id!)?.catalogs_arr.length).toBeGreaterThan(1)
})

/**
 * The tables are made text by text, so a word that two lessons teach can stand here twice, once as
 * each lesson has it. The tests for readings below depend on that.
 */
const taught = texts.flatMap(text => wordsOf(wordTables([text])))
const items = taught.map(wordItem)
const characters = [...new Set(taught.flatMap(word => [...word.value]))]

/** Where the simple strokes go. */
const ways: Record<string, (right: number, up: number) => boolean> = {
  横: (right, up) => right > Math.abs(up),
  // The height grows upwards in the drawings, so a stroke that goes down has a negative rise: 10
  // to the right and -300 up passes, as 300 is more than 10.
  竖: (right, up) => -up > Math.abs(right),
  撇: right => right < 0,
  提: (right, up) => right > 0 && up > 0,
}

test('every character has the strokes of its drawing, each going the way its name says', () => {
  const wrong = characters.filter((character) => {
    const { strokes, stroke_order } = shapeOf(character)
    const { strokes: outlines, medians } = glyph(character)
    const fits = stroke_order.every((name, i) => {
      // Only the first and the last point of the stroke's middle line count; bends between them
      // don't matter.
      const [[x, y], [toX, toY]] = [medians[i][0], medians[i].at(-1)!]
      // A stroke whose name has no rule above gives undefined, which is not false, and so passes.
      // Only a simple stroke that goes the wrong way fails.
      return ways[name]?.(toX - x, toY - y) !== false
    })
    return !fits || strokes !== outlines.length || strokes !== stroke_order.length
  })
  expect(wrong).toEqual([])
})

test('every word, stroke and pinyin letter can be heard, and the letters have their pictures', () => {
  const spelled = phonemes.flatMap(({ id }) => spellingWords(id)).flatMap(word => [word.title1_audio, word.title2_audio, word.title3_audio, word.audio])
  const letters = phonemes.flatMap(({ audio, image, eg_image, tones }) => [audio, image, eg_image, ...tones.map(tone => tone.audio)])
  const strokes = strokeNames.map(name => `/yw-static/mp3/strokes/${name}.mp3`)
  const words = [...items.flatMap(item => [item.audio, item.read_audio]), ...knownWords.map(word => wordCard(word).audio)]
  const addresses = [...words, ...strokes, ...letters, ...spelled]
  // Entries without an address are passed over here; each address that is given must lead to a
  // file.
  expect(addresses.filter(address => address && !existsSync(fileAt(address)))).toEqual([])
})

test('a dictated character comes with a word in which it sounds the same', () => {
  // Heard alone, a single character could be one of many that sound alike, so it needs a cue.
  // Longer words may go without.
  expect(items.filter(({ value, cue }) => value.length === 1 && !cue).map(item => item.value)).toEqual([])
  expect(items.find(item => item.value === '目')).toMatchObject({ read_audio: '/yw-static/mp3/cues/mu4guang1-1.mp3', cue: 'mù guāng' })
  expect(items.find(item => item.value === '丹心')).toMatchObject({ read_audio: '/yw-static/mp3/cues/bi4xue4dan1xin1-3.mp3', cue: 'bì xuè dān xīn' })
  // The same character is taught with two readings, and each must get a cue of its own. Looked up
  // by its id alone, the word has the reading yàn.
  const swallows = ['yàn', 'yān'].map(reading => items.find(item => item.value === '燕' && item.py === reading)!.cue)
  expect([...swallows, wordWithId(wordId('燕'))!.syllables[0]]).toEqual(['yàn zi', 'yān shān', 'yàn'])
})

test('a character comes with its other readings, also where no lesson has them', () => {
  const others = ['盛', '燕', '明月'].map(value => items.find(item => item.value === value)!.other_py)
  expect(others).toEqual([['chéng'], ['yān'], undefined])
})

test('no two words sound the same in a dictation', () => {
  // The map keeps the last word for each recording. An item with the same recording but another
  // value is one that pupils couldn't tell from it by ear.
  const asked = new Map(items.map(({ value, read_audio }) => [read_audio, value]))
  expect(items.filter(({ value, read_audio }) => asked.get(read_audio) !== value).map(({ value }) => value)).toEqual([])
})

test('of a word that lessons read in several ways the dictionary tells the usual one: with each new lesson it could be another', () => {
  const dictionary = readJson('dictionary.json') as Record<string, { pinyin?: string }>
  // The readings of a word as a set: lessons that agree leave one entry, and a second one means
  // that the dictionary has to decide.
  const readings = (id: number) => new Set(taught.filter(word => word.id === id).map(({ syllables }) => syllables.join(' ')))
  expect(taught.filter(({ id, value }) => !dictionary[value]?.pinyin && readings(id).size > 1).map(({ value }) => value)).toEqual([])
})

test('every taught word is explained, and so is every word that an explanation offers', () => {
  expect(items.filter(item => !item.paraphrases.length || !item.tabs.some(tab => tab.name === '造句')).map(item => item.value)).toEqual([])
  const offered = items.flatMap(item => item.tabs).flatMap(tab => [...tab.expressions ?? [], ...tab.idioms ?? []])
  expect(offered.filter(word => !explanationOf(word)?.paraphrases.length)).toEqual([])
})

test('the Kai font can write all that is shown in it: words with radicals and pinyin, what papers ask, texts, twisters, and the answers of the contest with idioms', () => {
  const font = readFileSync(new URL('../assets/fonts/characters.txt', import.meta.url), 'utf8')
  // Titles and paragraphs are pairs of words and pinyin. Flattening takes in both, so the font
  // needs vowels with tone marks too, not only characters.
  const written = [
    ...items.flatMap(item => [item.value, item.py, ...item.words.map(word => word.radical)]),
    ...knownWords.map(({ value }) => value),
    ...texts.flatMap(({ title, paragraphs }) => [title, ...paragraphs].flat()),
    ...twisters.flatMap(({ title, lines }) => [title, ...lines].flat()),
    ...[...idiomQuestions.values()].flatMap(({ options }) => options.map(({ word }) => word)),
  ].join('').replace(/\s/g, '')
  expect([...new Set(written)].filter(character => !font.includes(character))).toEqual([])
})
