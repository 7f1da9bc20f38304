// @vitest-environment node
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import type { Call } from '../../../backend/family.ts'
import { kinds } from '../../../backend/homework/kinds.ts'
import { keepRecording } from '../../../backend/speech/keptRecordings.ts'
import { createWorld } from '../../../backend/world.ts'
import { practiceSections } from './customText'

const folder = mkdtempSync(join(tmpdir(), 'voxbell-texts-'))
const world = createWorld(folder, false)
afterAll(() => {
  // Closed before the folder that the world was given is removed.
  world.store.close()
  rmSync(folder, { recursive: true })
})

/** What the server makes of a text that the class was given, when a pupil has read that or another one. */
function handIn(lines: string[], read = lines) {
  // The recording is kept for user 7, who also hands it in below. Its bytes are the text itself,
  // so different texts give different recordings.
  const sections = practiceSections(read).map(({ refText }) => {
    const audio_url = keepRecording(world, 7, Buffer.from(refText), { overall: 90, accuracy: 90, fluency: 90, integrity: 100, text: refText })
    // The words are those of the given text even if another was read, and each score is 90. A
    // refusal must therefore come from the text kept with the recording, not from what the pupil's
    // app claims.
    return { audio_url, scoreinfo: { SuggestedScore: 90 }, wordscore: [...lines.join('')].map(Word => ({ Word, SuggestedScore: 90 })) }
  })
  return kinds['custom-read'].take({ params: { sections }, user: { userid: 7 }, world } as unknown as Call, { text: { title: '', lines } }).score
}

const classic = ['人之初，性本善。', '性相近，习相远。', '苟不教，性乃迁。', '教之道，贵以专。']

// Each text is divided by the app's own practiceSections, which leaves out foreign letters and
// digits, so the server has to accept what remains. In the long ones each Chinese line counts 11
// characters without its number: 40 × 11 = 440, more than one section holds.
test.each([
  ['a classic in phrases of three characters', classic],
  ['a row of words', ['春天、夏天、秋天、冬天', '东、南、西、北']],
  ['a dialogue', ['小明：“你好！”', '小红：“你好，小明！”', '小明：“再见！”']],
  ['sums', ['1 + 2 = 3，一加二等于三。', '2026年12月25日，星期五。']],
  ['English beside Chinese', ['Good morning, teacher!', '早上好，老师！', 'How are you?', '你好吗？']],
  ['pinyin beside Chinese', ['zǎo shang hǎo, lǎo shī', '早上好，老师！', '好(hao3)不好(hao3)？']],
  ['a long one with pinyin above each line', Array.from({ length: 40 }, (_, i) => ['rén zhī chū, xìng běn shàn. '.repeat(2), `第${i}句：${classic[i % 4]}`]).flat()],
  ['a long one in several parts', Array.from({ length: 40 }, (_, i) => `第${i}句：${classic[i % 4]}`)],
])('whoever reads %s can hand it in', (_, lines) => {
  expect(handIn(lines)).toBe(90)
})

// The last case contains the whole text, so finding it somewhere in the recording must not be
// enough.
test.each([
  ['another text', ['今天天气真好，我们一起去公园玩。']],
  ['only its first phrase', classic.slice(0, 1)],
  ['all of it behind a longer one', ['今天天气真好，我们一起去公园里看花，还要放风筝、吃西瓜、捉迷藏，晚上才回家。', ...classic]],
])('whoever has read %s can\'t', (_, read) => {
  expect(() => handIn(classic, read)).toThrow('评测记录不完整')
})
