import { urlBases } from '@/core/config/settings'
import type { PageShareSpec } from '@/core/share/builder'

/** The card that brings other families to the toolbox. */
export const toolboxShare: PageShareSpec = {
  title: '学霸预习工具箱-语数英课本同步预习。工具选得好，预习效率高',
  path: '/pages/olvo/index',
  params: { from_share: 1 },
  imageUrl: `${urlBases.static}/assets/vxbl/images/share/toolbox.png`,
}
