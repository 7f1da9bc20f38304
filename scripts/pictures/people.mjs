// Heads and shoulders in one hand: the great poets, and pupils who take part in contests. 160 by 160.

const HAIR = '#4b3a2f'
/**
 * Shared by dark hair, beards and hats, so a change here reaches many portraits and two of the
 * pupils.
 */
const INK = '#333d42'
/**
 * Colours only the head. Neck and ears have their own darker tones below and must be changed along
 * with it.
 */
const SKIN = '#ffd9b8'

/**
 * Neck and ears come first, so the head covers the top of the one and the inner halves of the
 * others. The head reaches from x 45 to 115 and from y 42 to 120, and all hair, hats and beards
 * are fitted to that. Eyes, brows and mouth are left to each portrait.
 */
const face = `<path d="M66 106h28v18a14 14 0 0 1-28 0Z" fill="#eeb98e"/>
  <g fill="#ffd0a6"><circle cx="45" cy="86" r="8"/><circle cx="115" cy="86" r="8"/></g>
  <path d="M80 42c26 0 35 18 35 40s-14 38-35 38-35-16-35-38 9-40 35-40Z" fill="${SKIN}"/>
  <path d="M53 98h8M99 98h8" stroke="#ff9c86" stroke-width="7" stroke-linecap="round"/>`
/**
 * Placed evenly around x 80, the middle of every face. The eyes stay brown even where the hair is
 * white or black.
 */
const openEyes = `<g fill="${HAIR}"><ellipse cx="66" cy="86" rx="4.5" ry="5.5"/><ellipse cx="94" cy="86" rx="4.5" ry="5.5"/></g>`
/**
 * Sits in the same place as the open eyes, so one can be put in for the other.
 */
const smilingEyes = `<path d="M60 87c3-6 10-6 13 0M87 87c3-6 10-6 13 0" fill="none" stroke="${HAIR}" stroke-width="4" stroke-linecap="round"/>`
/**
 * For the pupils and the one poet without a lip, since both are drawn at the mouth.
 */
const smile = `<path d="M71 102c5 6 13 6 18 0" fill="none" stroke="${HAIR}" stroke-width="4" stroke-linecap="round"/>`

/**
 * A greater width makes bushier brows: 5.5 and 6 are used beside the usual 4.5.
 */
const brows = (colour, width = 4.5) => `<path d="M57 76c4-4 11-4 15-1M88 75c4-3 11-3 15 1" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round"/>`
/**
 * A band from ear to ear. Its outer edge rises to y 38, just above the head, and its inner edge to
 * 62, which leaves the forehead free.
 */
const hair = colour => `<path d="M44 86c-4-30 12-48 36-48s40 18 36 48c-5-14-12-24-36-24s-31 10-36 24Z" fill="${colour}"/>`
/**
 * Goes after the hair: the knot reaches down to y 43 and so overlaps the hair's top at 38, and the
 * ribbon hides the joint.
 */
const bun = (colour, ribbon) => `<circle cx="80" cy="28" r="15" fill="${colour}"/><path d="M66 37c9 5 19 5 28 0" fill="none" stroke="${ribbon}" stroke-width="7" stroke-linecap="round"/>`

/**
 * Its middle ends at y 104, which leaves the lip at 111 to be seen below it.
 */
const moustache = colour => `<path d="M80 101c-8-5-19-1-23 14 5-4 8-6 13-7 4-1 7-2 10-4 3 2 6 3 10 4 5 1 8 3 13 7-4-15-15-19-23-14Z" fill="${colour}"/>`
const lip = `<path d="M75 111c3 2 7 2 10 0" fill="none" stroke="#c9604f" stroke-width="4" stroke-linecap="round"/>`
/**
 * Hangs from y 115 to a tip at 115 + length, so 44 ends at 159 and anything above 45 would leave
 * the picture. The minus signs also part the numbers of the path, so length has to be positive: 26
 * gives "1 13-4 20-11 26-7-6-12-13-11-26".
 */
const goatee = (colour, length) => `<path d="M69 115c6 4 16 4 22 0 1 ${length / 2}-4 ${length - 6}-11 ${length}-7-6-12-${length / 2}-11-${length}Z" fill="${colour}"/>`
/** From ear to ear. */
const fullBeard = (colour, length) => `<path d="M44 84c0 ${length / 2} 12 ${length - 4} 36 ${length} 24-4 36-${length / 2} 36-${length}-5 14-12 20-20 17-8-4-24-4-32 0-8 3-15-3-20-17Z" fill="${colour}"/>`

/** The left side lies over the right one. */
const robe = (colour, trim) => `<path d="M20 160c2-32 24-42 60-42s58 10 60 42Z" fill="${colour}"/>
  <path d="M60 117l22 28" stroke="${trim}" stroke-width="10"/><path d="M101 116 68 162" stroke="${trim}" stroke-width="10"/>`

/** The soft official's cap with its two wings. */
const cap = colour => `<path d="M20 52c8-7 20-8 28-3v9c-9-4-18-4-26 1ZM140 52c-8-7-20-8-28-3v9c9-4 18-4 26 1Z" fill="${colour}"/>
  <path d="M54 46c-2-26 8-36 26-36s28 10 26 36Z" fill="${colour}"/><path d="M42 66c-2-18 10-30 38-30s40 12 38 30c-24-9-52-9-76 0Z" fill="${colour}"/>
  <path d="M50 51c20-7 40-7 60 0" fill="none" stroke="#fff" stroke-width="3" opacity=".25"/>`

/** The tall square hat that is named after its wearer. */
const squareHat = `<path d="M50 60V14a5 5 0 0 1 5-5h50a5 5 0 0 1 5 5v46Z" fill="${INK}"/><path d="M41 68V36a5 5 0 0 1 5-5h14l20 15 20-15h14a5 5 0 0 1 5 5v32c-24-9-54-9-78 0Z" fill="#4c5a61"/>`

/**
 * Grows up from the lower edge, with joints 20 and 60 units below its top: a height of 156 puts
 * the top at 4 and the joints at 24 and 64.
 */
const bamboo = (x, height) => `<path d="M${x} 160V${160 - height}" stroke="#00a07e" stroke-width="8"/><path d="M${x - 4} ${180 - height}h8M${x - 4} ${220 - height}h8" stroke="#dcf5ee" stroke-width="3"/>`
/**
 * The stem end is the origin, so the leaf turns around the point where it is fastened. Angles such
 * as 160 and 204 make it point to the left.
 */
const leaf = (x, y, angle) => `<path d="M0 0c8-7 20-7 28 0-8 6-20 6-28 0Z" fill="#00ba93" transform="translate(${x} ${y}) rotate(${angle})"/>`

/**
 * The order of the layers holds for the other poets too: scenery, robe, face, then what grows or
 * sits on the head. The robe has to come before the face, because the neck lies over the collar.
 * The string has no svg element of its own and needs one of 160 by 160 around it.
 */
const libai = `<rect width="160" height="160" fill="#2f5f8f"/><circle cx="112" cy="50" r="42" fill="#ffe08a"/>
  <g fill="#fff"><circle cx="26" cy="40" r="3"/><circle cx="40" cy="70" r="2"/><circle cx="52" cy="22" r="2.5"/></g>
  ${robe('#fff', '#aedcf7')}${face}${hair(INK)}${bun(INK, '#fff')}${brows(INK)}${smilingEyes}${lip}${moustache(INK)}${goatee(INK, 26)}`

/**
 * The cap covers the whole top of the head, so no hair is drawn. The roof runs on to x 172, past
 * the edge of the picture.
 */
const dufu = `<rect width="160" height="160" fill="#fff0c7"/>
  <path d="M98 104V78h58v26Z" fill="#e9c08c"/><path d="M84 82 128 40l44 42Z" fill="#c98a4b"/><path d="M0 118c40-14 120-14 160 0v42H0Z" fill="#a9e6d6"/>
  ${robe('#8aa0ae', '#eef2f5')}${face}${cap(INK)}${brows('#8b959c')}${openEyes}${lip}${moustache('#a9b3ba')}${goatee('#a9b3ba', 40)}`

/**
 * The bamboo comes before the robe and stands behind the shoulder, the string of beads after it
 * and lies on the sleeve.
 */
const wangwei = `<rect width="160" height="160" fill="#dcf5ee"/>
  ${bamboo(24, 156)}${bamboo(138, 150)}${leaf(26, 46, -24)}${leaf(18, 62, 160)}${leaf(134, 40, 204)}${leaf(142, 60, 20)}
  ${robe('#00a07e', '#dcf5ee')}${face}${hair(HAIR)}${bun(HAIR, '#ffc53d')}${brows(HAIR)}${openEyes}${lip}${moustache(HAIR)}
  <path d="M114 160c0-14 4-24 12-32" fill="none" stroke="#007a60" stroke-width="4" stroke-linecap="round"/><g fill="#e8503a"><circle cx="127" cy="126" r="8"/><circle cx="114" cy="136" r="8"/><circle cx="130" cy="144" r="8"/></g>`

/**
 * A full beard covers the mouth, so lip and moustache must follow it. It hangs from y 84, here
 * down to 140. Each fruit has its light 4 units to the left of and above its middle.
 */
const sushi = `<rect width="160" height="160" fill="#eae3fc"/><path d="M0 112c20-10 34 8 54-2s34 8 54-2 32 6 52-2v54H0Z" fill="#aedcf7"/>
  ${robe('#7d62d0', '#eae3fc')}${face}${fullBeard(INK, 56)}${squareHat}${brows(INK, 5.5)}${smilingEyes}${lip}${moustache(INK)}
  <path d="M124 106l-8 18M124 106l10 16" stroke="#007a60" stroke-width="4" stroke-linecap="round"/><g fill="#f0654f"><circle cx="114" cy="130" r="12"/><circle cx="136" cy="128" r="12"/></g>
  <g fill="#fff" opacity=".5"><circle cx="110" cy="126" r="3"/><circle cx="132" cy="124" r="3"/></g>`

/**
 * The longest beard, down to y 150. The blades of grass start at 164, below the picture, so that
 * their round ends don't show.
 */
const baijuyi = `<rect width="160" height="160" fill="#dcf0fc"/><circle cx="30" cy="44" r="22" fill="#ff9c86"/>
  ${robe('#e9614d', '#ffe6e0')}${face}${hair('#eef1f3')}${bun('#eef1f3', '#e9614d')}${brows('#dfe5e9', 6)}${smilingEyes}${fullBeard('#fff', 66)}${lip}${moustache('#eef1f3')}
  <g fill="none" stroke="#00ba93" stroke-width="7" stroke-linecap="round"><path d="M12 164c0-18-2-28-8-36M24 164c0-22 4-34 12-44M40 164c0-14-2-22-6-28M116 164c0-14 2-22 8-30M132 164c0-24-2-34-8-42M144 164c0-18 4-28 10-34"/></g>`

/**
 * The stalk ends at y 74 and the bud reaches down to 80, so the bud has to be drawn later to cover
 * the end.
 */
const yangwanli = `<rect width="160" height="160" fill="#dcf0fc"/><path d="M0 128c30-10 50 6 80-2s50-8 80 2v32H0Z" fill="#7fd6c0"/>
  <path d="M134 128V74" stroke="#00a07e" stroke-width="5"/><path d="M134 40c14 10 18 26 0 40-18-14-14-30 0-40Z" fill="#ff9c86"/><path d="M134 52c6 8 8 18 0 28-8-10-6-20 0-28Z" fill="#ffc5b8"/>
  ${robe('#00ba93', '#fff')}${face}${cap('#4c5a61')}${brows('#8b959c')}${smilingEyes}${lip}${moustache('#a9b3ba')}${goatee('#a9b3ba', 30)}`

/**
 * The only poet with the smile in place of the lip. The moustache is drawn over it.
 */
const dumu = `<rect width="160" height="160" fill="#ffe6e0"/><path d="M0 110c40-30 70-30 100-6 20 14 40 10 60 2v54H0Z" fill="#ffc5b8"/>
  <g fill="#e9614d"><circle cx="22" cy="36" r="14"/><circle cx="40" cy="24" r="10"/><circle cx="134" cy="30" r="13"/><circle cx="148" cy="48" r="10"/></g>
  ${robe('#5b3fb0', '#eae3fc')}${face}${hair(INK)}${bun(INK, '#ffc53d')}${brows(INK)}${openEyes}${smile}${moustache(INK)}`

/**
 * The shaft is drawn before the robe, which covers its lower end, and the point overlaps the shaft
 * by 2 units so that no gap appears.
 */
const luyou = `<rect width="160" height="160" fill="#eef2f5"/><g fill="#fff"><circle cx="24" cy="30" r="5"/><circle cx="136" cy="24" r="6"/><circle cx="146" cy="78" r="4"/><circle cx="14" cy="84" r="4"/></g>
  <path d="M128 160V62" stroke="#8a5200" stroke-width="6"/><path d="m128 34 8 30h-16Z" fill="#a9b3ba"/><path d="M118 66h20" stroke="#e9614d" stroke-width="7"/>
  ${robe('#1f6391', '#dcf0fc')}${face}${squareHat}${brows('#dfe5e9', 6)}${openEyes}${lip}${moustache('#cfd6db')}${goatee('#cfd6db', 44)}`

/**
 * With a length of 22 the beard ends at y 137, still well above the lower edge of the robe.
 */
const liuyuxi = `<rect width="160" height="160" fill="#aedcf7"/><path d="M18 40c10-10 22-10 30 0 8-10 20-10 30 0" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round"/>
  <path d="M0 120c40-20 120-20 160 0v40H0Z" fill="#ffdf8f"/>${robe('#a8402f', '#ffe6e0')}${face}${cap(INK)}${brows(INK, 5.5)}${smilingEyes}${lip}${moustache(INK)}${goatee(INK, 22)}`

/**
 * The cap follows the branch, so its right wing lies over the blossoms. It also follows the beard,
 * which begins at the ears and stays below the cap.
 */
const wanganshi = `<rect width="160" height="160" fill="#dcf5ee"/><path d="M0 100c50-24 110-24 160 0v60H0Z" fill="#a9e6d6"/>
  <path d="M140 120c-4-40-2-66-16-92" fill="none" stroke="#8a5200" stroke-width="6" stroke-linecap="round"/><g fill="#fff"><circle cx="124" cy="28" r="9"/><circle cx="140" cy="52" r="8"/><circle cx="128" cy="72" r="7"/></g>
  ${robe('#4c5a61', '#eef2f5')}${face}${fullBeard(HAIR, 48)}${cap('#333d42')}${brows(HAIR, 5.5)}${openEyes}${lip}${moustache(HAIR)}`

/**
 * The battlements change between y 100 and 110 every 14 units. Seven such pieces and the slopes of
 * 20 and 42 make up exactly 160, so a new piece has to be taken off a slope.
 */
const wangchangling = `<rect width="160" height="160" fill="#ffdf8f"/><circle cx="126" cy="42" r="24" fill="#fff0c7"/><path d="M0 116l20-16h14v10h14v-10h14v10h14v-10h14v10h14v-10h14l42 16v44H0Z" fill="#c98a4b"/>
  ${robe('#007a60', '#ffdf8f')}${face}${hair(HAIR)}${bun(HAIR, '#e9614d')}${brows(HAIR, 5.5)}${openEyes}${lip}${moustache(HAIR)}${goatee(HAIR, 18)}`

/**
 * The four blocks differ in height but all end at y 130, as if on one shelf, and the robe stands
 * in front of them.
 */
const zhuxi = `<rect width="160" height="160" fill="#eae3fc"/><g fill="#cbbcf5"><rect x="6" y="60" width="14" height="70" rx="3"/><rect x="22" y="50" width="12" height="80" rx="3"/><rect x="126" y="54" width="14" height="76" rx="3"/><rect x="142" y="64" width="12" height="66" rx="3"/></g>
  ${robe('#fff', '#9b82e6')}${face}${squareHat}${brows('#6f7b83')}${smilingEyes}${lip}${moustache('#8b959c')}${goatee('#8b959c', 40)}`

/** By the id under which the library of poems knows them. */
export const poets = {
  1225: libai, 1223: dufu, 1222: wangwei, 961: sushi, 1224: baijuyi,
  1301: yangwanli, 1302: dumu, 1303: luyou, 1304: liuyuxi, 1305: wanganshi, 1306: wangchangling, 1307: zhuxi,
}

/**
 * Takes the place of the robe and, like it, must come before the face so that the neck lies in the
 * open collar.
 */
const shirt = (colour, collar) => `<path d="M28 160c2-28 20-38 52-38s50 10 52 38Z" fill="${colour}"/><path d="M62 124l18 16 18-16 6 3-12 22-12-9-12 9-12-22Z" fill="${collar}"/>`
/**
 * Drawn after the face, since it covers the forehead. It is a little wider than the head and
 * reaches up to y 32, ten units above it.
 */
const fringe = colour => `<path d="M43 82c-4-32 12-50 37-50s41 18 37 50c-5-5-8-12-10-20-18 4-36 2-50-6-4 10-8 20-14 26Z" fill="${colour}"/>`

/**
 * A plain list, so a pupil is known only by position, and a new one belongs at the end if the
 * others are to keep theirs. Bunches, long hair and ponytail come before shirt and face, to hang
 * behind them; the fringe comes after. The glasses come before the eyes, which stay clear on top
 * of the tinted lenses.
 */
export const pupils = [
  `<rect width="160" height="160" fill="#fff0c7"/><g fill="${HAIR}"><circle cx="34" cy="58" r="19"/><circle cx="126" cy="58" r="19"/></g><g fill="#ff7f6b"><circle cx="45" cy="52" r="7"/><circle cx="115" cy="52" r="7"/></g>${shirt('#ff7f6b', '#fff')}${face}${fringe(HAIR)}${openEyes}${smile}`,
  `<rect width="160" height="160" fill="#dcf0fc"/>${shirt('#00ba93', '#fff')}${face}${fringe(INK)}${smilingEyes}${smile}`,
  `<rect width="160" height="160" fill="#eae3fc"/><path d="M34 128c-8-34-4-98 46-98s54 64 46 98Z" fill="${HAIR}"/>${shirt('#9b82e6', '#fff')}${face}${fringe(HAIR)}<path d="M98 40l14-8v18l-14-7-14 7V32Z" fill="#ffc53d"/>${openEyes}${smile}`,
  `<rect width="160" height="160" fill="#dcf5ee"/>${shirt('#4fb3ef', '#fff')}${face}${fringe(HAIR)}<g fill="#fff" fill-opacity=".5" stroke="#7e63d2" stroke-width="4"><circle cx="65" cy="86" r="13"/><circle cx="95" cy="86" r="13"/><path d="M78 85h4"/></g>${openEyes}${smile}`,
  `<rect width="160" height="160" fill="#ffe6e0"/><path d="M104 38c34-10 48 22 34 66-10-8-20-20-24-44Z" fill="${INK}"/>${shirt('#ffc53d', '#fff')}${face}${fringe(INK)}<circle cx="112" cy="42" r="9" fill="#00ba93"/>${smilingEyes}${smile}`,
]
