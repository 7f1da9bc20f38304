import listenBackground from './background-listen.svg?raw'
import readBackground from './background-read.svg?raw'
import reciteBackground from './background-recite.svg?raw'
import wordGrid from './word-grid.svg?no-inline'

const home = (name: string) => `/static/home/${name}.png`
const ebook = home('kbdd')

/** The pictures that the reading pages share. */
export const ReadingImages = Object.freeze({
  /** The drawings behind the title of the chapter list, by what the pupil came to do. */
  backgrounds: { listen: listenBackground, read: readBackground, recite: reciteBackground },
  catalogIcon: home('bbkw'),
  /** The squares in which characters are written. */
  wordGrid,
  actions: { listen: home('tkw'), read: home('ldcp'), recite: home('bscp'), practice: home('qmfx'), ebook },
  more: { 'study': home('xsz'), 'write': home('zctx'), 'word-read': home('szgd_2'), 'morning': home('mn_reading'), ebook },
  listen: home('tkw'),
  recite: home('bscp'),
  tips: '/static/reading/reading-tip-bulb.png',
  shareList: '/static/share-cover.png',
})
