// Draws the pictures of the pinyin letters: where a letter stands between the four lines, and what the mouth does.
//
//   npx tsx scripts/pictures/pinyin.mjs
//
// The results are committed.
import { phonemes } from '../../backend/content/phonemes.ts'
import { KAI, savePng } from './drawing.mjs'

/**
 * 300 units become 600 pixels. KAI goes along for the letters, whose font writing() asks for by
 * name; the mouths hold no text.
 */
const save = (name, drawing) => savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 150">${drawing}</svg>`, 600, `content/files/yw-static/images/pinyin/${name}`, KAI)

/** The middle space is as high as an x; each outer one holds what reaches above or below it. */
function writing(symbol) {
  // The four lines are 38 apart. i % 3 is 0 for the first and the last, which turn green, and the
  // two around the middle space turn red.
  const lines = [18, 56, 94, 132].map((y, i) => `<path d="M22 ${y}h256" stroke="${i % 3 ? '#ff9d8a' : '#a9e6d6'}" stroke-width="2"/>`)
  // The baseline, y 94, is the third line. Font size and line distance belong together: with only
  // one of them changed, an x would no longer fill the middle space.
  return `<rect x="8" y="4" width="284" height="142" rx="16" fill="#f4fbf9"/>${lines.join('')}
    <text x="150" y="94" font-family="Voxbell Kai" font-size="79" fill="#333" text-anchor="middle">${symbol}</text>`
}

const lip = '#e8604c'
/**
 * A colour here, not the function of that name which the other scripts take from drawing.mjs.
 */
const inside = '#7a2e2e'
const tongue = '#ff8f80'
/**
 * Every mouth is centred on 45, 59 of the face. What is handed in as more lies over the opening,
 * as teeth and tongue must.
 */
const hole = (rx, ry, more = '') => `<ellipse cx="45" cy="59" rx="${rx}" ry="${ry}" fill="${inside}" stroke="${lip}" stroke-width="4"/>${more}`
/**
 * Centred on x 45, with y as the upper edge: a width of 14 reaches from 38 to 52.
 */
const teeth = (y, width) => `<rect x="${45 - width / 2}" y="${y}" width="${width}" height="5" rx="2" fill="#fff"/>`

/** What the mouth looks like from the front. */
const mouths = {
  a: hole(14, 15, `${teeth(46.5, 14)}<ellipse cx="45" cy="69" rx="9" ry="4.5" fill="${tongue}"/>`),
  o: hole(9, 11),
  e: hole(14, 8, `<ellipse cx="45" cy="63.5" rx="8" ry="3" fill="${tongue}"/>`),
  i: `<rect x="28" y="53" width="34" height="12" rx="6" fill="#fff" stroke="${lip}" stroke-width="4"/><path d="M30 59h30" stroke="#d9d9d9" stroke-width="1.5"/>`,
  u: hole(4.5, 5, `<ellipse cx="45" cy="59" rx="9" ry="9.5" fill="none" stroke="${lip}" stroke-width="3"/>`),
  ü: hole(3.5, 3, `<ellipse cx="45" cy="59" rx="8" ry="6.5" fill="none" stroke="${lip}" stroke-width="3"/><path d="M33 52q-3 7 0 14M57 52q3 7 0 14" fill="none" stroke="${lip}" stroke-width="1.8" stroke-linecap="round"/>`),
  closed: `<path d="M31 59q14 5 28 0" fill="none" stroke="${lip}" stroke-width="7" stroke-linecap="round"/><path d="M32 59q13 4 26 0" fill="none" stroke="${inside}" stroke-width="1.6" stroke-linecap="round"/>`,
  bite: `<path d="M31 62q14 6 28 0" fill="none" stroke="${lip}" stroke-width="7" stroke-linecap="round"/><rect x="36" y="53" width="18" height="7.5" rx="2.5" fill="#fff" stroke="#d9d9d9"/><path d="M31 54q14-6 28 0" fill="none" stroke="${lip}" stroke-width="4" stroke-linecap="round"/>`,
  tip: hole(13, 9, `${teeth(51.5, 16)}<path d="M37 66q1-10 8-10t8 10Z" fill="${tongue}"/>`),
  back: hole(12, 10, `<path d="M35 60q10-9 20 0v2q-10 6-20 0Z" fill="${tongue}"/>`),
  curled: hole(13, 10, `${teeth(50.5, 14)}<path d="M36 66q0-8 8-8 7 0 6-4 6 4 3 12Z" fill="${tongue}"/>`),
}

/**
 * Three of these stand to the right of the face, which ends at x 83; nose is drawn under the nose
 * itself.
 */
const breath = {
  weak: '<path d="M86 60h7" stroke="#4fb3ef" stroke-width="3" stroke-linecap="round"/>',
  strong: '<path d="M85 52l8-4M86 60h11M85 68l8 4" stroke="#4fb3ef" stroke-width="3" stroke-linecap="round"/>',
  nose: '<path d="M40 46q-3 3-7 3M50 46q3 3 7 3" fill="none" stroke="#4fb3ef" stroke-width="2.6" stroke-linecap="round"/>',
  voice: '<path d="M87 54q4 6 0 12M93 50q6 10 0 20" fill="none" stroke="#4fb3ef" stroke-width="2.6" stroke-linecap="round"/>',
}

function face(step) {
  // "tip+nose" gives the mouth tip and the air nose; a plain "a" leaves air undefined.
  const [mouth, air] = step.split('+')
  // The fallback to an empty string keeps the word "undefined" out of the drawing when a step has
  // no air. It covers the air only, so the first part must be a key of mouths.
  return `<circle cx="45" cy="45" r="38" fill="#ffc53d"/><path d="M19 33q5-14 18-18" fill="none" stroke="#ffe29a" stroke-width="5" stroke-linecap="round"/>
    <circle cx="32" cy="34" r="4" fill="#4a3222"/><circle cx="58" cy="34" r="4" fill="#4a3222"/><circle cx="33.4" cy="32.6" r="1.3" fill="#fff"/><circle cx="59.4" cy="32.6" r="1.3" fill="#fff"/>
    <ellipse cx="20" cy="48" rx="6" ry="4" fill="#ff9d8a"/><ellipse cx="70" cy="48" rx="6" ry="4" fill="#ff9d8a"/>
    <path d="M42 43.5q3 2 6 0" fill="none" stroke="#d98f12" stroke-width="2.4" stroke-linecap="round"/>${mouths[mouth]}${breath[air] ?? ''}`
}

/** The mouth from one moment to the next. */
const steps = {
  b: 'closed+weak', p: 'closed+strong', m: 'closed+nose', f: 'bite+weak', d: 'tip+weak', t: 'tip+strong', n: 'tip+nose', l: 'tip+voice',
  g: 'back+weak', k: 'back+strong', h: 'back+voice', j: 'i+weak', q: 'i+strong', x: 'i+voice',
  zh: 'curled+weak', ch: 'curled+strong', sh: 'curled+voice', r: 'curled+voice', z: 'i+weak', c: 'i+strong', s: 'i+voice', y: 'i', w: 'u',
  a: 'a', o: 'o', e: 'e', i: 'i', u: 'u', ü: 'ü', ai: 'a i', ei: 'e i', ui: 'u e i', ao: 'a o', ou: 'o u', iu: 'i o u', ie: 'i e', üe: 'ü e', er: 'e curled',
  an: 'a tip+nose', en: 'e tip+nose', in: 'i tip+nose', un: 'u e tip+nose', ün: 'ü tip+nose', ang: 'a back+nose', eng: 'e back+nose', ing: 'i back+nose', ong: 'o back+nose',
  zhi: 'curled+weak', chi: 'curled+strong', shi: 'curled+voice', ri: 'curled+voice', zi: 'i+weak', ci: 'i+strong', si: 'i+voice', yi: 'i', wu: 'u', yu: 'ü',
  ye: 'i e', yue: 'ü e', yuan: 'ü a tip+nose', yin: 'i tip+nose', yun: 'ü tip+nose', ying: 'i back+nose',
}

function speaking(symbol) {
  // Spaces part the moments, so "u e tip+nose" makes three faces. A symbol that has no entry in
  // steps throws here and ends the run.
  const faces = steps[symbol].split(' ')
  // A face takes 90 units. Two at 1.5 need 270 of the 300, but three would need 405; at 1.08 they
  // need 291.6.
  const scale = faces.length > 2 ? 1.08 : 1.5
  // Half the row's width to the left of the middle: one face starts at 82.5, two at 15, three at
  // 4.2.
  const left = 150 - faces.length * 45 * scale
  const arrow = '<path d="M-4 41l5 5-5 5" fill="none" stroke="#00ba93" stroke-width="3.4" stroke-linecap="round" stroke-linejoin="round"/>'
  // The arrow sits at the left border of its own face, pointing from the one before. For the first
  // face i is 0, which counts as false, so it gets none.
  const drawn = faces.map((step, i) => `<g transform="translate(${i * 90} 0)">${face(step)}${i ? arrow : ''}</g>`)
  // The middle of a face, y 45, lands on 75 at either scale, the middle of the picture.
  return `<g transform="translate(${left} ${75 - 45 * scale}) scale(${scale})">${drawn.join('')}</g>`
}

// Files are named by id and drawn by symbol, so a new phoneme needs its mouth in steps before this
// runs.
for (const { id, symbol } of phonemes) {
  save(`writing-${id}`, writing(symbol))
  save(`example-${id}`, speaking(symbol))
}
