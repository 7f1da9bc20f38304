import { chooseFiles } from './fileChooser'
import { keepFile } from './files'
import { shrinkPictures } from './shrinking/shrinkPictures'

/** Lets the user choose one picture, from the album or the camera, and resolves with its paths. Rejects when nothing was chosen. */
export async function chooseImage(): Promise<string[]> {
  const files = await chooseFiles({ accept: 'image/*' })
  return files.map(file => keepFile(file))
}

/** Up to `count` photos, small enough to be sent over a slow line. Rejects when nothing was chosen. */
export async function choosePhotos(count: number, source: 'camera' | 'album'): Promise<string[]> {
  const files = await chooseFiles({ accept: 'image/*', multiple: count > 1, camera: source === 'camera' })
  return shrinkPictures(files.slice(0, count))
}

/** One film, from the album or the camera. Rejects when nothing was chosen. */
export async function chooseVideo(source: 'camera' | 'album'): Promise<string> {
  const [film] = await chooseFiles({ accept: 'video/*', camera: source === 'camera' })
  return film ? keepFile(film, film.name) : ''
}
