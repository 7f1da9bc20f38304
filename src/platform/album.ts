import { getDeviceInfo } from './device'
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

async function save(image: string): Promise<void> {
  const { path } = await getImageInfo(image)
  const picture = resolveLocalFile(path)
  const name = `voxbell-${Date.now()}.${picture?.type === 'image/jpeg' ? 'jpg' : 'png'}`
  const files = picture && [new File([picture], name, { type: picture.type })]
  // An iPhone puts downloads where nobody looks for pictures; its share sheet offers the album.
  if (files && getDeviceInfo().platform === 'ios' && navigator.canShare?.({ files })) return share(files)
  saveFile(path, name)
}

async function share(files: File[]): Promise<void> {
  try {
    await navigator.share({ files })
  }
  catch (error) {
    throw error instanceof Error && error.name === 'AbortError' ? new Error('cancel', { cause: error }) : error
  }
}

/** On a phone the package's native plugins fill this interface. A browser downloads the picture, for which it needs no permission. */
export const photoAlbum: PhotoAlbum = {
  save,
  permission: () => 'authorized',
  openSettings: async () => {},
}
