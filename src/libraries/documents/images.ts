import { useAppStore } from '@/core/appStore'
import { urlBases } from '@/core/config/settings'
import book from './drawings/book.svg?raw'
import circle from './drawings/circle.svg?raw'
import cloud from './drawings/cloud.svg?no-inline'
import coins from './drawings/coins.svg?raw'
import header from './drawings/header.svg?no-inline'
import other from './drawings/other.svg?raw'
import pdf from './drawings/pdf.svg?raw'
import star from './drawings/star.svg?raw'
import zip from './drawings/zip.svg?raw'

/** Decorations of the document pages. `share` is a picture for the messaging app, which takes no drawings. */
export const DOC_IMAGES = Object.freeze({
  header, circle, book, cloud,
  icons: Object.freeze({ coins, star, pdf, zip, other }),
  share: `${urlBases.cos}/common/images/yw_share.png`,
})

export const typeIcon = (fileType = ''): string => fileType === 'pdf' || fileType === 'zip' ? DOC_IMAGES.icons[fileType] : DOC_IMAGES.icons.other

/** Asks the object storage for another size. Drawings have none. */
export const appendImageProcess = (url: string, suffix: string): string => !url || url.includes('.svg') ? url : url + suffix

/** The smaller format, where the system can show it. */
export const webpSuffix = (): string => useAppStore().device?.platform === 'ios' ? '' : '/format,webp'
