import { createCanvas } from './canvas'
import { keepFile } from './files'
import { fetchWhileItComes } from './steadyFetch'

export interface ImageInfo {
  /** Can be shown, drawn on a canvas that is exported later, and handed to other apps. */
  path: string
  width: number
  height: number
}

/** A canvas that shows a picture of another host can't be exported, so such a picture is fetched as a file first. */
async function localPath(source: string): Promise<string> {
  const address = new URL(source, location.href)
  if (address.protocol === 'blob:' || address.protocol === 'data:' || address.origin === location.origin) return source
  const answer = await fetchWhileItComes(address.href)
  if (!answer.ok) throw new Error(`the image answered ${answer.status}`)
  return keepFile(await answer.blob())
}

export async function loadImage(path: string): Promise<HTMLImageElement> {
  const image = new Image()
  image.src = path
  await image.decode()
  return image
}

export async function getImageInfo(source: string): Promise<ImageInfo> {
  const path = await localPath(source)
  const { naturalWidth: width, naturalHeight: height } = await loadImage(path)
  return { path, width, height }
}

/** A smaller JPEG copy, at most `longestSide` wide and high. `quality` runs from 0 to 100. */
export async function compressImage(path: string, { longestSide, quality }: { longestSide: number, quality: number }): Promise<string> {
  const image = await loadImage(path)
  const { naturalWidth: width, naturalHeight: height } = image
  const scale = Math.min(1, longestSide / Math.max(width, height))
  const size = (side: number) => Math.max(1, Math.round(side * scale))
  const { context, toFile } = createCanvas(width, height, { destWidth: size(width), destHeight: size(height) })
  // JPEG knows no transparency; without this it would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.drawImage(image, 0, 0)
  return toFile('image/jpeg', quality / 100)
}
