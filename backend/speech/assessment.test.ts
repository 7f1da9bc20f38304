// @vitest-environment node
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { createMp3Encoder } from 'wasm-media-encoders'
import { assess } from './assessment.ts'
import { decodeRecording, framesOf, joinRecordings, SAMPLE_RATE } from './recording.ts'
import { speechStatus } from './status.ts'

const file = (name: string) => readFileSync(new URL(name, import.meta.url))
const fixture = (name: string) => file(`fixtures/${name}.mp3`)
const twoLines = fixture('two-lines')
const silence = fixture('silence')
const poem = '锄禾日当午，汗滴禾下土。谁知盘中餐，粒粒皆辛苦。'
const hoeing = poem.replace(/[，。]/g, '')
const encoder = await createMp3Encoder()
/** As the app sends it. */
function encode(samples: Float32Array) {
  encoder.configure({ sampleRate: SAMPLE_RATE, channels: 1, bitrate: 32 })
  return Buffer.concat([Buffer.from(encoder.encode([samples])), Buffer.from(encoder.finalize())])
}
const read = (refText: string, { mode = 'chapter', looseness = 9, recording = twoLines } = {}) => assess({ mode, refText, looseness }, recording)

test('a clear reading scores well, character by character, and always the same', async () => {
  const { taskId, ...result } = await read('床前明月光，疑是地上霜。')
  const sentences = result.sentenceInfo!
  expect(sentences.map(sentence => sentence.refText)).toEqual(['床前明月光疑是地上霜'])
  expect(result.overall).toBeGreaterThan(85)
  expect(result.integrity).toBe(100)
  expect(result.waveTime).toBeGreaterThan(6000)
  expect(sentences[0].characters[3]).toMatchObject({ refText: '月', hypothesis: '月', rawPinyin: 'yuè', toneRef: 4 })

  const { taskId: other, ...again } = await read('床前明月光，疑是地上霜。')
  expect(again).toEqual(result)
  expect(other).not.toBe(taskId)
})

test('a girl and her father read equally well, and reading in one tone costs ten points', async () => {
  const [girl, father, oneTone] = await Promise.all(['girl', 'father', 'one-tone'].map(name => read(poem, { recording: fixture(name) })))
  expect(Math.min(girl.overall, father.overall)).toBeGreaterThan(85)
  expect(oneTone.overall).toBeLessThan(girl.overall - 10)
})

test('what is said before the text, as title and poet often are, costs nothing', async () => {
  expect((await read('疑是地上霜。')).fluency).toBeGreaterThan(90)
})

test('who stops half-way has left out the rest', async () => {
  const { overall, integrity, sentenceInfo } = await read('床前明月光疑是地上霜举头望明月低头思故乡')
  const { characters } = sentenceInfo![0]
  expect(overall).toBeLessThan(60)
  expect(integrity).toBeLessThan(70)
  expect(characters.at(-1)).toMatchObject({ refText: '乡', hypothesis: '*', type: 'delete', overall: 0 })
})

test('half a poem read twice is half a poem', async () => {
  const { overall, integrity } = await read('床前明月光疑是地上霜举头望明月低头思故乡', { recording: Buffer.concat([twoLines, twoLines]) })
  expect(overall).toBeLessThan(60)
  expect(integrity).toBe(50)
})

test('who turns away half-way has left nothing out', async () => {
  const lines = await decodeRecording(twoLines)
  const { overall, integrity } = await read('床前明月光，疑是地上霜。'.repeat(2), { recording: encode(Float32Array.from([...lines, ...lines.map(value => 0.2 * value)])) })
  expect([overall > 85, integrity]).toEqual([true, 100])
})

test('nothing that is said of a poem makes a recording of something else pass for it', async () => {
  const marked = [...hoeing].map((character, i) => `${character}(${'chuang2 qian2 ming2 yue4 guang1 yi2 shi4 di4 shang4 shuang1'.split(' ')[i % 10]})`).join('')
  for (const task of [{ mode: 'word' }, { mode: 'phoneme' }, { refText: marked }]) {
    const { refText = hoeing, mode } = { mode: 'chapter', ...task }
    await expect(read(refText, { mode })).rejects.toMatchObject({ status: speechStatus.anotherText })
    expect((await read(refText, { mode, recording: fixture('hao3') })).overall).toBeLessThan(20)
  }
})

test('a stricter level never gives more', async () => {
  const [loose, strict] = await Promise.all([9, 1].map(looseness => read('床前明月光，疑是地上霜。', { looseness })))
  expect(strict.overall).toBeLessThan(loose.overall)
})

test.each([
  ['chapter', '好(hao3)', 'sentenceInfo', ['好']],
  ['chapter', '第1课：𠮷利。你好！', 'sentenceInfo', ['第', '1', '课', '𠮷', '利', '你', '好']],
  ['word', '明月', 'characters', ['明', '月']],
  ['phoneme', 'a1 lv4 ma5', 'syllables', ['a1', 'lv4', 'ma5']],
])('in %s mode %s is assessed as its items', async (mode, refText, list, expected) => {
  const result = await read(refText, { mode }) as Record<string, unknown>
  const lists = result[list] as { characters?: { refText: string }[], refText: string }[]
  expect(lists.flatMap(entry => entry.characters ?? entry).map(entry => entry.refText)).toEqual(expected)
})

test('of a single character it tells whether initial, final or tone was another one', async () => {
  const parts = async (refText: string) => {
    const { phonemes, toneSoundLike, toneRef } = (await read(refText, { recording: fixture('hao3') })).sentenceInfo![0].characters[0]
    return [...phonemes!.map(({ phoneme, score }) => `${phoneme} ${score > 84}`), toneSoundLike === toneRef]
  }
  expect(await parts('好(hao3)')).toEqual(['h true', 'ao true', true])
  expect(await parts('号(hao4)')).toEqual(['h true', 'ao true', false])
  expect(await parts('脑(nao3)')).toEqual(['n false', 'ao true', true])
  expect(await parts('洗(xi3)')).toEqual(['x false', 'i false', true])
})

test('no initial has so few points that the app tells of a misplaced tongue, which nobody can hear', async () => {
  const initials = async (refText: string, recording = twoLines) => (await read(refText, { recording })).sentenceInfo![0].characters.map(({ phonemes }) => phonemes![0].score)
  expect(await initials('双(shuang1)', fixture('hao3'))).toEqual([60])
  expect((await initials('床前明月光疑是地上霜举头望明月低头思故乡')).slice(-3)).toEqual([60, 0, 0])
})

test('a single character may be said beside something else', async () => {
  const chuang = Buffer.concat(framesOf(twoLines).slice(0, 21))
  const recording = joinRecordings([chuang, fixture('hao3')])
  const scores = await Promise.all(['好(hao3)', '床(chuang2)', '米(mi3)'].map(async refText => (await read(refText, { recording })).overall))
  expect(scores.map(score => score > 85)).toEqual([true, true, false])
})

test('a word may be said amid something else', async () => {
  expect((await read('地上', { mode: 'word' })).overall).toBeGreaterThan(95)
})

const said = {
  'chuang qian': Buffer.concat(framesOf(twoLines).slice(3, 39)),
  'chu he': Buffer.concat(framesOf(fixture('girl')).slice(0, 22)),
  'hao': fixture('hao3'),
}
test.each([
  ['床前', 'chuang qian', true],
  ['船前', 'chuang qian', true],
  ['老师', 'chuang qian', false],
  ['朋友', 'chuang qian', false],
  ['锄禾', 'chu he', true],
  ['爸爸', 'chu he', false],
  ['好A', 'hao', true],
  ['好儿', 'hao', true],
  ['儿好', 'hao', false],
  ['好人', 'hao', false],
] as const)('%s is known in "%s": %s', async (refText, sounds, isKnown) => {
  const { overall, ifBelieved = overall, sentenceInfo } = await read(refText, { recording: said[sounds] })
  expect([overall >= 80, ifBelieved >= 80]).toEqual([isKnown, true])
  const { characters } = sentenceInfo![0]
  // Who said another word is told to listen to the right one, whichever character is looked at, and not to mend a tone.
  expect(characters.map(({ type }) => type)).toEqual(Array(2).fill(isKnown ? undefined : 'replace'))
  expect(characters.map(({ toneSoundLike }) => toneSoundLike)).toEqual(characters.map(({ toneRef }) => toneRef))
  // Who said the right one hears of no weak sound, also where a character melted into the other.
  expect(new Set(characters.flatMap(({ phonemes = [] }) => phonemes.map(({ score }) => score > 84)))).toEqual(new Set([isKnown]))
})

test('a word may be read character by character', async () => {
  const { accuracy, integrity } = await read('hao3 hao3 hao3 hao3', { mode: 'phoneme', recording: joinRecordings(Array(4).fill([fixture('hao3'), silence]).flat()) })
  expect([accuracy > 90, integrity]).toEqual([true, 100])
})

test.each([['silence', 90007], ['noise', 90005]])('a single character in whose recording there is only %s has a tip in place of a refusal', async (name, tipId) => {
  expect(await read('思(si1)', { recording: fixture(name) })).toMatchObject({ overall: 0, sentenceInfo: [{ characters: [{ audioInfo: { tipId } }] }] })
})

test('who reads a character very softly keeps the points and is asked to come closer', async () => {
  const recording = encode((await decodeRecording(fixture('hao3'))).map(value => 0.01 * value))
  const { overall, sentenceInfo } = await read('好(hao3)', { recording })
  expect([overall > 85, sentenceInfo![0].characters[0].audioInfo]).toEqual([true, { tipId: 90003 }])
})

test('a word of several characters has scores of its own, and tells what its weakest character lacks', async () => {
  const order = { items: [90, 61], phonemes: { final: 40 }, heardTone: 2 }
  const word = await assess({ mode: 'word', refText: '明月', looseness: 9 }, twoLines, order)
  expect(word).toMatchObject({
    refText: '明月', overall: 76, phn: 76, toneScore: 76, toneRef: 4, toneSoundLike: 2,
    phonemes: [{ phoneme: 'y', score: 61 }, { phoneme: 'üe', score: 40 }],
  })
  // A soft character beside a wrong tone would else be praised.
  expect(await assess({ mode: 'word', refText: '明月', looseness: 9 }, twoLines, { items: [75, 85], heardTone: 2 })).toMatchObject({ toneRef: 4, toneSoundLike: 2 })
})

test.each([
  ['another text', '床前明月光，疑是地上霜。举头望明月，低头思故乡。', fixture('girl'), speechStatus.anotherText],
  ['beeping in place of a tongue twister', '东边挂个红灯笼，西边挂个红灯笼。红灯笼映红墙红，红墙映着红灯笼。', fixture('beeps'), speechStatus.anotherText],
  ['a room full of noise', poem, fixture('noise'), speechStatus.tooNoisy],
  ['silence', '床前明月光', silence, speechStatus.inaudible],
  ['noise in place of a single line', '床前明月光', fixture('noise'), speechStatus.inaudible],
  ['another sampling rate', '床前明月光', file('../content/files/yw-static/readings/jing-ye-si/ling-lan.mp3'), speechStatus.wrongFormat],
  ['a header with something else behind it', '床前明月光', Buffer.concat([twoLines.subarray(0, 200), Buffer.alloc(2000, 7)]), speechStatus.wrongFormat],
  ['more than five minutes', '床前明月光', Buffer.concat(Array(50).fill(twoLines)), speechStatus.wrongFormat],
  ['a text without anything to read', '……', twoLines, speechStatus.unfitText],
  ['a text that nobody could read in that time', '床前明月光，'.repeat(100_000), twoLines, speechStatus.unfitText],
])('%s is refused', async (_, refText, recording, status) => {
  await expect(read(refText, { recording })).rejects.toMatchObject({ status })
})
