// What the service makes of good readings, bad ones and none, for voices from 67 to 378 Hz:
//
//   npx tsx backend/speech/trial/table.mjs
import { assess } from '../assessment.ts'
import { speechStatus } from '../status.ts'
import { play, speak, textbookText, voices } from './voices.mjs'

const texts = {
  '红灯笼': { ...textbookText('红灯笼'), other: textbookText('shan-xing') },
  '悯农': { ...textbookText('min-nong'), other: textbookText('jing-ye-si') },
  '望天门山': { ...textbookText('wang-tian-men-shan'), other: textbookText('feng-qiao-ye-bo') },
  '会唱歌的信箱': { ...textbookText('hui-chang-ge-de-xin-xiang', 2), other: textbookText('xing-xing-de-bei-zi') },
}

const inTone = (syllable, tone) => syllable.slice(0, -1) + tone
const wrong = syllable => inTone(syllable, { 1: 3, 2: 4, 3: 1, 4: 2, 5: 5 }[syllable.at(-1)])

function each(clauses, change) {
  let place = 0
  return clauses.map(clause => clause.map(syllable => change(syllable, place++)))
}

const cough = 'aeval=val(0)+0.7*(random(0)*2-1)*gt(t\\,2)*exp(-20*(t-2))'
const restart = ([first, ...rest]) => [first.slice(0, 3), first, 6, ...rest]
const firstHalf = clauses => clauses.slice(0, clauses.length / 2)
const secondHalf = clauses => clauses.slice(clauses.length / 2)

const readings = {
  'a good reading': ({ clauses }) => [clauses],
  'good, with a cough, a restart and a pause of 6 s': ({ clauses }) => [restart(clauses), { filters: [cough] }],
  'good, but each character by itself': ({ clauses }) => [clauses.flatMap(clause => clause.map(syllable => [syllable]))],
  'good, but every clause begun twice': ({ clauses }) => [clauses.flatMap(clause => [clause.slice(0, 2), clause])],
  'one tone throughout': ({ clauses }) => [each(clauses, syllable => inTone(syllable, 1))],
  'all tones wrong': ({ clauses }) => [each(clauses, wrong)],
  'every 3rd character "en", all other tones wrong': ({ clauses }) => [each(clauses, (syllable, place) => place % 3 === 2 ? 'en5' : wrong(syllable))],
  'its first half, twice': ({ clauses }) => [[...firstHalf(clauses), ...firstHalf(clauses)]],
  'its first half, then half of another text': ({ clauses, other }) => [[...firstHalf(clauses), ...secondHalf(other.clauses)]],
  'another text': ({ other }) => [other.clauses],
  'la la la': ({ clauses }) => [each(clauses, () => 'la1')],
}
const sounds = {
  'beeps, 3 a second': 'aevalsrc=0.4*sin(2*PI*700*t)*lt(mod(t\\,0.333)\\,0.15):s=16000:d=12',
  'beeps that rise and fall': 'aevalsrc=0.4*sin(2*PI*(440+150*floor(mod(t*3\\,3)))*t)*lt(mod(t\\,0.333)\\,0.15):s=16000:d=12',
  'pink noise': 'anoisesrc=color=pink:amplitude=0.3:duration=12:sample_rate=16000',
}

const refusals = Object.fromEntries(Object.entries(speechStatus).map(([name, status]) => [status, name]))

async function outcome(recording, { refText }, looseness = 9) {
  try {
    return await assess({ mode: 'chapter', refText, looseness }, recording)
  }
  catch ({ status }) {
    return { refused: refusals[status] }
  }
}

/** The lowest and the highest score, and how many were refused for what. */
function summary(outcomes) {
  const scores = outcomes.flatMap(({ overall }) => overall ?? [])
  const [lowest, highest] = [Math.min(...scores), Math.max(...scores)]
  const refused = Object.values(refusals).map(name => [name, outcomes.filter(({ refused }) => refused === name).length])
  const parts = [[lowest === highest ? `${lowest}` : `${lowest} to ${highest}`, scores.length], ...refused].filter(([, count]) => count)
  return parts.length === 1 ? parts[0][0] : parts.map(([what, count]) => `${count} times ${what}`).join(', ')
}

const row = (...cells) => console.log(`| ${cells.join(' | ')} |`)
row('what is heard', ...Object.keys(texts))
row('---', ...Object.keys(texts).map(() => '---'))
for (const [kind, how] of Object.entries(readings)) {
  const cells = []
  for (const text of Object.values(texts)) {
    const outcomes = []
    for (const voice of voices) outcomes.push(await outcome(speak(how(text)[0], voice, how(text)[1]), text))
    cells.push(summary(outcomes))
  }
  row(kind, ...cells)
}
for (const [kind, source] of Object.entries(sounds)) {
  const outcomes = await Promise.all(Object.values(texts).map(text => outcome(play(source), text)))
  row(kind, ...outcomes.map(one => summary([one])))
}
