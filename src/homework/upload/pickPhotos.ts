import { showActionSheet } from '@/platform/dialogs'
import { choosePhotos } from '@/platform/imageChooser'

/** A picker of the system never gives more at once. */
const MOST_AT_ONCE = 9

/** The pupil says where from. Changing one's mind fails like a closed picker. */
export async function askSource(fromCamera: string): Promise<'camera' | 'album'> {
  const source = (['camera', 'album'] as const)[await showActionSheet([fromCamera, '从相册选择'])]
  if (!source) throw { errMsg: 'showActionSheet:fail cancel' }
  return source
}

export async function pickPhotos(count: number): Promise<string[]> {
  const source = await askSource('拍照')
  return choosePhotos(Math.min(MOST_AT_ONCE, Math.max(1, count)), source)
}
