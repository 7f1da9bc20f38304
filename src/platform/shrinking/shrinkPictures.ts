import { keepFile, removeFile } from '../files'
import { loadImage } from '../images'

const LIMIT = 20_000

/** Nothing when the device can't do it: older ones don't draw outside the page, and some pictures only their own maker can read. */
function askWorker(worker: Worker, picture: File, failed: () => void): Promise<Blob | null> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve(null), LIMIT)
    const answer = (smaller: Blob | null) => {
      clearTimeout(timer)
      resolve(smaller)
    }
    worker.onmessage = ({ data }: MessageEvent<Blob | null>) => answer(data)
    worker.onerror = () => {
      failed()
      answer(null)
    }
    worker.postMessage(picture)
  })
}

/** Some devices hand out photos in a form that nothing but their own album can read. */
const canBeShown = (path: string) => loadImage(path).then(() => true, () => false)

/**
 * Paths of smaller JPEG copies, made one after another and beside the page, which goes on answering.
 * What can't be made smaller stays as it is, and what can't be shown is left out.
 */
export async function shrinkPictures(pictures: File[]): Promise<string[]> {
  const worker = new Worker(new URL('./shrink.worker.ts', import.meta.url), { type: 'module' })
  // Without a network its code may be out of reach, and then it never answers.
  let isDead = false
  try {
    const paths: string[] = []
    for (const picture of pictures) {
      const smaller = isDead ? null : await askWorker(worker, picture, () => { isDead = true })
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
