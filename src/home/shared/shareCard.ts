import { urlBases } from '@/core/config/settings'
import type { PageShareSpec } from '@/core/share/builder'
import type { ShareDetail } from '@/core/share/answers'

const TITLE = '新学期语文提升计划，课本内容轻松get！同步听、学、读、背、练，逆袭当学霸！'
const PICTURE = `${urlBases.cos}/yw-static/images/banner-Group-4435-2x-yw.png`

/** The card of the tabs: it opens the home page with the sharer's textbook. */
export const homeShareCard = (texts: ShareDetail | null, bookId?: number | string): PageShareSpec => ({
  title: texts?.content || TITLE,
  path: '/pages/index/index',
  params: { book_id: bookId },
  imageUrl: texts?.image_url || PICTURE,
})
