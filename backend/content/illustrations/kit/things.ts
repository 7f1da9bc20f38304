import { cloth, disc, ink, leaf, line, oval, petal, shaded, shape } from './ink.ts'

/** A small open boat, 130 long. Whoever sits in it is drawn before it, at the same height. */
export const boat = (colour: string = ink.wood) => `${shape('M-66-20C-46-12 46-12 66-20 58 0 44 8 0 8S-58 0-66-20Z', colour)}${line('M-62-18C-44-10 44-10 62-18', shaded(colour, -0.25), 4)}`

/** The same with a roof of mats. */
export const houseboat = (colour: string = ink.wood) => `${shape('M-30-14C-30-46 30-46 30-14Z', ink.straw)}${line('M-12-36V-14M12-36V-14', '#c9964a', 3)}${boat(colour)}`

export const sailboat = (sail = '#fffdf6') => `${line('M0-14V-104', ink.bark, 5)}${shape('M5-100C40-84 50-52 46-26H5ZM-5-88C-26-72-34-48-32-26H-5Z', sail)}${line('M7-76H32M7-52H44', shaded(sail, 0.12), 2.5)}${boat()}`

export const lantern = (colour: string = cloth.coral) => `${line('M0-44V-30M0 10V22', ink.bark, 3)}${disc(0, -10, 19, colour)}${shape('M-10-32H10V-26H-10ZM-10 6H10V12H-10Z', cloth.sun)}${line('M-8-26Q-14-10-8 6M8-26Q14-10 8 6', shaded(colour, -0.35), 2.5)}`

/** A kite in the shape of a swallow, on a string that ends `dx` and `dy` away. */
export const kite = (dx: number, dy: number, colour: string = cloth.coral) => `${line(`M0 8Q${dx * 0.2} ${dy * 0.7} ${dx} ${dy}`, '#ffffff', 2.5)}${shape('M0-24C10-22 34-30 46-16 30-14 16-6 10 4L18 30 0 16-18 30-10 4C-16-6-30-14-46-16-34-30-10-22 0-24Z', colour)}${disc(-6, -10, 3, ink.white)}${disc(6, -10, 3, ink.white)}${line('M-28-18Q-18-14-12-6M28-18Q18-14 12-6', cloth.sun, 3)}`

/** From the hand at its foot to the float, `dx` and `dy` away. */
export const rod = (tipX: number, tipY: number, dx: number, dy: number) => `${line(`M0 0L${tipX} ${tipY}`, ink.bark, 3.5)}${line(`M${tipX} ${tipY}L${dx} ${dy}`, '#6b7a80', 1.6)}${disc(dx, dy, 4, cloth.coral)}`

/** Held at its foot; the blade reaches the ground 40 further down. */
export const hoe = `${line('M-22-26 44 36', ink.wood, 5)}${shape('M38 30 50 26 58 42 40 50Z', '#7c8b93')}`

export const umbrella = (colour: string = cloth.coral) => `${line('M0 0V-60', ink.bark, 4)}${shape('M-46-54C-42-88 42-88 46-54Q34-62 23-54 12-62 0-54-12-62-23-54-34-62-46-54Z', colour)}${line('M0-80V-86', ink.bark, 4)}`

/** A wheel that turns in the wind, on its stick. */
export const pinwheel = `${line('M0 0V-52', ink.bark, 3.5)}${[cloth.coral, cloth.sun, cloth.sky, cloth.green].map((colour, index) => `<path d="M0-52V-76Q18-74 16-58Z" fill="${colour}" transform="rotate(${index * 90} 0-52)"/>`).join('')}${disc(0, -52, 3.5, ink.white)}`

/** A letter box on its post, 96 high. */
export const letterbox = (colour: string = '#3f9a76') => `${line('M0 0V-40', ink.bark, 9)}${shape('M-32-40V-76C-32-102 32-102 32-76V-40Z', colour)}${shape('M-32-76C-32-102 32-102 32-76Z', shaded(colour, 0.15))}${line('M-18-66H18', shaded(colour, 0.45), 6)}${shape('M-14-58H14V-46H-14Z', '#e8f3ec')}${shape('M-26-48l8-4 4 8-10 4ZM20-84l9 6-6 5Z', '#b98a5c')}`

/** An oil lamp on a tall stand; the flame is 130 above the floor. */
export const lampstand = `${shape('M-26 0Q0-16 26 0Z', ink.wood)}${line('M0-4V-104', ink.wood, 7)}${line('M-10-56H10', ink.wood, 6)}${shape('M-28-112H28Q22-98 0-98T-28-112Z', '#c28a4e')}${shape('M14-112C6-122 14-128 16-138 22-128 26-120 20-112Z', '#ffc53d')}`

/** How the wind blows, from left to right. */
export const breeze = (colour = '#ffffff', size = 1) => `<g transform="scale(${size})">${line('M-60 0H20C44 0 44-26 26-26 14-26 12-14 20-10M-40 16H52C74 16 72 40 56 38', colour, 4.5)}</g>`

export const satchel = (colour: string = cloth.coral) => `${shape('M-13-26Q0-34 13-26V-2Q0 2-13-2Z', colour)}${shape('M-13-14H13V-2Q0 2-13-2Z', shaded(colour, 0.14))}`

export const pumpkin = `${oval(-14, -16, 14, 17, '#f08a3c')}${oval(14, -16, 14, 17, '#f08a3c')}${oval(0, -17, 13, 19, leaf.orange)}${line('M0-34Q0-42 8-44', leaf.full, 5)}`

/** A basket full of grain. */
export const basket = `${shape('M-26-26C-20-46 20-46 26-26Z', '#f2b84b')}${shape('M-30-28H30L22 0H-22Z', ink.plank)}${line('M-28-20H28M-25-10H25', ink.wood, 3)}`

/** The same with letters in it, for hanging up. */
export const mailBasket = `${line('M-22-28Q0-60 22-28', ink.wood, 4)}${shape('M-16-40 6-46 10-26-10-22ZM2-42 22-36 16-20-2-24Z', ink.white)}${line('M-14-38-2-34 5-44', cloth.coral, 2)}${shape('M-30-28H30L22 0H-22Z', ink.plank)}${line('M-28-20H28M-25-10H25', ink.wood, 3)}`

const cycle = `<g fill="none" stroke="#46555e" stroke-width="4"><circle cx="-32" cy="-22" r="20"/><circle cx="36" cy="-22" r="20"/></g>${line('M-32-22-12-54H22L4-22H-32M4-22-14-60M36-22 22-54 20-66H32', leaf.full, 5)}${line('M-22-62H-6', ink.hair, 7)}`

/** Of a postman, with a bag for the letters. */
export const bicycle = `${cycle}${shape('M-50-66H-26V-46H-50Z', '#3f9a76')}`
/** With a seat behind the saddle: they are at -14 and -64, and at -44 and -48. */
export const familyBicycle = `${cycle}${line('M-14-46H-56M-50-46-32-22', leaf.full, 4)}${line('M-54-49H-34', ink.hair, 6)}`

/** A string of fire-crackers on a pole, 150 high. */
export const firecrackers = `${line('M20 0V-150H-10', ink.bark, 5)}${line('M-10-150V-46', '#b5523f', 2.5)}${[0, 1, 2, 3, 4].map(row => shape(`M-24 ${-140 + row * 19}h11v15h-11ZM-7 ${-140 + row * 19}H4v15H-7Z`, cloth.coral)).join('')}${line('M-10-40V-56M-28-28H-44M8-28H24M-22-40-34-52M2-40 14-52M-22-16-32-6M2-16 12-6', cloth.sun, 5)}${disc(-10, -28, 9, '#ffe08a')}`

/** A loom with a half-woven cloth; whoever weaves sits to its left. */
export const loom = `${line('M-34 0V-70M40 0V-70M-34-24H40M-34-70H40', ink.wood, 6)}${shape('M-28-64H34V-30H-28Z', '#fdf3e0')}${shape('M-28-44H34V-30H-28Z', petal.rose)}${line('M-18-64V-44M-6-64V-44M6-64V-44M18-64V-44M28-64V-44', cloth.grey, 1.6)}`

/** A low table with a pot and two cups. */
export const table = `${line('M-36 0V-24M36 0V-24', ink.wood, 6)}${shape('M-50-32H50V-24H-50Z', ink.plank)}${shape('M-12-32C-20-50 20-50 12-32Z', cloth.green)}${line('M12-42 22-46', cloth.green, 4)}${disc(0, -47, 3, cloth.green)}${shape('M-36-40H-24L-27-32H-33ZM26-40H38L35-32H29Z', ink.white)}`

/** The flag of an inn, on a pole 120 high. */
export const innFlag = `${line('M0 0V-120M0-112H34', ink.bark, 5)}${shape('M8-110H34V-66L21-74 8-66Z', cloth.coral)}${disc(21, -92, 7, ink.white)}`

export const book = `${shape('M0-4C-10-10-22-10-30-6V-26C-22-30-10-30 0-24 10-30 22-30 30-26V-6C22-10 10-10 0-4Z', ink.white)}${line('M0-4V-24M-24-20-6-18M-24-14-6-12M24-20 6-18M24-14 6-12', cloth.grey, 2)}`

export const candle = `${shape('M-4 0V-24H4V0Z', cloth.coral)}${shape('M0-42C8-32 6-26 0-26S-8-32 0-42Z', cloth.sun)}`

/** What a traveller takes along, tied in a cloth. */
export const bundle = `${shape('M-26 0C-34-24-14-32 0-32S34-24 26 0Z', cloth.navy)}${shape('M-4-30-20-44-2-40 0-34 4-40 20-44 4-30Z', shaded(cloth.navy, 0.15))}`

/** A lute with four strings, as it lies in somebody's arms. */
export const lute = `<g transform="rotate(-42)">${shape('M0 30C-30 30-26-4-7-20L-4-56H4L7-20C26-4 30 30 0 30Z', '#b5713c')}${oval(0, 10, 15, 15, '#e0ac6a')}${line('M-3 16V-52M3 16V-52', '#fff6e4', 1.6)}${line('M-10-50H10M-9-57H9', ink.hair, 3.5)}${line('M-9 18H9', ink.hair, 4)}</g>`

/** Woven of bamboo, for chickens. */
export const cage = `${shape('M-30 0C-32-44-14-52 0-52S32-44 30 0Z', '#ecd0a0')}${line('M-30 0C-32-44-14-52 0-52S32-44 30 0ZM-14 0C-16-30-8-50 0-52 8-50 16-30 14 0M-31-16H31M-28-34H28', ink.plank, 3)}`

export const jadePot = `${shape('M-5-40H5V-28C22-22 20 0 8 0H-8C-20 0-22-22-5-28Z', '#8fdcc0')}${line('M-8-40H8', '#5fbfa0', 4)}${line('M-10-16Q-10-8-5-5', ink.white, 3)}`

/** Held at its handle; the water falls to the right. */
export const wateringCan = (colour: string = cloth.sky) => `${line('M-2 0Q-24 0-20 20', colour, 5)}${line('M12 22 40-2', colour, 7)}${shape('M-18 4H14V34H-18Z', colour)}${line('M34-8 46 4', colour, 6)}${line('M46 4Q56 14 58 30M41-2Q60 4 68 24M50 8Q50 20 50 34', '#ffffff', 3)}`

/** The flag of an army on its pole, 110 high. */
export const banner = (colour: string = cloth.coral) => `${shape('M4-108C26-116 42-98 68-106L60-84 68-62C42-54 26-72 4-64Z', colour)}${line('M0 0V-112', ink.bark, 5)}${disc(0, -114, 4, cloth.sun)}`
