import { cloth, disc, ink, line, shaded, shape } from './ink.ts'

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
