import { getDeviceInfo } from './device'
import { showModal } from './dialogs'
import { resolveLocalFile, saveFile } from './files'
import { getImageInfo } from './images'

/** The device's photo album. A failure whose text holds "cancel" or "取消" is the user's own. */
export interface PhotoAlbum {
  save(images: string[]): Promise<void>
  /** Whether the app may put pictures there. */
  permission(): 'authorized' | 'denied' | 'undetermined'
  /** Opens the system's settings of this app. */
  openSettings(): Promise<void>
}

/** An iPhone puts downloads where nobody looks for pictures; its share sheet offers the album. */
const usesShareSheet = () => getDeviceInfo().platform === 'ios' && !!navigator.canShare

/** A tap opens the share sheet once, so everything goes there together. Elsewhere each picture is saved by itself. */
export const inSteps = (images: string[]): string[][] => usesShareSheet() ? [images] : images.map(image => [image])

async function save(images: string[]): Promise<void> {
  const pictures = await Promise.all(images.map(async (image, index) => {
    const { path } = await getImageInfo(image)
    const picture = resolveLocalFile(path)
    return { path, picture, name: `voxbell-${Date.now() + index}.${picture?.type === 'image/jpeg' ? 'jpg' : 'png'}` }
  }))
  const files = pictures.flatMap(({ picture, name }) => picture ? new File([picture], name, { type: picture.type }) : [])
  if (usesShareSheet() && files.length === images.length && navigator.canShare({ files })) return share(files)
  for (const { path, name } of pictures) saveFile(path, name)
}

const openShareSheet = (files: File[]) => navigator.share({ files }).catch((error: Error) => {
  throw error.name === 'AbortError' ? new Error('cancel', { cause: error }) : error
})

async function share(files: File[]): Promise<void> {
  try {
    await openShareSheet(files)
  }
  catch (error) {
    if ((error as Error).name !== 'NotAllowedError') throw error
    // Painting took so long that the tap no longer counts.
    const { confirm } = await showModal({ content: '图片准备好了', confirmText: '保存图片' })
    if (!confirm) throw new Error('cancel', { cause: error })
    await openShareSheet(files)
  }
}

/** On a phone the package's native plugins fill this interface. A browser downloads the picture, for which it needs no permission. */
export const photoAlbum: PhotoAlbum = {
  save,
  permission: () => 'authorized',
  openSettings: async () => {},
}
