/*
 * Turns drawings of pages into the bytes of a PDF without a PDF library. Each drawing is first
 * reduced to groups and paths, these are translated into PDF operators, and the result is
 * compressed as the content of one page. Pages are packed one at a time through a queue shared by
 * all documents. At the end the objects are written in the order of their numbers, and the table
 * of their byte positions is built along the way.
 */
import { setTimeout } from 'node:timers/promises'
import { deflateSync } from 'node:zlib'
import { oneByOne } from '../oneByOne.ts'
import { outlines } from './drawing.ts'

const A4 = [595, 842] as const

const number = (value: number) => String(Math.round(value * 100) / 100)

/** PDF knows only cubic curves; the letters come with quadratic ones. */
function outline(path: string): string {
  // The point where the pen stands, which a quadratic curve needs as its beginning. Commands are
  // read as absolute coordinates.
  let [x, y] = [0, 0]
  return [...path.matchAll(/([MLQCZ])([^MLQCZ]*)/g)].map(([, command, points]) => {
    if (command === 'Z') return 'h'
    const at = points!.trim().split(/[\s,]+/).map(Number)
    const [toX, toY] = at.slice(-2) as [number, number]
    const [midX = 0, midY = 0] = at
    // Each control point of the cubic curve lies two thirds of the way from an end to the
    // quadratic one. From 0,0 by 3,3 to 6,0 they become 2,2 and 4,2.
    const curve = command === 'Q' ? [x + 2 * (midX - x) / 3, y + 2 * (midY - y) / 3, toX + 2 * (midX - toX) / 3, toY + 2 * (midY - toY) / 3, toX, toY] : at
    ;[x, y] = [toX, toY]
    return `${curve.map(number).join(' ')} ${{ M: 'm', L: 'l', Q: 'c', C: 'c' }[command!]}`
  }).join('\n')
}

/**
 * Needs two hex digits for each channel: #ff0000 becomes 1 0 0.
 */
const color = (hex: string) => hex.match(/[\da-f]{2}/gi)!.map(part => number(parseInt(part, 16) / 255)).join(' ')

/**
 * The surrounding q and Q keep the colours, dashes and transform of one path from reaching the
 * next.
 */
function paint(tag: string): string {
  // The space before the name matters: without it, d would also be found at the end of id.
  const value = (name: string) => new RegExp(` ${name}="([^"]*)"`).exec(tag)?.[1] ?? ''
  // Whatever isn't a hex colour, such as none or a missing attribute, means that nothing is
  // painted.
  const [fill, stroke] = [value('fill'), value('stroke')].map(paint => paint.startsWith('#') ? paint : '')
  return [
    'q',
    value('transform') && `${value('transform').slice(7, -1)} cm`,
    fill && `${color(fill)} rg`,
    stroke && `${color(stroke)} RG ${value('stroke-width') || 1} w [${value('stroke-dasharray').replaceAll(',', ' ')}] 0 d`,
    outline(value('d')),
    fill && stroke ? 'B' : fill ? 'f' : stroke ? 'S' : 'n',
    'Q',
  ].filter(Boolean).join('\n')
}

function content(drawing: string): string {
  const tags = outlines(drawing).match(/<(?:g|path)\b[^>]*>|<\/g>/g) ?? []
  const steps = tags.map((tag) => {
    if (tag === '</g>') return 'Q'
    if (tag.startsWith('<path')) return paint(tag)
    // An empty group.
    if (tag.endsWith('/>')) return ''
    // A group saves the state even if it moves nothing, because its closing tag restores it in any
    // case.
    const moved = /transform="matrix\(([^)]*)\)"/.exec(tag)
    return moved ? `q ${moved[1]} cm` : 'q'
  })
  // Its pages are measured from below.
  return `1 0 0 -1 0 ${A4[1]} cm\n${steps.join('\n')}`
}

/** Long enough for the calls that have come in meanwhile. */
const PAUSE = 10

const inTurn = oneByOne()

/** A page takes up to a fifth of a second, in which everybody else waits. So one follows the other, and others come in between. */
const packedPage = (drawing: string): Promise<Buffer> => inTurn(async () => {
  await setTimeout(PAUSE)
  return deflateSync(content(drawing))
})

/** A4 pages with everything as outlines: sharp on any printer, and no font is missing anywhere. */
export async function pdf(drawings: string[]): Promise<Buffer> {
  // The results keep the order of the drawings, on which the object numbers below depend.
  const pages = await Promise.all(drawings.map(packedPage))
  // Objects 1 and 2 are the catalog and the page list. After them each page is followed by its
  // content, so the pages are 3, 5, 7 and their contents 4, 6, 8.
  const kids = drawings.map((_, index) => `${3 + 2 * index} 0 R`).join(' ')
  const objects: [dictionary: string, stream?: Uint8Array][] = [
    ['<</Type/Catalog/Pages 2 0 R>>'],
    [`<</Type/Pages/Kids[${kids}]/Count ${drawings.length}/MediaBox[0 0 ${A4.join(' ')}]>>`],
    ...pages.flatMap((stream, index): [string, Uint8Array?][] =>
      [[`<</Type/Page/Parent 2 0 R/Resources<<>>/Contents ${4 + 2 * index} 0 R>>`], [`<</Filter/FlateDecode/Length ${stream.length}>>`, stream]]),
  ]
  // The bytes above 127 mark the file as binary. Written as latin1 each stays a single byte.
  const parts: Uint8Array[] = [Buffer.from('%PDF-1.4\n%\xE2\xE3\xCF\xD3\n', 'latin1')]
  const length = () => parts.reduce((sum, part) => sum + part.length, 0)
  const places = objects.map(([dictionary, stream], index) => {
    // Taken before the object is added, as the table needs the byte where it begins.
    const place = length()
    parts.push(Buffer.from(`${index + 1} 0 obj\n${dictionary}\n`))
    if (stream) parts.push(Buffer.from('stream\n'), stream, Buffer.from('\nendstream\n'))
    parts.push(Buffer.from('endobj\n'))
    // An entry must be exactly 20 bytes long, including the space before the line break.
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const table = length()
  parts.push(Buffer.from(`xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}trailer\n<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${table}\n%%EOF\n`))
  return Buffer.concat(parts)
}
