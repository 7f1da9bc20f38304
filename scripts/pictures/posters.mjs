// Draws the backgrounds of the posters as PNG:
//
//   node scripts/pictures/posters.mjs
//
// White words stand on the upper quarter and on the lower third of those about learning, so these stay dark.
// The results are committed.
import { mascot, savePng } from './drawing.mjs'
import { star } from './scenes.mjs'

/**
 * The posters are drawn on 594 by 972 units but saved 750 wide, which makes them about 1227 high.
 * The hills and waters below have these sizes written into their paths, so changing the constants
 * alone would leave gaps or cut the scenes.
 */
const WIDTH = 594
const HEIGHT = 972

/**
 * The width has no default here, unlike in poetry.mjs, so each call has to pass one.
 */
const line = (d, colour, width) => `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
/**
 * The position is a point within the cloud, and the scaling happens around it. The opacity is
 * lowered further only for the poster of a single score.
 */
const cloud = (x, y, scale, opacity = .3) => `<path transform="translate(${x} ${y}) scale(${scale})" fill="#fff" opacity="${opacity}" d="M-58 24a22 22 0 0 1 4-43A36 36 0 0 1 12-33a27 27 0 0 1 39 18 20 20 0 0 1 6 39Z"/>`
/**
 * The position is the foot of the trunk, and everything else lies above it, so a tree stays on its
 * spot when the scale changes. The top is 112 above: a pine at 618 with a scale of .9 reaches up
 * to about 517.
 */
const pine = (x, y, scale, fill) => `<g transform="translate(${x} ${y}) scale(${scale})">${line('M0 0v-30', '#7d4a26', 10)}<path d="M0-112a7 7 0 0 1 6 4l34 66a8 8 0 0 1-7 12h-66a8 8 0 0 1-7-12l34-66a7 7 0 0 1 6-4Z" fill="${fill}"/></g>`

/**
 * Only x can be chosen; stem, joints and leaves have fixed heights. The joints are as wide as the
 * stem and sit every 80 units. The stem goes down to 640, so the ground has to be painted after it
 * to hide its lower end.
 */
const bamboo = (x, width, colour) => `${line(`M${x} 250V640`, colour, width)}${[320, 400, 480, 560].map(y => line(`M${x - width / 2} ${y}h${width}`, '#ffffff55', 4)).join('')}
  <path d="M${x} 300c16-26 44-34 72-26-14 26-42 36-72 26ZM${x} 398c-18-24-46-30-72-20 16 24 44 32 72 20ZM${x} 480c16-24 42-30 66-22-12 24-38 32-66 22Z" fill="${colour}"/>`

/**
 * The position is the middle of the body, as the ellipses have no centre of their own and fall
 * back to 0, 0. The strings reach from 74 above to 82 below, so at a scale of .8 a lantern at 520
 * takes the space from about 461 to 586.
 */
const lantern = (x, y, scale) => `<g transform="translate(${x} ${y}) scale(${scale})">${line('M0-74v30M0 44v38', '#ffd98a', 5)}<rect x="-20" y="-46" width="40" height="10" rx="4" fill="#ffc53d"/><ellipse rx="44" ry="38" fill="#ff7f6b"/><ellipse rx="20" ry="38" fill="#ff9c86"/><rect x="-20" y="36" width="40" height="10" rx="4" fill="#ffc53d"/></g>`

/**
 * The group is moved first, so the petals can simply turn around 0, 0. They inherit the pink of
 * the group, while the middle sets its own colour.
 */
const blossom = (x, y, scale) => `<g transform="translate(${x} ${y}) scale(${scale})" fill="#ffd3dc">${[0, 72, 144, 216, 288].map(turn => `<circle r="11" cy="-12" transform="rotate(${turn})"/>`).join('')}<circle r="7" fill="#ffc53d"/></g>`

/**
 * The order of the transforms matters: moved first and then turned, the kite leans around its own
 * middle. The other way round it would swing around the corner of the poster.
 */
const kite = (x, y, colour) => `<g transform="translate(${x} ${y}) rotate(18)"><path d="M0-46 34 0 0 58-34 0Z" fill="${colour}"/>${line('M0-46V58M-34 0h68', '#ffffff88', 3)}${line('M0 58c-18 24 16 40-4 66s10 34-2 50', '#fff', 3)}</g>`

/** Two ranges of hills; the nearer one carries the words. */
const hills = (far, near) => `
  <path d="M0 470c90-84 200-92 300-16 92-66 196-60 294 10v200H0Z" fill="${far}"/>
  <path d="M0 586c170-62 420-66 594-12v398H0Z" fill="${near}"/>`

/**
 * The layers are sky, behind, mascot, front. The gradient ends at 62 percent of the height, about
 * 603, and holds its top colour for the first 35 percent of that way, down to about 211. That
 * keeps the sky dark where the upper words stand. The index goes into the file name, so a repeated
 * one overwrites a poster.
 */
function poster(index, [top, low], behind, mood, front = '') {
  savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${HEIGHT}">
    <linearGradient id="sky" x2="0" y2=".62" x1="0"><stop offset=".35" stop-color="${top}"/><stop offset="1" stop-color="${low}"/></linearGradient>
    <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/>${behind}${mascot(mood, 166, 330, 1.1)}${front}</svg>`, 750, `content/files/yy-static/images/word_recite_bg_${index}`)
}

// The feet of the pines lie between 606 and 618, below the edge of the near hill, so the trees
// seem to stand on it and not to float.
poster(0, ['#087a62', '#58cdb2'],
  `<circle cx="297" cy="440" r="150" fill="#ffe08a" opacity=".75"/>${cloud(90, 300, 1)}${cloud(520, 346, .8)}${hills('#2fae90', '#056350')}`, 'reading',
  `${pine(70, 618, .9, '#0a8a6e')}${pine(128, 606, .6, '#0e9d7e')}${pine(530, 614, 1, '#0a8a6e')}`)

// The moon is one path of two arcs: a large one of radius 66, and a way back along a flatter one
// of radius 84 that cuts out the crescent.
poster(1, ['#27346f', '#6478bd'],
  `<path d="M478 262a66 66 0 1 0 54 108A84 84 0 0 1 478 262Z" fill="#ffe49a"/>${star(70, 300, .9)}${star(170, 262, .5, '#fff')}${star(120, 400, .5, '#fff')}${star(400, 300, .6, '#fff')}${hills('#46589c', '#202b5e')}`, 'listening',
  `${pine(64, 620, 1, '#32417f')}${pine(520, 612, .8, '#32417f')}<g fill="#ffe49a"><circle cx="120" cy="540" r="5"/><circle cx="468" cy="530" r="5"/><circle cx="500" cy="470" r="4"/></g>`)

// There is a single range here, so its path is written out instead of calling hills. It follows
// the bamboo in order to cover the ends of the stems. Nothing stands in front of the mascot.
poster(2, ['#3d6b1f', '#a5cf6a'],
  `${bamboo(56, 26, '#5f9632')}${bamboo(132, 18, '#76ad45')}${bamboo(470, 18, '#76ad45')}${bamboo(544, 26, '#5f9632')}<path d="M0 586c170-62 420-66 594-12v398H0Z" fill="#315718"/>`, 'thinking')

// The water is split in two so that the mascot can sit in the boat: the far sea is behind it, then
// the hull covers its lower part, and the front waves from about 600 cover the bottom of the hull,
// which ends at 616.
poster(3, ['#13628f', '#83cdf0'],
  `<circle cx="470" cy="330" r="48" fill="#ffe08a"/>${cloud(110, 310, 1)}${cloud(330, 276, .7)}
   <path d="M0 520c60-26 110-26 160 0s110 26 160 0 110-26 160 0 80 18 114 8v160H0Z" fill="#3f9dcb"/>`, 'cheering',
  `<path d="M120 540h354l-40 64a24 24 0 0 1-20 12H180a24 24 0 0 1-20-12Z" fill="#b4612a"/><path d="M120 540h354l-10 18H130Z" fill="#d98245"/>
   <path d="M0 600c50-22 100-22 150 0s100 22 150 0 100-22 150 0 96 22 144 4v368H0Z" fill="#0f537b"/>`)

// The hills come after the kites and hide what hangs low of their tails.
poster(4, ['#a04a12', '#f5b35c'],
  `${cloud(300, 290, .8)}${kite(96, 320, '#4fb3ef')}${kite(486, 300, '#ff7f6b')}${hills('#dd8433', '#86390b')}`, 'hello',
  `${pine(60, 618, .9, '#b9571a')}${pine(536, 612, .8, '#b9571a')}`)

// The branches come first so that the blossoms lie on them. Each place is spread by hand, because
// passing blossom straight to map would hand it the whole list as x and the index as y.
poster(5, ['#8a2c47', '#ea98a2'],
  `${line('M-10 300c90 10 130 50 190 40M90 318c20 30 20 60 60 80M604 250c-60 40-70 90-130 110', '#5e2334', 9)}
   ${[[60, 300, 1], [110, 350, 1.1], [150, 400, .9], [182, 340, .8], [550, 286, 1.1], [500, 340, 1], [470, 364, .7]].map(place => blossom(...place)).join('')}${hills('#c9586c', '#70203a')}`, 'cheering',
  `${lantern(70, 520, .8)}${lantern(530, 500, .8)}`)

// The poster of a single score: white words above, a sheet with the result below.
savePng(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 1000">
  <linearGradient id="sky" x2="1" y2="1"><stop offset=".3" stop-color="#087a62"/><stop offset="1" stop-color="#2fae90"/></linearGradient>
  <rect width="600" height="1000" fill="#0b8a70"/><rect width="600" height="420" fill="url(#sky)"/>
  ${cloud(470, 90, .9, .2)}${cloud(300, 190, .6, .16)}<path d="M0 300c120-60 260-50 360 0 90-44 170-40 240-6v126H0Z" fill="#0a8a6e" opacity=".5"/>
  ${mascot('cheering', 446, 92, .62)}
  <path d="M0 344a32 32 0 0 1 32-32h536a32 32 0 0 1 32 32v656H0Z" fill="#fff"/>
  <path d="M0 776c200-36 400-36 600 0v224H0Z" fill="#e8f7f2"/><rect x="382" y="782" width="190" height="190" rx="20" fill="#fff"/></svg>`, 750, 'content/files/yw-static/images/score-share-bg1')
