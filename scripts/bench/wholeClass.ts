/*
 * Times readings from the request for a token to the score, first one by one, then forty at once.
 * The result is a ratio: if the slowest of the class waits 6 seconds and a lone reader 2, it is 3.
 */
import { readFileSync } from 'node:fs'
import { joinRecordings } from '../../backend/speech/recording.ts'
import { readAloud } from '../../backend/speech/testing.ts'
import type { TestServer } from '../../backend/testing.ts'

// How long the last pupil of a class waits for the score when all finish together, against one who reads alone.

const PUPILS = 40
const ALONE = 5
/** Forty seconds of reading. */
const TIMES = 5
const POEM = '锄禾日当午，汗滴禾下土。谁知盘中餐，粒粒皆辛苦。'
const poemRead = readFileSync(new URL('../../backend/speech/fixtures/father.mp3', import.meta.url))

export async function measureClass(server: TestServer): Promise<number> {
  const { token: session } = await server.signIn()
  // Sound and text are repeated equally often, so that they still match.
  const recording = joinRecordings(Array(TIMES).fill(poemRead))

  async function waitForScore(): Promise<number> {
    const begun = performance.now()
    const { data: { token } } = await server.call('/api/product/zy/tk/create', {}, session)
    const [answer] = await readAloud(server, token, recording, POEM.repeat(TIMES))
    if (answer?.header.name !== 'EvaluationResult') throw new Error('A reading got no score')
    return performance.now() - begun
  }

  // This first reading isn't counted; it takes the cost of the start.
  await waitForScore()
  const alone: number[] = []
  for (let turn = 0; turn < ALONE; turn++) alone.push(await waitForScore())
  const together = await Promise.all(Array.from({ length: PUPILS }, waitForScore))
  // The middle of five, index 2, keeps one odd run from shifting the base.
  return Math.max(...together) / alone.sort((a, b) => a - b)[Math.floor(ALONE / 2)]!
}
