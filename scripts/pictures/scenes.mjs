// What surrounds the mascot on the pictures that cheer pupils up. Each scene fills 600 by 500 units.

const cloud = (x, y, scale = 1, fill = '#fff') =>
  `<path transform="translate(${x} ${y}) scale(${scale})" fill="${fill}" d="M-58 24a22 22 0 0 1 4-43A36 36 0 0 1 12-33a27 27 0 0 1 39 18 20 20 0 0 1 6 39Z"/>`

/**
 * The shape is drawn around 0 0, and SVG applies the transforms from right to left: scaled, then
 * turned by degrees, then moved. So x and y stay the star's middle whatever its turn. As turn
 * comes last, a turned star has to name its fill too.
 */
export const star = (x, y, scale = 1, fill = '#ffc53d', turn = 0) =>
  `<path transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})" fill="${fill}" d="M-3.3-17.7a3.7 3.7 0 0 1 6.6 0l4 8.2 9 1.3a3.7 3.7 0 0 1 2 6.3l-6.5 6.3 1.6 9a3.7 3.7 0 0 1-5.4 3.9L0 13l-8 4.3a3.7 3.7 0 0 1-5.4-3.9l1.6-9-6.5-6.3a3.7 3.7 0 0 1 2-6.3l9-1.3Z"/>`

/**
 * The far hills are painted first, and the near ones cover their lower part. Both shapes have to
 * reach the bottom of the picture at 500: on the right the far ones end at 352 + 148, the near
 * ones at 414 + 86. Raising a curve without lengthening its v would leave a bare strip.
 */
const hills = (near, far) => `
  <path d="M0 356c110-84 230-76 330-10 90-58 190-52 270 6v148H0Z" fill="${far}"/>
  <path d="M0 420c150-50 440-54 600-6v86H0Z" fill="${near}"/>`

/**
 * Without the fill of none, SVG would fill the area between the ends with black. The result has to
 * stay one self-closing element, because the mountain scene replaces its closing characters to add
 * a dash pattern.
 */
const line = (d, colour, width = 8) => `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/**
 * x and y are the foot of the left stem, around which the note turns. Each head ends flush with
 * its stem: the left one reaches -9 + 13 = 4, half the stem's width of 8, and the right one 25 +
 * 13 = 38, which is 34 + 4.
 */
const note = (x, y, colour, turn = 0) => `<g transform="translate(${x} ${y}) rotate(${turn})">
  ${line('M0 0v-52l34-9v50', colour)}<ellipse cx="-9" cy="2" rx="13" ry="10" fill="${colour}"/><ellipse cx="25" cy="-8" rx="13" ry="10" fill="${colour}"/></g>`

/**
 * Reaches 60 above and 62 below y, and 56 to either side of x. The balloons scene paints the
 * strings first, so that each balloon hides the upper end of its string.
 */
const balloon = (x, y, colour, light) => `<g transform="translate(${x} ${y})">
  <path d="M0-60c36 0 56 26 56 56S26 58 0 62C-26 58-56 26-56-4s20-56 56-56Z" fill="${colour}"/>
  ${line('M-32-14c3-14 11-22 22-26', light, 9)}</g>`

/**
 * The tip lies 11 above y and the round bottom 15 below it, so y is not quite the middle.
 */
const drop = (x, y) => `<path transform="translate(${x} ${y})" d="M0-11c6 8 9 12 9 17a9 9 0 0 1-18 0c0-5 3-9 9-17Z" fill="#4fb3ef"/>`

/**
 * x and y are the foot of the stem. The height counts the stem alone: the right leaf rises another
 * 44, so a sprout at 464 with height 166 has its stem end at 298 and its leaf tip at 254. The
 * height must not be negative, since a minus sign already stands before it in the path.
 */
const sprout = (x, y, height) => `${line(`M${x} ${y}v-${height}`, '#009a7a', 10)}
  <path d="M${x} ${y - height}c0-30 18-44 48-44 0 30-18 44-48 44ZM${x} ${y + 12 - height}c0-26-16-38-42-38 0 26 16 38 42 38Z" fill="#00ba93"/>`

/**
 * x and y are the top left corner. The white pages start 26 further right and run to the right
 * edge, which leaves the coloured spine on the left. The grey line is 64 shorter than the book, so
 * the width has to be larger than that. Books stack without a gap when y grows by their height of
 * 44, as with 368, 412 and 456.
 */
const book = (x, y, width, colour) => `<rect x="${x}" y="${y}" width="${width}" height="44" rx="10" fill="${colour}"/>
  <rect x="${x + 26}" y="${y + 9}" width="${width - 26}" height="26" rx="5" fill="#fff"/>${line(`M${x + 44} ${y + 22}h${width - 64}`, '#e3e6ea', 4)}`

/**
 * x and y are the foot of the trunk, and scaling starts from there, so a tree of another size
 * still stands on the same ground. At scale 1 it is 112 high; at .8 and y 440 its top is near 350.
 */
const tree = (x, y, scale, fill) => `<g transform="translate(${x} ${y}) scale(${scale})">${line('M0 0v-30', '#a8683a', 10)}<path d="M0-112a7 7 0 0 1 6 4l34 66a8 8 0 0 1-7 12h-66a8 8 0 0 1-7-12l34-66a7 7 0 0 1 6-4Z" fill="${fill}"/></g>`

/**
 * `behind` and `front` stand around the mascot, whose place is given as x, y and scale.
 * Where it hangs in the air it throws no shadow.
 */
export const scenes = {
  // The rays are dashes on a circle of radius 226. Its circumference is about 1420, and one dash
  // with its gap takes 47.3, which gives 30 even rays. Another radius needs another gap, or the
  // rays crowd or part where the circle closes.
  sunrise: ({ soft, mid }) => ({
    behind: `<rect width="600" height="500" fill="${soft}"/>
      <circle cx="300" cy="280" r="186" fill="${mid}"/><circle cx="300" cy="280" r="226" fill="none" stroke="${mid}" stroke-width="16" stroke-dasharray="2 45.300" stroke-linecap="round"/>
      ${cloud(86, 96)}${cloud(524, 136, .8)}<path d="M0 366c110-84 230-76 330-10 90-58 190-52 270 6v148H0Z" fill="#a9e6d6"/>`,
    place: [126, 112, 1.45],
    isAloft: true,
    front: `<path d="M0 424c150-62 440-66 600-10v96H0Z" fill="#7fd6c0"/>${tree(64, 440, .8, '#00a884')}${tree(118, 452, .55, '#00ba93')}${tree(538, 446, .9, '#00a884')}`,
  }),

  // The two white lines are the same curve, 44 apart. They run from -10 to 610, so their round
  // ends fall outside the picture.
  music: ({ soft, mid }) => ({
    behind: `<rect width="600" height="500" fill="${soft}"/><circle cx="300" cy="280" r="200" fill="${mid}"/>
      ${line('M-10 130c120-70 260 50 390-20 70-38 130-30 230-6', '#fff', 10)}${line('M-10 174c120-70 260 50 390-20 70-38 130-30 230-6', '#fff', 10)}
      ${note(96, 166, '#9b82e6', -8)}${note(470, 112, '#ff7f6b', 8)}`,
    place: [126, 126, 1.45],
    front: `${note(516, 300, '#00ba93', -6)}${note(52, 338, '#4fb3ef', 10)}${star(548, 212, .6, '#fff')}${star(40, 236, .6, '#fff')}`,
  }),

  // The white cap shares the summit's points and nearly the slope of the mountain, 102 to 60
  // against 392 to 232, so their edges meet; move both together. The trail is a line whose closing
  // characters are replaced to append the dash pattern. Dashes of length 1 with round ends of
  // width 9 show as dots.
  mountain: ({ soft, mid }) => ({
    behind: `<rect width="600" height="500" fill="${soft}"/>${cloud(104, 92)}${cloud(560, 214, .7)}
      <path d="M180 500 412 108a16 16 0 0 1 28 0l232 392Z" fill="${mid}"/>
      <path d="m352 210 60-102a16 16 0 0 1 28 0l60 102-38 26-36-28-36 28Z" fill="#fff"/>
      ${line('M426 100V24', '#8a5200', 8)}<path d="m430 26 72 21-72 25Z" fill="#ff7f6b"/>
      ${line('M318 430c60-6 130-20 120-54s-66-30-52-66 40-30 44-58', '#fff', 9).replace('/>', ' stroke-dasharray="1 22"/>')}${star(250, 60, .9, '#ffc53d', -10)}`,
    place: [18, 168, 1.28],
    front: `<path d="M0 452c170-40 430-36 600 4v54H0Z" fill="#7fd6c0"/>${tree(560, 470, .8, '#00a884')}${tree(510, 480, .55, '#00ba93')}`,
  }),

  /** The mascot looks out of the window. */
  rocket: ({ soft, mid }) => ({
    behind: `<rect width="600" height="500" fill="${soft}"/><circle cx="300" cy="260" r="214" fill="${mid}"/>
      ${star(76, 96, 1.2, '#ffc53d', -10)}${star(146, 230, .6, '#fff')}${star(530, 120, .9, '#ffc53d', 12)}${star(500, 300, .6, '#fff')}${star(60, 340, .8, '#fff')}
      <path d="M246 410c-14 44 12 70 54 104 42-34 68-60 54-104Z" fill="#ffc53d"/><path d="M270 410c-8 26 8 42 30 62 22-20 38-36 30-62Z" fill="#ff7f6b"/>
      <path d="M186 262c-52 30-68 84-64 138l78-26ZM414 262c52 30 68 84 64 138l-78-26Z" fill="#ff7f6b"/>
      <path d="M300 14c96 66 134 158 128 262-2 52-14 96-34 138a14 14 0 0 1-13 8H219a14 14 0 0 1-13-8c-20-42-32-86-34-138C166 172 204 80 300 14Z" fill="#fff"/>
      <path d="M300 14c40 28 70 60 92 96-58 20-126 20-184 0 22-36 52-68 92-96Z" fill="#4fb3ef"/><path d="M198 394c66 14 138 14 204 0l-8 20a14 14 0 0 1-13 8H219a14 14 0 0 1-13-8Z" fill="#e3e6ea"/>
      <circle cx="300" cy="250" r="106" fill="#2c84bd"/><clipPath id="window"><circle cx="300" cy="250" r="90"/></clipPath><circle cx="300" cy="250" r="90" fill="#bfe4fa"/>`,
    place: [180, 158, 1],
    clip: 'window',
    isAloft: true,
    front: `${line('M238 212c8-16 20-26 34-32', '#fff', 9)}`,
  }),

  /** They carry the mascot. */
  balloons: ({ soft, mid }) => ({
    behind: `<rect width="600" height="500" fill="${soft}"/>${cloud(86, 236)}${cloud(530, 290, .9)}${hills(mid, '#fff')}
      ${line('M176 128 300 214M300 116v100M424 128 300 214', '#8a8f96', 4)}
      ${balloon(166, 84, '#4fb3ef', '#bfe4fa')}${balloon(434, 84, '#9b82e6', '#d6cbf7')}${balloon(300, 72, '#ff7f6b', '#ffc2b6')}`,
    place: [162, 184, 1.15],
    isAloft: true,
    front: '',
  }),

  // The radii differ by 30, which is also the stroke width, so the bands touch without gap or
  // overlap. Their flat ends lie at 500 - 90 = 410, where the clouds in front hide them. The white
  // strip fills what the clouds leave open at the bottom edge.
  rainbow: ({ soft }) => ({
    behind: `<rect width="600" height="500" fill="${soft}"/>
      <g fill="none" stroke-width="30"><path d="M36 500a264 264 0 0 1 528 0" stroke="#ff9c86" transform="translate(0 -90)"/><path d="M66 500a234 234 0 0 1 468 0" stroke="#ffc53d" transform="translate(0 -90)"/><path d="M96 500a204 204 0 0 1 408 0" stroke="#7fd6c0" transform="translate(0 -90)"/><path d="M126 500a174 174 0 0 1 348 0" stroke="#8fcdf4" transform="translate(0 -90)"/></g>`,
    place: [144, 158, 1.3],
    isAloft: true,
    front: `<rect y="480" width="600" height="20" fill="#fff"/>${cloud(76, 454, 1.6)}${cloud(524, 454, 1.6)}${cloud(226, 480, 1.5)}${cloud(366, 486, 1.7)}`,
  }),

  /** The mascot waters them. */
  sprout: ({ soft, mid }) => ({
    behind: `<rect width="600" height="500" fill="${soft}"/><circle cx="500" cy="92" r="50" fill="#ffc53d"/>${cloud(110, 84)}${hills('#c98d5a', mid)}`,
    place: [20, 140, 1.3],
    front: `${sprout(406, 452, 50)}${sprout(474, 458, 104)}${sprout(540, 464, 166)}
      ${drop(396, 282)}${drop(424, 312)}${drop(400, 340)}
      <g transform="translate(-12 -30)"><path d="M276 226h72l14 84a10 10 0 0 1-10 12h-80a10 10 0 0 1-10-12Z" fill="#4fb3ef"/><path d="m346 284 36-34 14 14-44 46Z" fill="#2c84bd"/><path d="m372 238 38 38" stroke="#2c84bd" stroke-width="12" stroke-linecap="round"/>
      ${line('M270 300c-34-10-32-62 8-64', '#2c84bd', 11)}<path d="M276 226h72l3 16h-78Z" fill="#8fcdf4"/></g>`,
  }),

  /** The mascot stands on them. */
  books: ({ soft, mid }) => ({
    behind: `<rect width="600" height="500" fill="${soft}"/><circle cx="300" cy="230" r="200" fill="${mid}"/>
      ${star(80, 110, 1.2, '#ffc53d', -12)}${star(520, 92, .9, '#ffc53d', 14)}${star(548, 250, .7, '#fff')}${star(50, 250, .6, '#fff')}
      ${book(150, 368, 300, '#9b82e6')}${book(116, 412, 350, '#4fb3ef')}${book(138, 456, 340, '#ff7f6b')}`,
    place: [144, 94, 1.3],
    front: '',
  }),

  // Takes no colours, since all of its own are fixed. The moon is a single path, out along an arc
  // of radius 72 and back along one of 88, so no disc in the sky's colour has to cover part of it.
  night: () => ({
    behind: `<rect width="600" height="500" fill="#3f4f8f"/><path d="M500 40a72 72 0 1 0 52 118A88 88 0 0 1 500 40Z" fill="#ffe49a"/>
      ${star(84, 80, .9)}${star(212, 44, .5, '#fff')}${star(386, 64, .6, '#fff')}${star(48, 220, .6, '#fff')}${star(560, 250, .7)}
      <path d="M0 366c130-70 220-60 330-8 90-40 180-38 270 0v142H0Z" fill="#56679f"/><path d="M0 420c170-44 430-44 600 0v80H0Z" fill="#6f80b6"/>`,
    place: [132, 128, 1.4],
    front: `${tree(62, 452, .9, '#3f4f8f')}${tree(544, 456, 1, '#3f4f8f')}${tree(496, 464, .6, '#4a5b98')}<g fill="#ffe49a"><circle cx="128" cy="376" r="5"/><circle cx="92" cy="318" r="4"/><circle cx="478" cy="372" r="5"/><circle cx="514" cy="322" r="4"/></g>`,
  }),
}
