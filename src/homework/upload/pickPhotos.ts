import { showActionSheet, showModal } from '@/platform/dialogs'
import { choosePhotos } from '@/platform/imageChooser'

/** The pupil says where from. Changing one's mind fails like a closed picker. */
export async function askSource(fromCamera: string): Promise<'camera' | 'album'> {
  const source = (['camera', 'album'] as const)[await showActionSheet([fromCamera, '从相册选择'])]
  if (!source) throw { errMsg: 'showActionSheet:fail cancel' }
  return source
}

/** Tells the pupil why something that was chosen isn't there. */
export function tellLeftOut(...reasons: (string | false | 0)[]): void {
  const content = reasons.filter(Boolean).join('；')
  if (content) void showModal({ content, showCancel: false })
}

/** Tells the pupil which photos were left out. */
export async function pickPhotos(count: number, chosen: () => void): Promise<string[]> {
  const { paths, tooMany, unreadable } = await choosePhotos(count, await askSource('拍照'), chosen)
  tellLeftOut(tooMany && `只能再放${count}张，有${tooMany}张没有加入`, unreadable && `有${unreadable}张照片的格式打不开，请换成JPG`)
  return paths
}
