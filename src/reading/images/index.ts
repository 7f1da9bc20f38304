import { homePicture } from '@/artwork/homePicture'
import listenBackground from './background-listen.svg?raw'
import readBackground from './background-read.svg?raw'
import reciteBackground from './background-recite.svg?raw'
import wordGrid from './word-grid.svg?no-inline'

const ebook = homePicture('kbdd')

/** The pictures that the reading pages share. */
export const ReadingImages = Object.freeze({
  /** The drawings behind the title of the chapter list, by what the pupil came to do. */
  backgrounds: { listen: listenBackground, read: readBackground, recite: reciteBackground },
  catalogIcon: homePicture('bbkw'),
  /** The squares in which characters are written. */
  wordGrid,
  actions: { listen: homePicture('tkw'), read: homePicture('ldcp'), recite: homePicture('bscp'), practice: homePicture('qmfx'), ebook },
  more: { 'study': homePicture('xsz'), 'write': homePicture('zctx'), 'word-read': homePicture('szgd_2'), 'morning': homePicture('mn_reading'), ebook },
  listen: homePicture('tkw'),
  recite: homePicture('bscp'),
  tips: '/static/reading/reading-tip-bulb.png',
  shareList: '/static/share-cover.png',
})
