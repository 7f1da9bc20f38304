import { keepFile } from './files'

export const pixelRatio = (): number => window.devicePixelRatio

export interface FileSize { destWidth: number, destHeight: number }

/**
 * A sheet that is drawn on in units of its own, `width` by `height`, but has exactly the pixels
 * of the file that it becomes, so that letters stay sharp.
 */
export function createCanvas(width: number, height: number, { destWidth, destHeight }: FileSize) {
  const canvas = document.createElement('canvas')
  canvas.width = destWidth
  canvas.height = destHeight
  const context = canvas.getContext('2d')
  if (!context) throw new Error('there is no canvas')
  context.scale(destWidth / width, destHeight / height)

  return {
    context,
    /** Path of a local image file. `quality` runs from 0 to 1 and only counts for JPEG. */
    toFile: (type = 'image/png', quality?: number) => new Promise<string>((resolve, reject) => {
      canvas.toBlob(file => file ? resolve(keepFile(file)) : reject(new Error('the canvas could not be exported')), type, quality)
    }),
  }
}
