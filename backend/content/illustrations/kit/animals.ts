import { cloth, disc, ink, line, oval, shaded, shape } from './ink.ts'

// All look to the right. What swims has its waterline at the foot, what flies its middle.

const BEAK = '#ffa62b'
const eye = (x: number, y: number, radius = 2.6) => disc(x, y, radius, ink.dark)

/** It stretches its neck to the sky and sings. */
export const goose = `${line('M30-18C46-28 36-52 40-70', ink.white, 15)}${shape('M38-82 62-96 58-82 66-78 44-70Z', BEAK)}${disc(40, -74, 11, ink.white)}${disc(35, -85, 5, '#f2674c')}${eye(43, -77)}
  ${shape('M-50-34C-42-28-34-26-24-32-4-44 32-38 40-20 44-4 26 2-4 2-38 2-52-12-50-34Z', ink.white)}${shape('M-22-22C-8-32 14-30 22-20 12-6-12-6-22-22Z', '#dfe9ee')}`

export const duck = (body = '#f3d9a4', head = '#00a07e') => `${shape('M-34-22C-28-18-22-18-16-20 0-28 22-24 28-12 30-2 18 2-4 2-26 2-36-8-34-22Z', body)}${line('M20-14Q26-22 24-30', head, 12)}${disc(25, -33, 10, head)}${shape('M33-36 47-33Q46-27 33-28Z', BEAK)}${eye(28, -35)}${line('M17-18Q23-15 30-18', ink.white, 3)}
  ${shape('M-16-14C-4-20 8-18 14-12 6-2-10-4-16-14Z', '#c9a068')}`

export const duckling = duck('#ffe08a', '#ffd25e')

/** A drake of the mandarin ducks, asleep on the sand. */
export const mandarin = `${shape('M-36-20C-28-18-22-20-14-24 4-32 28-26 32-12 32-2 18 0-4 0-26 0-38-8-36-20Z', '#c46a3c')}${shape('M-20-18C-14-40 0-42 8-36 10-24 2-14-20-18Z', '#f5a23c')}${shape('M-2-2C14-2 32-2 32-13 26-18 10-14-2-2Z', '#fdf3e0')}${disc(22, -30, 12, '#2f7f74')}${shape('M12-30C14-44 28-46 36-38 24-38 20-32 12-30Z', '#e9614d')}${oval(25, -28, 8, 5, ink.white)}${line('M22-28q3 3 6 0', ink.dark, 2)}${shape('M32-31 44-27 33-24Z', BEAK)}`

/** A small bird that sits, for every colour of the woods. */
export const bird = (body: string = cloth.sun, wing = '#333d42', belly = body) => `${shape('M-16-14-40-4-36-14Z', wing)}${line('M0-4V2M6-4V2', BEAK, 2.5)}${shape('M-20-14C-14-28 4-34 12-32 24-30 24-10 8-3-6 0-16-4-20-14Z', body)}${shape('M14-22C18-12 12-5 2-3-2-8 4-18 14-22Z', belly)}
  ${shape('M22-27 34-23 22-20Z', BEAK)}${eye(14, -25)}${shape('M-22-14C-12-22 0-22 6-16 0-6-12-6-22-14Z', wing)}`

export const swallow = `${shape('M-8 4-44 16-30 4-46-2-8-6Z', ink.dark)}${shape('M-8 0C-2-22-22-34-34-38-30-20-24-6-8 0ZM4 0C14-14 10-32 6-42-8-34-12-14-6 0Z', '#46555e')}${shape('M-14-2C-4-10 14-10 22-2 12 8-4 10-14-2Z', ink.dark)}${shape('M-2 5C6 8 16 4 21 0 12-2 2 0-2 5Z', ink.white)}${shape('M21-5 31-1 21 1Z', BEAK)}${disc(17, -2, 3.2, '#f2674c')}`

/** A white bird with long legs, on the wing. */
export const egret = `${line('M-14 2-44 8M-14 4-42 13', '#5d6f7a', 2.5)}${shape('M-6-2C-16-24-8-38 2-46 10-30 12-14 8-2ZM-2 0C-24-14-32-18-44-20-36-4-22 6-4 6Z', ink.white)}${shape('M-20 4C-8-8 10-8 18-2 10 8-8 10-20 4Z', ink.white)}${line('M14 0Q24 2 28-4', ink.white, 6)}${disc(30, -5, 5, ink.white)}${shape('M33-8 48-4 33-2Z', BEAK)}${eye(31, -6, 1.6)}`

/** Birds so far away that only their wings are seen. */
export const flock = (colour: string, ...places: [x: number, y: number][]) => line(places.map(([x, y]) => `M${x - 11} ${y}q5-8 11 0 5-8 11 0`).join(''), colour, 3.5)

export const fish = (colour: string = cloth.coral) => `${shape('M-16 0-32-11Q-26 0-32 11Z', colour)}${shape('M-20 0C-10-14 14-14 24 0 14 14-10 14-20 0Z', colour)}${line('M6-8Q1 0 6 8', ink.white, 2.5)}${disc(14, -2, 3.2, ink.white)}${eye(15, -2, 1.8)}`

/** An ox or a buffalo: 92 high, its back is at -74. */
export const ox = (colour = '#76848d', horn = '#e9dcc0') => `${line('M-44-26V-3M-26-26V-3M24-26V-3M42-26V-3', shaded(colour, 0.2), 13)}${line('M-60-58Q-72-44-68-24', shaded(colour, 0.2), 4)}${disc(-68, -22, 5, ink.dark)}
  ${shape('M-62-40C-64-66-50-74-24-74H30C50-74 62-64 60-40 58-22 40-20 0-20S-60-22-62-40Z', colour)}${line('M67-82Q52-88 55-106M88-82Q103-88 100-106', horn, 7)}
  ${oval(56, -72, 10, 6, shaded(colour, 0.2), -20)}${shape('M58-66C58-84 92-86 96-66 98-50 96-38 84-38S58-48 58-66Z', colour)}${oval(86, -46, 13, 10, '#c7b8b0')}${disc(82, -46, 1.8, ink.dark)}${disc(91, -46, 1.8, ink.dark)}${eye(72, -66, 3)}${eye(88, -66, 3)}`

export const sheep = `${line('M-16-10V0M-6-10V0M10-10V0M19-10V0', ink.dark, 5)}${[[-18, -22, 13], [0, -28, 15], [17, -24, 13], [-6, -16, 13], [12, -15, 12]].map(([x, y, radius]) => disc(x!, y!, radius!, '#fffdf6')).join('')}${oval(32, -28, 8, 10, ink.dark, -20)}${oval(24, -34, 6, 3, ink.dark, 20)}${disc(34, -30, 1.8, ink.white)}`

export const horse = (colour = '#b0714a', mane = '#5c3a28') => `${line('M-34-40V-3M-22-36V-3M20-36V-3M32-40V-3', colour, 9)}${line('M-40-58Q-56-46-50-22', mane, 8)}${shape('M-44-46C-44-66-30-68-6-64 12-66 20-70 28-86L44-82C46-60 42-34 24-32H-24C-38-32-44-36-44-46Z', colour)}
  ${shape('M26-84C24-100 40-108 52-98L70-80C72-70 62-66 54-70L42-72Z', colour)}${shape('M34-104 40-116 46-102Z', colour)}${line('M30-100Q18-84 16-68', mane, 9)}${eye(49, -90)}`

export const rabbit = (colour = '#fffdf6') => `${disc(-22, -12, 7, colour)}${oval(-2, -18, 22, 18, colour)}${oval(10, -3, 14, 5, colour)}${oval(10, -58, 6, 18, colour, -10)}${oval(22, -58, 6, 18, colour, 12)}${oval(10, -58, 2.6, 12, '#ffc5b8', -10)}${oval(22, -58, 2.6, 12, '#ffc5b8', 12)}${disc(16, -34, 15, colour)}${eye(13, -36)}${eye(25, -36)}${disc(9, -30, 3, ink.cheek)}${disc(28, -30, 2.6, ink.cheek)}${disc(20, -32, 1.8, '#f2674c')}`

export const cat = (colour = '#f5a94a') => `${line('M-18-8Q-40-8-34-34', colour, 8)}${shape('M-22 0C-24-30-10-40 4-40 20-40 24-20 22 0Z', colour)}${shape('M-12-52-12-74 2-64ZM26-52 26-74 12-64Z', colour)}${oval(7, -50, 21, 17, colour)}${eye(0, -52)}${eye(14, -52)}${line('M3-45Q5-42 7-45 9-42 11-45', ink.dark, 2)}${line('M-16-48-24-50M-16-44-24-42M30-48 38-50M30-44 38-42', ink.dark, 1.6)}`

/** Curled up, with its chin on its paws. */
export const sleepingCat = (colour = '#f5a94a') => `${shape('M-44 0C-48-34-10-42 16-36 44-30 48-8 44 0Z', colour)}${shape('M16-32 16-50 30-40ZM50-32 52-50 38-40Z', colour)}${oval(34, -24, 21, 16, colour)}${line('M23-24q4 4 8 0M37-24q4 4 8 0', ink.dark, 2.2)}${line('M-42-4Q-20 4 4-4', '#d98a2b', 6)}`

export const cricket = `${line('M-6-6-18-22-22 0M6-6 14 0M-2-6-6 0', '#5c4a3a', 3.5)}${line('M18-16Q30-30 40-26M18-16Q26-34 34-36', '#5c4a3a', 2)}${oval(-2, -10, 18, 7, '#7a5c3e', -6)}${disc(15, -12, 7, '#5c4a3a')}${disc(17, -13, 2, ink.white)}`

export const mouse = (colour = '#9aa8b1') => `${line('M-18-5Q-34-2-40-14', '#e7a79b', 3.5)}${shape('M-22 0C-24-20-8-28 8-26 22-24 32-12 36-4 34 0 28 0 22 0Z', colour)}${disc(6, -27, 8, colour)}${disc(6, -27, 4.5, '#ffc5b8')}${disc(36, -5, 3, ink.dark)}${eye(22, -14)}`

export const rooster = `${line('M-4-14V-2M8-14V-2M-9 0H1M3 0H14', BEAK, 4)}${line('M-26-34Q-52-40-48-66M-26-32Q-60-30-60-52', '#007a60', 9)}${line('M-26-36Q-42-50-34-72', '#46629c', 9)}${shape('M-34-38C-24-28-12-32 0-40 6-48 8-60 14-68L32-64C36-42 32-12 4-10-18-10-32-22-34-38Z', ink.white)}
  ${shape('M12-76C8-90 16-92 19-86 20-96 28-96 29-86 34-92 40-86 34-76Z', '#e9614d')}${disc(24, -70, 12, ink.white)}${shape('M34-74 47-69 34-65Z', BEAK)}${oval(33, -58, 4, 7, '#e9614d')}${eye(27, -72)}${shape('M-20-32C-6-42 10-36 14-28 4-14-14-18-20-32Z', '#f3d9a4')}`

export const chick = `${line('M-3-5V0M5-5V0', BEAK, 2.5)}${disc(0, -14, 11, '#ffd75e')}${disc(9, -25, 8, '#ffd75e')}${shape('M16-27 23-24 16-22Z', BEAK)}${eye(11, -26, 1.8)}`

export const frog = `${oval(-14, -6, 13, 7, '#2fa86f')}${oval(14, -6, 13, 7, '#2fa86f')}${oval(0, -14, 19, 14, '#4cc38a')}${disc(-9, -28, 7, '#4cc38a')}${disc(9, -28, 7, '#4cc38a')}${disc(-9, -29, 3.4, ink.white)}${disc(9, -29, 3.4, ink.white)}${eye(-9, -29, 2)}${eye(9, -29, 2)}${line('M-8-15Q0-9 8-15', ink.dark, 2.2)}`

export const dragonfly = (body: string = cloth.coral) => `${[[-6, -14, -58], [10, -14, -32], [-8, 13, 58], [8, 13, 32]].map(([x, y, turn]) => `<ellipse cx="${x}" cy="${y}" rx="17" ry="5" fill="#fff" opacity=".85" transform="rotate(${turn} ${x} ${y})"/>`).join('')}${line('M-42 0H4', body, 5)}${disc(8, 0, 6, body)}${disc(13, -4, 3.4, ink.dark)}${disc(13, 4, 3.4, ink.dark)}`

/** It sits on a tip, which is its foot. */
export const restingDragonfly = (body: string = cloth.coral) => `${line('M3-6 0 1M9-6 3 2', ink.dark, 2)}${line('M-46-4 2-10', body, 5)}${[[-6, -29, -28], [8, -31, 6]].map(([x, y, turn]) => `<ellipse cx="${x}" cy="${y}" rx="6" ry="20" fill="#fff" opacity=".85" transform="rotate(${turn} ${x} ${y})"/>`).join('')}${oval(7, -11, 10, 6, body, -8)}${disc(19, -13, 6, body)}${disc(21, -15, 3, ink.dark)}`

export const butterfly = (colour: string = cloth.sun) => `${oval(-9, -8, 11, 9, colour, 35)}${oval(9, -8, 11, 9, colour, -35)}${oval(-7, 7, 8, 6, colour, -35)}${oval(7, 7, 8, 6, colour, 35)}${line('M0-9V10M0-9-5-17M0-9 5-17', ink.dark, 2.6)}`

export const bee = `${oval(-3, -12, 6, 10, ink.white, -24)}${oval(7, -12, 6, 10, ink.white, 20)}${oval(0, 0, 15, 10, '#ffc53d')}${line('M-5-8V8M3-9V9', ink.hair, 4)}${eye(11, -2, 1.8)}`

export const cicada = `${oval(0, 0, 10, 17, '#3a332d')}${line('M-5 6H5M-4 12H4', '#b08d57', 2)}${oval(0, -15, 10, 6, '#3a332d')}${disc(-10, -16, 3.4, '#e9614d')}${disc(10, -16, 3.4, '#e9614d')}${['-7 12) rotate(9', '7 12) rotate(-9'].map(place => `<ellipse rx="6.5" ry="24" fill="#e6f5f5" opacity=".8" transform="translate(${place})"/>`).join('')}`

export const monkey = `${line('M-14-12Q-40-10-34-38', '#8a5a3c', 6)}${shape('M-18 0C-20-28-10-38 2-38S22-26 20 0Z', '#8a5a3c')}${disc(-15, -54, 6, '#e9bd95')}${disc(19, -54, 6, '#e9bd95')}${disc(2, -54, 17, '#8a5a3c')}${disc(-3, -55, 7.5, '#f3cfab')}${disc(8, -55, 7.5, '#f3cfab')}${oval(2, -48, 10, 8, '#f3cfab')}${eye(-3, -56)}${eye(8, -56)}${line('M-2-46Q2-43 6-46', ink.hair, 2)}`

/** A nest of twigs, and one of the young birds that look out of it. */
export const nest = `${shape('M-96-40Q0-16 96-40C92-8 50 4 0 4S-92-8-96-40Z', '#a8784a')}${line('M-88-34Q0-6 88-34M-76-20Q0 6 76-20M-90-40-70-16M-50-28-30-2M0-22 16 0M44-28 30-2M84-36 66-14', '#d9ab74', 4)}`
export const nestling = `${shape('M-16 10C-20-26 20-26 16 10Z', '#a5b3bd')}${line('M-12-6q3 3 6 0M6-6q3 3 6 0', ink.dark, 2)}${shape('M-9 2 0-8 9 2 0 12Z', BEAK)}${shape('M-5 2 0-3 5 2 0 7Z', '#e9614d')}`

/** A small bird on the wing. */
const flying = (body: string, wing: string, belly: string) => `${shape('M-16-2-36-8-34 4Z', wing)}${shape('M-4-4C-18-18-16-32-10-38 4-32 10-18 8-6Z', wing)}${shape('M-20 0C-10-14 14-14 20-4 18 8-8 10-20 0Z', body)}${shape('M-6 5C6 8 16 4 20-3 12-2 2 0-6 5Z', belly)}${shape('M19-7 29-4 19-1Z', BEAK)}${eye(13, -5, 2)}`
export const flyingTit = flying('#8a9aa6', '#46555e', '#fdf3e0')
export const oriole = flying('#ffc53d', '#333d42', '#ffd75e')

export const crow = bird('#46555e', '#333d42')
export const magpie = bird('#333d42', '#2f5f8f', '#fdfdfb')
export const flyingMagpie = flying('#333d42', '#2f5f8f', '#fdfdfb')
