// What stands behind the mascot on the pictures that cheer pupils up. Each scene fills 600 by 500 units.

const cloud = (x, y, scale = 1, fill = '#fff') =>
  `<path transform="translate(${x} ${y}) scale(${scale})" fill="${fill}" d="M-58 24a22 22 0 0 1 4-43A36 36 0 0 1 12-33a27 27 0 0 1 39 18 20 20 0 0 1 6 39Z"/>`

/**
 * The shape is drawn around its own origin, so x and y mark the middle. The transforms work from
 * right to left: size and tilt come first, and neither moves the star from its place. A turn of
 * -10 tilts it ten degrees to the left.
 */
export const star = (x, y, scale = 1, fill = '#ffc53d', turn = 0) =>
  `<path transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})" fill="${fill}" d="M-3.3-17.7a3.7 3.7 0 0 1 6.6 0l4 8.2 9 1.3a3.7 3.7 0 0 1 2 6.3l-6.5 6.3 1.6 9a3.7 3.7 0 0 1-5.4 3.9L0 13l-8 4.3a3.7 3.7 0 0 1-5.4-3.9l1.6-9-6.5-6.3a3.7 3.7 0 0 1 2-6.3l9-1.3Z"/>`

/**
 * The far range is painted first, so the near one overlaps it. Each outline has to reach the
 * bottom at 500: the far one ends its curves at 352 and goes down 148, the near one 414 and 86.
 * Whoever changes a curve's end must change that drop too.
 */
const hills = (near, far) => `
  <path d="M0 356c110-84 230-76 330-10 90-58 190-52 270 6v148H0Z" fill="${far}"/>
  <path d="M0 420c150-50 440-54 600-6v86H0Z" fill="${near}"/>`

/**
 * Without fill="none" SVG would fill the open path with black.
 */
const line = (d, colour, width = 8) => `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/**
 * The origin is the foot of the left stem. The right stem stands 34 further on, and so does its
 * head: -9 and 25.
 */
const note = (x, y, colour, turn = 0) => `<g transform="translate(${x} ${y}) rotate(${turn})">
  ${line('M0 0v-52l34-9v50', colour)}<ellipse cx="-9" cy="2" rx="13" ry="10" fill="${colour}"/><ellipse cx="25" cy="-8" rx="13" ry="10" fill="${colour}"/></g>`

/**
 * The string hangs from 62 to 138 below the given point, so a balloon needs that much room beneath
 * it. `light` colours only the gleam.
 */
const balloon = (x, y, colour, light) => `<g transform="translate(${x} ${y})">
  ${line('M0 62c-8 30 10 44 2 76', '#8a8f96', 4)}
  <path d="M0-60c36 0 56 26 56 56S26 58 0 62C-26 58-56 26-56-4s20-56 56-56Z" fill="${colour}"/>
  ${line('M-32-14c3-14 11-22 22-26', light, 9)}</g>`

/**
 * Each scene returns bare SVG elements, so the caller has to wrap them in an svg of that size.
 * What comes later in the string covers what comes earlier.
 */
export const scenes = {
  // The rays are the dashes of the outer circle: its girth of about 1508 holds some 30 steps of 4
  // + 46. The hills hide the lower ones.
  sunrise: ({ soft, mid }) => `
    <rect width="600" height="500" fill="${soft}"/>
    <circle cx="300" cy="270" r="190" fill="${mid}"/><circle cx="300" cy="270" r="240" fill="none" stroke="${mid}" stroke-width="14" stroke-dasharray="4 46" stroke-linecap="round"/>
    ${cloud(92, 110)}${cloud(520, 160, .8)}${hills('#7fd6c0', '#a9e6d6')}`,

  // Both lines of the stave are one curve, the second 40 lower, so they have to be changed
  // together.
  music: ({ soft, mid }) => `
    <rect width="600" height="500" fill="${soft}"/><circle cx="300" cy="280" r="196" fill="${mid}"/>
    ${line('M20 150c120-70 250 50 380-20 70-38 120-30 180-6', '#fff', 10)}${line('M20 190c120-70 250 50 380-20 70-38 120-30 180-6', '#fff', 10)}
    ${note(88, 176, '#9b82e6', -8)}${note(470, 128, '#ff7f6b', 8)}${note(520, 300, '#00ba93', -6)}${note(62, 330, '#4fb3ef', 10)}`,

  // The snow repeats the rounded peak from 310 to 336 and follows both slopes, so it moves with
  // the mountain. The flagpole stands at 323, the middle of that peak.
  mountain: ({ soft, mid }) => `
    <rect width="600" height="500" fill="${soft}"/>${cloud(96, 150)}${cloud(508, 96, .9)}
    <path d="m-40 500 190-270 70 84 90-200a14 14 0 0 1 26 0l304 386Z" fill="${mid}"/>
    <path d="m268 208 42-94a14 14 0 0 1 26 0l74 94-36 22-34-24-38 26Z" fill="#fff"/>
    ${line('M323 104V30', '#8a5200', 7)}<path d="m326 32 62 18-62 22Z" fill="#ff7f6b"/>${star(180, 70, 1, '#ffc53d', -10)}`,

  // The rocket is drawn upright with its nose at -100, then tilted and moved as a group. Flames
  // and fins come before the hull, which covers where they join.
  rocket: ({ soft, mid }) => `
    <rect width="600" height="500" fill="${soft}"/><circle cx="300" cy="300" r="196" fill="${mid}"/>
    ${star(70, 90, 1.1)}${star(180, 50, .7, '#fff')}${star(530, 350, 1)}${star(60, 300, .7, '#fff')}
    <g transform="translate(484 132) rotate(38)">
      <path d="M-20 66c-6 26 4 44 20 62 16-18 26-36 20-62Z" fill="#ffc53d"/><path d="M-10 68c-3 14 2 24 10 34 8-10 13-20 10-34Z" fill="#ff7f6b"/>
      <path d="M-34 20-62 62l30 4ZM34 20l28 42-30 4Z" fill="#ff7f6b"/>
      <path d="M0-100c34 30 42 74 34 168h-68c-8-94 0-138 34-168Z" fill="#fff"/><path d="M0-100c15 13 25 29 30 50h-60c5-21 15-37 30-50Z" fill="#4fb3ef"/><circle r="16" cy="-12" fill="#4fb3ef" stroke="#2c84bd" stroke-width="6"/>
    </g>`,

  // The hills come last and hide the lower part of the balloon at 466, 288, which seems to rise
  // from behind them.
  balloons: ({ soft, mid }) => `
    <rect width="600" height="500" fill="${soft}"/>${cloud(300, 78, 1.1)}
    ${balloon(92, 150, '#ff7f6b', '#ffc2b6')}${balloon(508, 130, '#4fb3ef', '#bfe4fa')}${balloon(466, 288, '#9b82e6', '#d6cbf7')}
    ${hills(mid, '#fff')}`,

  // The radii differ by 26, just the stroke width, so the bands touch without a gap. The ground
  // starts at 452 and covers their feet at 470.
  rainbow: ({ soft, mid }) => `
    <rect width="600" height="500" fill="${soft}"/>
    <g fill="none" stroke-width="26"><path d="M50 470a250 250 0 0 1 500 0" stroke="#ff9c86"/><path d="M76 470a224 224 0 0 1 448 0" stroke="#ffc53d"/><path d="M102 470a198 198 0 0 1 396 0" stroke="#7fd6c0"/><path d="M128 470a172 172 0 0 1 344 0" stroke="#8fcdf4"/></g>
    ${cloud(76, 420, 1.3)}${cloud(526, 424, 1.3)}<rect y="452" width="600" height="48" fill="${mid}"/>`,

  // Each pair is a place and a height: 70 and 30 give a stem from 436 up to 406, with leaves at
  // 406 and 416.
  sprout: ({ soft, mid }) => `
    <rect width="600" height="500" fill="${soft}"/><circle cx="486" cy="96" r="46" fill="#ffc53d"/>${cloud(110, 90)}${hills('#c98d5a', mid)}
    ${[[70, 30], [150, 66], [474, 104], [548, 150]].map(([x, height]) => `
      ${line(`M${x} 436v-${height}`, '#009a7a', 9)}
      <path d="M${x} ${436 - height}c0-26 16-38 42-38 0 26-16 38-42 38ZM${x} ${446 - height}c0-22-14-32-36-32 0 22 14 32 36 32Z" fill="#00ba93"/>`).join('')}`,

  // The shift is added on the left and subtracted on the right, so the piles mirror each other:
  // -14 puts the books at 2 and 444. The pages lie flush with the side that faces the middle.
  books: ({ soft, mid }) => `
    <rect width="600" height="500" fill="${soft}"/><circle cx="300" cy="270" r="200" fill="${mid}"/>
    ${[['#ff7f6b', 0, 40], ['#4fb3ef', -14, 78], ['#9b82e6', 8, 116]].map(([colour, shift, up]) => `
      <rect x="${16 + shift}" y="${470 - up}" width="150" height="34" rx="8" fill="${colour}"/><rect x="${34 + shift}" y="${477 - up}" width="132" height="20" rx="4" fill="#fff"/>
      <rect x="${430 - shift}" y="${470 - up}" width="150" height="34" rx="8" fill="${colour}"/><rect x="${430 - shift}" y="${477 - up}" width="132" height="20" rx="4" fill="#fff"/>`).join('')}
    ${star(92, 110, 1.2, '#ffc53d', -12)}${star(516, 92, .9, '#ffc53d', 14)}${star(540, 250, .7, '#fff')}<rect y="460" width="600" height="40" fill="${mid}"/>`,

  // It takes no colours from the caller, as the dark sky needs its own.
  night: () => `
    <rect width="600" height="500" fill="#3f4f8f"/><path d="M506 44a64 64 0 1 0 44 104A78 78 0 0 1 506 44Z" fill="#ffe49a"/>
    ${star(84, 80, .9)}${star(212, 44, .5, '#fff')}${star(386, 84, .6, '#fff')}${star(60, 230, .6, '#fff')}${star(556, 260, .7)}
    <path d="M0 366c130-70 220-60 330-8 90-40 180-38 270 0v142H0Z" fill="#56679f"/><path d="M0 430c170-44 430-44 600 0v70H0Z" fill="#6f80b6"/>`,
}
