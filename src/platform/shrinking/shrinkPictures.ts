import { keepFile } from '../files'

const LIMIT = 20_000

/** Nothing when the device can't do it: older ones don't draw outside the page, and some pictures only their own maker can read. */
function askWorker(worker: Worker, picture: File): Promise<Blob | null> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve(null), LIMIT)
    const answer = (smaller: Blob | null) => {
      clearTimeout(timer)
      resolve(smaller)
    }
    worker.onmessage = ({ data }: MessageEvent<Blob | null>) => answer(data)
    worker.onerror = () => answer(null)
    worker.postMessage(picture)
  })
}

/** Paths of smaller JPEG copies, made one after another and beside the page, which goes on answering. What can't be made smaller stays as it is. */
export async function shrinkPictures(pictures: File[]): Promise<string[]> {
  const worker = new Worker(new URL('./shrink.worker.ts', import.meta.url), { type: 'module' })
  try {
    const paths: string[] = []
    for (const picture of pictures) {
      const smaller = await askWorker(worker, picture)
      paths.push(smaller ? keepFile(smaller, 'photo.jpg') : keepFile(picture, picture.name))
    }
    return paths
  }
  finally {
    worker.terminate()
  }
}
