import { askWorker } from '../askWorker'
import { keepFile, removeFile } from '../files'
import { loadImage } from '../images'
// With the page: once a picture is chosen, there may be no network to fetch it.
import ShrinkWorker from './shrink.worker?worker&inline'

const LIMIT = 20_000

/** Some devices hand out photos in a form that nothing but their own album can read. */
const canBeShown = (path: string) => loadImage(path).then(() => true, () => false)

/**
 * Paths of smaller JPEG copies, made one after another and beside the page, which goes on answering.
 * What can't be made smaller stays as it is, and what can't be shown is left out.
 */
export async function shrinkPictures(pictures: File[]): Promise<string[]> {
  const worker = new ShrinkWorker()
  // A browser that can't read its code gives no answer.
  const broken = new Promise<null>((resolve) => { worker.onerror = () => resolve(null) })
  try {
    const paths: string[] = []
    for (const picture of pictures) {
      // Nothing when the device can't do it: older ones don't draw outside the page, and some pictures only their own maker can read.
      const smaller = await Promise.race([broken, askWorker<Blob | null>(worker, picture, LIMIT).catch(() => null)])
      const path = smaller ? keepFile(smaller, 'photo.jpg') : keepFile(picture, picture.name)
      if (smaller || await canBeShown(path)) paths.push(path)
      else removeFile(path)
    }
    return paths
  }
  finally {
    worker.terminate()
  }
}
