import { glyph, glyphFolder, mendedGlyphs } from '../content/glyphs.ts'
import { defineFamily } from '../family.ts'

const ADDRESS = '/qz-config/vxbl/words/fontdata/'

/** How each character is drawn, stroke by stroke. */
export const family = defineFamily({
  files: Object.fromEntries(mendedGlyphs.map(character => [`${ADDRESS}${character}.json`, () => glyph(character)])),
  folders: { [ADDRESS]: glyphFolder },
})
