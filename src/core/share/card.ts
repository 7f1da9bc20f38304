import type { ShareMessage } from '@/platform/messaging/types'
import type { PageShare } from './params'

export interface CardTarget {
  /** The mini program's user name. */
  id: string
  webUrl: string
  cover: string
}

/** A local image file, compressed when asked; an empty text when the image can't be read. */
export type PrepareImage = (source: string, compress: boolean) => Promise<string>

const toChat = { provider: 'weixin', scene: 'WXSceneSession' } as const
const USER_NAME = /^gh_[a-z\d]+$/i

/** A mini program's path begins without a slash; an unknown sharer and a distributor's id are not passed on. */
export function toMiniProgramPath(path: string): string {
  const [pathname = '', query = ''] = path.slice(1).split('?')
  const kept = query.split('&').filter(item => item && item !== 'puid=' && !item.startsWith('fid='))
  return kept.length ? `${pathname}?${kept.join('&')}` : pathname
}

export async function buildCard({ title, path, imageUrl }: PageShare, target: CardTarget, prepare: PrepareImage): Promise<ShareMessage> {
  if (!title || !path.startsWith('/') || !USER_NAME.test(target.id)) throw new Error('分享内容尚未就绪')
  const image = imageUrl && await prepare(imageUrl, true) || await prepare(target.cover, true)
  if (!image) throw new Error('分享封面读取失败，请重试')
  const miniProgram = { id: target.id, path: toMiniProgramPath(path), type: 0, webUrl: target.webUrl } as const
  return { ...toChat, type: 5, title, imageUrl: image, miniProgram }
}

export async function buildImageMessage(path: string, prepare: PrepareImage): Promise<ShareMessage> {
  if (!path) throw new Error('分享图片尚未就绪')
  const image = await prepare(path, false)
  if (!image) throw new Error('分享图片读取失败，请重试')
  return { ...toChat, type: 2, imageUrl: image }
}
