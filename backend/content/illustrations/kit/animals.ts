/*
 * Builds animals as strings of SVG markup, ready to be joined into a larger picture. Those without
 * choices are constants, made once as the module loads, while the functions take colours, or a
 * state such as asleep or young, and draw anew at each call. SVG paints in the order of the text,
 * so the parts run from back to front: legs and tails come early and vanish under the body, eyes
 * and beaks come late. Since y grows downward, what stands above the ground has negative y.
 * Helpers such as `eye`, `dogHead`, `bird` and `flying` are shared, so a change there alters
 * several animals at once.
 */
import { at, cloth, disc, ink, line, oval, shaded, shape } from './ink.ts'

// All look to the right. What swims has its waterline at the foot, what flies its middle.

const BEAK = '#ffa62b'
/**
 * It must come after the head in a drawing, or the head would cover it. The default radius suits
 * the middling heads; small ones pass their own, such as 1.7 for the bat, and the ox passes 3.
 */
const eye = (x: number, y: number, radius = 2.6) => disc(x, y, radius, ink.dark)

/** It stretches its neck to the sky and sings. */
export const goose = `${line('M30-18C46-28 36-52 40-70', ink.white, 15)}${shape('M38-82 62-96 58-82 66-78 44-70Z', BEAK)}${disc(40, -74, 11, ink.white)}${disc(35, -85, 5, '#f2674c')}${eye(43, -77)}
  ${shape('M-50-34C-42-28-34-26-24-32-4-44 32-38 40-20 44-4 26 2-4 2-38 2-52-12-50-34Z', ink.white)}${shape('M-22-22C-8-32 14-30 22-20 12-6-12-6-22-22Z', '#dfe9ee')}`

/**
 * The neck is a thick line in the head's colour that ends at 24, -30, inside the head's disc
 * around 25, -33, so no seam shows. The white ring must follow the neck to lie on it. The wing
 * comes last and keeps its brown whatever colours are passed.
 */
export const duck = (body = '#f3d9a4', head = '#00a07e') => `${shape('M-34-22C-28-18-22-18-16-20 0-28 22-24 28-12 30-2 18 2-4 2-26 2-36-8-34-22Z', body)}${line('M20-14Q26-22 24-30', head, 12)}${disc(25, -33, 10, head)}${shape('M33-36 47-33Q46-27 33-28Z', BEAK)}${eye(28, -35)}${line('M17-18Q23-15 30-18', ink.white, 3)}
  ${shape('M-16-14C-4-20 8-18 14-12 6-2-10-4-16-14Z', '#c9a068')}`

/**
 * Only body and head change colour: it is as large as the duck, so a smaller one has to be scaled
 * where it is placed. As a constant it needs `duck` to be defined above it.
 */
export const duckling = duck('#ffe08a', '#ffd25e')

/** A drake of the mandarin ducks, asleep on the sand. */
export const mandarin = `${shape('M-36-20C-28-18-22-20-14-24 4-32 28-26 32-12 32-2 18 0-4 0-26 0-38-8-36-20Z', '#c46a3c')}${shape('M-20-18C-14-40 0-42 8-36 10-24 2-14-20-18Z', '#f5a23c')}${shape('M-2-2C14-2 32-2 32-13 26-18 10-14-2-2Z', '#fdf3e0')}${disc(22, -30, 12, '#2f7f74')}${shape('M12-30C14-44 28-46 36-38 24-38 20-32 12-30Z', '#e9614d')}${oval(25, -28, 8, 5, ink.white)}${line('M22-28q3 3 6 0', ink.dark, 2)}${shape('M32-31 44-27 33-24Z', BEAK)}`

/** It clings to a trunk or a board at its right and knocks on it: the tip of its beak is 38 to the right and 46 above its feet. */
export const woodpecker = `${line('M-6 0 8-4M-4-10 10-14', '#7c8b93', 3)}${shape('M-16 4-12 40 0 6Z', ink.dark)}${oval(-10, -16, 14, 27, ink.dark, 12)}${shape('M-6 8C2-4 6-22 4-36-8-30-10-6-6 8Z', '#f6e3c8')}${line('M-20-22-10-20M-21-12-11-10M-20-2-12 0', ink.white, 3.5)}${disc(4, -45, 13, ink.white)}${shape('M-9-46C-12-64 14-66 17-49 8-54-2-52-9-46Z', '#e9503c')}${line('M-6-40Q2-36 10-40', ink.dark, 4)}${shape('M15-51 38-46 15-42Z', '#7c8b93')}${eye(8, -47)}`

/** It comes at dusk, on wings of skin. */
export const bat = `${shape('M0-4C-8-22-30-34-60-20-50-14-46-4-50 8-38 0-28 4-24 14-14 4-6 8 0 14 6 8 14 4 24 14 28 4 38 0 50 8 46-4 50-14 60-20 30-34 8-22 0-4Z', '#5b5470')}${shape('M-12-12-15-32-2-20ZM12-12 15-32 2-20Z', '#443f57')}${oval(0, 4, 10, 14, '#443f57')}${disc(0, -10, 13, '#443f57')}${disc(-5, -11, 3, ink.white)}${disc(5, -11, 3, ink.white)}${eye(-5, -11, 1.7)}${eye(5, -11, 1.7)}${line('M-4-4q4 3 8 0', '#ffb59f', 2)}`

/** A small bird that sits, for every colour of the woods. */
export const bird = (body: string = cloth.sun, wing = '#333d42', belly = body) => `${shape('M-16-14-40-4-36-14Z', wing)}${line('M0-4V2M6-4V2', BEAK, 2.5)}${shape('M-20-14C-14-28 4-34 12-32 24-30 24-10 8-3-6 0-16-4-20-14Z', body)}${shape('M14-22C18-12 12-5 2-3-2-8 4-18 14-22Z', belly)}
  ${shape('M22-27 34-23 22-20Z', BEAK)}${eye(14, -25)}${shape('M-22-14C-12-22 0-22 6-16 0-6-12-6-22-14Z', wing)}`

/**
 * The forked tail is one outline: its tips are at -44, 16 and -46, -2, with the notch between them
 * at -30, 4. The wings are painted before the body, which hides where they join.
 */
export const swallow = `${shape('M-8 4-44 16-30 4-46-2-8-6Z', ink.dark)}${shape('M-8 0C-2-22-22-34-34-38-30-20-24-6-8 0ZM4 0C14-14 10-32 6-42-8-34-12-14-6 0Z', '#46555e')}${shape('M-14-2C-4-10 14-10 22-2 12 8-4 10-14-2Z', ink.dark)}${shape('M-2 5C6 8 16 4 21 0 12-2 2 0-2 5Z', ink.white)}${shape('M21-5 31-1 21 1Z', BEAK)}${disc(17, -2, 3.2, '#f2674c')}`

/** A white bird with long legs, on the wing. */
export const egret = `${line('M-14 2-44 8M-14 4-42 13', '#5d6f7a', 2.5)}${shape('M-6-2C-16-24-8-38 2-46 10-30 12-14 8-2ZM-2 0C-24-14-32-18-44-20-36-4-22 6-4 6Z', ink.white)}${shape('M-20 4C-8-8 10-8 18-2 10 8-8 10-20 4Z', ink.white)}${line('M14 0Q24 2 28-4', ink.white, 6)}${disc(30, -5, 5, ink.white)}${shape('M33-8 48-4 33-2Z', BEAK)}${eye(31, -6, 1.6)}`

/** A wild goose on its way south. */
export const wildGoose = `${shape('M-8-2C-18-14-16-28-6-36 4-26 8-12 8-3Z', '#8a7360')}${shape('M-26-2C-12-10 6-10 14-4 10 8-10 10-22 4L-32 4Z', '#a58d76')}${line('M10-3 30-8', '#8a7360', 6)}${disc(32, -9, 5, '#6b5645')}${shape('M35-12 45-8 35-6Z', BEAK)}${shape('M-4-3C-22-6-34 6-36 18-18 18 0 10 8 0Z', '#6b5645')}`

/** A white crane with a red face, 130 high. Its young ones are brown. */
export const crane = (young = false) => {
  // One flag picks both plumage colours: `body` for trunk, neck and head, `soft` for the folded
  // wing. The flag is asked again for the legs and the beak. The grown bird's red shape starts at
  // x 28, well inside the head's disc, and so colours the face too; the young one's starts at 38,
  // near the disc's edge at 40, and is a beak alone. Both have the same size.
  const [body, soft] = young ? ['#d99a5b', '#ecc08c'] : ['#fdfdfb', '#dfe9ee']
  return `${line('M-6-34V0M8-34V0M-6 0H4M8 0H18', young ? '#b98a5c' : '#d98a7c', 4)}${shape('M-48-34C-34-58-6-68 18-62 30-50 22-32 2-28-16-26-34-28-48-34Z', body)}${line('M16-54C36-62 10-88 28-108', body, 11)}${disc(30, -110, 10, body)}${shape('M-50-34C-34-48-12-52 4-46-2-32-24-26-50-34Z', soft)}
    ${shape(young ? 'M38-115 66-104 38-105Z' : 'M28-116 38-116 66-102 36-104Z', young ? '#b98a5c' : '#e9614d')}${eye(31, -111, 2.2)}`
}

/** Birds so far away that only their wings are seen. */
export const flock = (colour: string, ...places: [x: number, y: number][]) => line(places.map(([x, y]) => `M${x - 11} ${y}q5-8 11 0 5-8 11 0`).join(''), colour, 3.5)

/**
 * The origin is its middle, not its foot. The curves of the body have their control points at 14
 * above and below, but a curve of this kind reaches only three quarters of that, 10.5, about as
 * far as the tips of the tail at 11. The tail starts at x -16 and the body at -20, so they overlap
 * without a gap.
 */
export const fish = (colour: string = cloth.coral) => `${shape('M-16 0-32-11Q-26 0-32 11Z', colour)}${shape('M-20 0C-10-14 14-14 24 0 14 14-10 14-20 0Z', colour)}${line('M6-8Q1 0 6 8', ink.white, 2.5)}${disc(14, -2, 3.2, ink.white)}${eye(15, -2, 1.8)}`

/** An ox or a buffalo: 92 high, its back is at -74. */
export const ox = (colour = '#76848d', horn = '#e9dcc0') => `${line('M-44-26V-3M-26-26V-3M24-26V-3M42-26V-3', shaded(colour, 0.2), 13)}${line('M-60-58Q-72-44-68-24', shaded(colour, 0.2), 4)}${disc(-68, -22, 5, ink.dark)}
  ${shape('M-62-40C-64-66-50-74-24-74H30C50-74 62-64 60-40 58-22 40-20 0-20S-60-22-62-40Z', colour)}${line('M67-82Q52-88 55-106M88-82Q103-88 100-106', horn, 7)}
  ${oval(56, -72, 10, 6, shaded(colour, 0.2), -20)}${shape('M58-66C58-84 92-86 96-66 98-50 96-38 84-38S58-48 58-66Z', colour)}${oval(86, -46, 13, 10, '#c7b8b0')}${disc(82, -46, 1.8, ink.dark)}${disc(91, -46, 1.8, ink.dark)}${eye(72, -66, 3)}${eye(88, -66, 3)}`

/**
 * Drawn around its own middle, so that each dog can set it in place with `at`. It reaches 19 below
 * that middle: the sleeping dog puts it at -22, which leaves its chin at -3, just above the
 * ground. Asleep, a curved line takes the place of the round eye. The ear comes last because it
 * hangs over the side of the head.
 */
const dogHead = (colour: string, asleep = false) => `${disc(0, 0, 19, colour)}${oval(13, 7, 13, 10, '#fff3e0')}${oval(24, 3, 4.5, 3.6, ink.dark)}${line('M12 13Q18 15 22 11', ink.dark, 2.2)}${asleep ? line('M2-4q4 4 8 0', ink.dark, 2.4) : eye(5, -5)}${shape('M-10-18C-24-18-26 0-18 10-8 10-2-2-2-14Z', shaded(colour, 0.25))}`

/** A puppy on its four legs. */
export const dog = (colour = '#d99a5b') => `${line('M-30-32Q-46-38-42-56', colour, 8)}${line('M-24-16V-4M14-16V-4', shaded(colour, 0.14), 10)}${line('M-12-16V-4M25-16V-4', colour, 10)}${shape('M-36-28C-36-42-18-42 4-42 26-44 36-36 34-22 32-10 14-10 0-10-20-10-36-12-36-28Z', colour)}${at(30, -52, dogHead(colour))}`

/** It sits up and wags its tail. */
export const sittingDog = (colour = '#d99a5b') => `${line('M-26-8Q-50-8-50-30', colour, 9)}${line('M-64-26Q-66-36-60-44M-38-40Q-38-48-44-52', shaded(colour, -0.3), 3.5)}${shape('M-30-4C-38-36-12-62 6-64 28-62 30-34 26-2H-22Q-28-2-30-4Z', colour)}${shape('M6-58C28-58 28-30 18-24 8-30 4-44 6-58Z', '#fff3e0')}${oval(-12, -15, 17, 15, shaded(colour, 0.1))}${oval(-2, -4, 14, 5, colour)}${line('M14-30V-5M24-30V-5', colour, 9)}${line('M16-4H20M26-4H30', colour, 9)}${at(14, -76, dogHead(colour))}`

/** With its head on its paws. */
export const sleepingDog = (colour = '#d99a5b') => `${line('M-44-8Q-60-6-62-18', colour, 8)}${shape('M-50-4C-54-34-20-38 0-32 22-32 32-16 30 0H-44Q-50 0-50-4Z', colour)}${line('M16-5H56', colour, 9)}${at(32, -22, dogHead(colour, true))}`

/**
 * The wool is five discs of one colour that melt into a single outline, painted over the tops of
 * the legs. Each row is x, y and radius. TypeScript infers the rows as plain lists of numbers, so
 * the `!` only quiets the compiler: a row with a number missing would not be caught. Without
 * `join('')` the template would put commas between the discs.
 */
export const sheep = `${line('M-16-10V0M-6-10V0M10-10V0M19-10V0', ink.dark, 5)}${[[-18, -22, 13], [0, -28, 15], [17, -24, 13], [-6, -16, 13], [12, -15, 12]].map(([x, y, radius]) => disc(x!, y!, radius!, '#fffdf6')).join('')}${oval(32, -28, 8, 10, ink.dark, -20)}${oval(24, -34, 6, 3, ink.dark, 20)}${disc(34, -30, 1.8, ink.white)}`

/**
 * The body's outline already rises into the neck, up to y -86, and the head's shape overlaps it
 * there in the same colour. Tail and mane share the second colour but not their place in the
 * order: the tail goes under the body, the mane over the neck. The tip of the ear at -116 is the
 * highest point.
 */
export const horse = (colour = '#b0714a', mane = '#5c3a28') => `${line('M-34-40V-3M-22-36V-3M20-36V-3M32-40V-3', colour, 9)}${line('M-40-58Q-56-46-50-22', mane, 8)}${shape('M-44-46C-44-66-30-68-6-64 12-66 20-70 28-86L44-82C46-60 42-34 24-32H-24C-38-32-44-36-44-46Z', colour)}
  ${shape('M26-84C24-100 40-108 52-98L70-80C72-70 62-66 54-70L42-72Z', colour)}${shape('M34-104 40-116 46-102Z', colour)}${line('M30-100Q18-84 16-68', mane, 9)}${eye(49, -90)}`

/**
 * It turns its face to us, with both eyes on the disc of the head. Each ear is two ovals with the
 * same middle and the same turn, 6 by 18 and 2.6 by 12, so whoever moves or tilts an ear must
 * change both. The ears reach down to about -40 and the head up to -49: painted later, the head
 * covers their lower ends.
 */
export const rabbit = (colour = '#fffdf6') => `${disc(-22, -12, 7, colour)}${oval(-2, -18, 22, 18, colour)}${oval(10, -3, 14, 5, colour)}${oval(10, -58, 6, 18, colour, -10)}${oval(22, -58, 6, 18, colour, 12)}${oval(10, -58, 2.6, 12, '#ffc5b8', -10)}${oval(22, -58, 2.6, 12, '#ffc5b8', 12)}${disc(16, -34, 15, colour)}${eye(13, -36)}${eye(25, -36)}${disc(9, -30, 3, ink.cheek)}${disc(28, -30, 2.6, ink.cheek)}${disc(20, -32, 1.8, '#f2674c')}`

/**
 * The face is mirrored around x 7, the middle of the head: the eyes are at 0 and 14, the whiskers
 * start at -16 and 30. A shift of the head therefore has to take all of these along, and the ears
 * too. The ears are painted before the head, which rounds off their inner corners.
 */
export const cat = (colour = '#f5a94a') => `${line('M-18-8Q-40-8-34-34', colour, 8)}${shape('M-22 0C-24-30-10-40 4-40 20-40 24-20 22 0Z', colour)}${shape('M-12-52-12-74 2-64ZM26-52 26-74 12-64Z', colour)}${oval(7, -50, 21, 17, colour)}${eye(0, -52)}${eye(14, -52)}${line('M3-45Q5-42 7-45 9-42 11-45', ink.dark, 2)}${line('M-16-48-24-50M-16-44-24-42M30-48 38-50M30-44 38-42', ink.dark, 1.6)}`

/** Curled up, with its chin on its paws. */
export const sleepingCat = (colour = '#f5a94a') => `${shape('M-44 0C-48-34-10-42 16-36 44-30 48-8 44 0Z', colour)}${shape('M16-32 16-50 30-40ZM50-32 52-50 38-40Z', colour)}${oval(34, -24, 21, 16, colour)}${line('M23-24q4 4 8 0M37-24q4 4 8 0', ink.dark, 2.2)}${line('M-42-4Q-20 4 4-4', '#d98a2b', 6)}`

/** With its head drawn in, only the shell is left. */
export const snail = (shell = '#e08a4c', hides = false) => `${hides ? shape('M-52 0C-44-12 10-10 26-14 38-12 36 0 26 0Z', '#f0cf9c') : `${shape('M-52 0C-44-14 14-10 28-18 30-38 36-48 46-48 60-48 62-34 56-20 50-4 42 0 28 0Z', '#f0cf9c')}${line('M42-44 37-64M51-45 58-62', '#f0cf9c', 5)}${disc(37, -66, 4, ink.dark)}${disc(58, -64, 4, ink.dark)}${line('M46-30q5 4 9-1', ink.hair, 2.6)}`}
  ${disc(-6, -34, 30, shell)}${line('M-4-34C4-42 10-30 2-24-10-18-20-30-14-42-4-56 18-48 16-30', shaded(shell, 0.2), 4.5)}`

/**
 * Legs and feelers are one path of one width, painted first so that the body hides where they
 * start. The eye is a plain white dot, since the dark one of the other animals would hardly show
 * on this brown.
 */
export const ant = `${line('M-10-7-15 0M-2-6-3 0M5-7 10 0M13-17Q16-26 23-26M9-18Q9-28 15-31', ink.hair, 2.6)}${oval(-15, -10, 11, 7.5, '#6b4632')}${disc(-1, -10, 5.5, '#6b4632')}${disc(10, -13, 8, '#6b4632')}${disc(13, -14, 2.4, ink.white)}`

/**
 * The hind leg bends at y -22, above the back, whose top is near -17. This knee is what makes the
 * outline a cricket's, so a higher body needs a higher knee.
 */
export const cricket = `${line('M-6-6-18-22-22 0M6-6 14 0M-2-6-6 0', '#5c4a3a', 3.5)}${line('M18-16Q30-30 40-26M18-16Q26-34 34-36', '#5c4a3a', 2)}${oval(-2, -10, 18, 7, '#7a5c3e', -6)}${disc(15, -12, 7, '#5c4a3a')}${disc(17, -13, 2, ink.white)}`

/**
 * The body narrows to a point at 36, -4, and the nose sits on it at 36, -5, so the two have to
 * move together. The colour reaches body and outer ear only; tail and inner ear keep their pink.
 */
export const mouse = (colour = '#9aa8b1') => `${line('M-18-5Q-34-2-40-14', '#e7a79b', 3.5)}${shape('M-22 0C-24-20-8-28 8-26 22-24 32-12 36-4 34 0 28 0 22 0Z', colour)}${disc(6, -27, 8, colour)}${disc(6, -27, 4.5, '#ffc5b8')}${disc(36, -5, 3, ink.dark)}${eye(22, -14)}`

/**
 * The three tail feathers start inside the body, which is painted over their roots. The comb
 * likewise comes before the head: its lower edge at -76 lies within the disc that reaches up to
 * -82, so only the points stand out. The wing is last, on top of the body.
 */
export const rooster = `${line('M-4-14V-2M8-14V-2M-9 0H1M3 0H14', BEAK, 4)}${line('M-26-34Q-52-40-48-66M-26-32Q-60-30-60-52', '#007a60', 9)}${line('M-26-36Q-42-50-34-72', '#46629c', 9)}${shape('M-34-38C-24-28-12-32 0-40 6-48 8-60 14-68L32-64C36-42 32-12 4-10-18-10-32-22-34-38Z', ink.white)}
  ${shape('M12-76C8-90 16-92 19-86 20-96 28-96 29-86 34-92 40-86 34-76Z', '#e9614d')}${disc(24, -70, 12, ink.white)}${shape('M34-74 47-69 34-65Z', BEAK)}${oval(33, -58, 4, 7, '#e9614d')}${eye(27, -72)}${shape('M-20-32C-6-42 10-36 14-28 4-14-14-18-20-32Z', '#f3d9a4')}`

/** Brown, with light speckles. */
export const hen = (colour = '#c98450') => `${line('M-6-12V-2M8-12V-2M-11 0H-1M3 0H14', BEAK, 4)}${shape('M-30-24C-48-34-56-50-50-64-40-62-30-54-24-46Z', shaded(colour, 0.25))}${shape('M-40-42C-28-34-16-36-4-42 6-50 10-58 14-66L32-62C38-36 28-10 2-10-24-10-40-22-40-42Z', colour)}
  ${shape('M15-72C12-82 19-84 21-79 22-86 29-85 29-79 34-83 38-78 34-71Z', '#e9614d')}${disc(24, -64, 11.5, colour)}${shape('M33-67 45-62 33-59Z', BEAK)}${oval(32, -53, 3.4, 5.5, '#e9614d')}${eye(27, -66)}${shape('M-26-36C-12-44 6-38 10-30 0-16-20-20-26-36Z', shaded(colour, 0.15))}${[[-14, -31], [-4, -28], [14, -26], [20, -40], [2, -18], [16, -50], [-18, -22]].map(([x, y]) => oval(x!, y!, 3, 2, '#f6dcb4')).join('')}`

/** It has cut a twig and carries it home. */
export const beaver = `${oval(-62, -9, 30, 9, '#4b3a2f', -8)}${line('M-80-10-68-2M-70-14-54-3M-58-15-42-5', '#6b5645', 2.2)}${shape('M-44-2C-54-44-22-66 10-62 38-58 46-28 38-2Z', '#9a6a45')}${oval(-14, -4, 16, 6, '#6b4632')}${oval(24, -4, 14, 5, '#6b4632')}${disc(18, -72, 7, '#7a5236')}${disc(34, -52, 24, '#9a6a45')}${oval(50, -45, 15, 12, '#c99a72')}${oval(62, -51, 5, 4, ink.dark)}${eye(38, -59, 3.2)}
  ${line('M20-24 96-42M78-38 92-56', '#7a5236', 6)}${oval(100, -48, 12, 5, '#34c19c', -30)}${oval(98, -62, 11, 5, '#34c19c', -50)}${shape('M48-36H59V-26Q54-23 48-26Z', ink.white)}${line('M20-40Q26-24 34-27', '#7a5236', 9)}`

/** It sits behind an edge and looks at us. */
export const crab = `${line('M-22-8-36-2M-20-2-30 6M22-8 36-2M20-2 30 6M-20-18-36-28M20-18 36-28', '#d9573f', 5)}${shape('M-44-46C-56-34-46-22-34-26-28-34-32-42-36-42L-38-33ZM44-46C56-34 46-22 34-26 28-34 32-42 36-42L38-33Z', '#ee6f5b')}${oval(0, -12, 27, 17, '#ee6f5b')}${line('M-9-26V-34M9-26V-34', '#d9573f', 4)}${disc(-9, -37, 5.5, ink.white)}${disc(9, -37, 5.5, ink.white)}${eye(-9, -37)}${eye(9, -37)}${line('M-7-12q7 6 14 0', '#8c3a2a', 2.4)}`

/**
 * The legs start at -5, just inside the body, whose lowest point is -3, so only 3 of their 5 units
 * show. With the head's top at -33, it is 33 high.
 */
export const chick = `${line('M-3-5V0M5-5V0', BEAK, 2.5)}${disc(0, -14, 11, '#ffd75e')}${disc(9, -25, 8, '#ffd75e')}${shape('M16-27 23-24 16-22Z', BEAK)}${eye(11, -26, 1.8)}`

/**
 * It faces us and is mirrored around x 0, so what changes on one side must change on the other.
 * Each eye is three discs, one on the other: the bump of 7, the white of 3.4 and the pupil of 2.
 */
export const frog = `${oval(-14, -6, 13, 7, '#2fa86f')}${oval(14, -6, 13, 7, '#2fa86f')}${oval(0, -14, 19, 14, '#4cc38a')}${disc(-9, -28, 7, '#4cc38a')}${disc(9, -28, 7, '#4cc38a')}${disc(-9, -29, 3.4, ink.white)}${disc(9, -29, 3.4, ink.white)}${eye(-9, -29, 2)}${eye(9, -29, 2)}${line('M-8-15Q0-9 8-15', ink.dark, 2.2)}`

/**
 * Seen from above. Each row is a wing's middle and its turn; naming the middle in `rotate` keeps
 * the wing in place, where a bare angle would swing it around the origin. The wing at -6, -14,
 * turned by -58, has its inner end near -15, 0, right at the body's line. The body is painted
 * later and covers such roots, and the opacity lets the background shine through the wings.
 */
export const dragonfly = (body: string = cloth.coral) => `${[[-6, -14, -58], [10, -14, -32], [-8, 13, 58], [8, 13, 32]].map(([x, y, turn]) => `<ellipse cx="${x}" cy="${y}" rx="17" ry="5" fill="#fff" opacity=".85" transform="rotate(${turn} ${x} ${y})"/>`).join('')}${line('M-42 0H4', body, 5)}${disc(8, 0, 6, body)}${disc(13, -4, 3.4, ink.dark)}${disc(13, 4, 3.4, ink.dark)}`

/** It sits on a tip, which is its foot. */
export const restingDragonfly = (body: string = cloth.coral) => `${line('M3-6 0 1M9-6 3 2', ink.dark, 2)}${line('M-46-4 2-10', body, 5)}${[[-6, -29, -28], [8, -31, 6]].map(([x, y, turn]) => `<ellipse cx="${x}" cy="${y}" rx="6" ry="20" fill="#fff" opacity=".85" transform="rotate(${turn} ${x} ${y})"/>`).join('')}${oval(7, -11, 10, 6, body, -8)}${disc(19, -13, 6, body)}${disc(21, -15, 3, ink.dark)}`

/**
 * Left and right wings have opposite turns, 35 and -35, which makes them mirror images around x 0.
 * One line draws body and feelers, last of all, to cover the place where the wings meet.
 */
export const butterfly = (colour: string = cloth.sun) => `${oval(-9, -8, 11, 9, colour, 35)}${oval(9, -8, 11, 9, colour, -35)}${oval(-7, 7, 8, 6, colour, -35)}${oval(7, 7, 8, 6, colour, 35)}${line('M0-9V10M0-9-5-17M0-9 5-17', ink.dark, 2.6)}`

/**
 * The wings dip to about -2 while the body rises to -10, so the body hides their lower ends. The
 * stripes are cut to fit the oval: at x -5 it is about 9.4 high on either side, and the stripe
 * there stops at 8.
 */
export const bee = `${oval(-3, -12, 6, 10, ink.white, -24)}${oval(7, -12, 6, 10, ink.white, 20)}${oval(0, 0, 15, 10, '#ffc53d')}${line('M-5-8V8M3-9V9', ink.hair, 4)}${eye(11, -2, 1.8)}`

/**
 * Seen from above, with its head up. Each `place` holds the end of one transform and the start of
 * the next: put into the template, the first gives `translate(-7 12) rotate(9)`, the last bracket
 * coming from the template itself. The rotation applies first, around the wing's own middle, and
 * then the wing is moved. The wings come after the body, which shows through them.
 */
export const cicada = `${oval(0, 0, 10, 17, '#3a332d')}${line('M-5 6H5M-4 12H4', '#b08d57', 2)}${oval(0, -15, 10, 6, '#3a332d')}${disc(-10, -16, 3.4, '#e9614d')}${disc(10, -16, 3.4, '#e9614d')}${['-7 12) rotate(9', '7 12) rotate(-9'].map(place => `<ellipse rx="6.5" ry="24" fill="#e6f5f5" opacity=".8" transform="translate(${place})"/>`).join('')}`

/**
 * The light face is two discs and an oval of one colour that flow together, so they have to be
 * painted before the eyes and the mouth. The ears lie 17 to either side of the head's middle at x
 * 2, exactly on its rim, and the head covers their inner halves.
 */
export const monkey = `${line('M-14-12Q-40-10-34-38', '#8a5a3c', 6)}${shape('M-18 0C-20-28-10-38 2-38S22-26 20 0Z', '#8a5a3c')}${disc(-15, -54, 6, '#e9bd95')}${disc(19, -54, 6, '#e9bd95')}${disc(2, -54, 17, '#8a5a3c')}${disc(-3, -55, 7.5, '#f3cfab')}${disc(8, -55, 7.5, '#f3cfab')}${oval(2, -48, 10, 8, '#f3cfab')}${eye(-3, -56)}${eye(8, -56)}${line('M-2-46Q2-43 6-46', ink.hair, 2)}`

/** A nest of twigs, and one of the young birds that look out of it. */
export const nest = `${shape('M-96-40Q0-16 96-40C92-8 50 4 0 4S-92-8-96-40Z', '#a8784a')}${line('M-88-34Q0-6 88-34M-76-20Q0 6 76-20M-90-40-70-16M-50-28-30-2M0-22 16 0M44-28 30-2M84-36 66-14', '#d9ab74', 4)}`
/**
 * The body is cut off flat at y 10 and has no feet: painted before the nest, it can have this edge
 * hidden behind the twigs. The open beak is a diamond with a red one of about half its size
 * inside, and the eyes are closed.
 */
export const nestling = `${shape('M-16 10C-20-26 20-26 16 10Z', '#a5b3bd')}${line('M-12-6q3 3 6 0M6-6q3 3 6 0', ink.dark, 2)}${shape('M-9 2 0-8 9 2 0 12Z', BEAK)}${shape('M-5 2 0-3 5 2 0 7Z', '#e9614d')}`

/** A small bird on the wing. */
const flying = (body: string, wing: string, belly: string) => `${shape('M-16-2-36-8-34 4Z', wing)}${shape('M-4-4C-18-18-16-32-10-38 4-32 10-18 8-6Z', wing)}${shape('M-20 0C-10-14 14-14 20-4 18 8-8 10-20 0Z', body)}${shape('M-6 5C6 8 16 4 20-3 12-2 2 0-6 5Z', belly)}${shape('M19-7 29-4 19-1Z', BEAK)}${eye(13, -5, 2)}`
/**
 * The colours go in as body, wing and belly, and none has a default. `flying` is a constant too,
 * so it must stand above the birds that call it while the module loads.
 */
export const flyingTit = flying('#8a9aa6', '#46555e', '#fdf3e0')
/**
 * The belly is only a little lighter than the body, so the dark wings and tail carry the contrast.
 */
export const oriole = flying('#ffc53d', '#333d42', '#ffd75e')

/**
 * Without a third colour the belly takes that of the body: its shape is still painted but cannot
 * be seen.
 */
export const crow = bird('#46555e', '#333d42')
/**
 * Here the third argument sets off a white belly.
 */
export const magpie = bird('#333d42', '#2f5f8f', '#fdfdfb')
/**
 * The same three colours as for the sitting one, written out again: change both, or the bird
 * changes its plumage when it takes off.
 */
export const flyingMagpie = flying('#333d42', '#2f5f8f', '#fdfdfb')
