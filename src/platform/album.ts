import { resolveLocalFile, saveFile } from './files'
import { getImageInfo } from './images'

/** The device's photo album. A failure whose text holds "cancel" or "取消" is the user's own. */
export interface PhotoAlbum {
  save(image: string): Promise<void>
  /** Whether the app may put pictures there. */
  permission(): 'authorized' | 'denied' | 'undetermined'
  /** Opens the system's settings of this app. */
  openSettings(): Promise<void>
}

async function download(image: string): Promise<void> {
  const { path } = await getImageInfo(image)
  saveFile(path, `voxbell-${Date.now()}.${resolveLocalFile(path)?.type === 'image/jpeg' ? 'jpg' : 'png'}`)
}

/** On a phone the package's native plugins fill this interface. A browser downloads the picture, for which it needs no permission. */
export const photoAlbum: PhotoAlbum = {
  save: download,
  permission: () => 'authorized',
  openSettings: async () => {},
}
