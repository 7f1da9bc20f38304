import { horse } from './animals.ts'
import { at, cloth, disc, ink, line, oval, shaded, shape } from './ink.ts'

type Point = [x: number, y: number]
type Hair = 'short' | 'buns' | 'topknot' | 'official' | 'lady' | 'plaits' | 'hat' | 'hood' | 'cap'

interface Figure {
  hair?: Hair
  hairColour?: string
  /** Whoever has one is a man. */
  beard?: string
  robe?: string
  trim?: string
  /** Today's children wear trousers. */
  trousers?: string
  sits?: boolean
  /** Without legs: they stand behind something, or are drawn where they rest. */
  legless?: boolean
  /** Where the left and the right hand are, seen from us. A standing figure is 104 high, its shoulders are at -57. */
  hands?: [left: Point | null, right: Point | null]
  /** Which way the face looks: -1 to 1 each. */
  looks?: Point
  /** Seen from the side, looking to the left (-1) or to the right (1). */
  profile?: -1 | 1
  /** What colour the face has, if it isn't the usual one. */
  skin?: string
  /** We see the back of the head. */
  away?: boolean
  asleep?: boolean
  /** The mouth is open. */
  sings?: boolean
  sad?: boolean
}

/** The wide hat of farmers and fishermen. */
export const wovenHat = (colour: string = ink.straw) => `${shape('M-37-4Q-12-20 0-31 12-20 37-4 0 6-37-4Z', colour)}${line('M-17-13Q0-6 17-13M-27-7Q0 2 27-7', shaded(colour, 0.15), 2)}`

function hairOf(kind: Hair, colour: string, tie: string, away: boolean): [behind: string, front: string] {
  const cap = away ? disc(0, 0, 21, colour) : shape('M-21 0A21 21 0 0 1 21 0L20 5C17-6 11-10 3-10S-15-7-20 5Z', colour)
  const ears = `${disc(-20, 3, 4, ink.skin)}${disc(20, 3, 4, ink.skin)}`
  switch (kind) {
    case 'short': return [ears, cap]
    case 'buns': return [ears + disc(-15, -18, 8.5, colour) + disc(15, -18, 8.5, colour), cap + line('M-13-12l6-4M13-12l-6-4', tie, 4)]
    case 'topknot': return [ears + disc(0, -25, 8, colour), cap + line('M-6-19Q0-17 6-19', tie, 4)]
    case 'official': return [ears + line('M-34-8H34', ink.dark, 5), shape('M-21-4A21 20 0 0 1 21-4Q0-12-21-4Z', ink.dark) + shape('M-12-18C-12-32 12-32 12-18Z', ink.dark)]
    case 'lady': return [shape('M-22 0A22 22 0 0 1 22 0C24 12 20 18 16 20H-16C-20 18-24 12-22 0Z', colour) + disc(0, -26, 11, colour), cap + disc(10, -21, 4.5, tie)]
    case 'plaits': return [ears + line('M-20 2Q-31 8-27 22M20 2Q31 8 27 22', colour, 9), cap + disc(-27, 14, 3.5, tie) + disc(27, 14, 3.5, tie)]
    case 'hat': return [ears, wovenHat()]
    case 'cap': return [ears, cap + shape('M-23-6C-26-32 26-32 23-6Q0-15-23-6Z', tie) + line('M-21-7Q0-15 21-7', shaded(tie, 0.35), 5)]
    case 'hood': return [disc(0, 0, 25, tie), shape('M-22 0A22 22 0 0 1 22 0V4C20-8 12-13 0-13S-20-8-22 4Z', tie)]
  }
}

/** What is seen of the hair from the right: behind the head, and on it. */
function sideHairOf(kind: Hair, colour: string, tie: string): [behind: string, front: string] {
  const cap = shape('M18-9C13-26-20-28-22-2-23 10-18 17-12 18-9 12-10 6-4 2L-1-8Q10-6 18-9Z', colour)
  switch (kind) {
    case 'short': return ['', cap]
    case 'buns': return [disc(-10, -21, 9, colour), cap + line('M-9-14l7-3', tie, 4)]
    case 'topknot': return [disc(-5, -26, 8, colour), cap + line('M-11-19Q-5-18 1-20', tie, 4)]
    case 'official': return [line('M-38-6-10-10', ink.dark, 5), cap + shape('M-22-4C-20-26 16-26 19-8Q0-14-22-4Z', ink.dark) + shape('M-16-16C-14-34 8-32 8-18Z', ink.dark)]
    case 'lady': return [disc(-15, -20, 11, colour), cap + disc(-7, -17, 4.5, tie)]
    case 'plaits': return ['', cap + line('M-15 10Q-26 16-22 32', colour, 9) + disc(-23, 21, 3.5, tie)]
    case 'hat': return ['', cap + at(0, -2, wovenHat())]
    case 'cap': return ['', cap + shape('M-23-4C-22-30 16-30 20-9L31-6Q12-6-23-4Z', tie)]
    case 'hood': return [disc(-3, 0, 25, tie), shape('M18-12C8-30-24-28-26 0-26 14-18 24-4 22-12 10-10-8 6-11Z', tie)]
  }
}

/** To the right. */
function sideHeadOf({ hair = 'short', hairColour = ink.hair, beard, trim = cloth.coral, looks: [, dy] = [0, 0], skin = ink.skin, asleep, sings, sad }: Figure): string {
  const [behind, front] = sideHairOf(hair, hairColour, trim)
  const y = dy * 3
  const eye = asleep ? line(`M8 ${y + 1}q3 3 6 0`, ink.hair, 2.4) : disc(11, y + 1, 2.6, ink.hair)
  const mouth = sings ? oval(14, y + 12, 3, 3.6, '#c9604f') : line(sad ? `M11 ${y + 14}q3-4 6-2` : `M9 ${y + 11}q3 4 7 1`, ink.hair, 2.2)
  const chin = beard ? shape('M1 12Q10 18 18 10 20 24 12 34 2 28 1 12Z', beard) : ''
  const ear = hair === 'hood' ? '' : disc(-6, 4, 4.5, skin) + line('M-7 2q3 1 1 4', shaded(skin, 0.2), 1.6)
  return `${behind}${disc(0, 0, 20, skin)}${oval(20, y + 5, 4.4, 3.6, skin)}${disc(4, y + 9, 3.8, ink.cheek)}${chin}${eye}${mouth}${front}${ear}`
}

function headOf(figure: Figure): string {
  if (!figure.profile) return frontHeadOf(figure)
  return at(0, 0, sideHeadOf(figure), figure.profile)
}

function frontHeadOf({ hair = 'short', hairColour = ink.hair, beard, trim = cloth.coral, looks: [dx, dy] = [0, 0], away = false, skin = ink.skin, asleep, sings, sad }: Figure): string {
  const [behind, front] = hairOf(hair, hairColour, trim, away)
  if (away) return behind + front
  const [x, y] = [dx * 6, dy * 4 + 3]
  const eyes = asleep
    ? line(`M${x - 10} ${y}q3 3 6 0M${x + 4} ${y}q3 3 6 0`, ink.hair, 2.4)
    : disc(x - 7, y, 2.5, ink.hair) + disc(x + 7, y, 2.5, ink.hair)
  const mouth = sings ? oval(x, y + 8.5, 3, 3.6, '#c9604f') : line(`M${x - 4} ${sad ? y + 9.5 : y + 7}q4 ${sad ? -4 : 4} 8 0`, ink.hair, 2.2)
  const chin = beard ? shape(`M${x - 9} ${y + 9}Q${x} ${y + 14} ${x + 9} ${y + 9}Q${x + 7} ${y + 20} ${x} ${y + 27}Q${x - 7} ${y + 20} ${x - 9} ${y + 9}Z`, beard) : ''
  return `${behind}${disc(0, 0, 20, skin)}${disc(x - 12, y + 6, 3.6, ink.cheek)}${disc(x + 12, y + 6, 3.6, ink.cheek)}${chin}${eyes}${mouth}${front}`
}

function bodyOf({ robe = cloth.sky, trim = cloth.white, trousers, sits, legless, away }: Figure): string {
  const collar = away ? '' : line('M-7-63 2-50M7-63-4-47', trim, 4)
  if (trousers) {
    const legs = legless ? '' : sits ? line('M-10-20-26-8M10-20 26-8M-26-8-8-5M26-8 8-5', trousers, 12) : `${line('M-7-26V-8M7-26V-8', trousers, 12)}${oval(-9, -2, 8, 4, ink.dark)}${oval(9, -2, 8, 4, ink.dark)}`
    return legs + shape('M-14-60Q0-68 14-60L19-24Q0-18-19-24Z', robe) + line('M-6-64Q0-59 6-64', trim, 4)
  }
  const skirt = sits ? 'M-14-60Q0-68 14-60L20-26C38-20 40-2 30 0H-30C-40-2-38-20-20-26Z' : 'M-14-60Q0-68 14-60L23-6Q0 2-23-6Z'
  const feet = sits ? '' : oval(-9, -2, 8, 4.5, ink.dark) + oval(9, -2, 8, 4.5, ink.dark)
  return feet + shape(skirt, robe) + collar + line(sits ? 'M-17-34H17' : 'M-17-38H17', trim, 5)
}

function armOf(side: number, [x, y]: Point, robe: string): string {
  const [fromX, fromY] = [side * 12, -54]
  // The elbow hangs outwards and down.
  const [elbowX, elbowY] = [(fromX + x) / 2 + side * 5, (fromY + y) / 2 + 7]
  return disc(x, y, 5.5, ink.skin) + line(`M${fromX} ${fromY}Q${elbowX} ${elbowY} ${x - (x - elbowX) * 0.25} ${y - (y - elbowY) * 0.25}`, shaded(robe, 0.1), 12)
}

/** Somebody who stands or sits, in the clothes of old times unless in trousers. Adults are put down at size 1, children at 0.8. */
export function person(figure: Figure = {}): string {
  const { robe = cloth.sky, hands = [[-20, -30], [20, -30]], sits } = figure
  const arms = hands.map((hand, index) => hand ? armOf(index ? 1 : -1, hand, robe) : '').join('')
  const drawn = `${bodyOf(figure)}${arms}<g transform="translate(0-83)">${headOf(figure)}</g>`
  return sits ? `<g transform="translate(0 2)">${drawn}</g>` : drawn
}

/** A face alone, for those who look out of a window or a blanket. */
export const head = (figure: Figure = {}) => headOf(figure)

/** Somebody on a horse that goes to the right. */
export const rider = (figure: Figure, coat?: string) => `${horse(coat)}${at(-4, -46, person({ ...figure, sits: true }), 0.8)}${line('M-2-50V-30', shaded(figure.robe ?? cloth.sky), 10)}`

/** Somebody in armour, with a red plume. */
export const soldier = (figure: Figure) => `${person({ robe: '#8a7358', trim: cloth.coral, ...figure })}${line('M-14-26H14M-13-18H14', '#6f5a43', 3)}${shape('M-23-86C-23-116 23-116 23-86L17-90Q0-98-17-90Z', '#7c8b93')}${line('M0-108Q10-124 2-130', cloth.coral, 7)}`

/** The children in today's stories, and their family. */
export const boy: Figure = { hair: 'short', robe: cloth.sun, trousers: cloth.navy }
export const girl: Figure = { hair: 'buns', robe: cloth.coral, trousers: cloth.navy }
export const sister: Figure = { hair: 'plaits', robe: cloth.mint, trousers: cloth.navy }
export const father: Figure = { hair: 'short', robe: cloth.green, trousers: cloth.navy }
export const mother: Figure = { hair: 'lady', robe: cloth.rose, trousers: cloth.grey }
export const grandfather: Figure = { hair: 'short', hairColour: '#e9edf0', beard: '#ffffff', robe: cloth.sky, trousers: cloth.earth }
export const grandmother: Figure = { hair: 'lady', hairColour: '#cfd5da', robe: cloth.grape, trim: cloth.rose, trousers: cloth.navy }

/** Somebody of today on a chair that faces to the right. */
export const seated = (figure: Figure, chair: string = ink.plank) => `${line('M-24 0V-82M-24-30H18V0', chair, 7)}${at(0, -10, person({ ...figure, legless: true }))}${line('M-6-36H24V-12', figure.trousers ?? cloth.navy, 13)}${oval(28, -5, 10, 5, ink.dark)}`

/** A small boy on his belly, with a lotus pod in his hands. */
export const lyingBoy = `${line('M-46-10-66-30M-40-10-54-36', ink.skin, 9)}${shape('M20-4C22-26-10-30-48-18-54-10-50 0-44 0H10Z', cloth.coral)}${line('M12-14 36-4', shaded(cloth.coral), 11)}${disc(42, -4, 5, ink.skin)}${line('M44-2 60-14', '#00a07e', 4)}${shape('M52-24 72-20 62-8Z', '#34c19c')}${at(22, -32, head({ hair: 'buns', looks: [1, 0] }), 0.95)}`
