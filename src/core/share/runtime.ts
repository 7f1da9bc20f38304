import { readonly, shallowRef } from 'vue'
import { showModal, showToast } from '@/platform/dialogs'
import { compressImage, getImageInfo } from '@/platform/images'
import { messagingApp } from '@/platform/messaging'
import { messageOf } from '../messageOf'
import { useLoadingToast } from '../ui/useLoadingToast'
import type { ShareRuntime } from './service'

const NOT_INSTALLED = '请先安装微信后再分享'
const CARD_SIDE = 320
const CARD_QUALITY = 70

/** Fails with a reason for the pupil when the messaging app can't be used for this purpose. */
export async function checkWeChatAvailable(purpose = '分享', { shareProviders } = messagingApp): Promise<void> {
  const name = purpose === '分享' ? '微信分享' : '微信服务'
  const providers = await shareProviders().catch(() => {
    throw new Error(`无法检查${name}，请重试`)
  })
  const weixin = providers.find(({ id }) => id === 'weixin')
  if (!weixin) throw new Error(`当前版本未配置${name}，请联系管理员`)
  if (weixin.installed === false) throw new Error(`请先安装微信后再${purpose}`)
}

/** The user's own decision arrives as a failure, too. */
export const isCancellation = (text: string): boolean => /cancel|取消/i.test(text)

const saysNotInstalled = (text: string) => /未安装微信|微信.*未安装|客户端未安装|(?:wechat|weixin|client|app).*not installed/i.test(text)

async function prepareImage(source: string, compress: boolean): Promise<string> {
  try {
    const { path, width, height } = await getImageInfo(source)
    if (!compress || Math.max(width, height) <= CARD_SIDE) return path
    return await compressImage(path, { longestSide: CARD_SIDE, quality: CARD_QUALITY })
  }
  catch {
    return ''
  }
}

const indicator = useLoadingToast()
const isPreparing = shallowRef(false)
/** A card is being made ready, which may take a while. Until then nothing on the page can be tapped. */
export const isPreparingShare = readonly(isPreparing)

export const shareRuntime: ShareRuntime = {
  check: () => checkWeChatAvailable(),
  open(message, answer) {
    messagingApp.share(message).then(() => answer('accepted'), (error) => {
      const text = messageOf(error, '微信分享失败')
      if (isCancellation(text)) answer('cancelled')
      else answer('error', saysNotInstalled(text) ? NOT_INSTALLED : text)
    })
  },
  image: prepareImage,
  loading(on) {
    isPreparing.value = on
    if (on) indicator.show('准备分享…')
    else indicator.clear()
  },
  feedback(text) {
    if (text === NOT_INSTALLED) void showModal({ title: '未安装微信', content: text, showCancel: false, confirmText: '知道了' })
    else showToast({ title: text })
  },
}
