import { urlBases } from '@/core/config/settings'

/** The card of both pinyin pages. */
export const pinyinShareCard = {
  title: '用Voxbell，轻松学拼音，课本同步学，学习更高效!',
  imageUrl: `${urlBases.static}/assets/vxbl/images/share/py_share.png`,
}
