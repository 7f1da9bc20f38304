import { chooseFiles } from './fileChooser'
import { keepFile } from './files'
import { shrinkPictures } from './shrinking/shrinkPictures'

/** Lets the user choose one picture, from the album or the camera, and resolves with its paths. Rejects when nothing was chosen. */
export async function chooseImage(): Promise<string[]> {
  const files = await chooseFiles({ accept: 'image/*' })
  return files.map(file => keepFile(file))
}

export interface PhotoChoice {
  paths: string[]
  /** How many were chosen beyond the count. */
  tooMany: number
  /** How many can't be shown. */
  unreadable: number
}

/** Up to `count` photos, small enough to be sent over a slow line. Rejects when nothing was chosen. From `chosen` on, a cheap phone needs a second or two for each. */
export async function choosePhotos(count: number, source: 'camera' | 'album', chosen: () => void): Promise<PhotoChoice> {
  const files = await chooseFiles({ accept: 'image/*', multiple: count > 1, camera: source === 'camera' })
  chosen()
  const fitting = files.slice(0, count)
  const paths = await shrinkPictures(fitting)
  return { paths, tooMany: files.length - fitting.length, unreadable: fitting.length - paths.length }
}

/** One film, from the album or the camera. Rejects when nothing was chosen. */
export async function chooseVideo(source: 'camera' | 'album'): Promise<string> {
  const [film] = await chooseFiles({ accept: 'video/*', camera: source === 'camera' })
  return film ? keepFile(film, film.name) : ''
}
