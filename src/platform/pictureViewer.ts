import type PhotoSwipe from 'photoswipe'
import { answerMissingPart } from './fetchedLater'

let viewer: PhotoSwipe | undefined

const sizeOf = async (src: string) => {
  const image = new Image()
  image.src = src
  await image.decode().catch(() => {})
  return { width: image.naturalWidth || innerWidth, height: image.naturalHeight || innerWidth }
}

/** Shows pictures over the whole screen, to be looked at closely: two fingers enlarge them, one leads to the next. */
export async function showPictures(addresses: string[], index = 0): Promise<void> {
  try {
    const [{ default: Viewer }, first] = await Promise.all([import('./photoswipe'), sizeOf(addresses[index]!)])
    // A double tap asks twice.
    if (viewer) return
    const opened = viewer = new Viewer({
      dataSource: addresses.map((src, place) => ({ src, alt: `第${place + 1}张图片`, ...place === index ? first : {} })),
      index,
      bgOpacity: 1,
      // The app itself listens to that key, as to every way back.
      escKey: false,
      closeTitle: '关闭',
      zoomTitle: '放大',
      arrowPrevTitle: '上一张',
      arrowNextTitle: '下一张',
      errorMsg: '图片没有加载出来',
    })
    // It lays a picture out before it is fetched, but only the picture knows its size.
    opened.on('gettingData', ({ data, index }) => {
      if (data.width || !data.src) return
      data.width = data.height = innerWidth
      void sizeOf(data.src).then((size) => {
        Object.assign(data, size)
        opened.refreshSlideContent(index)
      })
    })
    opened.on('destroy', () => {
      if (viewer === opened) viewer = undefined
    })
    opened.init()
  }
  catch {
    await answerMissingPart()
  }
}

/** True when there was something to close. */
export function closePictures(): boolean {
  const open = viewer
  viewer = undefined
  open?.close()
  // While it opens, it can't turn round.
  open?.on('openingAnimationEnd', () => open.close())
  return !!open
}
